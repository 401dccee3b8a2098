namespace Engine;

/// <summary>Pointer events of a frame, for elements and colliders.</summary>
internal static class PointerFrame
{
    public static void Run() { }
    public static void Reset() { }
}
