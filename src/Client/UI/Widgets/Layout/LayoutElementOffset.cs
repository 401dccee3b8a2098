namespace uiext;

/// <summary>Room around an element of an offset group: left, right, top, bottom.</summary>
public sealed class LayoutElementOffset : Component
{
    [Authored]
    public Vector4 offset;
}
