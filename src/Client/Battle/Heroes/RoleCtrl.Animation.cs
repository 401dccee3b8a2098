namespace kq;

// The animator: states by named parameters, and what its relays and clip events report.
public partial class RoleCtrl
{
    /// <summary>A skill that was asked of a hidden model is played at the start if it is younger than this many seconds.</summary>
    const float DELAYED_SKILL_SECONDS = 0.1f;

    /// <summary>How far into its state an animator is put that begins anew: a body lies, and all others are in the midst of it.</summary>
    const float LYING_SECONDS = 5;
    const float SETTLED_SECONDS = 1;

    static readonly int Interrupt = Animator.StringToHash("interrupt");
    static readonly int SuperSkill = Animator.StringToHash("superskill");

    /// <summary>True while a stage of a skill runs.</summary>
    public bool isSkilling;

    // the numbers of the clips that ATTACK, SKILL and WALK play; 0 means no clip, or for WALK the plain walk
    public int logicAttackIndex;
    public int logicSkillIndex;
    public int logicRunIndex;

    /// <summary>The time at which the skill animation is due to end; 0 without one.</summary>
    public float m_fAnimEndTime;

    /// <summary>The state that <see cref="CanPlayAnimation"/> compares with.</summary>
    public int m_eTargetAnimaState = eRoleAnimaState.IDLE;

    readonly List<int> runSkillEffectList = [];
    string[]? runSkillEffectArray;
    Animator? animator;
    FigureAnimator? figure;

    Blow Blow => parent.blow;

    /// <summary>The state that the relays last reported.</summary>
    public int m_eCurAnimaState { get; private set; } = eRoleAnimaState.IDLE;

    /// <summary>
    /// Clears the parameters of all states, which leads to idle, and sets those of the one asked for. A body on the ground ignores the order;
    /// a hero that stands still obeys when it goes on. A skill that is replaced before it has begun is reported as over, unless another skill
    /// replaces it: the scripts then wait for that one.
    /// </summary>
    /// <param name="eState">One of <see cref="eRoleAnimaState"/>.</param>
    public void play(int eState, SkillConfig? skillCfg = null)
    {
        if (!parent.stance.Accept(eState) || figure == null)
            return;
        if (eState == eRoleAnimaState.IDLE)
            eState = parent.motion.Pose;
        bool replacesBlow = animator!.IsActive && Blow.Order(StartsSkill(eState));
        figure.Play(eState, animator => SetParameters(animator, eState));
        if (replacesBlow)
            Blow.ReportOver(); // called last, because the script may answer with the next order
    }

    /// <summary>
    /// Shows what a motion asks for. A blow that has not begun still falls: the hero strikes on its way, and walks on afterwards. Whether a
    /// walk breaks off a blow that has begun is up to the model's animator.
    /// </summary>
    internal void PlayOnTheWay(int eState)
    {
        bool arrives = eState == eRoleAnimaState.IDLE && !parent.moveHelper.running;
        if (arrives && parent.stance.Pose is (eRoleAnimaState.WIN or eRoleAnimaState.STUN))
            return; // ordered since the hero set out: the end of a walk ends a walk's pose only
        if (Blow.IsDue)
            parent.stance.Accept(eState);
        else
            play(eState);
    }

    public bool PlayAnimation(int eStatus, SkillConfig? skillCfg = null)
    {
        play(eStatus, skillCfg);
        return true;
    }

    public void StopAnimation(int eStatus)
    {
        parent.stance.EndPose(eStatus);
        figure?.End(eStatus, animator => BreakOff(animator, eStatus));
    }

    /// <summary>Stops the animation until the hero's next order, or lets it go on if nothing else holds the hero.</summary>
    public void PauseAnimation(bool bIs) => parent.stance.Stop(bIs);

    /// <summary>Does nothing: the time scale carries the battle's speed.</summary>
    public void SetAnimationSpeed(float speed) { }

    public void SetAnimInt(int id, int value) => figure?.Order(animator => animator.SetInt(id, value));

