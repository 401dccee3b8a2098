namespace Engine;

/// <summary>Layout and mesh rebuild of a frame.</summary>
internal static class CanvasFrame
{
    public static void Run() { }
    /// <summary>
    /// Adds the canvases that the list's camera shows, in tree order; without a camera, those that lie over the screen. Each canvas,
    /// and each nested one with an order of its own, is one entry.
    /// </summary>
    public static void Collect(DrawList list) { }
    public static void Reset() { }
}
