using System.Diagnostics;

namespace Engine;

/// <summary>The scaled and the unscaled clock of the game; both advance once, at the beginning of each frame.</summary>
public static class Time
{
    public const float FixedStep = 0.02f;

    /// <summary>The highest time scale; limited because each frame has to catch up with its fixed steps.</summary>
    const float HighestScale = 100;

    static double scaled;
    static double unscaled;
    static double fixedDebt;
    static Stopwatch? real;

    public static float Now => (float)scaled;
    public static float Delta { get; private set; }
    public static float UnscaledNow => (float)unscaled;
    public static float UnscaledDelta { get; private set; }

    /// <summary>
    /// The real seconds since the start, read at this moment; without <see cref="UseRealClock"/>, as in tests, the unscaled clock.
    /// </summary>
    public static float RealNow => (float)(real?.Elapsed.TotalSeconds ?? unscaled);
    public static int FrameCount { get; private set; }

    /// <summary>The time scale, from 0 to 100; the last writer wins, also over a slow motion.</summary>
    public static float Scale
    {
        get => SlowMotion ?? field;
        set
        {
            field = Possible(value);
            SlowMotion = null;
        }
    } = 1;

    /// <summary>Stands in for the time scale that was set, until this is null again or somebody sets another time scale.</summary>
    [LuaHidden]
    public static float? SlowMotion
    {
        get;
        set => field = value is { } scale ? Possible(scale) : null;
    }

    /// <summary>The tolerance for comparing times: sums of frame times miss round figures by less than this.</summary>
    internal const double Hair = 1e-5;
    internal static double ScaledClock => scaled;
    internal static double UnscaledClock => unscaled;

    /// <summary>
    /// Makes <see cref="RealNow"/> follow the real time; without this call the world has only the time that <see cref="World.Step(float)"/>
    /// gives.
    /// </summary>
    internal static void UseRealClock() => real = Stopwatch.StartNew();

    internal static void Advance(float seconds, float realSeconds)
    {
        FrameCount++;
        Delta = seconds * Math.Max(0, Scale);
        UnscaledDelta = realSeconds;
        scaled += Delta;
        unscaled += realSeconds;
        fixedDebt += Delta;
    }

    internal static bool TakeFixedStep()
    {
        if (fixedDebt < FixedStep - Hair)
            return false;
        fixedDebt -= FixedStep;
        return true;
    }

    static float Possible(float value)
    {
        float scale = float.IsNaN(value) ? 1 : Math.Min(value, HighestScale);
        if (scale != value)
            Excess.Report($"A time scale of {value} is not possible, it is {scale} instead");
        return scale;
    }

    internal static void Reset()
    {
        scaled = unscaled = fixedDebt = 0;
        Delta = UnscaledDelta = 0;
        FrameCount = 0;
        Scale = 1;
        real = null;
    }
}
