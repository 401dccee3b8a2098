namespace Engine;

/// <summary>Work whose answer comes on the main thread in a later frame: yield it, or subscribe.</summary>
public class AsyncOp
{
    Action? completed;
    volatile float progress;

    internal AsyncOp() { }

    public bool Done { get; private set; }
    public float Progress => Done ? 1 : progress;

    /// <summary>The error text; null means success.</summary>
    public string? Error { get; private set; }

    /// <summary>Whether the operation was cancelled, so that nobody wants its result.</summary>
    internal bool Cancelled { get; private set; }

    /// <summary>Raised when the operation ends. A subscriber that comes after the end is called in the next frame.</summary>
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

    /// <summary>
    /// Cancels the operation: no callback follows, and a late result is released. A task that waits for the operation goes on.
    /// </summary>
    public void Cancel()
    {
        if (Done)
            return;
        Cancelled = Done = true;
        Error = "cancelled";
        completed = null;
    }

    /// <summary>Reports the progress, from any thread.</summary>
    internal void Report(float part) => progress = part;

    /// <summary>Ends the operation, from any thread; the callbacks run in the next frame. Only the first call counts.</summary>
    internal void Finish(string? error = null) => MainThread.Post(() => Deliver(error));

    /// <summary>Ends the operation now, on the main thread. Returns false when it had ended already.</summary>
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

    /// <summary>Ends the operation, from any thread; the callbacks run in the next frame. Only the first call counts.</summary>
    internal void Finish(T? result, string? error = null) => MainThread.Post(() => Deliver(result, error));

    /// <summary>Ends the operation now, from a call that was posted to the main thread.</summary>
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
