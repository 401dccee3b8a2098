namespace Engine;

/// <summary>Layout and mesh rebuild of a frame.</summary>
internal static class CanvasFrame
{
    public static void Run() { }
    public static void Reset() { }
}
