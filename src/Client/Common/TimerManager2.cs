/// <summary>
/// Delayed, repeating and next-frame calls by handler: arming a handler again moves its timer. Callable from any thread; handlers
/// run on the main thread.
/// </summary>
[LuaVisible("TimerManager2")]
public static class TimerManager2
{
    static readonly TimerQueue<Delegate> queue = new(timer => timer.Action!);
    static readonly Lock nextCallLock = new();
    static readonly HashSet<Delegate> nextHandlers = [];
    static readonly List<AbsTimerData> none = [];
    static List<AbsTimerData> nextCall = [];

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

    /// <summary>Arms a repeating timer that starts at once, unless the handler has one already: that one keeps its time.</summary>
    internal static void KeepTimer(int interval, Action handler)
    {
        if (!queue.Has(handler))
            AddTimer(0, interval, handler);
    }

    [LuaHidden]
    public static void DelTimer(Action? handler) => Remove(handler);

    public static void DelTimer<T>(Action<T>? handler) => Remove(handler);

    public static void DelTimer<T, U>(Action<T, U>? handler) => Remove(handler);

    public static void DelTimer<T, U, V>(Action<T, U, V>? handler) => Remove(handler);

    /// <summary>
    /// Runs the handler at the end of the next tick, once, however often it is asked for until then. What such a call asks for itself waits
    /// for the tick after.
    /// </summary>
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
    ) => queue.AddAfter(ScriptCall(handler, arg1, arg2, arg3), Math.Max(start, 0), interval);

    [LuaVisible("DelTimer")]
    public static void DelScriptTimer(Action<object?, object?, object?>? handler) => DelTimer(handler);

    [LuaVisible("CallNextFrame")]
    public static void CallScriptNextFrame(
        Action<object?, object?, object?> handler,
        object? arg1 = null,
        object? arg2 = null,
        object? arg3 = null
    ) => AddNextFrame(ScriptCall(handler, arg1, arg2, arg3));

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

    static TimerData<object?, object?, object?> ScriptCall(
        Action<object?, object?, object?> handler,
        object? arg1,
        object? arg2,
        object? arg3
    ) =>
        new()
        {
            Action = handler,
            Arg1 = arg1,
            Arg2 = arg2,
            Arg3 = arg3,
        };

    static void Remove(Delegate? handler)
    {
        if (handler != null)
            queue.Remove(handler);
    }

    static void OnFailure(AbsTimerData timer, Exception e)
    {
        LogFailure(timer, e);
        queue.Remove(timer.Action!);
    }

    static void LogFailure(AbsTimerData call, Exception e)
    {
        string prefix = call.NInterval > 0 ? "do action error1:" : "do action error2:";
        LoggerHelper.Error(prefix + e.Message + ",stack:" + e.StackTrace, true);
    }

    static void AddNextFrame(AbsTimerData call)
    {
        ArgumentNullException.ThrowIfNull(call.Action, "handler");
        queue.Number(call);
        lock (nextCallLock)
            if (nextHandlers.Add(call.Action))
                nextCall.Add(call);
    }

    static void RunNextFrameCalls()
    {
        foreach (var call in TakeNextFrameCalls())
        {
            try
            {
                call.DoAction();
            }
            catch (Exception e)
            {
                LogFailure(call, e);
            }
        }
    }

    static List<AbsTimerData> TakeNextFrameCalls()
    {
        lock (nextCallLock)
        {
            if (nextCall.Count == 0)
                return none;
            var calls = nextCall;
            nextCall = [];
            nextHandlers.Clear();
            return calls;
        }
    }
}
