using kq.battlescene;
using kq.model;
using kq.res;
using kq.skill.SkillAnimaShow;

namespace kq;

/// <summary>
/// Drives one model of a hero: its animator, its looks, its moves and the widgets over its head. <see cref="Role.SetBody"/> adds the
/// controller, which ends when the model is given back. Main thread only.
/// </summary>
[LuaHandle]
public partial class RoleCtrl : Component
{
    /// <summary>The category of heroes that nothing throws into the air.</summary>
    const int GROUNDED = 5;

    /// <summary>True while the controller is paused: no update runs, and the head bar stands still.</summary>
    public bool m_bPauseCtrl => parent.stance.IsHalted;

    /// <summary>True while the hero is thrown into the air: its animator stands until the next order.</summary>
    public bool m_bFly => parent.stance.IsStopped;

    TweenHandle? curTween;
    bool tweensPaused;
    SkillAnim? skillAnim;
    bool despawned;

    public Role parent { get; private set; }
    public t_BattleUnit_Client uinfo => parent.unitInfo;
    public BindPoint? binds { get; private set; }

    /// <summary>The scale of the model when it was put on.</summary>
    public float heroInitScaleNum { get; private set; } = 1;
    public RoleRender roleRender => field ??= new RoleRender(Transform, parent.cfg);

    /// <summary>True when the hero stands in the front row of its side.</summary>
    public bool front => uinfo.gridPos.x == (parent.roleType == battleSide.SELF ? -1 : 0);

    public void SetParent(Role role)
    {
        parent = role;
        binds = GetComponent<BindPoint>();
        heroInitScaleNum = Transform.LocalScale.X;
        _ = roleRender; // created now, on the bare model: a RoleRender collects the active meshes, and those of effects are not the hero's
        if (uinfo.isSoldier)
            roleRender.SetTeamColor(uinfo.sid == 1 ? new Color(1, 0, 0) : new Color(0, 0, 1));
        TakeUpPose();
    }

    public void OnPause() => parent.OnPause(true);

    /// <summary>Ends the pause. The animator of a hero that flies or is frozen stays paused.</summary>
    public void OnContinue() => parent.OnPause(false);

    public bool CanContinueAnima() => !m_bFly && CanPlayBeatedAnimation();

    public bool CanPlayBeatedAnimation() => parent.GetBody() != null && !HasBuffMechanic(BuffMecType.BUFFMEC_ICEBOUND);

    public bool HasBuffMechanic(BuffMecType mechanic) => parent.HasBuffMechanic(mechanic);

    public void SetRoleState(RoleState state) => parent.SetRoleState(state);

    /// <summary>
    /// Plays the hurt state, whatever bone is hit. A hero that strikes itself only flashes: its blow would be broken off, and with it the hit
    /// moment that the scripts wait for. One that is dead or whose animator is paused shows no reaction.
    /// </summary>
    public void ShowHit(string target, Vector3 dir, float hitForce)
    {
        if (parent.stance.IsStill || parent.isDead)
            return;
        if (Blow.IsUnderWay)
            roleRender.PlayHurt();
        else
            play(eRoleAnimaState.HURT);
    }

    /// <summary>
    /// Plays an authored motion that pushes the hero away from <paramref name="src"/>, or backwards when that is null. Whoever is knocked off
    /// the field flies on.
    /// </summary>
    public void DoHitAnim(Role? src, string animName, float duration, float dist, float height)
    {
        if (parent.isOffField)
            return;
        if (AssetLoader2.Instance?.LoadAssetSync("skillanims.vaskel", animName, typeof(SkillAnimData)) is not SkillAnimData data)
            return;
        skillAnim ??= GameObject.AddComponent<SkillAnim>();
        parent.motion.Begin(new Throw(parent, skillAnim, Start));

        void Start()
        {
            skillAnim.data = data;
            skillAnim.yMult = height;
            skillAnim.zMult = dist;
            skillAnim.rot = Rotations.Look(src != null ? Ground.Direction(src.Position, parent.Position) : -Transform.Forward);
            skillAnim.StartAnim(duration);
        }
    }

    /// <summary>Stops the hero where it is, until its next order or <see cref="StopAt"/>. A throw comes down by itself.</summary>
    /// <param name="fFlyTime">The seconds of the way up: half of the time that the hero is in the air.</param>
    public void Fly(float fFlyTime, float speed)
    {
        if (parent.cfg.tp == GROUNDED || !CanPlayBeatedAnimation())
            return;
        if (!parent.motion.Is<Throw>())
            parent.motion.Begin(new KnockUp(2 * fFlyTime));
        PauseAnimation(true);
    }

