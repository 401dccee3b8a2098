namespace Engine;

public enum TaskLife
{
    /// <summary>Ends when the object becomes inactive in the hierarchy.</summary>
    WhileActive,

    /// <summary>Goes on while the object is hidden.</summary>
    UntilDestroyed,
}

/// <summary>What a task may yield besides null, another task or iterator, and an <see cref="AsyncOp"/>.</summary>
public static class Wait
{
    public static object Seconds(float seconds) => new Pause(PauseKind.Scaled, seconds);

    public static object RealSeconds(float seconds) => new Pause(PauseKind.Real, seconds);

    public static object Until(Func<bool> condition) => new Pause(PauseKind.Condition, 0, condition);

    /// <summary>The frame is drawn and not yet presented.</summary>
    public static object EndOfFrame { get; } = new Pause(PauseKind.EndOfFrame);
    public static object FixedStep { get; } = new Pause(PauseKind.FixedStep);

    internal enum PauseKind
    {
        Scaled,
        Real,
        Condition,
        EndOfFrame,
        FixedStep,
    }

    internal sealed record Pause(PauseKind Kind, float Seconds = 0, Func<bool>? Condition = null);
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

    /// <summary>The failure that ended the task, or a part of it.</summary>
    public Exception? Error { get; private set; }

    /// <summary>Only <c>finally</c> blocks still run. From inside a step: when that step is done.</summary>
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
        if (!Running || lastFrame == Time.FrameCount || host.IsMuted || !IsDue())
            return;
        Step();
    }

    internal bool WaitsFor(object point) => Running && ReferenceEquals(pause, point);

    internal void Resume(object point)
    {
        if (Running && ReferenceEquals(pause, point) && !host.IsMuted)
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

    /// <summary>False when there is nothing to wait for.</summary>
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
        // who waits for this task goes on in the same frame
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
        Log.Exception(e, $"a task of {host.GetType().Name} on '{host.Name}'");
    }
}

/// <summary>All running tasks in the order in which they were started.</summary>
internal static class Tasks
{
    static readonly List<TaskHandle> running = [];

    public static TaskHandle Start(Component host, IEnumerator steps, TaskLife life)
    {
        var task = new TaskHandle(host, life);
        if (host.IsDead)
            return task;
        if (life == TaskLife.WhileActive && !host.GameObject.ActiveInHierarchy)
        {
            Log.Warning($"'{host.Name}' is inactive: its task does not start");
            return task;
        }
        running.Add(task);
        task.Start(steps);
        return task;
    }

    public static void Run()
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
            running[i].FrameStep();
        running.RemoveAll(static t => !t.Running);
    }

    /// <summary>Those that wait for this point of the frame.</summary>
    public static void Run(object point)
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
            running[i].Resume(point);
    }

    public static bool AnyWaitsFor(object point) => running.Exists(task => task.WaitsFor(point));

    public static void End(Component host, bool onlyHidden = false)
    {
        if (host.TaskCount == 0)
            return;
        for (int i = 0; i < running.Count; i++)
            if (ReferenceEquals(running[i].Host, host) && (!onlyHidden || running[i].EndsWhenHidden))
                running[i].Stop();
    }

    public static void Reset()
    {
        for (int i = 0; i < running.Count; i++)
            running[i].Stop();
        running.Clear();
    }
}
