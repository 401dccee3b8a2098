/*
 * Declares the types through which UI objects negotiate their sizes: elements answer with minimum,
 * preferred and flexible sizes, and controllers turn such answers into sizes and positions. Work
 * is split by axis, horizontal first, so that a height can follow from a width. A layout group is
 * element and controller at once, which lets groups nest. Its horizontal measuring must come
 * first, because the later steps read the child list made there. Row and column groups share one
 * base class and differ in the flag they pass to it, while the fitters control their own object.
 */
namespace Engine;

/// <summary>Sizes that layout groups ask for. Negative: no opinion.</summary>
public interface ILayoutElement
{
    float MinWidth { get; }
    float PreferredWidth { get; }
    float FlexibleWidth { get; }
    float MinHeight { get; }
    float PreferredHeight { get; }
    float FlexibleHeight { get; }
    int LayoutPriority { get; }
    /// <summary>Measures, children first; horizontal before vertical.</summary>
    void CalculateInputHorizontal() { }
    /// <summary>
    /// Both measuring methods have empty bodies, so an element whose sizes are ready at any time,
    /// such as LayoutElement, need not write them. A class that relies on these defaults offers
    /// them only through the interface type.
    /// </summary>
    void CalculateInputVertical() { }
}

/// <summary>
/// Kept apart from ILayoutElement, so that a component can take its object out of a group's child
/// list without answering for sizes.
/// </summary>
public interface ILayoutIgnorer
{
    bool IgnoreLayout { get; }
}

/// <summary>Places itself or its children; parents come first.</summary>
public interface ILayoutController
{
    /// <summary>
    /// Widths are set in a pass of their own because heights may depend on them: a flexible grid,
    /// for instance, counts its rows from the width of its area.
    /// </summary>
    void SetLayoutHorizontal();
    void SetLayoutVertical();
}

/// <summary>Places itself only, before the groups.</summary>
public interface ILayoutSelfController : ILayoutController;

public static class LayoutRebuilder
{
    /// <summary>Before the next drawing.</summary>
    public static void MarkForRebuild(RectTransform rect) => throw new NotImplementedException();
    /// <summary>Within this call.</summary>
    public static void ForceRebuildImmediate(RectTransform rect) => throw new NotImplementedException();
}

/// <summary>Values of the enabled answer of highest priority.</summary>
public static class LayoutUtility
{
    public static float Min(RectTransform rect, RectAxis axis) => throw new NotImplementedException();
    public static float Preferred(RectTransform rect, RectAxis axis) => throw new NotImplementedException();
    public static float Flexible(RectTransform rect, RectAxis axis) => throw new NotImplementedException();
}

/// <summary>
/// The six sizes start at -1, which means no opinion, so a new component leaves each size to other
/// elements until a value is set. Zero is a real answer and not the same as unset.
/// </summary>
public class LayoutElement : Component, ILayoutElement, ILayoutIgnorer
{
    [Authored] public bool IgnoreLayout { get; set; }
    [Authored] public float MinWidth { get; set; } = -1;
    [Authored] public float PreferredWidth { get; set; } = -1;
    [Authored] public float FlexibleWidth { get; set; } = -1;
    [Authored] public float MinHeight { get; set; } = -1;
    [Authored] public float PreferredHeight { get; set; } = -1;
    [Authored] public float FlexibleHeight { get; set; } = -1;
    /// <summary>
    /// One above the 0 that LayoutGroup and Image return, so a size set here outranks theirs: with
    /// a group preferring 120 and PreferredWidth 200 here, 200 counts.
    /// </summary>
    [Authored] public int LayoutPriority { get; set; } = 1;
}

/// <summary>
/// Answers its parent with totals for its children and places those children itself, so a group can
/// be the child of another group.
/// </summary>
public abstract class LayoutGroup : Component, ILayoutElement, ILayoutController
{
    /// <summary>Left, right, top, bottom.</summary>
    [Authored] public Vector4 Padding { get; set; }
    [Authored] public TextAlignment ChildAlignment { get; set; }
    protected RectTransform Rect => throw new NotImplementedException();
    /// <summary>Active children that do not ignore layout; made by <see cref="CalculateInputHorizontal"/>.</summary>
    protected List<RectTransform> RectChildren { get; } = [];

    /// <summary>
    /// Virtual rather than abstract because it has shared work, the making of RectChildren.
    /// Overrides call it before they measure, or they would work on an old or empty list.
    /// </summary>
    public virtual void CalculateInputHorizontal() => throw new NotImplementedException();
    public abstract void CalculateInputVertical();
    public abstract void SetLayoutHorizontal();
    public abstract void SetLayoutVertical();

