namespace Engine;

/// <summary>This area's part of the frame.</summary>
internal static class InputFrame
{
    /// <summary>Takes the window's events into the state of the new frame; also the news of focus, pause and close.</summary>
    public static void Begin() { }
    public static void Reset() { }
}
