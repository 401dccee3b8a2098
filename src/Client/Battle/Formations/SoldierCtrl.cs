using kq.battlescene;
using kq.model;

namespace kq;

/// <summary>
/// One soldier of a formation, as a component on its model. The component is destroyed when the model is given back, so a pooled model gets
/// a fresh one. This file holds life cycle, animation and anchors. Main thread only.
/// </summary>
[LuaHandle]
public partial class SoldierCtrl : Component, IUnitBase
{
    const string IDLE_STATE = "fightidle";
    const float ATTACK_SPEED = 1.5f;
    static readonly Color EnemyColor = new(0, 1, 1.1434977f);

    public SoldierbaseConfig cfg;

    /// <summary>The skill clip of the SKILL state; 0 plays none.</summary>
    public int logicSkillIndex;

    /// <summary>The state that <see cref="PlayerAttack"/> plays.</summary>
    public int _curStatus;

    /// <summary>Called at the hit moment of the attack clip.</summary>
    public Action? AttackPos;

    /// <summary>Called when an arrow is shot, with the world position that the arrow starts from.</summary>
    public Action<Vector3>? attactBilletEnd;

    /// <summary>Called when the soldier has struck and is not to strike again. One that falls or is reset meanwhile does not count.</summary>
    public Action? AttackEnd;

    readonly List<GameObject> weapons = [];
    SoldierUnit _parent;
    FigureAnimator? figure;
    bool givenBack;

    /// <summary>True from the order to strike until the attack clip begins, which no motion may keep from it.</summary>
    bool isToStrike;

    /// <summary>True while the attack clip plays, also when the soldier is to strike again.</summary>
    bool isStriking;

    /// <summary>True when the next entry into the idle state jumps to a random point of the clip.</summary>
    bool jumpsNext;

    /// <summary>True when the idle state was left since the last jump to a random point of its clip.</summary>
    bool hasLeftIdle;

    /// <summary>The soldier's formation. The setter applies the colour of the formation's side.</summary>
    public SoldierUnit parent
    {
        get => _parent;
        set
        {
            _parent = value;
            SetSide(value.unitInfo.sid);
        }
    }

    public RoleRender roleRender => field ??= new RoleRender(Transform);
    public BindPoint? bp { get; private set; }

    public t_BattleUnit_Client unitInfo
    {
        get => parent.unitInfo;
        set { }
    }

    /// <summary>
    /// The soldier's position. Once the model is given back it may have another owner: the getter then returns zero and the setter does
    /// nothing.
    /// </summary>
    public Vector3 Position
    {
        get => IsGone ? Vector3.Zero : Transform.LocalPosition;
        set
        {
            if (!IsGone)
                Transform.LocalPosition = value;
        }
    }

    /// <summary>The rotation at rest. The setter does not turn the model.</summary>
    public Quaternion Rotation { get; set; }

    public Vector3 Scale
    {
        get => Transform.LocalScale;
        set => Transform.LocalScale = value;
    }

    public battleSide roleType
    {
        get => throw AskTheFormation();
        set => throw AskTheFormation();
    }

    public int originalDir
    {
        get => throw AskTheFormation();
        set => throw AskTheFormation();
    }

    public float AnimatorSpeed
    {
        get => throw AskTheFormation();
        set => throw AskTheFormation();
    }

    /// <summary>Plays a state: at once, or in a pause when the soldier goes on. A soldier who falls plays nothing else.</summary>
    /// <param name="eState">One of <see cref="eRoleAnimaState"/>.</param>
    public void play(int eState, SkillConfig? skillCfg = null)
    {
        if (figure == null || IsGone || !GameObject.ActiveInHierarchy || (isdie && eState != eRoleAnimaState.DIE))
            return;
        isToStrike = eState == eRoleAnimaState.ATTACK;
        figure.Play(eState, animator => SetParameters(animator, eState), eState == eRoleAnimaState.ATTACK ? ATTACK_SPEED : 1);
    }

    public bool PlayAnimation(int eStatus)
    {
        play(eStatus);
        return true;
    }

    /// <summary>Shows what a move asks for, unless the soldier is about to strike: that blow would be lost.</summary>
    internal void PlayOnTheWay(int eStatus)
    {
        if (!isToStrike)
            play(eStatus);
    }

    /// <summary>Does nothing: the time scale carries the battle's speed.</summary>
    public void SetAnimationSpeed(float speed) { }

    /// <summary>Applies the colour of a side. Side 1 wears the model's own colours.</summary>
    public void SetSide(uint sid)
    {
        if (sid == 1)
            roleRender.DisableTeamColor();
        else
            roleRender.SetTeamColor(EnemyColor);
    }

    public void ToGray(bool isTure) => roleRender.toGray(isTure);

    public void StartBurnEffect(float maxTime) => roleRender.StartBurnEffect(maxTime);

    public void EndBurnEffect() => roleRender.RevertShader();

    public void OnShow(bool _show) => GameObject.SetActive(_show);

    public void LoadWeaps() => bp?.LoadWeapsAndCallBack(parent.lvcfg.weapon, OnWeaponLoad);

    /// <summary>Returns the anchor for a bind text. The model itself stands in for a point or bone that the rig lacks.</summary>
    public Transform showPos(string name) => bp?.showPos(name) ?? Transform;

    public Transform GetBone(string name) => bp?.GetBone(name) ?? Transform;

