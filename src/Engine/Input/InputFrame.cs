namespace Engine;

/// <summary>This area's part of the frame.</summary>
internal static class InputFrame
{
    /// <summary>Takes the window's events into the state of the new frame; also the news of focus, pause and close.</summary>
    public static void Begin() { }
    /// <summary>An event of the window, in the order of arrival. <see cref="Screen.FromWindow"/> turns its positions into ours.</summary>
    public static void Handle(in SDL.SDL_Event e) { }
    public static void Reset() { }
}