    /// <param name="bOriginal">True scales back to <see cref="heroInitScaleNum"/>, whatever the scale given.</param>
    public void OnRoleTweenScale(float tm, float scale, bool bOriginal) =>
        SetTween(Tween.Scale(Transform, bOriginal ? heroInitScaleNum : scale, tm).Unscaled());

    /// <summary>Plays a tween in place of the former one, which stops where it is. In a pause the tween waits.</summary>
    public void SetTween(TweenHandle? t)
    {
        curTween?.Kill();
        curTween = t;
        if (parent.stance.IsPaused)
            t?.Pause();
        else
            t?.Play();
    }

    /// <summary>Plays a hop and a bouncing fall.</summary>
    [Callable]
    public void dizzinessAction() =>
        Tween
            .MoveY(Transform, 1.7f, 0.2f)
            .Ease(Ease.OutCubic)
            .Unscaled()
            .OnComplete(() => Tween.MoveY(Transform, 0, 0.5f).Ease(Ease.OutBounce).Unscaled());

    [Callable]
    public void ShowWin()
    {
        StopMove();
        play(eRoleAnimaState.WIN);
        ShowHbar(false);
    }

    [Callable]
    public void lookAtRight() => LookAt(new Vector3(1.9f, 0, 0));

    [Callable]
    public void lookAtLeft() => LookAt(new Vector3(-1.9f, 0, 0));

    [Callable]
    public void Beated() => roleRender.PlayHurt();

    [Callable]
    public void setColor(Color co)
    {
        foreach (var renderer in GetComponentsInChildren<Renderer>())
            renderer.Material?.Color = co;
    }

    public void StartBurnEffect(float maxTime) => roleRender.StartBurnEffect(maxTime);

    public void EndBurnEffect() => roleRender.RevertShader();

    [Callable]
    public void printpos() => LoggerHelper.Debug($"{Transform.Position}");

    public void Dispose() => OnDespawn();

    /// <summary>
    /// Clears this hero's state and effects off the model as it goes back to the pool, which may hand it out again in the same frame.
    /// </summary>
    [Callable]
    public void OnDespawn()
    {
        if (despawned)
            return;
        despawned = true;
        EndAi();
        Role.RemoveEffects(runSkillEffectList);
        figure?.Release();
        animator?.ClearRelays(this);
        SetTween(null);
        parent.RemoveTagEffect();
        EndBurnEffect();
        parent.OnControllerGone(this);
        Destroy(skillAnim);
        Destroy(this);
    }

    /// <summary>Takes over the widgets from the controller of the hero's former model.</summary>
    internal void TakeOver(RoleCtrl former)
    {
        if (former.widgetsMade)
            CreateWidgets();
    }

    /// <summary>Shows what has become of the hero.</summary>
    internal void ShowRoleState()
    {
        switch (parent.m_eRoleState)
        {
            case RoleState.ALIVE:
                CancelInvoke(nameof(heid));
                play(eRoleAnimaState.IDLE);
                ShowHbar(parent.headBar.Shown);
                setHeadBuffIconShow(true);
                break;
            case RoleState.FLY:
                parent.RemoveTagEffect();
                HideSignsOfLife();
                Blow.CutShort(); // called last, because the script may answer with the next order
                break;
            case RoleState.DIE:
                EndAi();
                HideSignsOfLife();
                play(eRoleAnimaState.DIE);
                break;
        }
    }

    protected override void OnEnabled()
    {
        if (despawned)
            return;
        BindAnimator();
        if (parent is null)
            return; // the component is just being added
        TakeUpPose();
        if (widgetsMade)
            ShowStandingWidgets();
        if (startMoveToPos)
            statAI(); // hiding the hero has ended its tasks
    }

    protected override void OnDisabled()
    {
        HideWidgets();
        if (!despawned && !GameObject.ActiveInHierarchy)
            Blow.CutShort();
    }

    protected override void OnStart()
    {
        CreateWidgets();
        TakeUpSkill(DELAYED_SKILL_SECONDS);
    }

    protected override void OnUpdate()
    {
        WalkInPlaceOfSkill();
        parent.motion.Update();
        if (despawned || m_bPauseCtrl) // the end of a motion may reach the scripts, which may give the model back
            return;
        Trajectory.UpdateAll(missiles);
        UpdateSkillName();
        roleRender.Update();
    }

    protected override void OnLateUpdate()
    {
        if (binds != null)
            FollowHead();
    }

    protected override void OnDestroyed() => DestroyWidgets();

    void HideSignsOfLife()
    {
        ShowWidget(bloodTransform?.Transform, false); // the bar comes back with the hero
        breakSuperSkillbar();
        HideBuffs();
        EffectManager.GetInst().RemoveEffect(circleEffectID);
        circleEffectID = EffectManager.INVALID_EFFECT_ID;
    }
}
