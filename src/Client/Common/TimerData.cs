public class TimerData : AbsTimerData
{
    Action? m_action;
    public override Delegate? Action
    {
        get => m_action;
        set => m_action = value as Action;
    }

    public override void DoAction() => m_action!();
}

public class TimerData<T> : AbsTimerData
{
    Action<T>? m_action;
    T m_arg1;
    public override Delegate? Action
    {
        get => m_action;
        set => m_action = value as Action<T>;
    }
    public T Arg1
    {
        set => m_arg1 = value;
    }

    public override void DoAction() => m_action!(m_arg1);
}

public class TimerData<T, U> : AbsTimerData
{
    Action<T, U>? m_action;
    T m_arg1;
    U m_arg2;
    public override Delegate? Action
    {
        get => m_action;
        set => m_action = value as Action<T, U>;
    }
    public T Arg1
    {
        set => m_arg1 = value;
    }
    public U Arg2
    {
        set => m_arg2 = value;
    }

    public override void DoAction() => m_action!(m_arg1, m_arg2);
}

public class TimerData<T, U, V> : AbsTimerData
{
    Action<T, U, V>? m_action;
    T m_arg1;
    U m_arg2;
    V m_arg3;
    public override Delegate? Action
    {
        get => m_action;
        set => m_action = value as Action<T, U, V>;
    }
    public T Arg1
    {
        set => m_arg1 = value;
    }
    public U Arg2
    {
        set => m_arg2 = value;
    }
    public V Arg3
    {
        set => m_arg3 = value;
    }

    public override void DoAction() => m_action!(m_arg1, m_arg2, m_arg3);
}
