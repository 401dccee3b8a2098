using kq;
using kq.siege;

/// <summary>
/// The controller on the model of a soldier: animator, direction, attack cycle, the clock of its moves, and its bar, icons and shadow.
/// </summary>
[LuaVisible]
public class F2SoldierCtrl : Component
{
    const string Shadow = "shadow";

    /// <summary>The soldier; null once the soldier has given up this model.</summary>
    public F2Soldier? parent;
    public Animator? animator;
    public bool isAttacking;

    /// <summary>Whether the soldier gets a bar with the first change of its hit points.</summary>
    public bool _isHasHP;
    public float curHp = 100;
    public float maxHp = 100;

    /// <summary>The offset from the soldier's feet to where bar and icons float.</summary>
    public Vector3 topVector;

    /// <summary>Whether the soldier has been ordered to move and not stopped since. Stays true after the arrival.</summary>
    public bool _isMoving;

    /// <summary>Seconds since the last order to move.</summary>
    public float moveTime;

    BindPoint? binds;
    HitPointBar? bar;

    /// <summary>The <see cref="Pose"/> for which bar, icons and shadow were placed last.</summary>
    Matrix4x4 placedFor;

    /// <summary>The timer id of the attack cycle; 0 for none.</summary>
    uint timer;

    public F2Building? attackTarget
    {
        get => parent?.attackTarget;
        set => parent?.attackTarget = value;
    }

    public Transform? hpTransform => bar?.Transform;
    public Transform? buffTransform { get; private set; }
    public Transform? shadowTrans { get; private set; }

    internal BindPoint? Binds => binds ??= GetComponent<BindPoint>();

    Vector2 MapPoint => Transform.Position.AsVector2();

    /// <summary>
    /// The matrix that the local positions of bar, icons and shadow depend on. The soldier's position is left out, because children move
    /// along with it.
    /// </summary>
    Matrix4x4 Pose => Transform.LocalToWorld with { Translation = topVector };

    /// <summary>
    /// The soldier whose script gets the events of attack clips; null while no attack runs, and for a unit that is no soldier.
    /// </summary>
    F2Soldier? Attacker => isAttacking && parent is { unitInfo.isSoldier: true } ? parent : null;

    /// <param name="eState">One of <see cref="eRoleAnimaState"/>.</param>
    public void PlayByStatus(int eState, int skillIndex = 0)
    {
        if (WakeAnimator() is not { } awake)
            return;
        bool isAttack = eState == eRoleAnimaState.ATTACK;
        awake.SetInt("skill", 0);
        UnitAnimator.Play(awake, eState, isAttack ? DrawAttackVariant() : skillIndex);
        if (isAttack)
            onStartAttack();
    }

    public void StopAnimation(int eStatus)
    {
        if (WakeAnimator() is { } awake)
            UnitAnimator.Stop(awake, eStatus);
    }

    public void PlayAttack() => PlayByStatus(eRoleAnimaState.ATTACK);

    /// <summary>Starts the attack cycle. Without a target that has a model, only stops a running cycle.</summary>
    public void InvokePlayAttack(float time, float repeatTime)
    {
        if (attackTarget?.Body is not { } target)
        {
            StopAllInvoke();
            return;
        }
        EndTimer();
        timer = TimerManager.AddTimer((uint)Milliseconds(time), Milliseconds(repeatTime), PlayAttack);
        isAttacking = true;
        F2SoldierLookAt(target.Position.AsVector2());

        static int Milliseconds(float seconds) => Math.Max(0, (int)(seconds * 1000));
    }

    public void StopAllInvoke()
    {
        EndTimer();
        isAttacking = false;
        PlayByStatus(eRoleAnimaState.IDLE);
    }

    /// <summary>Turns to the clock hour in which the point lies.</summary>
    public void F2SoldierLookAt(Vector2 pos)
    {
        int hour = ClockHour.Towards(MapPoint, pos);
        if (hour == ClockHour.None)
            LoggerHelper.Debug($"Fight2 : soldier has no direction");
        else
            Transform.EulerAngles = F2Util.RotationOf(hour);
        PlaceParts();
        parent?.SetDirInt(hour);
    }

    /// <summary>Books a spot at the soldier's target; returns (0, 0) when there is none.</summary>
    public Vector2 GetSurroundAIPos(int SurroundMaxSearchNum) => SearchSpot(attackTarget, SurroundMaxSearchNum);

    /// <summary>Books a spot at any building, on the outermost ring only; returns (0, 0) when there is none.</summary>
    public Vector2 GetAvaSurroundPos(F2Building? building) => SearchSpot(building, 1);

    public void HPChange(float curHp, float maxHp)
    {
        if (!_isHasHP)
            return;
        this.curHp = Math.Max(curHp, 0);
        this.maxHp = maxHp;
        UpdateHPBar(HitPointBar.FractionOf(curHp, maxHp));
    }

