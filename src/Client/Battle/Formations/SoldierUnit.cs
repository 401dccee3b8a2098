using kq.battlescene;
using kq.evt;
using kq.model;

namespace kq;

/// <summary>
/// A troop that fights as one unit. Its object stands at the origin with world scale 1, so the local positions of its soldiers are world
/// points. Scripts find it as "unit" in its script table.
/// </summary>
[LuaVisible("SoldierUnit")]
public partial class SoldierUnit : Component, IUnitBase
{
    internal IBattleScene battleScene;
    internal SoldierbaseConfig cfg;
    internal SoldierlvlConfig lvcfg;

    /// <summary>The soldiers lost in the last drop of hit points.</summary>
    public uint CurChangeCnt;

    public t_BattleUnit_Client unitInfo { get; set; }
    public Vector3 Position { get; set; }
    public Quaternion Rotation { get; set; }
    public Vector3 Scale { get; set; }
    public battleSide roleType { get; set; }
    public int originalDir { get; set; }
    public float AnimatorSpeed { get; set; }
    public BindPoint? bp => null;
    public Vector3 popTextPosition => NotBuilt.Answer<Vector3>();

    [LuaHidden]
    public List<SoldierCtrl> Soldiers { get; } = [];

    public void initSolider(t_BattleUnit_Client _unitInfo)
    {
        NotBuilt.Log();
        Position = _unitInfo.StartPosition;
        Messenger.BroadcastGuarded(BattleEventType.SOLDIER_LOAD_END, _unitInfo.unitID);
    }

    public Vector3 GetRandomSoliderPos() => Position;

    public void UpdateInitHp(uint _maxHp, uint _singleHp) => NotBuilt.Log();

    public void ShowHbar(bool show) => NotBuilt.Log();

    public void LookAt(Vector3 dir) { }

    public bool PlayAnimation(int eStatus) => NotBuilt.Answer<bool>();

    public void SetAnimationSpeed(float speed) => NotBuilt.Log();

    public void restLookAt() { }

    public void MoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay, Action? _func) =>
        NotBuilt.Log();

    public void AttackMoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay) =>
        NotBuilt.Log();

    public void WalkToPos(float x, float y, float tm) => NotBuilt.Log();

    public void StopMove() => NotBuilt.Log();

    public Transform? showPos(string name) => null;

    public GameObject?[]? getOtherWeapon(string name) => null;

    public void OnHpChange(uint newHp, uint newCnt) => NotBuilt.Log();

    public void Dispose() => NotBuilt.Log();

    public void ToGray(bool isTure) => NotBuilt.Log();

    public void SetSkillAction(int action) { }

    public void OnTriggerAnim() { }

    public void Reset() => NotBuilt.Log();
}
