/// <summary>
/// What both timer services are made of: pending calls by key, and a clock of whole milliseconds that starts with the first pump (a call of
/// <see cref="Tick"/>). Timers may be added and removed on any thread; handlers run in the pump, never under the lock.
/// </summary>
public sealed class TimerQueue<K>(Func<AbsTimerData, K> keyOf)
    where K : notnull
{
    /// <summary>The milliseconds that one pump may spend on due timers; the rest waits for the next frame.</summary>
    const long BudgetMs = 20;

    readonly KeyedPriorityQueue<K, AbsTimerData, ulong> queue = new();
    readonly Lock queueLock = new();
    uint nextTimerId;
    long tick;
    long? started; // when the first pump began

    public int Count
    {
        get
        {
            lock (queueLock)
                return queue.Count;
        }
    }

    /// <summary>Adds a timer. A start of 2^31 or more is a negative number of the caller's: the timer is due at once.</summary>
    public uint Add(AbsTimerData timer, uint start, int interval) => AddAfter(timer, (int)start, interval);

    /// <summary>Adds a timer with a delay of any length; a negative one is due at once.</summary>
    public uint AddAfter(AbsTimerData timer, long delay, int interval)
    {
        Number(timer);
        timer.NInterval = interval;
        // the added 1 keeps a timer that a handler adds from running in the same pump
        timer.UnNextTick = (ulong)Math.Max(0, Interlocked.Read(ref tick) + delay + 1);
        Enqueue(timer);
        return timer.NTimerId;
    }

    /// <summary>Gives a call its id. Calls that wait elsewhere get theirs here too.</summary>
    public void Number(AbsTimerData call) => call.NTimerId = Interlocked.Increment(ref nextTimerId);

    public bool Has(K key)
    {
        lock (queueLock)
            return queue.Contains(key);
    }

    public void Remove(K key)
    {
        lock (queueLock)
            queue.Remove(key);
    }

    /// <summary>Runs what is due. A failure ends the pump unless <paramref name="failed"/> takes it.</summary>
    public void Tick(Action<AbsTimerData, Exception>? failed = null)
    {
        long began = AdvanceClock();
        while (TimerClock.MillisecondsSince(began) < BudgetMs && TakeDue() is { } timer)
        {
            // a repeating timer is back in the queue before it runs, so that its handler can end or move it
            if (timer.NInterval > 0)
                Repeat(timer);
            try
            {
                timer.DoAction();
            }
            catch (Exception e) when (failed != null)
            {
                failed(timer, e);
            }
        }
    }

    /// <summary>Drops all calls; the clock starts anew with the next pump.</summary>
    public void Reset()
    {
        started = null;
        Interlocked.Exchange(ref tick, 0);
        Interlocked.Exchange(ref nextTimerId, 0);
        lock (queueLock)
            while (queue.Count > 0)
                queue.Dequeue();
    }

    /// <summary>
    /// Sets the clock to the time since the first pump; adding up the whole milliseconds of each frame would lose a hundredth. Returns when
    /// this pump began.
    /// </summary>
    long AdvanceClock()
    {
        long now = TimerClock.Now;
        started ??= now;
        Interlocked.Exchange(ref tick, TimerClock.MillisecondsSince(started.Value));
        return now;
    }

    AbsTimerData? TakeDue()
    {
        lock (queueLock)
            return queue.Peek() is { } first && first.UnNextTick <= (ulong)tick ? queue.Dequeue() : null;
    }

    void Repeat(AbsTimerData timer)
    {
        timer.UnNextTick += (ulong)timer.NInterval;
        // late by more than a whole interval: no catching up
        if (timer.UnNextTick < (ulong)tick)
            timer.UnNextTick = (ulong)(tick + timer.NInterval);
        Enqueue(timer);
    }

    void Enqueue(AbsTimerData timer)
    {
        lock (queueLock)
            queue.Enqueue(keyOf(timer), timer, timer.UnNextTick);
    }
}
