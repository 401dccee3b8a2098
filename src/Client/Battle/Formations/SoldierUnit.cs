using kq.battlescene;
using kq.model;
using kq.skill;

namespace kq;

/// <summary>
/// A formation: one unit id, one pool of hit points and one head bar, shown as soldiers on fixed slots. The formation's object stays at the
/// origin with world scale 1, so the local positions of its soldiers are world points. Scripts find the formation as "unit" in the record's
/// script table. This file holds set-up, the head bar and what every unit offers. Main thread only.
/// </summary>
[LuaVisible("SoldierUnit")]
public partial class SoldierUnit : Component, IUnitBase
{
    static readonly Vector3 BarOffset = new(0, 2, 0);

    internal IBattleScene battleScene;
    internal SoldierbaseConfig cfg;
    internal SoldierlvlConfig lvcfg;

    // row classes are generated, so the binding knows rows by their interface alone
    [LuaVisible("cfg")]
    public IConfigObj ScriptCfg
    {
        get => cfg;
        set => cfg = (SoldierbaseConfig)value;
    }

    [LuaVisible("lvcfg")]
    public IConfigObj ScriptLvcfg
    {
        get => lvcfg;
        set => lvcfg = (SoldierlvlConfig)value;
    }

    /// <summary>The position at set-up, cut to whole world units.</summary>
    public Vector3 originalPos;
    public List<SoliderCard> Cards = [];

    // where floating texts appear
    public Vector3 topOffset = new(0, 2.5f, 0);
    public Vector3 leftOffset = new(-1.8f, -1.5f, 0);
    public Vector3 rightOffset = new(1.8f, -1.5f, 0);

    /// <summary>The largest extents that <see cref="checkSize"/> has seen.</summary>
    public float sizeX;
    public float sizeZ;

    // only scripts use these fields
    public LuaTableRef? luaCtrl;
    public int gridPosX;
    public int gridPosY;
    public uint hp;
    public float Random_x_min = -0.5f;
    public float Random_x_max = 0.2f;
    public float Random_y_min = -0.5f;
    public float Random_y_max = 0.2f;

    internal BloodItem? bloodTransform;
    t_BattleUnit_Client _unitInfo;
    RoleMoveHelper moveHelper;
    Camera? uiCamera;
    bool showHbar;
    bool disposed;
    bool isHeld;

    public t_BattleUnit_Client unitInfo
    {
        get => _unitInfo;
        set
        {
            _unitInfo = value;
            Cards = [.. (value.soldiers ?? []).Select(record => new SoliderCard(this, record))];
        }
    }

    /// <summary>The position of the formation as a whole, for its bar, texts, drops and effects. The setter moves no soldier.</summary>
    public Vector3 Position { get; set; }

    /// <summary>The home point: a soldier's position is this point plus its slot's offset.</summary>
    public Vector3 curGridPos { get; set; }

    /// <summary>The getter returns an all-zero quaternion, whatever was set.</summary>
    public Quaternion Rotation
    {
        get => default;
        set => Transform.Rotation = value;
    }

    public Vector3 Scale
    {
        get => Transform.LocalScale;
        set => Transform.LocalScale = value;
    }

    public battleSide roleType { get; set; }
    public int originalDir { get; set; }
    public Vector3 popTextPosition => Position + topOffset + (roleType == battleSide.ENEMY ? rightOffset : leftOffset);
    public float gap => Math.Max(sizeX, sizeZ);
    public BindPoint? bp => null;

    public float AnimatorSpeed
    {
        get => throw new NotImplementedException("a formation has no animator of its own");
        set => throw new NotImplementedException("a formation has no animator of its own");
    }

    /// <summary>Sets the formation up and requests its models; "soldier_load_end" may come before the call returns.</summary>
    public void initSolider(t_BattleUnit_Client _unitInfo)
    {
        unitInfo = _unitInfo;
        originalPos = _unitInfo.StartPosition;
        TakeStartState();
        _unitInfo.ctrl?.Set("unit", this);
        initPos();
        ReleaseRole();
    }

    /// <summary>All soldiers come back to their first slots, and the hit points are read from the script table again.</summary>
    public void Reset()
    {
        if (disposed)
            return;
        moveHelper.Stop();
        TakeStartState();
        Soldiers.AddRange(_RemoveSoldiers);
        _RemoveSoldiers.Clear();
        foreach (var soldier in Soldiers)
            soldier.Reset();
        initPos();
        ReleaseRole();
        ShowHbar(true);
        UpdateHBar(BloodItem.HP);
        UpdateHbarPos();
    }

