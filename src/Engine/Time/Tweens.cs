namespace Engine;

/// <summary>The running tweens in the order in which they were made.</summary>
internal static class Tweens
{
    static TweenHandle[] running = new TweenHandle[512];
    static int count;

    public static int Count => count;

    public static TweenHandle Start(Motion motion, float seconds, EngineObject? target = null)
    {
        var tween = new TweenHandle(motion, seconds, target);
        if (target is not null)
            Tie(target, tween);
        Add(tween);
        return tween;
    }

    public static void Add(TweenHandle tween)
    {
        if (count == running.Length)
            Array.Resize(ref running, count * 2);
        running[count++] = tween;
        tween.Listed = true;
    }

    /// <summary>Records the tween on the object, so that killing or pausing an object's tweens needs no search.</summary>
    public static void Tie(EngineObject to, TweenHandle tween)
    {
        var own = to.OwnTweens ??= [];
        if (own.Count > 0 && own.Count == own.Capacity)
        {
            own.RemoveAll(static t => !t.IsAlive);
            if (own.Count > own.Capacity / 2)
                own.Capacity *= 2;
        }
        own.Add(tween);
    }

    /// <summary>Completes the tween of the same kind that is on its way on the tween's object.</summary>
    public static void CompleteOthers(TweenHandle tween)
    {
        var others = OfSameKind(tween);
        foreach (var other in others)
            if (other.IsOnItsWay)
                other.Complete();
        // a callback may just have made the next one, which belongs to the order before this tween
        foreach (var other in OfSameKind(tween).Except(others))
            other.Kill();
    }

    static List<TweenHandle> OfSameKind(TweenHandle tween) =>
        tween.Holder?.OwnTweens?.FindAll(other => other.Kind == tween.Kind && !ReferenceEquals(other, tween)) ?? [];

    public static void Run()
    {
        float scaled = Time.Delta;
        float real = Time.UnscaledDelta;
        int end = count;
        int kept = 0;
        for (int i = 0; i < end; i++)
        {
            var tween = running[i];
            if (tween.Nested || !Advance(tween, scaled, real))
            {
                tween.Listed = false;
                continue;
            }
            if (kept != i)
                running[kept] = tween;
            kept++;
        }
        if (kept == end)
            return;
        // callbacks may have added more tweens at the end
        Array.Copy(running, end, running, kept, count - end);
        int left = count - (end - kept);
        Array.Clear(running, left, count - left);
        count = left;
    }

    static bool Advance(TweenHandle tween, float scaled, float real)
    {
        try
        {
            return tween.Advance(scaled, real);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"the setter of {tween.Described}");
            tween.Kill();
            return false;
        }
    }

    public static void KillAll(EngineObject? of, bool complete = false)
    {
        if (of?.OwnTweens is not { } own)
            return;
        of.OwnTweens = null;
        foreach (var tween in own)
        {
            if (complete)
                tween.Complete();
            tween.Kill();
        }
    }

    public static void PauseAll(EngineObject? of)
    {
        if (of?.OwnTweens is { } own)
            foreach (var tween in own)
                tween.Pause();
    }

    public static void PlayAll(EngineObject of)
    {
        foreach (var tween in of.OwnTweens?.FindAll(static t => t is { IsAlive: true, Paused: true }) ?? [])
            tween.Play();
    }

    public static void Reset()
    {
        for (int i = 0; i < count; i++)
            running[i].Kill();
        Array.Clear(running, 0, count);
        count = 0;
    }
}
