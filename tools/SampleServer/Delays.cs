namespace SampleServer;

public static class Delays
{
    /// <summary>
    /// Runs the callback once after the delay, on any thread, unless the timer is disposed before. The server never sleeps: a walk's clock
    /// would not wake it.
    /// </summary>
    public static ITimer After(this TimeProvider clock, int milliseconds, Action call) =>
        clock.CreateTimer(_ => call(), null, TimeSpan.FromMilliseconds(milliseconds), Timeout.InfiniteTimeSpan);
}
