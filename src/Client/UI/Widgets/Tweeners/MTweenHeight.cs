/// <summary>
/// Tweens the height of its element.
/// Nothing here uses it; <see cref="Tween"/> resizes elements instead. Kept for templates, which can name it.
/// </summary>
public partial class MTweenHeight : MTweenValue<float>
{
    public MTweenHeight() => from = to = 100;

    public override float value
    {
        get => GameObject.Rect?.Size.Y ?? 0;
        set => GameObject.Rect?.SetSize(RectAxis.Vertical, value);
    }

    public static MTweenHeight Begin(RectTransform rect, float duration, float height) =>
        Begin<MTweenHeight>(rect.GameObject, duration, height);

    protected override void OnUpdate(float factor, bool isFinished) => value = MathF.Round(float.Lerp(from, to, factor));
}
