namespace Engine;

public enum TaskLife
{
    /// <summary>Ends when the object becomes inactive in the hierarchy.</summary>
    WhileActive,

    /// <summary>Goes on while the object is hidden.</summary>
    UntilDestroyed,
}

/// <summary>A running task; may be yielded by another one.</summary>
public sealed class TaskHandle
{
    readonly Component host;
    readonly TaskLife life;
    readonly Stack<IEnumerator> steps = new();
    object? pause;
    double due;
    int lastFrame;
    bool stepping;
    TaskHandle? waiting;

    internal TaskHandle(Component host, TaskLife life)
    {
        this.host = host;
        this.life = life;
    }

    public bool Running { get; private set; }

    /// <summary>The latest exception that the task or one of its inner iterators threw; null when there was none.</summary>
    public Exception? Error { get; private set; }

    /// <summary>
    /// Stops the task; only its <c>finally</c> blocks still run. Called from inside a step, the stop takes effect when that step is done.
    /// </summary>
    public void Stop()
    {
        if (!Running)
            return;
        Running = false;
        host.TaskCount--;
        if (!stepping)
            Clear();
    }

    internal Component Host => host;
    internal bool EndsWhenHidden => life == TaskLife.WhileActive;

    internal void Start(IEnumerator first)
    {
        Running = true;
        host.TaskCount++;
        steps.Push(first);
        Step();
    }

    internal void FrameStep()
    {
        if (!Running || lastFrame == Time.FrameCount || host.IsDestroyPending || !IsDue())
            return;
        Step();
    }

    internal bool WaitsFor(object point) => Running && ReferenceEquals(pause, point);

    internal void Resume(object point)
    {
        if (Running && ReferenceEquals(pause, point) && !host.IsDestroyPending)
            Step();
    }

    bool IsDue() =>
        pause switch
        {
            null => true,
            Wait.Pause { Kind: Wait.PauseKind.Scaled } => Time.ScaledClock >= due,
            Wait.Pause { Kind: Wait.PauseKind.Real } => Time.UnscaledClock >= due,
            Wait.Pause { Kind: Wait.PauseKind.Condition } p => IsTrue(p.Condition!),
            TaskHandle child => !child.Running,
            AsyncOp op => op.Done,
            _ => false,
        };

    bool IsTrue(Func<bool> condition)
    {
        try
        {
            return condition();
        }
        catch (Exception e)
        {
            Fail(e);
            return true;
        }
    }

    void Step()
    {
        lastFrame = Time.FrameCount;
        pause = null;
        // inner iterators begin and end within the step; the limit keeps a loop over empty ones from holding up the frame
        for (int i = 0; i < 100 && Running; i++)
        {
            if (MoveNext())
            {
                if (Accept(steps.Peek().Current))
                    break;
            }
            else if (Running)
            {
                Dispose(steps.Pop());
                if (steps.Count == 0)
                    Finish();
            }
        }
        if (!Running)
            Clear();
    }

    bool MoveNext()
    {
        stepping = true;
        try
        {
            return steps.Peek().MoveNext();
        }
        catch (Exception e)
        {
            Fail(e);
            return false;
        }
        finally
        {
            stepping = false;
        }
    }

    /// <summary>Takes what a step yielded. Returns false for an inner iterator, which starts without waiting.</summary>
    bool Accept(object? what)
    {
        if (!Running)
            return true;
        if (what is IEnumerator inner)
        {
            steps.Push(inner);
            return false;
        }
        pause = what;
        if (what is Wait.Pause { Kind: Wait.PauseKind.Scaled } scaled)
            due = Time.ScaledClock + scaled.Seconds - Time.Hair;
        else if (what is Wait.Pause { Kind: Wait.PauseKind.Real } real)
            due = Time.UnscaledClock + real.Seconds - Time.Hair;
        else if (what is TaskHandle { Running: true } child)
            child.waiting = this;
        else if (what is not (Wait.Pause or TaskHandle or AsyncOp))
            pause = null;
        return true;
    }

    void Finish()
    {
        Running = false;
        host.TaskCount--;
        // a task that waits for this one goes on in the same frame
        if (waiting is { } next && ReferenceEquals(next.pause, this))
            next.FrameStep();
    }

    void Clear()
    {
        while (steps.Count > 0)
            Dispose(steps.Pop());
        pause = null;
    }

    void Dispose(IEnumerator done)
    {
        try
        {
            (done as IDisposable)?.Dispose();
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    void Fail(Exception e)
    {
        Error = e;
        Log.Exception(e, $"a task of {host.Described}");
    }
}
