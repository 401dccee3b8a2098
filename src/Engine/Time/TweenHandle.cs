namespace Engine;

/// <summary>A running tween. Options return the handle.</summary>
public sealed class TweenHandle
{
    readonly Motion motion;
    float duration;
    float delay;
    int loops = 1;
    int ease;
    int lastCycle;
    bool yoyo;
    bool unscaled;
    bool keep;
    bool begun;
    bool finished;
    bool killed;
    Curve? curve;
    EngineObject? owner;
    Action? onStep;
    Action? onEnd;
    Action? onComplete;
    double elapsed;

    /// <summary>How often the tween has been restarted.</summary>
    int restarts;

    internal TweenHandle(Motion motion, float duration, EngineObject? target)
    {
        this.motion = motion;
        this.duration = Math.Max(0, duration);
        Target = target;
        BornIn = Time.FrameCount;
    }

    public TweenHandle Delay(float seconds)
    {
        delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Sets the ease by an id of <see cref="Engine.Ease"/>.</summary>
    public TweenHandle Ease(int id)
    {
        ease = id;
        curve = null;
        return this;
    }

    /// <summary>
    /// Eases along a curve. The tween ends on the curve's last value, without a snap to 1; a curve without keys is ignored.
    /// </summary>
    public TweenHandle Ease(Curve curve)
    {
        this.curve = curve is { Count: > 0 } ? curve : null;
        return this;
    }

    /// <summary>Sets the number of rounds; -1 is endless.</summary>
    public TweenHandle Loops(int count, bool yoyo = false)
    {
        loops = count == 0 ? 1 : count;
        this.yoyo = yoyo;
        return this;
    }

    /// <summary>Reverses the tween: it runs from its end value to the current one, and sets that end value at once.</summary>
    public TweenHandle From()
    {
        if (begun)
            return this;
        Begin();
        motion.Swap();
        motion.Apply(0);
        return this;
    }

    /// <summary>
    /// Makes the tween the only one of its kind, such as "text", on its object: when it begins, another one that is on its way is completed.
    /// Side by side, the longer of the two would have the last word.
    /// </summary>
    [LuaHidden]
    public TweenHandle Only(string kind)
    {
        Kind = kind;
        return this;
    }

    public TweenHandle Unscaled()
    {
        unscaled = true;
        return this;
    }

    /// <summary>
    /// Lets the tween advance in the frame that starts it. Otherwise a tween that gets a new end in every frame would never move.
    /// </summary>
    public TweenHandle CountThisFrame()
    {
        BornIn = -1;
        return this;
    }

    /// <summary>Keeps the tween usable after completion.</summary>
    public TweenHandle Keep()
    {
        keep = true;
        return this;
    }

    public TweenHandle Owner(EngineObject owner)
    {
        this.owner = owner;
        Tweens.Tie(owner, this);
        return this;
    }

    public TweenHandle OnStep(Action call)
    {
        onStep = call;
        return this;
    }

    /// <summary>
    /// Sets the completion callback, replacing an earlier one, also while the tween runs. It belongs to whoever holds the tween last.
    /// </summary>
    public TweenHandle OnComplete(Action call)
    {
        onComplete = call;
        return this;
    }

    /// <summary>
    /// Adds a callback for the completion, for code that hands the tween out or was handed it: the callback replaces no other, and runs
    /// before that of <see cref="OnComplete"/>. The same callback is added once.
    /// </summary>
    [LuaHidden]
    public TweenHandle OnEnd(Action call)
    {
        onEnd -= call;
        onEnd += call;
        return this;
    }

    public bool IsPlaying => IsAlive && !Paused && !finished;
    public bool IsAlive => !killed && (keep || !finished) && !HasLostItsObject;

    /// <summary>Seconds since the start, delay included.</summary>
    public float Elapsed => (float)elapsed;

    public void Play()
    {
        Paused = false;
        Enlist();
    }

    public void Pause() => Paused = true;

    public void Restart()
    {
        if (!IsAlive)
            return;
        Rewind();
        BornIn = Time.FrameCount;
        Play();
    }

    /// <summary>Ends the tween at its current value, without callbacks.</summary>
    public void Kill() => killed = true;

    /// <summary>Completes the tween: jumps to its end value.</summary>
    public void Complete(bool callbacks = true)
    {
        if (!IsAlive || finished)
            return;
        int asked = loops;
        if (asked < 0)
            loops = lastCycle + 1; // an endless tween ends with its current round
        elapsed = Total;
        finished = true; // a step that asks for the end as well gets it once
        Seek(elapsed);
        loops = asked;
        Finish(callbacks);
    }

    /// <summary>Whether the tween, or a part of its sequence, moves the object from place to place. What a setter does is not known.</summary>
    [LuaHidden]
    public bool Moves(Transform it) => (motion.IsMove && ReferenceEquals(Target, it)) || motion.Moves(it);

    /// <summary>Whether the tween is setting its value, so that the current call comes from its own setter or step callback.</summary>
    [LuaHidden]
    public bool IsStepping { get; private set; }

    /// <summary>Restarts the tween from the current value, with a new end and duration.</summary>
    public void ChangeEnd(object to, float seconds = -1) => Change(to, seconds, end: true);

    /// <summary>Restarts the tween with a new start and duration, and the same end.</summary>
    public void ChangeStart(object from, float seconds = -1) => Change(from, seconds, end: false);

    internal EngineObject? Target { get; }

    /// <summary>The object that the tween changes or belongs to.</summary>
    internal EngineObject? Holder => Target ?? owner;

    /// <summary>What a message needs to name the tween.</summary>
    internal string Described => Holder is { } moved ? $"a tween of {moved.Described}" : "a tween without an owner";
    internal bool Paused { get; private set; }

    /// <summary>Whether the tween is in the list of running tweens.</summary>
    internal bool Listed;

    /// <summary>Whether a sequence advances the tween, instead of the frame.</summary>
    internal bool Nested;

    /// <summary>The frame in which the tween was started; that frame does not advance it.</summary>
    internal int BornIn;

    /// <summary>Whether the tween makes no more callbacks: it was killed, or its object is destroyed or about to be.</summary>
    internal bool IsOut => killed || IsDestroyPending;

    /// <summary>See <see cref="Only"/>.</summary>
    internal string? Kind { get; private set; }

    /// <summary>Whether the tween is changing its value: it has begun, and neither ended nor been paused.</summary>
    internal bool IsOnItsWay => begun && IsPlaying;
    internal double Total => loops < 0 ? double.PositiveInfinity : delay + (double)duration * loops;

    internal void SetDuration(float seconds) => duration = seconds;

    bool HasLostItsObject => Target is { IsDestroyed: true } || owner is { IsDestroyed: true };
    bool IsDestroyPending => Target is { IsDestroyPending: true } || owner is { IsDestroyPending: true };

    /// <summary>Advances the tween by a frame. Returns false when the tween is over.</summary>
    internal bool Advance(float scaled, float real)
    {
        if (killed || finished)
            return false;
        if (HasLostItsObject)
        {
            killed = true;
            return false;
        }
        if (Paused || IsDestroyPending)
            return true;
        if (BornIn != Time.FrameCount)
            elapsed += unscaled ? real : scaled;
        else if (delay > 0 || duration > 0)
            return true;

        bool over = elapsed >= Total - Time.Hair;
        int restartsBefore = restarts;
        Seek(over ? Total : elapsed);
        if (killed)
            return false;
        // the step callback may have restarted or completed the tween
        if (over && !finished && restarts == restartsBefore)
            Finish(true);
        return !finished;
    }

    /// <summary>Applies the value for a time, which may lie before or after the last one.</summary>
    internal void Seek(double time)
    {
        double t = time - delay;
        if (t < 0 && !begun)
            return;
        Begin();
        IsStepping = true;
        try
        {
            motion.Apply(Progress(Math.Max(0, t)));
            if (onStep != null)
                Call(onStep);
        }
        finally
        {
            IsStepping = false;
        }
    }

    /// <summary>Returns the tween to its start, for a restart or a new round of its sequence.</summary>
    internal void Rewind()
    {
        elapsed = 0;
        lastCycle = 0;
        finished = false;
        restarts++;
        if (begun)
            motion.Rewind();
    }

    /// <summary>Reads the start value.</summary>
    void Begin()
    {
        if (begun)
            return;
        if (Kind != null)
            Tweens.CompleteOthers(this);
        motion.Begin();
        begun = true;
    }

    /// <summary>Returns the eased progress of the current round.</summary>
    float Progress(double t)
    {
        float part;
        int cycle = 0;
        if (duration <= 0)
            part = 1;
        else if (loops == 1)
            part = (float)Math.Min(1, t / duration);
        else
        {
            double rounds = t / duration;
            if (loops > 0 && rounds >= loops)
            {
                cycle = loops - 1;
                part = 1;
            }
            else
            {
                cycle = (int)rounds;
                part = (float)(rounds - Math.Floor(rounds));
            }
            if (cycle != lastCycle && !yoyo)
                motion.NextRound();
            else if (cycle != lastCycle)
                Turn(cycle);
            lastCycle = cycle;
            if (yoyo && cycle % 2 == 1)
                part = 1 - part;
        }
        if (curve != null)
            return curve.Evaluate(part * curve.Duration);
        return ease == Engine.Ease.Unset && motion.IsSequence ? part : Eases.Value(ease, part);
    }

    /// <summary>Goes through the turning points since the last step; of many, the last two stand for all.</summary>
    void Turn(int cycle)
    {
        for (int passed = Math.Max(lastCycle, cycle - 2); passed < cycle; passed++)
            motion.Turn(atEnd: passed % 2 == 0);
        // a part of a sequence that swings back goes through them the other way
        for (int passed = Math.Min(lastCycle, cycle + 2) - 1; passed >= cycle; passed--)
            motion.Turn(atEnd: passed % 2 == 0);
    }

    void Finish(bool callbacks)
    {
        finished = true;
        // the step callback may have destroyed the object
        if (!callbacks || IsOut)
            return;
        foreach (var call in Delegate.EnumerateInvocationList(onEnd))
            Call(call);
        if (onComplete != null)
            Call(onComplete);
    }

    /// <summary>Called when the sequence reaches this tween's end, or goes back before that end.</summary>
    internal void PassEnd(bool forward)
    {
        if (!forward)
            finished = false;
        else if (!finished)
            Finish(true);
    }

    void Change(object value, float seconds, bool end)
    {
        if (!IsAlive)
            return;
        if (!end)
            Begin();
        motion.Change(value, end);
        begun = !end;
        if (seconds >= 0)
            duration = seconds;
        elapsed = delay;
        lastCycle = 0;
        finished = false;
        restarts++;
        BornIn = Time.FrameCount;
        Play();
    }

    void Enlist()
    {
        if (!Listed && !killed && !Nested)
            Tweens.Add(this);
    }

    void Call(Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            Log.Exception(e, Described);
        }
    }
}