    public void SetAnimFloat(int id, float value) => figure?.Order(animator => animator.SetFloat(id, value));

    public void SetAnimBool(int id, bool value) => figure?.Order(animator => animator.SetBool(id, value));

    public void SetAnimTrigger(int id) => figure?.Order(animator => animator.SetTrigger(id));

    /// <summary>Goes to the idle state at once, even out of a skill.</summary>
    public void OnFoucePlayIdleAnim()
    {
        play(eRoleAnimaState.IDLE);
        SetAnimTrigger(Interrupt);
    }

    /// <summary>
    /// Returns whether the state may replace the target state. A higher number wins; besides, a skill gives way to a walk and to another
    /// skill, and death to a skill and to idle.
    /// </summary>
    public bool CanPlayAnimation(int eStatus) =>
        (m_eTargetAnimaState, eStatus) switch
        {
            (eRoleAnimaState.SKILL, eRoleAnimaState.WALK or eRoleAnimaState.SKILL) => true,
            (eRoleAnimaState.DIE, eRoleAnimaState.IDLE or eRoleAnimaState.SKILL) => true,
            _ => eStatus > m_eTargetAnimaState,
        };

    public bool AnimaLevelCompare(int eStatus) => CanPlayAnimation(eStatus);

    // skills

    /// <summary>Plays the attack or skill clip that the show row names.</summary>
    /// <param name="_skillactid">The action id under which the clip's hit moments are reported.</param>
    public void ReleaseSkill(uint stage, SkillShowConfig showCfg, Vector3 dir, float fTime, SkillConfig? skillCfg, int _skillactid)
    {
        EndStraightMove();
        bool isShown = animator is not { IsActive: false };
        bool isComing = !isShown && !widgetsMade && !parent.isHidden;
        Blow.Ask(new PendingReleaseSkill(stage, showCfg, dir, fTime, skillCfg, Time.Now, _skillactid), isSeen: !isComing);
        if (!isShown)
        {
            if (!isComing)
                Blow.ReportOver(); // who is no new hero about to be shown may stay hidden for good
            return;
        }
        if (showCfg.skilltype == 1)
        {
            logicAttackIndex = showCfg.actidx;
            play(eRoleAnimaState.ATTACK);
        }
        else if (showCfg.skilltype is 2 or 3)
        {
            logicSkillIndex = showCfg.actidx;
            play(eRoleAnimaState.SKILL);
        }
        m_fAnimEndTime = EndTime(fTime);
    }

    public bool ReleaseSkill(int index, float fTime)
    {
        logicSkillIndex = index;
        play(eRoleAnimaState.SKILL);
        m_fAnimEndTime = EndTime(fTime);
        EndStraightMove();
        return true;
    }

    /// <summary>Makes the next walk the run of a skill, with that skill's clip and effects.</summary>
    public void ReleaseRunSkill(int _skillId)
    {
        if (ConfigAsset.Instance.GetById<SkillShowConfig>(_skillId) is not { } show)
            return;
        logicRunIndex = show.skillrunaction;
        runSkillEffectArray = show.skillruneffect;
    }

    public void InterruptSkill()
    {
        SetAnimTrigger(Interrupt);
        isSkilling = false;
        m_fAnimEndTime = 0;
        logicAttackIndex = logicSkillIndex = 0;
        parent.OnSkillStageInterrupt();
    }

    public void OnSkillStageStart() => isSkilling = true;

    public void OnSkillStageInterrupt() => isSkilling = false;

    public void OnSkillStageEnd() => isSkilling = false;

    [Callable]
    public void PlaySuperSkill() => SetAnimTrigger(SuperSkill);

    /// <summary>Plays the attack every three seconds, without a target, as long as the controller lives.</summary>
    public void showAttick()
    {
        CancelInvoke(nameof(showAttick1));
        InvokeRepeating(nameof(showAttick1), 0.5f, 3);
    }

    [Callable]
    public void showAttick1()
    {
        if (parent.stance.IsStill)
            return; // the attack that was stopped goes on later
        logicAttackIndex = 1;
        play(eRoleAnimaState.ATTACK);
    }