    /// <summary>The attack clip's event for the hit moment.</summary>
    [Callable]
    public void onAttack(int _index) => AttackPos?.Invoke();

    /// <summary>The attack clip's event that shoots an arrow; the rig's launch points count from 1.</summary>
    [Callable]
    public void onBillet(int _index)
    {
        var point = bp?.BilletPos?.ElementAtOrDefault(_index - 1);
        attactBilletEnd?.Invoke(point != null ? point.Transform.Position : Transform.Position);
    }

    /// <summary>A task: after a random wait, restarts an undisturbed idle clip at a random point.</summary>
    public IEnumerator PlayDle()
    {
        yield return Wait.Seconds(RandomIdleTime());
        if (!hasLeftIdle && !jumpsNext)
            figure?.Order(animator => animator.CrossFade(IDLE_STATE, 0, RandomIdleTime()));
    }

    /// <summary>A task: plays <see cref="_curStatus"/> after a random wait.</summary>
    public IEnumerator PlayerAttack()
    {
        yield return Wait.Seconds(Rng.Range(0, 0.3f));
        play(_curStatus);
    }

    /// <summary>Makes the soldier alive, shown and idle again, without moving it.</summary>
    public void Reset()
    {
        if (IsGone)
            return;
        StopAllTasks();
        OnShow(true);
        isdie = isToStrike = isStriking = false;
        motion.Clear();
        play(eRoleAnimaState.IDLE);
        EndBurnEffect();
        EffectManager.GetInst().RemoveEffect(deathEffect);
    }

    public void Dispose() => OnDespawn();

    /// <summary>
    /// Gives the model back with all that it carries. The pool calls this method too, when somebody else gives the model back.
    /// </summary>
    [Callable]
    public void OnDespawn()
    {
        if (IsGone)
            return;
        givenBack = true;
        EndBurnEffect();
        weapons.ForEach(GameObjectUtil.DisposeGameObject);
        GameObjectUtil.DisposeGameObject(walkEffect);
        walkEffect = null;
        Destroy(this);
        GameObjectUtil.DisposeGameObject(GameObject);
    }

    // these methods are for a whole formation or a hero; a single soldier ignores them or throws
    public void AttackMoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay) =>
        throw AskTheFormation();

    public void WalkToPos(float x, float y, float tm) { }

    public void OnHpChange(uint newHp, uint newCnt) { }

    public void SetSkillAction(int action) { }

    public void OnTriggerAnim() { }

    public GameObject?[]? getOtherWeapon(string name) => null;

    public void DropOut(int _type, int num) { }

    protected override void OnCreated()
    {
        bp = GetComponent<BindPoint>();
        var animator = GetComponent<Animator>();
        figure = animator == null ? null : new FigureAnimator(animator);
        motion = new SoldierMotion(this);
        if (animator?.GetBehaviour<SkillBehaviour1>() is { } attack)
        {
            attack.stateEnter = _ => (isToStrike, isStriking) = (false, true);
            attack.stateExit = left =>
            {
                if (animator.CurrentState().NameHash != left.NameHash) // else the soldier strikes again at once
                    EndBlow();
            };
        }
        if (animator?.GetBehaviour<IdleBehaviour>() is { } idle)
        {
            idle.stateEnter = OnIdleEnter;
            idle.stateExit = OnIdleExit;
        }
    }

    protected override void OnUpdate()
    {
        if (!motion.IsHeld)
            roleRender.Update();
    }

    bool IsGone => givenBack || this == null;

    static NotImplementedException AskTheFormation() => new("not for a single soldier: ask its formation");

    static float RandomIdleTime() => Rng.Range(0.1f, 0.8f);

    /// <summary>Sets what a state needs besides its flag.</summary>
    void SetParameters(Animator animator, int eState)
    {
        switch (eState)
        {
            case eRoleAnimaState.HURT:
                animator.SetTrigger("thurt");
                break;
            case eRoleAnimaState.SKILL when logicSkillIndex != 0:
                animator.SetTrigger("tskill");
                animator.SetInt("skill", logicSkillIndex);
                break;
            case eRoleAnimaState.ATTACK:
                animator.SetInt("attack", 1);
                animator.SetTrigger("tattack");
                break;
        }
    }

    /// <summary>Takes a loaded weapon over, so that it flashes and dissolves with the soldier.</summary>
    void OnWeaponLoad(GameObject weapon)
    {
        weapon.SetActive(true);
        BattleShaders.Apply(weapon, BattleShaders.SOLDIER);
        roleRender.AddComponentGo(weapon);
        weapons.Add(weapon);
    }

    /// <summary>Reports the end of the blow, unless the soldier is to strike again, has been reset, or falls.</summary>
    void EndBlow()
    {
        if (!isStriking)
            return;
        isStriking = false;
        if (!isdie && !IsInAttack)
            AttackEnd?.Invoke();
    }

    /// <summary>
    /// Fades to a random point of the idle clip at every second entry, so that a formation does not breathe in step. The fade would take the
    /// place of a blow that is about to begin.
    /// </summary>
    void OnIdleEnter()
    {
        if (jumpsNext && !isToStrike)
        {
            figure!.Order(animator => animator.CrossFade(IDLE_STATE, RandomIdleTime(), RandomIdleTime()));
            hasLeftIdle = false;
        }
        jumpsNext = !jumpsNext;
    }

    void OnIdleExit() => hasLeftIdle = true;
}
