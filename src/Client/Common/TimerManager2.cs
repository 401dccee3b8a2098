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

    /// <summary>Milliseconds to the first run and between runs; an interval of 0 or less runs once.</summary>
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

    public static void DelTimer(Action handler) => queue.Remove(handler);

    public static void DelTimer<T>(Action<T> handler) => queue.Remove(handler);

    public static void DelTimer<T, U>(Action<T, U> handler) => queue.Remove(handler);

    public static void DelTimer<T, U, V>(Action<T, U, V> handler) => queue.Remove(handler);

    /// <summary>Runs the handler at the end of the next pump, once, however often it is asked for until then.</summary>
    public static void CallNextFrame(Action handler) => AddNextFrame(new TimerData { Action = handler });

    public static void CallNextFrame<T>(Action<T> handler, T arg1) => AddNextFrame(new TimerData<T> { Action = handler, Arg1 = arg1 });

    [LuaHidden]
    public static void Tick()
    {
        queue.Tick(OnFailure);
        RunNextFrameCalls();
    }

    /// <summary>Drops the timers; next-frame calls stay.</summary>
    public static void Reset() => queue.Reset();

    public static int getCurrentTime() => TimerManager.getCurrentTime();

    public static string getTimeFmt(uint second) => $"{second / 3600:00}:{second % 3600 / 60:00}:{second % 60:00}";

    public static string getTimeFm(uint second) => $"{second % 3600 / 60}:{second % 60:00}";

    public static string getTimeStr(uint second) =>
        second switch
        {
            < 3600 => second / 60 + "分钟",
            < 86400 => second / 3600 + "小时",
            _ => second / 86400 + "天",
        };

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
            // it ran in this very pump: dropping the call would lose it, running it now would never end
            else if (known < ranNextCalls && !m_nextCallAgain.Exists(waiting => Equals(waiting.Action, call.Action)))
                m_nextCallAgain.Add(call);
        }
    }

    /// <summary>Calls that are added meanwhile run too. After a failing one the rest waits for the next pump.</summary>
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