    /// <summary>The hit moment of an attack clip.</summary>
    [Callable]
    public void onAttack(int Aindex) => ReportHitMoment(Aindex);

    /// <summary>The hit moment of a skill clip.</summary>
    [Callable]
    public void onSkill(int Sindex) => ReportHitMoment(Sindex);

    static float EndTime(float seconds) => seconds > 0 ? Time.Now + seconds : 0;

    bool StartsSkill(int eState) =>
        (eState == eRoleAnimaState.SKILL && logicSkillIndex != 0) || (eState == eRoleAnimaState.ATTACK && logicAttackIndex != 0);

    /// <summary>Sets what a state needs besides its flag.</summary>
    void SetParameters(Animator animator, int eState)
    {
        animator.ResetTrigger("tattack"); // a blow that has not begun gives way, and must not begin afterwards
        animator.ResetTrigger("tskill");
        switch (eState)
        {
            case eRoleAnimaState.HURT:
                animator.Play("fightidle");
                animator.SetTrigger("thurt");
                animator.SetBool("walk", Pose == eRoleAnimaState.WALK); // whoever is hit on the way walks on
                break;
            case eRoleAnimaState.WALK:
                animator.SetInt("skill", logicRunIndex);
                break;
            case eRoleAnimaState.SKILL when logicSkillIndex != 0:
                animator.SetTrigger("tskill");
                animator.SetInt("skill", logicSkillIndex);
                LoggerHelper.Debug($"play skill unit:{uinfo.unitID},index:{logicSkillIndex}");
                break;
            case eRoleAnimaState.DIE:
                animator.ResetTrigger("thurt");
                break;
            case eRoleAnimaState.ATTACK when logicAttackIndex != 0:
                animator.SetInt("attack", logicAttackIndex);
                animator.SetTrigger("tattack");
                break;
            case eRoleAnimaState.JUMP:
                animator.SetTrigger("jump");
                break;
        }
        Blow.Follow(animator);
    }

    /// <summary>Breaks off the clip of a hit or a skill, which have no flag of their own.</summary>
    void BreakOff(Animator animator, int eStatus)
    {
        switch (eStatus)
        {
            case eRoleAnimaState.HURT:
                animator.SetBool("break", true);
                animator.SetBool("hurt", false);
                break;
            case eRoleAnimaState.SKILL:
                animator.SetBool("break", true);
                animator.SetInt("skill", 0);
                animator.SetBool("doskill", false);
                Blow.Follow(animator);
                break;
        }
    }

    /// <summary>Reports a hit moment to the scripts. Only skills that strike several times tell their hit moments apart.</summary>
    void ReportHitMoment(int index)
    {
        if (despawned || Blow.Current is not { skillCfg: { } skill } struck)
            return;
        bool counted = skill.casttype is [6 or 8, ..];
        Messenger.Broadcast(SkillEvent.TO_SKILL_DATA, struck.skillactid, counted, counted ? index : 0);
    }

    /// <summary>Plays a skill that was asked for before the model was there or shown, unless that is too long ago.</summary>
    internal void TakeUpSkill(float seconds)
    {
        if (Blow.TakeUp(seconds) is { } skill)
            ReleaseSkill(skill.stage, skill.showCfg, skill.dir, skill.fAnimaLiveTime, skill.skillCfg, skill.skillactid);
    }

    /// <summary>Lets the model stand still or go on, as the hero's stance says.</summary>
    internal void FollowStance()
    {
        bool paused = parent.stance.IsPaused;
        figure?.Hold(parent.stance.IsStill);
        if (paused)
            Tween.PauseAll(Transform);
        else if (tweensPaused)
            Tween.PlayAll(Transform);
        tweensPaused = paused;
    }

