/*
 * Derives one side of a rectangle from the other, or both from the parent, as soon as a setting,
 * the size, the parent or the enabled state changes. The layout passes are therefore empty, and
 * every trigger ends in Fit.
 */
namespace Engine;

public enum AspectMode
{
    None,
    WidthControlsHeight,
    HeightControlsWidth,
    FitInParent,
    EnvelopeParent,
}

/// <summary>Keeps the ratio of its object's width to its height. Acts at once, whenever a size changes.</summary>
public class AspectRatioFitter : Component, ILayoutSelfController
{
    [Authored]
    public AspectMode Mode
    {
        get;
        set
        {
            field = value;
            Fit();
        }
    }

    /// <summary>The width divided by the height.</summary>
    [Authored]
    public float Ratio
    {
        get;
        set
        {
            field = value;
            Fit();
        }
    } = 1;

    protected internal override bool NeedsRect => true;

    public void SetLayoutHorizontal() { }

    public void SetLayoutVertical() { }

    protected override void OnEnabled() => Fit();

    protected override void OnStart() => Fit();

    protected override void OnRectChanged() => Fit();

    protected override void OnParentChanged() => Fit();

    bool fitting;

    void Fit()
    {
        // A ratio of zero or less leaves the size as it is, which also keeps the divisions below
        // from dividing by zero.
        if (fitting || Mode == AspectMode.None || Ratio <= 0 || !IsActive || Transform is not RectTransform rect)
            return;
        // Setting a size can raise OnRectChanged, which calls Fit again; the flag ends that
        // recursion.
        fitting = true;
        if (Mode == AspectMode.WidthControlsHeight)
            rect.SetSize(RectAxis.Vertical, rect.Size.X / Ratio);
        else if (Mode == AspectMode.HeightControlsWidth)
            rect.SetSize(RectAxis.Horizontal, rect.Size.Y * Ratio);
        else if (rect.Parent is RectTransform parent)
            FillParent(rect, parent.Size);
        fitting = false;
    }

    void FillParent(RectTransform rect, Vector2 parent)
    {
        // With a 200 by 100 parent and ratio 1, fitting goes by height and gives 100 by 100, while
        // enveloping goes by width and gives 200 by 200.
        bool byWidth = (parent.X / Ratio <= parent.Y) == (Mode == AspectMode.FitInParent);
        rect.Stretch();
        rect.SizeDelta = byWidth ? new(0, parent.X / Ratio - parent.Y) : new(parent.Y * Ratio - parent.X, 0);
    }
}
