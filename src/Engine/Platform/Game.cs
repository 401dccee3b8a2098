namespace Engine;

public sealed record GameOptions
{
    public string Title { get; init; } = "";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;
    /// <summary>Draws without a display.</summary>
    public bool Offscreen { get; init; }
    public bool Hidden { get; init; }
}

/// <summary>Window, frame loop and end of the program.</summary>
public static class GameWindow
{
    /// <summary>Opens the window, calls <paramref name="start"/>, then runs frames until the program is to end. The exit code.</summary>
    public static int Run(GameOptions options, Action start) => throw new NotImplementedException();
    public static bool IsOpen => throw new NotImplementedException();
}
