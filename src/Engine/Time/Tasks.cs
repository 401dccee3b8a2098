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
    internal TaskHandle() { }
    public bool Running => throw new NotImplementedException();
    public Exception? Error => throw new NotImplementedException();
    public void Stop() => throw new NotImplementedException();
}

/// <summary>What a task may yield besides null, another task or iterator, and an <see cref="AsyncOp"/>.</summary>
public static class Wait
{
    public static object Seconds(float seconds) => throw new NotImplementedException();
    public static object RealSeconds(float seconds) => throw new NotImplementedException();
    public static object Until(Func<bool> condition) => throw new NotImplementedException();
    /// <summary>The frame is drawn and not yet presented.</summary>
    public static object EndOfFrame => throw new NotImplementedException();
    public static object FixedStep => throw new NotImplementedException();
}

/// <summary>Work whose answer comes on the main thread in a later frame: yield it, or subscribe.</summary>
public class AsyncOp
{
    public bool Done => throw new NotImplementedException();
    public float Progress => throw new NotImplementedException();
    /// <summary>Null means success.</summary>
    public string? Error => throw new NotImplementedException();
    /// <summary>A subscriber that comes after the end is called in the next frame.</summary>
    public event Action? Completed { add => throw new NotImplementedException(); remove => throw new NotImplementedException(); }
    /// <summary>No answer any more; what arrives late is released.</summary>
    public void Cancel() => throw new NotImplementedException();
}

public sealed class AsyncOp<T> : AsyncOp where T : class
{
    public T? Result => throw new NotImplementedException();
}
