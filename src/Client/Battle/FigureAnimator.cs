namespace kq;

/// <summary>
/// Sets speed and state of a hero's or soldier's animator; nothing else does. While the figure is held its animator stands and orders wait:
/// an order that was played at once would break off the pose in which the figure was stopped. Main thread only.
/// </summary>
sealed class FigureAnimator(Animator animator)
{
    /// <summary>The flags of an animator, each with the state that sets it; 0 for a flag that no state sets.</summary>
    static readonly (string Flag, int State)[] flags =
    [
        ("walk", eRoleAnimaState.WALK),
        ("stun", eRoleAnimaState.STUN),
        ("win", eRoleAnimaState.WIN),
        ("die", eRoleAnimaState.DIE),
        ("doskill", 0),
        ("hurt", 0),
        ("hitdown", 0),
    ];

    /// <summary>The orders that came while the animator stood: the last state, and what was asked for since.</summary>
    readonly List<Action<Animator>> waiting = [];
    bool held;
    float pace = 1;

    /// <summary>
    /// Clears the parameters of all states, which alone leads to idle, and sets the flag of this one. <paramref name="setMore"/> sets what
    /// else the state needs.
    /// </summary>
    /// <param name="state">One of <see cref="eRoleAnimaState"/>.</param>
    public void Play(int state, Action<Animator> setMore, float pace = 1)
    {
        waiting.Clear();
        Order(_ => Begin(state, setMore, pace));
    }

    /// <summary>Clears the flag of a state. <paramref name="endMore"/> ends what the state has besides.</summary>
    public void End(int state, Action<Animator> endMore) =>
        Order(animator =>
        {
            foreach (var (flag, setBy) in flags)
                if (setBy == state)
                    animator.SetBool(flag, false);
            endMore(animator);
        });

    public void Order(Action<Animator> order)
    {
        if (held)
            waiting.Add(order);
        else
            order(animator);
    }

    public void Hold(bool hold)
    {
        held = hold;
        animator.Speed = held ? 0 : pace;
        if (held || waiting.Count == 0)
            return;
        Action<Animator>[] due = [.. waiting];
        waiting.Clear();
        foreach (var order in due)
            order(animator);
    }

    /// <summary>
    /// Brings an animator that has begun anew into a state that lasts, also a held one: who lay on the ground before must not fall again.
    /// </summary>
    /// <param name="seconds">How long the state has lasted already.</param>
    public void TakeUp(int state, Action<Animator> setMore, float seconds)
    {
        waiting.Clear();
        animator.Skip(0); // enters the idle state, which clears parameters
        Begin(state, setMore, 1);
        animator.Skip(seconds);
    }

    /// <summary>Drops what waits and lets the animator run, for a model that its figure leaves.</summary>
    public void Release()
    {
        waiting.Clear();
        Hold(false);
    }

    void Begin(int state, Action<Animator> setMore, float pace)
    {
        this.pace = pace;
        animator.Speed = held ? 0 : pace;
        animator.SetInt("skill", 0);
        animator.SetInt("attack", 0);
        if (state is eRoleAnimaState.ATTACK or eRoleAnimaState.SKILL or eRoleAnimaState.STUN)
        {
            // what came before and has not been shown yet would cut this off: an interruption, or a hit in the same frame
            animator.ResetTrigger("interrupt");
            animator.ResetTrigger("thurt");
            animator.CancelPlay();
        }
        foreach (var (flag, setBy) in flags)
            animator.SetBool(flag, setBy == state);
        setMore(animator);
    }
}
