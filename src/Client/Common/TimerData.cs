/// <summary>
/// Binds a handler to up to three typed arguments, so that a queue can hold calls of different
/// signatures as AbsTimerData and run each through DoAction. The timer managers fill in Action and
/// the arguments before queuing, and DoAction invokes the handler unchecked, so it must be set by
/// then.
/// </summary>
public class TimerData : AbsTimerData
{
    Action? action;
    public override Delegate? Action
    {
        get => action;
        set => action = value as Action;
    }

    public override void DoAction() => action!();
}

public class TimerData<T> : AbsTimerData
{
    Action<T>? action;
    T arg1;
    public override Delegate? Action
    {
        get => action;
        set => action = value as Action<T>;
    }
    public T Arg1
    {
        set => arg1 = value;
    }

    public override void DoAction() => action!(arg1);
}

public class TimerData<T, U> : AbsTimerData
{
    Action<T, U>? action;
    T arg1;
    U arg2;
    public override Delegate? Action
    {
        // The cast keeps only a delegate of exactly this signature; another type is stored as
        // null.
        get => action;
        set => action = value as Action<T, U>;
    }
    public T Arg1
    {
        set => arg1 = value;
    }
    public U Arg2
    {
        set => arg2 = value;
    }

    public override void DoAction() => action!(arg1, arg2);
}

public class TimerData<T, U, V> : AbsTimerData
{
    Action<T, U, V>? action;
    T arg1;
    U arg2;
    V arg3;
    public override Delegate? Action
    {
        get => action;
        set => action = value as Action<T, U, V>;
    }
    public T Arg1
    {
        set => arg1 = value;
    }
    public U Arg2
    {
        set => arg2 = value;
    }
    public V Arg3
    {
        set => arg3 = value;
    }

    public override void DoAction() => action!(arg1, arg2, arg3);
}
