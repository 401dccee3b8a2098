/// <summary>
/// A clock that stands still until it is moved. Any thread may read it and set timers; they fire inside <see cref="Advance"/>.
/// </summary>
public sealed class HandClock : TimeProvider
{
    static readonly DateTimeOffset Start = new(2024, 1, 1, 12, 0, 0, TimeSpan.Zero);

    readonly List<HandTimer> timers = [];
    long milliseconds;

    /// <summary>How far somebody has set the date and time forward, or back, without any time passing.</summary>
    public TimeSpan SetForward { get; set; }

    /// <summary>
    /// One tick is one millisecond, so timestamps compare directly with a timer's Due.
    /// </summary>
    public override long TimestampFrequency => 1000;

    public override long GetTimestamp() => Interlocked.Read(ref milliseconds);

    /// <summary>
    /// SetForward shifts only the date; timers go by GetTimestamp and do not notice it.
    /// </summary>
    public override DateTimeOffset GetUtcNow() => Start.AddMilliseconds(GetTimestamp()) + SetForward;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new HandTimer(this, () => callback(state));
        timer.Change(dueTime, period);
        return timer;
    }

    public void Advance(int milliseconds)
    {
        Interlocked.Add(ref this.milliseconds, milliseconds);
        // The clock already stands at its new time, so callbacks see the end of the step, and a
        // timer they set without delay fires in this same loop. They run outside the lock, so
        // other threads can set timers meanwhile.
        while (TakeDue() is { } timer)
            timer.Fire();
    }

    HandTimer? TakeDue()
    {
        lock (timers)
        {
            if (timers.MinBy(timer => timer.Due) is not { } first || first.Due > GetTimestamp())
                return null;
            // Counting from the old due time keeps the rhythm: with a period of 30, Advance(100)
            // from 0 fires for 30, 60 and 90, and leaves 120. A zero or infinite (-1) period fires
            // once.
            if (first.Period > 0)
                first.Due += first.Period;
            else
                timers.Remove(first);
            return first;
        }
    }

    sealed class HandTimer(HandClock clock, Action fire) : ITimer
    {
        public Action Fire => fire;
        public long Due { get; set; }
        public long Period { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            lock (clock.timers)
            {
                // Removing first keeps a timer from being listed twice. An infinite due time then
                // leaves it out, which is how Dispose stops it.
                clock.timers.Remove(this);
                Due = clock.GetTimestamp() + (long)dueTime.TotalMilliseconds;
                Period = (long)period.TotalMilliseconds;
                if (dueTime != Timeout.InfiniteTimeSpan)
                    clock.timers.Add(this);
            }
            return true;
        }

        public void Dispose() => Change(Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
