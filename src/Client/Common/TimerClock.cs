/// <summary>The clock that timers, time limits and time stamps read; tests and walks put a clock of their own here.</summary>
public static class TimerClock
{
    public static TimeProvider Source { get; set; } = TimeProvider.System;
    public static long Now => Source.GetTimestamp();
    public static DateTimeOffset UtcNow => Source.GetUtcNow();

    public static long MillisecondsSince(long timestamp) => (long)Source.GetElapsedTime(timestamp).TotalMilliseconds;
}
