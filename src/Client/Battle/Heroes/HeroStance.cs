using kq.model;

namespace kq;

/// <summary>
/// Knows whether a hero is dead, and why a living one stands still. Orders are told to the stance; what the hero's animator may do follows
/// from it. The hero keeps its stance from model to model, and before it has one. Main thread only.
/// </summary>
/// <remarks>
/// A hero stands for a <see cref="Halt"/> until the pause or skill that brought it ends, in ice until its last freezing buff ends, and after
/// a throw into the air until its next order. Death ends the latter two.
/// </remarks>
/// <param name="changed">Called after each change, to bring the hero's model and move in line.</param>
sealed class HeroStance(Action changed)
{
    Halt halts;
    bool inIce;

    public RoleState State { get; private set; }

    /// <summary>True when the hero is dead, or knocked off the field.</summary>
    public bool IsDead => State is RoleState.DIE or RoleState.FLY;

    /// <summary>True for a body on the ground, which takes no orders. A dead hero that was told to get up no longer lies.</summary>
    public bool Lies { get; private set; }

    /// <summary>True while the hero stands until its next order, as one does that was thrown into the air.</summary>
    public bool IsStopped { get; private set; }

    public bool IsPaused => halts.HasFlag(Halt.Pause);

    /// <summary>True while the hero neither moves nor decides nor counts down.</summary>
    public bool IsHalted => halts != Halt.None;

    /// <summary>True while the hero stays on its place, wherever it is sent or pushed. A block of ice slides, and so does a body.</summary>
    public bool HoldsMotion => Lies ? IsPaused : IsHalted;

    /// <summary>True while the hero's animator stands.</summary>
    public bool IsStill
    {
        get
        {
            if (IsPaused || State == RoleState.FLY)
                return true;
            if (Lies)
                return false; // a body falls, whatever holds the living
            return inIce || IsStopped || (halts & ~Halt.Cinematic) != Halt.None;
        }
    }

    /// <summary>The state that the animator goes back to when it has begun anew: one that lasts until the next order, or else idle.</summary>
    public int Pose { get; private set; } = eRoleAnimaState.IDLE;

    /// <summary>Alive, without ice, and halted by nothing but these reasons.</summary>
    public void Enter(Halt reasons)
    {
        halts = reasons;
        inIce = IsStopped = false;
        Become(RoleState.ALIVE);
    }

    /// <summary>Ice and a throw hold only the living.</summary>
    public void Become(RoleState state)
    {
        State = state;
        Lies = state == RoleState.DIE;
        if (IsDead)
            inIce = IsStopped = false;
        Pose = Lies ? eRoleAnimaState.DIE : eRoleAnimaState.IDLE;
        changed();
    }

    /// <summary>Lets a body take orders again. It still counts as dead.</summary>
    public void GetUp()
    {
        Lies = false;
        changed();
    }

    public void Set(Halt reasons, bool on)
    {
        halts = halts.With(reasons, on);
        changed();
    }

    /// <summary>Stops a living hero until its next order, or lets it go on.</summary>
    public void Stop(bool stop)
    {
        IsStopped = stop && !IsDead;
        changed();
    }

    /// <summary>Freezes a living hero until the ice breaks, or breaks it.</summary>
    public void Freeze(bool freeze)
    {
        inIce = freeze && !IsDead;
        changed();
    }

    /// <summary>Notes the animation state that an order asks for. Returns false when the hero lies on the ground and takes no order.</summary>
    public bool Accept(int state)
    {
        if (Lies)
            return state == eRoleAnimaState.DIE;
        Pose = Lasts(state) ? state : eRoleAnimaState.IDLE;
        if (IsStopped)
            Stop(false);
        return true;
    }

    /// <summary>Notes that a lasting state has ended.</summary>
    public void EndPose(int state)
    {
        if (Pose == state && !Lies)
            Pose = eRoleAnimaState.IDLE;
    }

    static bool Lasts(int state) => state is eRoleAnimaState.WALK or eRoleAnimaState.STUN or eRoleAnimaState.WIN or eRoleAnimaState.DIE;
}
