/*
 * Advances the registered particle systems and then the trails when Run is called, each inside
 * Guarded. ParticleSystem adds itself to the list when it is enabled and removes itself when it is
 * disabled, so a disabled system stands still.
 */
namespace Engine;

/// <summary>Advances all particle systems and trails once a frame.</summary>
internal static class ParticleFrame
{
    static readonly List<ParticleSystem> systems = [];
    static readonly List<TrailRenderer> trails = [];

    public static void Run()
    {
        for (int i = 0; i < systems.Count; i++)
            Guarded(systems[i], static x => x.Advance(x.UnscaledTime ? Time.UnscaledDelta : Time.Delta));
        for (int i = 0; i < trails.Count; i++)
            Guarded(trails[i], static x => x.Advance(Time.Delta));
    }

    /// <summary>
    /// Catches and reports an exception per component, so that one failing system does not keep
    /// those after it from advancing.
    /// </summary>
    static void Guarded<T>(T source, Action<T> advance)
        where T : Component
    {
        try
        {
            advance(source);
        }
        catch (Exception e)
        {
            Failures.Report(source, "particles", e);
        }
    }

    public static void Add(ParticleSystem x) => systems.Add(x);

    public static void Remove(ParticleSystem x) => systems.Remove(x);

    public static void Add(TrailRenderer x) => trails.Add(x);

    public static void Remove(TrailRenderer x) => trails.Remove(x);

    public static void Reset()
    {
        systems.Clear();
        trails.Clear();
    }
}