    /// <summary>Gives the live soldiers and the arrows back. The fallen soldiers go with the formation's object.</summary>
    public void Dispose()
    {
        disposed = true;
        ShowHbar(false);
        SoldierCtrl[] live = [.. Soldiers];
        Soldiers.Clear();
        foreach (var soldier in live)
        {
            Vacate(OwnSlots, soldier);
            soldier.OnDespawn();
        }
        GiveBackArrows();
        EndLoading(); // report the end of loading, or the scene would wait for the remaining models
    }

    public bool PlayAnimation(int eStatus)
    {
        foreach (var soldier in Soldiers)
            soldier.play(eStatus);
        return true;
    }

    /// <summary>Does nothing: the time scale carries the battle's speed.</summary>
    public void SetAnimationSpeed(float speed) { }

    public void ToGray(bool isTure)
    {
        foreach (var soldier in Soldiers)
            soldier.ToGray(isTure);
    }

    /// <summary>Returns the position that cameras and effects aim at: always the formation's own, despite the name.</summary>
    public Vector3 GetRandomSoliderPos() => Position;

    public float LocalPositionX() => curGridPos.X;

    public void SetLocalPositionX(float _x) => Transform.LocalPosition = Transform.LocalPosition with { X = _x };

    public void checkSize(GameObject model)
    {
        foreach (var renderer in model.GetComponentsInChildren<Renderer>())
        {
            sizeX = Math.Max(sizeX, renderer.Bounds.Extents.X);
            sizeZ = Math.Max(sizeZ, renderer.Bounds.Extents.Z);
        }
    }

    /// <summary>Creates the head bar, which stays hidden until <see cref="ShowHbar"/> asks for it.</summary>
    public void CreateHbar()
    {
        HeadWidgets.Destroy(Bar);
        bloodTransform = HeadWidgets
            .Create(unitInfo.sid == 2 ? "SoliderBloodItem2" : "SoliderBloodItem")
            ?.GameObject.GetComponent<BloodItem>();
        UpdateHBar(BloodItem.HP);
        ShowHbar(showHbar);
    }

    /// <summary>
    /// Shows or hides the head bar. Works before the bar is made too: with pooled models, a battle's first stage begins that early.
    /// </summary>
    public void ShowHbar(bool show)
    {
        showHbar = show && !disposed;
        HeadWidgets.Show(Bar, showHbar);
    }

    /// <param name="type">1 for the hit points. The label shows the head count.</param>
    public void UpdateHBar(int type)
    {
        if (bloodTransform == null)
            return;
        float fraction = type == BloodItem.HP && unitInfo.hpMax > 0 ? (float)unitInfo.hp / unitInfo.hpMax : 0;
        bloodTransform.UpdateValue(fraction, type, CurCnt.ToString());
    }

    public void UpdateHbarPos() => HeadWidgets.Place(Bar, Position + BarOffset, uiCamera);

    // these methods need a single figure, so a formation ignores them
    public void LookAt(Vector3 dir) { }

    public void restLookAt() { }

    public Transform? showPos(string name) => null;

    public GameObject?[]? getOtherWeapon(string name) => null;

    public void SetSkillAction(int action) { }

    public void OnTriggerAnim() { }

    // scripts may call the next three methods, which do nothing
    public void LoadSoldier() { }

    public void OnSkillPrepare() { }

    public void hitEnd() { }

    /// <summary>Stops soldiers and arrows where they are, or lets them go on.</summary>
    internal void Hold(bool hold)
    {
        isHeld = hold;
        moveHelper.OnPause(hold, CombatTime.animTime);
        foreach (var soldier in Soldiers.Concat(_RemoveSoldiers))
            soldier.Hold(hold);
    }

    protected override void OnCreated() =>
        moveHelper = new RoleMoveHelper(this) { showPose = state => Soldiers.ForEach(soldier => soldier.PlayOnTheWay(state)) };

    protected override void OnStart()
    {
        uiCamera = GameObjectUtil.getUiCamera();
        CreateHbar();
    }

    protected override void OnUpdate()
    {
        if (isHeld)
            return;
        for (int i = 0; i < Soldiers.Count; i++)
            Soldiers[i].SoliderUpdate();
        Trajectory.UpdateAll(Tras);
        moveHelper.Update(CombatTime.animTime);
    }

    protected override void OnLateUpdate() => UpdateHbarPos();

    protected override void OnDestroyed()
    {
        HeadWidgets.Destroy(Bar);
        Held.Replace(ref luaCtrl, null);
    }

    Transform? Bar => bloodTransform != null ? bloodTransform.Transform : null;

    void TakeStartState()
    {
        Cnt = CurCnt = unitInfo.soliderNum;
        attackEndCnt = 0;
        Transform.LocalPosition = Vector3.Zero;
        Position = curGridPos = originalPos;
    }
}
