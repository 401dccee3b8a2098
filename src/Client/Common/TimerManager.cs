/// <summary>
/// Delayed and repeating calls by id; one handler may wait many times. An exception in a handler reaches the caller of <see cref="Tick"/>.
/// </summary>
public static class TimerManager
{
    static readonly TimerQueue<uint> queue = new(timer => timer.NTimerId);

    /// <summary>The number of armed timers.</summary>
    internal static int Count => queue.Count;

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

    public static void DelTimer(uint timerId) => queue.Remove(timerId);

    public static void Tick() => queue.Tick();

    public static void Reset() => queue.Reset();

    /// <summary>Returns the game time at the start of the frame, in milliseconds. The timers run on another clock.</summary>
    public static int getCurrentTime() => (int)(Time.Now * 1000f);
}
