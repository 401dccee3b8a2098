/*
 * Resizes its own object to the minimum or preferred size found by LayoutUtility, separately for
 * each axis. Changes only ask LayoutRebuilder for a rebuild; the size is set later, when the
 * layout calls the two SetLayout methods.
 */
namespace Engine;

public enum FitMode
{
    Unconstrained,
    MinSize,
    PreferredSize,
}

/// <summary>Gives its object the size that its layout elements ask for.</summary>
public class ContentSizeFitter : Component, ILayoutSelfController
{
    [Authored]
    public FitMode HorizontalFit
    {
        get;
        set
        {
            field = value;
            MarkDirty();
        }
    }

    [Authored]
    public FitMode VerticalFit
    {
        get;
        set
        {
            field = value;
            MarkDirty();
        }
    }

    protected internal override bool NeedsRect => true;

    public virtual void SetLayoutHorizontal() => Fit(RectAxis.Horizontal, HorizontalFit);

    public virtual void SetLayoutVertical() => Fit(RectAxis.Vertical, VerticalFit);

    protected void Fit(RectAxis axis, FitMode mode)
    {
        // An unconstrained axis is not touched, so its size stays free for others to set.
        if (mode == FitMode.Unconstrained || Transform is not RectTransform rect)
            return;
        rect.SetSize(axis, mode == FitMode.MinSize ? LayoutUtility.Min(rect, axis) : LayoutUtility.Preferred(rect, axis));
    }

    protected void MarkDirty()
    {
        if (IsActive && Transform is RectTransform rect)
            LayoutRebuilder.MarkForRebuild(rect);
    }

    protected override void OnEnabled() => MarkDirty();

    protected override void OnDisabled()
    {
        // Unlike MarkDirty this does not ask for IsActive, since a component being disabled could
        // fail that test and the request would be lost.
        if (Transform is RectTransform rect)
            LayoutRebuilder.MarkForRebuild(rect);
    }

    protected override void OnRectChanged()
    {
        if (IsActive && Transform is RectTransform rect)
            LayoutRebuilder.MarkResized(rect);
    }
}
