namespace Engine;

/// <summary>The base of components that lay out their children.</summary>
public abstract class LayoutGroup : Component, ILayoutElement, ILayoutController
{
    /// <summary>The padding on the left, right, top and bottom.</summary>
    [Authored]
    public Vector4 Padding
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public TextAlignment ChildAlignment
    {
        get;
        set => Set(ref field, value);
    }
    protected RectTransform Rect => (RectTransform)Transform;
    protected internal override bool NeedsRect => true;

    /// <summary>Active children that do not ignore layout; made by <see cref="CalculateInputHorizontal"/>.</summary>
    protected List<RectTransform> RectChildren { get; } = [];

    public virtual void CalculateInputHorizontal() => LayoutUtility.CollectChildren(Rect, RectChildren);

    public abstract void CalculateInputVertical();
    public abstract void SetLayoutHorizontal();
    public abstract void SetLayoutVertical();

    public virtual float MinWidth => Total(RectAxis.Horizontal).Min;
    public virtual float PreferredWidth => Total(RectAxis.Horizontal).Preferred;
    public virtual float FlexibleWidth => Total(RectAxis.Horizontal).Flexible;
    public virtual float MinHeight => Total(RectAxis.Vertical).Min;
    public virtual float PreferredHeight => Total(RectAxis.Vertical).Preferred;
    public virtual float FlexibleHeight => Total(RectAxis.Vertical).Flexible;
    public virtual int LayoutPriority => 0;

    protected LayoutArea Area => new(Rect.Size, Padding, ChildAlignment);

    /// <summary>
    /// Whether the sizes that the group has read from its children still hold. A child may change its size after the group has read it.
    /// </summary>
    internal virtual bool IsSettled => true;

    /// <summary>What the group asked for when it was last measured.</summary>
    protected LayoutSizes Total(RectAxis axis) => totals[(int)axis];

    protected void SetTotal(RectAxis axis, LayoutSizes total) => totals[(int)axis] = total;

    protected void SetChildAlongAxis(RectTransform child, RectAxis axis, float position, float size)
    {
        if (child == null)
            return;
        child.SetInset(axis == RectAxis.Horizontal ? RectEdge.Left : RectEdge.Top, position, size);
    }

    protected void SetChildAlongAxis(RectTransform child, RectAxis axis, float position)
    {
        if (child != null)
            SetChildAlongAxis(child, axis, position, child.Size[(int)axis]);
    }

    protected bool IsRootGroup => !LayoutRebuilder.HasGroup(Transform.Parent);

    protected void MarkDirty()
    {
        if (IsActive)
            LayoutRebuilder.MarkForRebuild(Rect);
    }

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkDirty();
    }

    protected override void OnEnabled() => MarkDirty();

    protected override void OnDisabled() => LayoutRebuilder.MarkForRebuild(Rect);

    protected override void OnChildrenChanged() => MarkDirty();

    protected override void OnChildResized()
    {
        if (IsActive)
            LayoutRebuilder.MarkResized(Rect);
    }

    protected override void OnParentChanged() => MarkDirty();

    protected override void OnAnimatedProperties() => MarkDirty();

    protected override void OnRectChanged()
    {
        if (IsActive && IsRootGroup)
            LayoutRebuilder.MarkResized(Rect);
    }

    readonly LayoutSizes[] totals = new LayoutSizes[2];
}
