namespace Engine;

/// <summary>The numbers of the mouse buttons in <see cref="Input"/> and in pointer events.</summary>
internal static class MouseButton
{
    public const int Left = 0;
    public const int Right = 1;
    public const int Middle = 2;
    public const int Count = 3;
}
