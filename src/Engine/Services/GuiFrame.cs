namespace Engine;

/// <summary>The debug windows of a frame.</summary>
internal static class GuiFrame
{
    public static void Run() { }
    public static void Reset() { }
}