    public void UpdateHPBar(float precent)
    {
        if (bar == null)
            CreateHPBar(precent);
        else
            bar.Show(precent);
    }

    public void CreateHPBar(float precent)
    {
        if (!_isHasHP || bar != null)
            return;
        bar = HitPointBar.Create(UnitParts.SoldierBar, UnitParts.SoldierBar, Transform);
        bar?.Show(precent);
        PlaceParts();
    }

    /// <summary>Shows or hides a buff's icon, which is the child of that name in the template of the icons.</summary>
    public void SetBuffIcon(string spriteName, bool show)
    {
        if (buffTransform == null)
        {
            buffTransform = UnitParts.Create("fight2/" + UnitParts.BuffIcons, UnitParts.BuffIcons);
            buffTransform?.LocalScale = Vector3.One;
            buffTransform?.SetParent(Transform, true);
            PlaceParts();
        }
        buffTransform?.Find(spriteName)?.GameObject.SetActive(show);
    }

    [Callable]
    public void onStartAttack() => Attacker?.Tell("AttackAniStart");

    [Callable]
    public void onAttack(int index) => Attacker?.Tell("AttackDone");

    /// <summary>The clip event for a missile that leaves the rig's point of that number, counted from 1.</summary>
    [Callable]
    public void onBillet(int index)
    {
        var point = Binds?.BilletPos?.ElementAtOrDefault(index - 1);
        Attacker?.Tell("AttackDone", point != null ? point.Transform.Position : Transform.Position);
    }

    [Callable]
    public void onSkill() { }

    internal void StopWalking()
    {
        StopAnimation(eRoleAnimaState.WALK);
        _isMoving = false;
    }

    /// <summary>
    /// Detaches this controller now: the component is destroyed only at the frame's end, when the model may have its next owner.
    /// </summary>
    internal void Retire()
    {
        LetGo();
        Destroy(this);
    }

    protected override void OnEnabled() => animator = GetComponent<Animator>();

    protected override void OnStart()
    {
        if (Binds?.point_top is var top && top != null)
            topVector = (top.Transform.Position - Transform.Position) with { Z = 0 };
        CreateShadow();
        PlaceParts();
    }

    protected override void OnUpdate()
    {
        if (_isMoving)
        {
            moveTime += Time.Delta;
            parent?.MoveUpdate(moveTime);
        }
        if (Pose != placedFor)
            PlaceParts();
    }

    protected override void OnDestroyed() => LetGo();

    /// <summary>Enables and returns the animator; null when the model has none, or is hidden.</summary>
    Animator? WakeAnimator()
    {
        if (animator == null || !GameObject.ActiveInHierarchy)
            return null;
        animator.Enabled = true;
        return animator;
    }

    int DrawAttackVariant()
    {
        float chance = parent?.unitInfo?.triggerRange ?? 0;
        return chance != 0 && chance * 100 > Rng.Range(0, 100) ? 2 : 1;
    }

    Vector2 SearchSpot(F2Building? building, int rings)
    {
        if (parent is not { unitInfo: { } info } || building?.Ctrl is not { } target)
            return F2SurroundHelper.NoSpot;
        float range = (building.surroundRange * (info.IsMelee ? 2 : 1)) + info.attackRange;
        var centre = target.Transform.Position.AsVector2();
        return parent.GetSurroundHelperPos(MapPoint, centre, target, range, info.attackSpacing, rings, ignoreOther: false);
    }

    void CreateShadow()
    {
        UnitParts.Dispose(Transform.Find(Shadow));
        shadowTrans = UnitParts.Create("fight2/F2Shadow", Shadow);
        shadowTrans?.AttachTo(Transform);
        shadowTrans?.LocalScale = Transform.LocalScale;
    }

    /// <summary>Places bar, icons and shadow, which turn with the model but must face the viewer.</summary>
    void PlaceParts()
    {
        placedFor = Pose;
        var top = Transform.Position + topVector;
        Float(hpTransform);
        Float(buffTransform);
        shadowTrans?.Rotation = Quaternion.Identity;

        void Float(Transform? part)
        {
            part?.Position = top;
            part?.Rotation = Quaternion.Identity;
        }
    }

    void EndTimer()
    {
        if (timer != 0)
            TimerManager.DelTimer(timer);
        timer = 0;
    }

    void LetGo()
    {
        EndTimer();
        UnitParts.Dispose(hpTransform);
        UnitParts.Dispose(buffTransform);
        UnitParts.Dispose(shadowTrans);
        bar = null;
        buffTransform = null;
        shadowTrans = null;
        if (parent?.ctrl == this)
            parent.ctrl = null;
        parent = null;
    }
}
