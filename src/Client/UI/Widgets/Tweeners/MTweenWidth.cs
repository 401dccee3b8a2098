/// <summary>
/// Tweens the width of its element.
/// Nothing here uses it; <see cref="Tween"/> resizes elements instead. Kept for templates, which can name it.
/// </summary>
public partial class MTweenWidth : MTweenValue<int>
{
    public MTweenWidth() => from = to = 100;

    public override int value
    {
        get => (int)(GameObject.Rect?.Size.X ?? 0);
        set => GameObject.Rect?.SetSize(RectAxis.Horizontal, value);
    }

    public static MTweenWidth Begin(RectTransform widget, float duration, int width) =>
        Begin<MTweenWidth>(widget.GameObject, duration, width);

    protected override void OnUpdate(float factor, bool isFinished) => value = (int)MathF.Round(float.Lerp(from, to, factor));
}
