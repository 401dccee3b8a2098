// The states of the animator. The rig only sets parameters; a model without an animator ignores them all.
public partial class BindPoint
{
    const string POSE = "pose";
    const string STAND = "stand";
    const string WALK = "walk";
    const string MOUNTED = "qima";
    const string RELAX = "relax";

    /// <summary>A mount whose walk follows the rider's.</summary>
    public BindPoint_horse? horse;

    /// <summary>True for a detailed model for close views, which stands at ease from the start.</summary>
    bool isHighModel;

    /// <summary>True when the model is to stand as soon as it has reached the idle state.</summary>
    bool standBol;

    /// <summary>Ends a cheer or a defeat, then enters or toggles the named state. "tskill" is the reaction to a hit.</summary>
    public void changeState(string state, int index = 0)
    {
        aim?.SetBool("fail", false);
        aim?.SetBool("win", false);
        Action? change = state switch
        {
            "win" => win,
            RELAX => relax,
            "fail" => fail,
            "tskill" => hurt,
            "attack" => () => attack(index),
            MOUNTED => qima,
            STAND => idle,
            POSE => pose,
            WALK => walk,
            "show" => skillshow,
            "skill" => () => skill(index),
            "die" => die,
            _ => null,
        };
        change?.Invoke();
    }

    [Callable]
    public void walk() => Toggle(WALK);

    [Callable]
    public void towalk(bool bo) => aim?.SetBool(WALK, bo);

    [Callable]
    public void horseTowalk(bool bo)
    {
        toqimaIdle(true);
        towalk(bo);
    }

    [Callable]
    public void hurt() => aim?.SetTrigger("thurt");

    [Callable]
    public void die() => Toggle("die");

    [Callable]
    public void attack(int index)
    {
        if (!InShowMode)
        {
            FireAttack(index);
            return;
        }
        attack_Show(index);
        ResetLater();
    }

    [Callable]
    public void skill(int index)
    {
        if (!InShowMode)
        {
            FireSkill(index);
            return;
        }
        skill_Show(index);
        ResetLater();
    }

    /// <summary>Plays the relax clip. A model without one attacks instead.</summary>
    [Callable]
    public void relax()
    {
        if (!InShowMode)
        {
            RelaxOrAttack();
            return;
        }
        relax_Show();
        ResetLater();
    }

    [Callable]
    public void idle() => Toggle(STAND);

    public void idle(bool bo) => aim?.SetBool(STAND, bo);

    /// <summary>Plays the "show" clip, if the model has one.</summary>
    [Callable]
    public void skillshow()
    {
        if (hasShow)
            FireAndStand("show");
    }

    [Callable]
    public void win() => ShowOutcome(won: true);

    [Callable]
    public void fail() => ShowOutcome(won: false);

    [Callable]
    public void pose() => Toggle(POSE);

    /// <summary>Enters the pose state, with the position, scale and rotation that the template has for it.</summary>
    [Callable]
    public void topose(bool bo)
    {
        startState = POSE;
        SetStance(stand: false, posed: bo);
        Transform.LocalEulerAngles = PoseOffset_Rotation;
        Transform.LocalScale = PoseOffset_Scale;
        Transform.LocalPosition = PoseOffset;
    }

    /// <summary>Leaves the pose state and stands.</summary>
    [Callable]
    public void idleTrue()
    {
        startState = "";
        if (!GameObject.ActiveInHierarchy)
            return;
        SetStance(stand: true, posed: false);
        standBol = true;
    }

    /// <summary>Leaves the pose state for the fighting stance.</summary>
    [Callable]
    public void ResetParam()
    {
        startState = "";
        SetStance(stand: false, posed: false);
    }

    /// <summary>Mounts, and starts or stops riding.</summary>
    [Callable]
    public void qima()
    {
        toqimaIdle(true);
        bool walks = Toggle(WALK);
        if (horse != null)
            horse.roleTowalk(walks);
    }

    /// <summary>Mounts or dismounts, standing still.</summary>
    [Callable]
    public void qimaIdle()
    {
        Toggle(MOUNTED);
        towalk(false);
    }

    [Callable]
    public void toqimaIdle(bool bo) => aim?.SetBool(MOUNTED, bo);

    [Callable]
    public void chat() => Toggle("chat");

    [Callable]
    public void DoJump() => aim?.SetTrigger("jump");

    /// <summary>Does nothing; scripts still call this method, and load mounts themselves.</summary>
    public void loadHorse() { }

    bool hasRelax => FindClip(RELAX) != null;
    bool hasShow => FindClip("show") != null;
    float relaxDuration => FindClip(RELAX)?.Length ?? 0;

    AnimationClip? FindClip(string name) => aim?.Clips.FirstOrDefault(clip => clip.Name == name);

    /// <summary>Sets the start stance. Runs each time the model is shown, since the animator begins anew then.</summary>
    void TakeStartState()
    {
        if (startState == POSE)
            topose(true);
        else if (isHighModel && hasRelax)
            SetStance(stand: true, posed: false);
        // a callback that a unit's controller has set is kept
        if (aim?.GetBehaviour<IdleBehaviour>() is { } relay)
            relay.stateEnter ??= OnIdleStateEnter;
    }

    void OnIdleStateEnter()
    {
        if (standBol)
            SetStance(stand: true, posed: false);
        standBol = false;
    }

    void SetStance(bool stand, bool posed)
    {
        aim?.SetBool(STAND, stand);
        aim?.SetBool(POSE, posed);
    }

    void ShowOutcome(bool won)
    {
        idle(true);
        aim?.SetBool("win", won);
        aim?.SetBool("fail", !won);
    }

    void FireAttack(int index)
    {
        aim?.SetTrigger("tattack");
        aim?.SetInt("attack", index);
    }

    void FireSkill(int index)
    {
        aim?.SetTrigger("tskill");
        aim?.SetInt("skill", index);
    }

    void FireAndStand(string trigger)
    {
        aim?.SetTrigger(trigger);
        idle(true);
    }

    void RelaxOrAttack()
    {
        if (hasRelax)
            FireAndStand(RELAX);
        else
            changeState("attack", 1);
    }
}
