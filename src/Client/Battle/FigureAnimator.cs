namespace kq;

/// <summary>
/// Sets the animator of a hero or soldier; nothing else does. While the figure is held its animator stands and orders wait: an order that was
/// played at once would break off the pose in which the figure was stopped. Main thread only.
/// </summary>
sealed class FigureAnimator(Animator animator)
{
    static readonly string[] stateFlags = ["doskill", "die", "stun", "win", "hurt", "hitdown", "walk"];

    /// <summary>The orders that came while the animator stood: the last state, and what was asked for since.</summary>
    readonly List<Action<Animator>> waiting = [];
    bool held;
    float pace = 1;

    /// <summary>Clears the parameters of all states, which leads to idle, and lets <paramref name="state"/> set its own.</summary>
    public void Play(Action<Animator> state, float pace = 1)
    {
        waiting.Clear();
        Order(_ => Begin(state, pace));
    }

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
    public void TakeUp(Action<Animator> state, float seconds)
    {
        waiting.Clear();
        animator.Skip(0); // enters the idle state, which clears parameters
        Begin(state, 1);
        animator.Skip(seconds);
    }

    /// <summary>Drops what waits and lets the animator run, for a model that its figure leaves.</summary>
    public void Release()
    {
        waiting.Clear();
        Hold(false);
    }

    void Begin(Action<Animator> state, float pace)
    {
        this.pace = pace;
        animator.Speed = held ? 0 : pace;
        animator.SetInt("skill", 0);
        animator.SetInt("attack", 0);
        foreach (string flag in stateFlags)
            animator.SetBool(flag, false);
        state(animator);
    }
}
