namespace Engine;

/// <summary>Work whose answer comes on the main thread in a later frame: yield it, or subscribe.</summary>
public class AsyncOp
{
    Action? completed;
    volatile float progress;

    internal AsyncOp() { }

    public bool Done { get; private set; }
    public float Progress => Done ? 1 : progress;

    /// <summary>Null means success.</summary>
    public string? Error { get; private set; }

    /// <summary>Nobody wants the answer any more.</summary>
    internal bool Cancelled { get; private set; }

    /// <summary>A subscriber that comes after the end is called in the next frame.</summary>
    public event Action? Completed
    {
        add
        {
            if (Cancelled || value == null)
                return;
            if (Done)
                MainThread.Post(value);
            else
                completed += value;
        }
        remove => completed -= value;
    }

    /// <summary>No answer any more; what arrives late is released. A task that waits for it goes on.</summary>
    public void Cancel()
    {
        if (Done)
            return;
        Cancelled = Done = true;
        Error = "cancelled";
        completed = null;
    }

    /// <summary>From any thread.</summary>
    internal void Report(float part) => progress = part;

    /// <summary>The end, from any thread; the answer goes out in the next frame. Once only.</summary>
    internal void Finish(string? error = null) => MainThread.Post(() => Deliver(error));

    /// <summary>The answer now, on the main thread. False when it came too late.</summary>
    internal bool Deliver(string? error)
    {
        if (Done)
            return false;
        Done = true;
        Error = error;
        var calls = completed;
        completed = null;
        foreach (var call in Delegate.EnumerateInvocationList(calls))
        {
            try
            {
                call();
            }
            catch (Exception e)
            {
                Log.Exception(e, "the receiver of an answer");
            }
        }
        return true;
    }
}

public sealed class AsyncOp<T> : AsyncOp
    where T : class
{
    readonly Action<T>? release;

    /// <param name="release">Frees a result that came after <see cref="AsyncOp.Cancel"/>.</param>
    internal AsyncOp(Action<T>? release = null) => this.release = release;

    public T? Result { get; private set; }

    /// <summary>The end, from any thread; the answer goes out in the next frame. Once only.</summary>
    internal void Finish(T? result, string? error = null) => MainThread.Post(() => Deliver(result, error));

    /// <summary>The end, within a call that was posted to the main thread.</summary>
    internal void Deliver(T? result, string? error)
    {
        if (!Done)
            Result = result;
        if (!Deliver(error) && result != null)
            release?.Invoke(result);
    }

    /// <summary>Does the work on another thread. A failure becomes the error text.</summary>
    internal static AsyncOp<T> Start(Func<AsyncOp<T>, T?> work, Action<T>? release = null)
    {
        var op = new AsyncOp<T>(release);
        ThreadPool.QueueUserWorkItem(_ =>
        {
            try
            {
                op.Finish(op.Cancelled ? null : work(op));
            }
            catch (Exception e)
            {
                op.Finish(null, e.Message);
            }
        });
        return op;
    }
}
