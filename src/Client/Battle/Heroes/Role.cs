using kq.battlescene;
using kq.model;
using kq.skill;

namespace kq;

/// <summary>
/// One hero or NPC of a battle. The hero outlasts its models, so it keeps the buffs and whatever is asked of it before a model is there;
/// its controller lives on the model. Scripts see the public members. Main thread only.
/// </summary>
[LuaVisible("Role")]
public partial class Role : IUnitBase
{
    internal IBattleScene battleScene;
    internal cUnitConfig cfg;
    internal RoleState m_eRoleState;

    /// <summary>The name that the hero's model is given.</summary>
    internal string name = "";

    /// <summary>The position where the hero starts, and returns to at a reset.</summary>
    internal Vector3 originalPos;

    /// <summary>The active buffs by their ids.</summary>
    internal readonly Dictionary<int, BuffData> m_mapBuffData = [];
    internal readonly List<BuffIconData> curBuffIconList = [];
    internal readonly RoleMoveHelper moveHelper;
    internal HeadBarState headBar = new();

    // The countdown after death: the first action is called halfway, the second at the end, each with the unit id.
    internal float curDestroyTm;
    internal float roleDestroyTime;
    internal Action<uint>? destroyAction1;
    internal Action<uint>? destroyAction2;

    // the placement while there is no model
    Vector3 curPos;
    Vector3 curScale;
    Quaternion curDir = Quaternion.Identity;

    /// <summary>The facing before the last <see cref="LookAt"/>.</summary>
    Quaternion olddir = Quaternion.Identity;
    WalkData? walkData;

    public Role() => moveHelper = new RoleMoveHelper(this);

    public virtual t_BattleUnit_Client unitInfo { get; set; } = new();
    public battleSide roleType { get; set; }
    public int originalDir { get; set; }

    /// <summary>True when the hero is dead, or knocked off the field.</summary>
    public bool isDead => m_eRoleState is RoleState.DIE or RoleState.FLY;

    /// <summary>The position in world space.</summary>
    public virtual Vector3 Position
    {
        get => body?.Position ?? curPos;
        set
        {
            curPos = value;
            body?.Position = value;
        }
    }

    public virtual Quaternion Rotation
    {
        get => body?.LocalRotation ?? curDir;
        set
        {
            curDir = value;
            body?.LocalRotation = value;
        }
    }

    /// <summary>The model's scale. The getter returns what was last set here, not what the model has.</summary>
    public virtual Vector3 Scale
    {
        get => curScale;
        set
        {
            curScale = value;
            body?.LocalScale = value;
        }
    }

    public Vector3 GetModelScale() => new(unitInfo.modelScale);

    // moving

    public void MoveRole(
        int tp,
        float x,
        float y,
        float tm,
        bool changedir,
        float height,
        bool resetDir,
        float _delay,
        Action? _func = null
    ) => moveHelper.StartMove(CombatTime.animTime, tp, tm, new Vector3(x, Position.Y, y), changedir, height, resetDir, _delay, _func, true);

    /// <summary>
    /// Walks to the ground point (x, y). Without a model the walk starts when the model arrives, with the time that is left.
    /// </summary>
    public void WalkToPos(float x, float y, float tm)
    {
        walkData = ctrl == null ? new WalkData(x, y, tm, Time.Now) : null;
        if (ctrl != null)
            MoveRole(RoleMoveHelper.EVEN, x, y, tm, true, 0, false, 0);
    }

    /// <summary>Called by the controller every frame. Returns true while the timed move runs.</summary>
    public bool UpdateMove()
    {
        if (walkData is { } walk && ctrl != null)
            WalkToPos(walk.x, walk.y, walk.tm - (Time.Now - walk.startTm));
        return moveHelper.Update(CombatTime.animTime);
    }

    public void StopMove()
    {
        walkData = null;
        moveHelper.Stop();
    }

    public virtual void LookAt(Vector3 dir)
    {
        if (body != null)
            olddir = body.LocalRotation;
        Rotation = Rotations.Look(dir);
    }

    public virtual void restLookAt() => body?.LocalRotation = olddir;

    /// <summary>Turns the hero towards the opposing side.</summary>
    public void ResetDir() => Rotation = Ground.HomeFacing(originalDir);

