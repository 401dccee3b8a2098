/*
 * Keeps scheduled calls in one list and makes the due ones when Run is called. Add appends an
 * entry, Run lets the entries catch up with Time.ScaledClock, and Cancel or a finished single call
 * only marks entries as over. Run removes the marked ones after its loop, so a called method may
 * add or cancel without shifting the indices.
 */
namespace Engine;

/// <summary>Calls of callable methods after a while, in the order in which they were asked for.</summary>
internal static class DelayedCalls
{
    /// <summary>The most calls that a repetition makes in one frame to catch up with the time that has passed.</summary>
    const int MostCallsInFrame = 1000;

    static readonly List<Entry> waiting = [];

    sealed class Entry(Component host, string method, double due, float period)
    {
        public readonly Component Host = host;
        public readonly string Method = method;
        public readonly float Period = period;
        public double Due = due;
        public bool Over;
    }

    /// <summary>Schedules a call; with a negative period the call is made once.</summary>
    public static void Add(Component host, string method, float delay, float period = -1)
    {
        if (host.IsDestroyed)
            return;
        if (ComponentRegistry.Find(host.GetType())?.Methods.ContainsKey(method) != true)
        {
            Log.Warning($"{host.GetType().Name} on '{host.Name}' has no callable method '{method}'");
            return;
        }
        // A new repetition replaces the one of the same method; single calls that still wait stay.
        if (period >= 0)
            Cancel(host, method, onlyRepeating: true);
        waiting.Add(new Entry(host, method, Time.ScaledClock + Math.Max(0, delay) - Time.Hair, period));
        host.CallCount++;
    }

    public static void Cancel(Component host, string? method = null, bool onlyRepeating = false)
    {
        if (host.CallCount == 0)
            return;
        foreach (var entry in waiting)
            if (ReferenceEquals(entry.Host, host) && (method == null || entry.Method == method) && !(onlyRepeating && entry.Period < 0))
                End(entry);
    }

    public static void Run()
    {
        // Calls added during the loop wait for the next Run, even with a delay of 0.
        int count = waiting.Count;
        for (int i = 0; i < count; i++)
        {
            var entry = waiting[i];
            if (entry.Host.IsDestroyed)
                End(entry);
            CatchUp(entry);
        }
        waiting.RemoveAll(static e => e.Over);
    }

    public static void Reset() => waiting.Clear();

    static void CatchUp(Entry entry)
    {
        // With a period of 0.5, Due at 1 and the clock at 2.1, this calls three times and leaves
        // Due at 2.5.
        for (int calls = 0; !entry.Over && !entry.Host.IsDestroyPending && Time.ScaledClock >= entry.Due; calls++)
        {
            if (calls == MostCallsInFrame)
            {
                Excess.Report(entry.Host, $"'{entry.Method}' is due more than {MostCallsInFrame} times in a frame; the rest is left out");
                entry.Due = double.BitIncrement(Time.ScaledClock);
                return;
            }
            Call(entry);
        }
    }

    /// <summary>
    /// Ends the entry or moves Due on before the method runs, so a single call no longer counts as
    /// waiting when its method schedules itself again.
    /// </summary>
    static void Call(Entry entry)
    {
        // a period of 0 is one call a frame
        if (entry.Period < 0)
            End(entry);
        else
            entry.Due = entry.Period > 0 ? entry.Due + entry.Period : double.BitIncrement(Time.ScaledClock);
        Messages.Call(entry.Host, entry.Method, null);
    }

    static void End(Entry entry)
    {
        // A cancelled entry can end again when its host is found destroyed; CallCount must drop
        // only once.
        if (entry.Over)
            return;
        entry.Over = true;
        entry.Host.CallCount--;
    }
}
