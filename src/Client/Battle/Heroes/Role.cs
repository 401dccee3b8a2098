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
    internal RoleState m_eRoleState => stance.State;
    internal readonly HeroStance stance;
    internal readonly HeroMotion motion;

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

    /// <summary>The seconds until the scene drops the hero, dead or alive; null while nobody has asked for that.</summary>
    float? removalIn;

    /// <summary>True while a dead hero's countdown runs: its body is about to go.</summary>
    internal bool IsLeaving => isDead && destroyAction2 != null;

    /// <summary>True while the hero waits for its birth, its removal or the end of its body, or has to set out on a walk.</summary>
    internal bool IsWaiting =>
        destroyAction2 != null || birthIn != null || removalIn != null || (walkData != null && ctrl != null) || MovesUnseen;

    /// <summary>True while the hero is on its way without a model that would move it every frame.</summary>
    bool MovesUnseen => motion.IsUnderWay && ctrl is not { IsActive: true };

    // the placement while there is no model
    Vector3 curPos;
    Vector3 curScale;
    Quaternion curDir = Quaternion.Identity;

    /// <summary>The facing before the last <see cref="LookAt"/>.</summary>
    Quaternion olddir = Quaternion.Identity;
    WalkData? walkData;

    /// <summary>True when the last move that the server has begun was a push or took the hero into the air.</summary>
    internal bool isPushed;

    /// <summary>True while the hero is to stay hidden, also with a model that is still on its way.</summary>
    internal bool isHidden;

    /// <summary>
    /// True for a hero that a unit list has named among the fallen, or that fell before its birth: its model stays hidden until the hero
    /// rises.
    /// </summary>
    internal bool isAway;

    /// <summary>True once the hero was knocked off the field, also when it has been declared dead since.</summary>
    internal bool isOffField;

    /// <summary>The place that the hero was given while it was off the field: it stands there when it returns.</summary>
    Vector3? placeOffField;

    public Role()
    {
        moveHelper = new RoleMoveHelper(this) { showPose = state => ctrl?.PlayOnTheWay(state) };
        motion = new HeroMotion(this);
        stance = new HeroStance(FollowStance);
        blow = new Blow(skill => CallScript("backToPos", skill?.skillCfg?.beforetm ?? 0)); // the hero may go back to its place
    }

    public virtual t_BattleUnit_Client unitInfo { get; set; } = new();
    public battleSide roleType { get; set; }
    public int originalDir { get; set; }

    /// <summary>True when the hero is dead, or knocked off the field.</summary>
    public bool isDead => stance.IsDead;

    /// <summary>The position in world space.</summary>
    public virtual Vector3 Position
    {
        get => placeOffField ?? body?.Position ?? curPos;
        set
        {
            if (isOffField)
            {
                placeOffField = value;
                return;
            }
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
    )
    {
        walkData = null;
        motion.Begin(new TimedMove(this, Start) { IsWalk = changedir, Arrived = _func });

        void Start()
        {
            var destination = new Vector3(x, Position.Y, y);
            moveHelper.StartMove(CombatTime.animTime, tp, tm, destination, changedir, height, resetDir, _delay, null, true);
        }
    }

    /// <summary>
    /// Walks to the ground point (x, y), unless the hero is dead. Without a model the walk starts when the model arrives, with the time that
    /// is left.
    /// </summary>
    public void WalkToPos(float x, float y, float tm)
    {
        if (stance.Lies)
            return;
        walkData = ctrl == null ? new WalkData(x, y, tm, Time.Now) : null;
        if (ctrl != null)
            MoveRole(RoleMoveHelper.EVEN, x, y, tm, true, 0, false, 0);
    }

    /// <summary>Called by the controller every frame. Returns true while the timed move runs.</summary>
    public bool UpdateMove() => moveHelper.Update(CombatTime.animTime);

    /// <summary>Stops the hero where it is. Whoever is thrown into the air comes down by itself.</summary>
    public void StopMove()
    {
        walkData = null;
        motion.Stop();
    }

    /// <summary>Looks along the direction; zero keeps the facing, and so does a body on the ground.</summary>
    public virtual void LookAt(Vector3 dir)
    {
        if (body != null)
            olddir = body.LocalRotation;
        if (dir != Vector3.Zero && !stance.Lies)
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
        if (ctrl == null)
            return;
        motion.End();
        isOffField = true;
        KnockOutFlight.Start(ctrl.Transform);
        ctrl.FollowStance(); // a flight that begins in a pause waits for its end
    }

    // pause, reset and update

    /// <summary>Halts this hero, or lets it go on whatever has halted it. A hero that is dead, in ice or in the air stays so.</summary>
    public void OnPause(bool pause) => stance.Set(pause ? Halt.Order : Halt.All, pause);

    /// <summary>Puts the hero back into the state and position of the battle's start, and lets it go on unless the battle is paused.</summary>
    public void Reset()
    {
        walkData = null;
        ReturnToField();
        motion.PlaceAt(originalPos);
        ResetDir(); // now, since the end of a motion may turn the hero
        curBuffIconList.Clear();
        unitInfo.hp = unitInfo.hpInit;
        unitInfo.anger = unitInfo.angerInit;
        stance.Set(Halt.All & ~Halt.Pause, false);
        ctrl?.RemoveAllBuffs();
        // the end of a buff may have brought another model, with another controller
        SetRoleState((RoleState)unitInfo.state);
        ctrl?.OnFoucePlayIdleAnim();
        ctrl?.ShowHbar(true);
        ctrl?.UpdateHBar(BloodItem.HP);
        ctrl?.UpdateHBar(BloodItem.ANGER);
        RemoveTagEffect();
    }

    /// <summary>
    /// Called by the scene every frame while the hero waits, since a hidden hero is born and leaves too. Birth and removal wait for the end of
    /// a pause, but not of a skill, which may summon heroes and take them away. The countdown after death stands with the hero.
    /// </summary>
    public void OnUpDate()
    {
        // a hero that is held sets out too, and walks when it is released: only the time that its model took is lost
        if (walkData is { } walk && ctrl != null)
            WalkToPos(walk.x, walk.y, walk.tm - (Time.Now - walk.startTm));
        if (MovesUnseen)
            motion.Update();
        if (!stance.IsPaused && HasPassed(ref birthIn))
            OnBorn();
        if (!stance.IsHalted)
            CountDownAfterDeath();
        if (!stance.IsPaused && HasPassed(ref removalIn))
            battleScene.DestoryRole(unitInfo.unitID);
    }

    /// <summary>Lets the scene drop the hero after a number of seconds; the earliest request counts.</summary>
    internal void RemoveAfter(float seconds) => removalIn = Math.Min(seconds, removalIn ?? seconds);

    void CountDownAfterDeath()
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
        isOffField = false;
        placeOffField = null;
        roleType = unit.Side;
        originalDir = unit.Facing;
        Position = originalPos = unit.StartPosition;
        ResetDir();
        stance.Enter(scene.HaltsOf(unit.unitID));
        isHidden = isAway = isPushed = false;
        m_mapBuffData.Clear();
        curBuffIconList.Clear();
        headBar = new HeadBarState();
        triggerPauseAnim = false;
        destroyAction1 = destroyAction2 = null;
        removalIn = null;
    }

    /// <summary>Lets the hero live, fall, or fly off the field. A model that comes later comes in that state.</summary>
    internal void SetRoleState(RoleState state)
    {
        bool wasDead = isDead;
        bool rises = wasDead && state == RoleState.ALIVE;
        if (rises)
            ReturnToField();
        stance.Become(state);
        if (isDead && !wasDead)
        {
            walkData = null;
            motion.Die();
        }
        ctrl?.ShowRoleState();
        if (rises)
        {
            ComeBack();
            ctrl?.OnFoucePlayIdleAnim(); // who was knocked off the field while striking does not strike on
            ctrl?.ShowActiveBuffs();
            ctrl?.FightAnew();
        }
        if (isDead)
            blow.GiveUp(); // who has not been shown yet strikes no more
    }

    /// <summary>Lets a hero that has just entered be dead, and hides it until it rises.</summary>
    internal void StayAway()
    {
        isAway = true;
        SetRoleState(RoleState.DIE);
    }

    /// <summary>Shows or hides the head bar, also that of a model that is still on its way.</summary>
    internal void ShowHbar(bool show)
    {
        headBar.Shown = show;
        ctrl?.ShowHbar(show);
    }

    internal void Show(bool shown)
    {
        isHidden = !shown;
        body?.GameObject.SetActive(shown);
    }

    internal void TakeRecord(t_BattleUnit_Client unit, cUnitConfig config)
    {
        if (unit != unitInfo)
            unitInfo.ReleaseScript();
        unitInfo = unit;
        cfg = config;
        name = "role_" + unit.unitID;
    }

    void ComeBack()
    {
        if (!isAway)
            return;
        isAway = false;
        body?.GameObject.SetActive(!isHidden);
    }

    /// <summary>Lets a hero that is off the field set out unseen, from where it would return.</summary>
    internal void SetOutOffField()
    {
        if (isOffField)
            placeOffField ??= originalPos;
    }

    /// <summary>Puts a hero that was knocked off the field back: where it has been placed since, or else where the battle began for it.</summary>
    void ReturnToField()
    {
        if (!isOffField)
            return;
        if (ctrl != null)
            KnockOutFlight.End(ctrl.Transform, ctrl.heroInitScaleNum);
        ResetDir();
        var place = placeOffField ?? originalPos;
        isOffField = false;
        placeOffField = null;
        Position = place;
    }

    /// <summary>Counts a delay down by this frame. Returns true once, at its end.</summary>
    static bool HasPassed(ref float? delay)
    {
        if (delay == null || (delay -= Time.Delta) > 0)
            return false;
        delay = null;
        return true;
    }

    void FollowStance()
    {
        motion.FollowStance();
        ctrl?.FollowStance();
    }

    /// <summary>A walk that was asked for before the model was there.</summary>
    readonly record struct WalkData(float x, float y, float tm, float startTm);
}
