namespace Engine;

/// <summary>Drawing of a frame, with or without a window.</summary>
internal static class CameraFrame
{
    /// <summary>Cameras by depth: pre-cull, pre-render, draw, post-render.</summary>
    public static void Draw() { }
    /// <summary>Shows the picture.</summary>
    public static void Present() { }
    public static void Reset() { }
}
