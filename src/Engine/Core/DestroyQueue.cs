namespace Engine;

/// <summary>The objects that wait for destruction, in this frame or after a delay.</summary>
internal static class DestroyQueue
{
    static readonly List<EngineObject> waiting = [];
    static readonly List<(EngineObject What, double Time)> later = [];

    public static void Add(EngineObject x, float delay)
    {
        if (delay > 0)
        {
            later.Add((x, Time.ScaledClock + delay));
            return;
        }
        if (x.IsDestroyRequested)
            return;
        x.RequestDestroy();
        waiting.Add(x);
    }

    /// <summary>Moves the objects whose delay is over into this frame's destruction pass.</summary>
    public static void Tick()
    {
        int kept = 0;
        for (int i = 0; i < later.Count; i++)
        {
            var (what, time) = later[i];
            if (what.IsDestroyed)
                continue;
            if (time <= Time.ScaledClock + Time.Hair)
                Add(what, 0);
            else
                later[kept++] = later[i];
        }
        later.RemoveRange(kept, later.Count - kept);
    }

    /// <summary>Destroys all waiting objects, including any that their destroy callbacks add.</summary>
    public static void Run()
    {
        for (int i = 0; i < waiting.Count; i++)
            if (!waiting[i].IsDestroyed)
                waiting[i].DestroyNow();
        waiting.Clear();
    }

    public static void Reset()
    {
        waiting.Clear();
        later.Clear();
    }
}
