using kq.BattleScene;
using kq.model;
using kq.skill;

namespace kq;

// The small battle AI of heroes that are flagged as soldiers: find a target, walk to a cell beside it, attack on a beat.
public partial class RoleCtrl
{
    const float OPENING_SECONDS = 0.5f;
    const float AIM_SECONDS = 0.3f;
    const float BEAT_SECONDS = 1;
    const float APPROACH_SPEED = 2;
    const float PURSUIT_SPEED = 1;
    internal const int FIRES_BULLET = 1;

    /// <summary>The reach of the hero's attack, in world units.</summary>
    public float CanAttackdis = 1.7f;

    /// <summary>The distance within which the hero looks for a target.</summary>
    public float finddis = 30;

    /// <summary>The kind of attack: 1 fires a bullet with each attack.</summary>
    public int AttackType = FIRES_BULLET;

    /// <summary>True once the AI has started.</summary>
    public bool startMoveToPos;

    /// <summary>True when the hero is dead: its hit points are used up, or the scripts said so.</summary>
    public bool isdie => parent.isDead;

    /// <summary>The enemy that the hero is after.</summary>
    public RoleCtrl? _targe;

    readonly List<RoleCtrl> pursuers = [];
    readonly List<Trajectory> missiles = [];
    TaskHandle? search;
    TaskHandle? beat;

    // caches of the script table's values, each read at its first use
    int? _hp;
    int? _def;
    int? _damage;

    public uint sid => uinfo.sid;
    public int def => _def ??= ScriptValue("def");
    public int damage => _damage ??= ScriptValue("damage");

    /// <summary>The AI's own hit points; below 1 the hero dies.</summary>
    public int hp
    {
        get => _hp ??= ScriptValue("hp") * 10 + 1000;
        set
        {
            _hp = value;
            if (value < 1 && !isdie)
                DieInAi();
        }
    }

    /// <summary>The number of heroes that have chosen this one as their target.</summary>
    public int beSelectNum => pursuers.Count;

    public void AddBeSelect(RoleCtrl bp) => pursuers.Add(bp);

    public bool checkAttackDis(Vector3 pos) => Vector3.Distance(Transform.Position, pos) <= CanAttackdis;

    /// <summary>Takes the AI's next decision: search, attack or pursue.</summary>
    public void statAI()
    {
        if (isdie)
            return;
        if (!HasLivingTarget)
        {
            StopTask(search);
            search = StartTask(Search());
        }
        else if (!checkAttackAI())
            Approach(PURSUIT_SPEED);
    }

    /// <summary>Starts the attack anew and returns true when the target is within reach.</summary>
    public bool checkAttackAI()
    {
        if (!IsTargetInReach)
            return false;
        StopTask(beat);
        beat = StartTask(AttackAI());
        return true;
    }

    /// <summary>Walks to the target again, unless the target stands at the origin.</summary>
    public void checkAI()
    {
        if (_targe != null && _targe.Transform.Position != Vector3.Zero)
            Approach(PURSUIT_SPEED);
    }

    [Callable]
    public void heid() => parent.Show(false);

    /// <summary>Starts the AI of a hero that has risen from the dead, with full hit points.</summary>
    internal void FightAnew()
    {
        _hp = null;
        if (startMoveToPos && IsActive)
            StartTask(FirstStartAI());
    }

    /// <summary>False in a pause, in another's main skill, in ice and in the air: the hero's time stands.</summary>
    bool MayAct => parent.stance is { IsHalted: false, IsStill: false };
    bool HasLivingTarget => _targe is { isdie: false } && _targe != null;
    bool IsTargetInReach => _targe != null && checkAttackDis(_targe.Transform.Position);

    int ScriptValue(string key) => uinfo.ctrl?.ReadInt(key) ?? 0;

    /// <summary>Lets the AI go on after a motion of any kind. It starts with the hero's first stop, which a timed move is not.</summary>
    internal void DecideAfter(Motion motion)
    {
        if (startMoveToPos || motion is StraightMove)
            OnAiStopped();
    }

    /// <summary>Lets the AI of a hero that stands decide what to do next. The first stop starts the AI.</summary>
    void OnAiStopped()
    {
        if (!uinfo.isSoldier || despawned || isdie || !IsActive)
            return;
        if (startMoveToPos)
            statAI();
        else
            StartTask(FirstStartAI());
    }

    IEnumerator FirstStartAI()
    {
        startMoveToPos = true;
        _targe = null;
        yield return BattleWait.Seconds(OPENING_SECONDS, () => MayAct);
        statAI();
    }

    IEnumerator Search()
    {
        while (!HasLivingTarget)
        {
            endbox?.use = false;
            yield return null;
            if (isdie)
                yield break;
            if (!MayAct)
                continue;
            if (FightUtil.findTarget(this) is not { } found)
                continue;
            _targe = found;
            if (!checkAttackAI())
                Approach(APPROACH_SPEED);
        }
    }

    /// <summary>Strikes until the target is dead or out of reach.</summary>
    IEnumerator AttackAI()
    {
        while (HasLivingTarget && IsTargetInReach && !isdie)
        {
            if (!MayAct)
            {
                yield return null;
                continue;
            }
            LookAtPos(_targe!.Transform.Position);
            logicAttackIndex = 1;
            play(eRoleAnimaState.ATTACK);
            _targe.hp += def - damage;
            if (AttackType == FIRES_BULLET)
            {
                yield return WaitInBattleTime(AIM_SECONDS);
                ModelManager.GetInst().LoadModel("weapon2/" + parent.cfg.bullet, GameObject.Layer, OnBilletLoad);
            }
            yield return WaitInBattleTime(BEAT_SECONDS);
        }
        beat = null;
        statAI();
    }

    /// <summary>
    /// Returns a wait divided by the battle's speed. At speed 0 nothing is divided; the time scale holds the wait up then.
    /// </summary>
    IEnumerator WaitInBattleTime(float seconds) =>
        BattleWait.Seconds(CombatTime.scale > 0 ? seconds / CombatTime.scale : seconds, () => MayAct);

    void OnBilletLoad(EngineObject? loaded, object?[]? param)
    {
        if (loaded is not GameObject model)
            return;
        if (despawned || _targe == null)
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        var missile = Trajectory.Prepare(model, null);
        missile.Fire(Transform.Position, _targe.Transform.Position);
        missiles.Add(missile);
    }

    void DieInAi()
    {
        SetRoleState(RoleState.DIE);
        Invoke(nameof(heid), 1);
        parent.CallScript("todie");
    }

    /// <summary>Frees all that the AI holds: tasks, cells and missiles in flight.</summary>
    void EndAi()
    {
        StopAllTasks();
        cleanZwBox();
        endbox?.use = false;
        foreach (var missile in missiles)
            if (missile != null)
                GameObjectUtil.DisposeGameObject(missile.GameObject);
        missiles.Clear();
    }
}
