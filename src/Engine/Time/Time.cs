namespace Engine;

/// <summary>The clocks, read at the frame's begin.</summary>
public static class Time
{
    public const float FixedStep = 0.02f;
    public static float Now => throw new NotImplementedException();
    public static float Delta => throw new NotImplementedException();
    public static float UnscaledNow => throw new NotImplementedException();
    public static float UnscaledDelta => throw new NotImplementedException();
    /// <summary>Real seconds since the start, at this moment.</summary>
    public static float RealNow => throw new NotImplementedException();
    public static int FrameCount => throw new NotImplementedException();
    /// <summary>0 is allowed; the last writer wins.</summary>
    public static float Scale { get; set; } = 1;
}