    protected float StartOffset(RectAxis axis, float requiredWithoutPadding) => throw new NotImplementedException();
    protected void SetInputForAxis(float min, float preferred, float flexible, RectAxis axis) => throw new NotImplementedException();
    protected void SetChildAlongAxis(RectTransform child, RectAxis axis, float position, float size) => throw new NotImplementedException();
    protected void SetChildAlongAxis(RectTransform child, RectAxis axis, float position) => throw new NotImplementedException();
    protected float TotalMin(RectAxis axis) => throw new NotImplementedException();
    protected float TotalPreferred(RectAxis axis) => throw new NotImplementedException();
    protected float TotalFlexible(RectAxis axis) => throw new NotImplementedException();
    protected void MarkDirty() => throw new NotImplementedException();

    /// <summary>
    /// The six sizes are each one kind of total on one axis. They are virtual, so a subclass can
    /// replace a single answer and keep the others.
    /// </summary>
    public virtual float MinWidth => TotalMin(RectAxis.Horizontal);
    public virtual float PreferredWidth => TotalPreferred(RectAxis.Horizontal);
    public virtual float FlexibleWidth => TotalFlexible(RectAxis.Horizontal);
    public virtual float MinHeight => TotalMin(RectAxis.Vertical);
    public virtual float PreferredHeight => TotalPreferred(RectAxis.Vertical);
    public virtual float FlexibleHeight => TotalFlexible(RectAxis.Vertical);
    public virtual int LayoutPriority => 0;
}

/// <summary>
/// The axis says which sizes are handled, the vertical flag which way the group runs. When they
/// agree, children follow one another on that axis; when they differ, as with the vertical axis of
/// a row, the axis lies across the line.
/// </summary>
public abstract class HorizontalOrVerticalLayoutGroup : LayoutGroup
{
    [Authored] public float Spacing { get; set; }
    /// <summary>
    /// If false, children keep their own width and are only positioned.
    /// </summary>
    [Authored] public bool ChildControlWidth { get; set; } = true;
    [Authored] public bool ChildControlHeight { get; set; } = true;
    [Authored] public bool ChildForceExpandWidth { get; set; } = true;
    [Authored] public bool ChildForceExpandHeight { get; set; } = true;
    protected void CalcAlongAxis(RectAxis axis, bool vertical) => throw new NotImplementedException();
    protected void SetChildrenAlongAxis(RectAxis axis, bool vertical) => throw new NotImplementedException();
}

public class HorizontalLayoutGroup : HorizontalOrVerticalLayoutGroup
{
    /// <summary>
    /// The base call comes first because the measuring after it goes through RectChildren.
    /// </summary>
    public override void CalculateInputHorizontal() { base.CalculateInputHorizontal(); CalcAlongAxis(RectAxis.Horizontal, false); }
    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, false);
    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, false);
    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, false);
}

public class VerticalLayoutGroup : HorizontalOrVerticalLayoutGroup
{
    /// <summary>
    /// Passes the horizontal axis with a true flag, so a column's width is measured across its
    /// children and not along them.
    /// </summary>
    public override void CalculateInputHorizontal() { base.CalculateInputHorizontal(); CalcAlongAxis(RectAxis.Horizontal, true); }
    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, true);
    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, true);
    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, true);
}

/// <summary>
/// UpperLeft comes first and so has the value 0, which makes it the start of a grid that sets no
/// corner.
/// </summary>
public enum GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight }
public enum GridConstraint { Flexible, FixedColumnCount, FixedRowCount }

public class GridLayoutGroup : LayoutGroup
{
    /// <summary>
    /// Children take this size whatever they ask for themselves.
    /// </summary>
    [Authored] public Vector2 CellSize { get; set; } = new(100, 100);
    [Authored] public Vector2 Spacing { get; set; }
    [Authored] public GridCorner StartCorner { get; set; }
    [Authored] public RectAxis StartAxis { get; set; }
    [Authored] public GridConstraint Constraint { get; set; }
    /// <summary>
    /// Matters only with a fixed column or row count; a flexible grid takes its line length from
    /// the space it has.
    /// </summary>
    [Authored] public int ConstraintCount { get; set; } = 2;
    public override void CalculateInputVertical() => throw new NotImplementedException();
    public override void SetLayoutHorizontal() => throw new NotImplementedException();
    public override void SetLayoutVertical() => throw new NotImplementedException();
}

/// <summary>
/// Unconstrained has the value 0, so a new fitter leaves both axes alone until a mode is chosen.
/// </summary>
public enum FitMode { Unconstrained, MinSize, PreferredSize }

public class ContentSizeFitter : Component, ILayoutSelfController
{
    [Authored] public FitMode HorizontalFit { get; set; }
    [Authored] public FitMode VerticalFit { get; set; }
    public virtual void SetLayoutHorizontal() => throw new NotImplementedException();
    public virtual void SetLayoutVertical() => throw new NotImplementedException();
}

public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

public class AspectRatioFitter : Component, ILayoutSelfController
{
    [Authored] public AspectMode Mode { get; set; }
    /// <summary>
    /// Width divided by height: 2 is twice as wide as high, and the default 1 is a square.
    /// </summary>
    [Authored] public float Ratio { get; set; } = 1;
    public void SetLayoutHorizontal() { }
    public void SetLayoutVertical() { }
}