    /// <summary>
    /// Throws the hero off the screen. The parameters are ignored: the flight has its own path and duration, and no callback.
    /// </summary>
    public void Fly(float duration, Vector3 destPos, Action? _extCallBack = null)
    {
        if (ctrl != null)
            KnockOutFlight.Start(ctrl.Transform);
    }

    // pause, reset and update

    public void OnPause(bool pause)
    {
        if (pause)
            ctrl?.OnPause();
        else
            ctrl?.OnContinue();
        moveHelper.OnPause(pause, CombatTime.animTime);
    }

    /// <summary>Puts the hero back into the state and position of the battle's start.</summary>
    public void Reset()
    {
        StopMove(); // stop before the facing is reset: the end of a move may turn the unit
        if (m_eRoleState == RoleState.FLY && ctrl != null)
            KnockOutFlight.End(ctrl.Transform, ctrl.heroInitScaleNum);
        ResetDir();
        ctrl?.StopAt(new Vector2(originalPos.X, originalPos.Z)); // or a move at a speed would carry the hero off again
        Position = originalPos;
        curBuffIconList.Clear();
        unitInfo.hp = unitInfo.hpInit;
        unitInfo.anger = unitInfo.angerInit;
        m_eRoleState = (RoleState)unitInfo.state;
        if (ctrl != null)
        {
            ctrl.OnFoucePlayIdleAnim();
            ctrl.OnContinue();
            ctrl.RemoveAllBuffs();
        }
        // the end of a buff may have brought another model, with another controller
        ctrl?.SetRoleState(m_eRoleState);
        ctrl?.ShowHbar(true);
        ctrl?.UpdateHBar(BloodItem.HP);
        ctrl?.UpdateHBar(BloodItem.ANGER);
        RemoveTagEffect();
    }

    /// <summary>Called by the controller every frame: the countdown after death.</summary>
    public void OnUpDate()
    {
        if (destroyAction2 != null)
            curDestroyTm -= Time.Delta;
        if (destroyAction1 is { } halfway && curDestroyTm <= roleDestroyTime / 2)
        {
            destroyAction1 = null;
            halfway(unitInfo.unitID);
        }
        if (destroyAction2 is { } end && curDestroyTm <= 0)
        {
            destroyAction2 = null;
            curDestroyTm = -1;
            end(unitInfo.unitID);
        }
    }

    // head widgets

    public void OnShowBloodNameTips(bool flag) => ctrl?.OnShowBloodNameTips(flag);

    public void SetHpMpHideOrGray(int type) => ctrl?.SetHpMpHideOrGray(type);

    public void SetUnitMpEffect(int param) => ctrl?.SetUnitMpEffect(param);

    public void AddUnitPopText(int popId, string str) => ctrl?.AddUnitPopText(popId, str);

    public void SetChatShow(bool _show) => ctrl?.SetChatShow(_show);

    public void ShowChatText(string _text) => ctrl?.ShowChatText(_text);

    // these members are for formations; a hero throws

    public float AnimatorSpeed
    {
        get => throw new NotImplementedException();
        set => throw new NotImplementedException();
    }

    public void OnHpChange(uint newHp, uint newCnt) => throw new NotImplementedException();

    public void AttackMoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay) =>
        throw new NotImplementedException();

    /// <summary>Puts the hero on its start position, alive and without buffs. A hero that has lost its model may enter again.</summary>
    internal void Enter(IBattleScene scene, t_BattleUnit_Client unit, cUnitConfig config)
    {
        battleScene = scene;
        TakeRecord(unit, config);
        roleType = unit.Side;
        originalDir = unit.Facing;
        Position = originalPos = unit.StartPosition;
        ResetDir();
        m_eRoleState = RoleState.ALIVE;
        m_mapBuffData.Clear();
        curBuffIconList.Clear();
        headBar = new HeadBarState();
        triggerPauseAnim = false;
        destroyAction1 = destroyAction2 = null;
    }

    internal void TakeRecord(t_BattleUnit_Client unit, cUnitConfig config)
    {
        if (unit != unitInfo)
            unitInfo.ReleaseScript();
        unitInfo = unit;
        cfg = config;
        name = "role_" + unit.unitID;
    }

    /// <summary>A walk that was asked for before the model was there.</summary>
    readonly record struct WalkData(float x, float y, float tm, float startTm);
}