    /// <summary>Brings an animator that has begun anew into the hero's pose: that of a new model, or of one that was hidden.</summary>
    void TakeUpPose()
    {
        FollowStance();
        int pose = Pose;
        if (pose == eRoleAnimaState.IDLE)
            animator?.Skip(0); // enters the idle state now: its entry clears parameters, and would swallow a stun that is ordered at once
        else
            figure?.TakeUp(pose, animator => SetParameters(animator, pose), pose == eRoleAnimaState.DIE ? LYING_SECONDS : SETTLED_SECONDS);
    }

    /// <summary>What the hero shows between its blows.</summary>
    int Pose => parent.stance.Pose == eRoleAnimaState.IDLE ? parent.motion.Pose : parent.stance.Pose;

    /// <summary>Lets a hero walk whose skill should have come first, but has no clip.</summary>
    void WalkInPlaceOfSkill()
    {
        if (Blow.IsLost && Pose == eRoleAnimaState.WALK)
            play(eRoleAnimaState.WALK);
    }

    // relays

    void BindAnimator()
    {
        animator = GetComponent<Animator>();
        figure = animator == null ? null : new FigureAnimator(animator);
        if (animator == null)
            return;
        List<StateRelay> relays = [];
        animator.GetBehaviours(relays);
        foreach (var relay in relays)
        {
            switch (relay)
            {
                case IdleBehaviour idle:
                    idle.stateEnter -= OnIdleEnter;
                    idle.stateEnter += OnIdleEnter; // beside the rig's own
                    break;
                case HurtBehaviour hurt:
                    hurt.stateEnter = () => m_eCurAnimaState = eRoleAnimaState.HURT;
                    break;
                case StunBehaviour stun:
                    stun.stateEnter = () => m_eCurAnimaState = eRoleAnimaState.STUN;
                    break;
                case WalkBehaviour walk:
                    walk.stateEnter = () => m_eCurAnimaState = eRoleAnimaState.WALK;
                    break;
                case RunSkillBehaviour run:
                    run.stateEnter = OnRunSkillEnter;
                    run.stateExit = OnRunSkillExit;
                    break;
                case SkillBehaviour1 or SkillBehaviour2 or SkillBehaviour3 or SkillBehaviour4 or SkillBehaviour5 or SkillBehaviour6:
                    var skill = (StateInfoRelay)relay;
                    skill.stateEnter = OnSkillStateEnter;
                    skill.stateExit = OnSkillStateExit;
                    break;
            }
        }
    }

    /// <summary>Gives a skill or a run back its clip, which the idle state has cleared: it was ordered during a blow or a hit.</summary>
    void OnIdleEnter()
    {
        if (animator!.GetBool("tskill"))
            animator.SetInt("skill", logicSkillIndex);
        else if (Pose == eRoleAnimaState.WALK)
            animator.SetInt("skill", logicRunIndex);
    }

    /// <summary>
    /// Notes the skill state and switches culling off: the scripts wait for the clip's events, so the clip must play outside the view too.
    /// </summary>
    void OnSkillStateEnter(AnimatorStateInfo state)
    {
        m_eCurAnimaState = eRoleAnimaState.SKILL;
        Blow.Begin();
        animator!.Culling = AnimatorCulling.AlwaysAnimate;
    }

    void OnSkillStateExit(AnimatorStateInfo state)
    {
        animator!.Culling = AnimatorCulling.CullTransforms;
        if (Blow.IsLast)
            figure!.Order(animator => animator.SetBool("walk", Pose == eRoleAnimaState.WALK)); // whoever strikes on the way walks on
        Blow.End();
    }

    void OnRunSkillEnter()
    {
        m_eCurAnimaState = eRoleAnimaState.WALK;
        foreach (string id in runSkillEffectArray ?? [])
            if (ConfigAsset.Instance.GetById<EffectConfig>(id) != null)
                runSkillEffectList.Add(EffectManager.GetInst().CreateEffect2(id, parent, ownID: uinfo.unitID, layer: GameObject.Layer));
    }

    void OnRunSkillExit()
    {
        logicRunIndex = 0;
        runSkillEffectArray = null;
        Role.RemoveEffects(runSkillEffectList);
    }
}
