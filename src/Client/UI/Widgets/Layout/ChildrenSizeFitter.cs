namespace uiext;

/// <summary>
/// Sizes its own rectangle to the extent of its children, wherever they stand. A child that is stretched with the rectangle, as a background
/// is, and has no preferred size follows the others.
/// </summary>
public sealed class ChildrenSizeFitter : Component, ILayoutElement, ILayoutChildrenFitter
{
    [Authored]
    public bool autoWidth;

    [Authored]
    public bool autoHeight;

    /// <summary>The size of the area that the children cover; -1 on an axis that was never measured.</summary>
    Vector2 extent = new(-1);

    /// <summary>The children that count; collected by the horizontal pass.</summary>
    public List<RectTransform> rectChildren { get; } = [];

    public float MinWidth => extent.X;
    public float PreferredWidth => extent.X;
    public float FlexibleWidth => extent.X;
    public float MinHeight => extent.Y;
    public float PreferredHeight => extent.Y;
    public float FlexibleHeight => extent.Y;
    public int LayoutPriority => 1;

    public bool isRootLayoutGroup => !LayoutRebuilder.HasGroup(Transform.Parent);

    RectTransform Rect => (RectTransform)Transform;
    protected override bool NeedsRect => true;

    public void CalculateInputHorizontal()
    {
        LayoutUtility.CollectChildren(Rect, rectChildren);
        if (autoWidth)
            Measure(RectAxis.Horizontal);
    }

    public void CalculateInputVertical()
    {
        if (autoHeight)
            Measure(RectAxis.Vertical);
    }

    public void SetLayoutHorizontal()
    {
        if (autoWidth)
            Rect.SetSize(RectAxis.Horizontal, extent.X);
    }

    public void SetLayoutVertical()
    {
        if (autoHeight)
            Rect.SetSize(RectAxis.Vertical, extent.Y);
    }

    public void SetDirty()
    {
        if (IsActive)
            LayoutRebuilder.MarkForRebuild(Rect);
    }

    protected override void OnEnabled() => SetDirty();

    protected override void OnDisabled() => LayoutRebuilder.MarkForRebuild(Rect);

    protected override void OnChildrenChanged() => SetDirty();

    protected override void OnChildResized() => SetDirty();

    protected override void OnRectChanged()
    {
        if (isRootLayoutGroup)
            SetDirty();
    }

    void Measure(RectAxis axis)
    {
        int i = (int)axis;
        float low = float.MaxValue;
        float high = float.MinValue;
        foreach (var child in rectChildren)
        {
            float size = LayoutUtility.Preferred(child, axis);
            if (size == 0 && child.AnchorMin[i] != child.AnchorMax[i])
                continue; // its size comes from this rectangle, which would grow with it in every frame
            if (size == 0)
                size = child.Size[i];
            low = Math.Min(low, child.AnchoredPosition[i] - size * child.Pivot[i]);
            high = Math.Max(high, child.AnchoredPosition[i] + size * (1 - child.Pivot[i]));
        }
        float length =
            low <= high ? high - low
            : rectChildren.Count == 0 ? 0
            : Rect.Size[i];
        if (length == extent[i])
            return;
        extent[i] = length;
        SetDirty();
    }
}
