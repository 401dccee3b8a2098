/// <summary>
/// Delayed, repeating and next-frame calls by handler: arming a handler again moves its timer. Callable from any thread; handlers
/// run on the main thread.
/// </summary>
[LuaVisible("TimerManager2")]
public static class TimerManager2
{
    static readonly TimerQueue<Delegate> queue = new(timer => timer.Action!);
    static readonly Lock m_nextCallLock = new();
    static readonly List<AbsTimerData> m_nextCall = [];
    static readonly List<AbsTimerData> m_nextCallAgain = [];
    static int ranNextCalls;

    /// <summary>The number of armed timers.</summary>
    internal static int Count => queue.Count;

    /// <summary>
    /// Arms a timer. The delay before the first run and the interval are in milliseconds; an interval of 0 or less runs once.
    /// </summary>
    [LuaHidden]
    public static uint AddTimer(uint start, int interval, Action handler) => queue.Add(new TimerData { Action = handler }, start, interval);

    public static uint AddTimer<T>(uint start, int interval, Action<T> handler, T arg1) =>
        queue.Add(new TimerData<T> { Action = handler, Arg1 = arg1 }, start, interval);

    public static uint AddTimer<T, U>(uint start, int interval, Action<T, U> handler, T arg1, U arg2) =>
        queue.Add(
            new TimerData<T, U>
            {
                Action = handler,
                Arg1 = arg1,
                Arg2 = arg2,
            },
            start,
            interval
        );

    public static uint AddTimer<T, U, V>(uint start, int interval, Action<T, U, V> handler, T arg1, U arg2, V arg3) =>
        queue.Add(
            new TimerData<T, U, V>
            {
                Action = handler,
                Arg1 = arg1,
                Arg2 = arg2,
                Arg3 = arg3,
            },
            start,
            interval
        );

    [LuaHidden]
    public static void DelTimer(Action handler) => queue.Remove(handler);

    public static void DelTimer<T>(Action<T> handler) => queue.Remove(handler);

    public static void DelTimer<T, U>(Action<T, U> handler) => queue.Remove(handler);

    public static void DelTimer<T, U, V>(Action<T, U, V> handler) => queue.Remove(handler);

    /// <summary>Runs the handler at the end of the next tick, once, however often it is asked for until then.</summary>
    [LuaHidden]
    public static void CallNextFrame(Action handler) => AddNextFrame(new TimerData { Action = handler });

    public static void CallNextFrame<T>(Action<T> handler, T arg1) => AddNextFrame(new TimerData<T> { Action = handler, Arg1 = arg1 });

    /// <summary>
    /// Arms a timer for a script. The three script methods take one handler type, so that a script function is one key with any number of
    /// arguments. Scripts compute delays from deadlines: a deadline that has passed runs at once.
    /// </summary>
    [LuaVisible("AddTimer")]
    public static uint AddScriptTimer(
        long start,
        int interval,
        Action<object?, object?, object?> handler,
        object? arg1 = null,
        object? arg2 = null,
        object? arg3 = null
    ) => AddTimer((uint)Math.Clamp(start, 0, uint.MaxValue), interval, handler, arg1, arg2, arg3);

    [LuaVisible("DelTimer")]
    public static void DelScriptTimer(Action<object?, object?, object?> handler) => DelTimer(handler);

    [LuaVisible("CallNextFrame")]
    public static void CallScriptNextFrame(
        Action<object?, object?, object?> handler,
        object? arg1 = null,
        object? arg2 = null,
        object? arg3 = null
    ) =>
        AddNextFrame(
            new TimerData<object?, object?, object?>
            {
                Action = handler,
                Arg1 = arg1,
                Arg2 = arg2,
                Arg3 = arg3,
            }
        );

    [LuaHidden]
    public static void Tick()
    {
        queue.Tick(OnFailure);
        RunNextFrameCalls();
    }

    /// <summary>Drops the timers; next-frame calls stay.</summary>
    public static void Reset() => queue.Reset();

    public static int getCurrentTime() => TimerManager.getCurrentTime();

    public static string getTimeFmt(long second)
    {
        long left = TimeLeft(second);
        return $"{left / 3600:00}:{left % 3600 / 60:00}:{left % 60:00}";
    }

    public static string getTimeFm(long second)
    {
        long left = TimeLeft(second);
        return $"{left % 3600 / 60}:{left % 60:00}";
    }

    public static string getTimeStr(long second) =>
        TimeLeft(second) switch
        {
            < 3600 and var left => left / 60 + "分钟",
            < 86400 => second / 3600 + "小时",
            _ => second / 86400 + "天",
        };

    /// <summary>Clamps a time to zero. Scripts count down to deadlines: one that has passed reads as zero, not as 136 years.</summary>
    static long TimeLeft(long seconds) => Math.Max(seconds, 0);

    static void OnFailure(AbsTimerData timer, Exception e)
    {
        string prefix = timer.NInterval > 0 ? "do action error1:" : "do action error2:";
        LoggerHelper.Error(prefix + e.Message + ",stack:" + e.StackTrace, true);
        queue.Remove(timer.Action!);
    }

    static void AddNextFrame(AbsTimerData call)
    {
        queue.Prepare(call, 0, 0);
        lock (m_nextCallLock)
        {
            int known = m_nextCall.FindIndex(waiting => Equals(waiting.Action, call.Action));
            if (known < 0)
                m_nextCall.Add(call);
            // the handler has already run in this tick, so the call waits for the next: a handler that adds itself would loop for ever
            else if (known < ranNextCalls && !m_nextCallAgain.Exists(waiting => Equals(waiting.Action, call.Action)))
                m_nextCallAgain.Add(call);
        }
    }

    /// <summary>
    /// Runs the next-frame calls, also those that are added meanwhile. After a failing call the rest waits for the next tick.
    /// </summary>
    static void RunNextFrameCalls()
    {
        try
        {
            while (TakeNextCall() is { } call)
                call.DoAction();
        }
        finally
        {
            lock (m_nextCallLock)
            {
                m_nextCall.RemoveRange(0, ranNextCalls);
                ranNextCalls = 0;
                m_nextCall.AddRange(m_nextCallAgain);
                m_nextCallAgain.Clear();
            }
        }
    }

    static AbsTimerData? TakeNextCall()
    {
        lock (m_nextCallLock)
            return ranNextCalls < m_nextCall.Count ? m_nextCall[ranNextCalls++] : null;
    }
}
