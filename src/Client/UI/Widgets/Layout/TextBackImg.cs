/// <summary>Keeps a background as large as its own rectangle, usually that of a text, plus a margin.</summary>
[Authored]
public sealed class TextBackImg : Component
{
    public RectTransform? target;
    public float paddingX;
    public float paddingY;

    protected override void OnRectChanged()
    {
        if (target == null || GameObject.Rect is not { } own)
            return;
        target.SetSize(RectAxis.Horizontal, own.Size.X + paddingX);
        target.SetSize(RectAxis.Vertical, own.Size.Y + paddingY);
    }
}
