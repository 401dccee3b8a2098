/// <summary>Fits its content, up to a greatest width.</summary>
public partial class ContentFitterWithMax : ContentSizeFitter
{
    /// <summary>The greatest width; 0 for no limit.</summary>
    [Authored]
    public float maxWidth;

    public override void SetLayoutHorizontal()
    {
        base.SetLayoutHorizontal();
        if (HorizontalFit != FitMode.PreferredSize)
            return;
        var rect = (RectTransform)Transform;
        float width = LayoutUtility.Preferred(rect, RectAxis.Horizontal);
        rect.SetSize(RectAxis.Horizontal, maxWidth > 0 ? Math.Min(width, maxWidth) : width);
    }
}
