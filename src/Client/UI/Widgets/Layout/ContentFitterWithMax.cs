/// <summary>Fits its content, up to a greatest width.</summary>
public partial class ContentFitterWithMax : ContentSizeFitter
{
    /// <summary>The greatest width; 0 for no limit.</summary>
    [Authored]
    public float maxWidth;

    public override void SetLayoutHorizontal()
    {
        if (HorizontalFit != FitMode.PreferredSize || maxWidth <= 0)
        {
            base.SetLayoutHorizontal();
            return;
        }
        var rect = (RectTransform)Transform;
        rect.SetSize(RectAxis.Horizontal, Math.Min(LayoutUtility.Preferred(rect, RectAxis.Horizontal), maxWidth));
    }
}
