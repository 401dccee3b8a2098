using System.Runtime.InteropServices;

namespace Engine;

public class LayoutElement : Component, ILayoutElement, ILayoutIgnorer
{
    [Authored]
    public bool IgnoreLayout
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public float MinWidth
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float PreferredWidth
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float FlexibleWidth
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float MinHeight
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float PreferredHeight
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float FlexibleHeight
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public int LayoutPriority
    {
        get;
        set => Set(ref field, value);
    } = 1;

    public virtual void CalculateInputHorizontal() { }

    public virtual void CalculateInputVertical() { }

    protected override void OnEnabled() => MarkDirty();

    protected override void OnDisabled() => MarkDirty();

    protected override void OnParentChanged() => MarkDirty();

    protected override void OnAnimatedProperties() => MarkDirty();

    void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsActive)
            MarkDirty();
    }

    void MarkDirty()
    {
        if (Transform is RectTransform rect)
            LayoutRebuilder.MarkForRebuild(rect);
    }
}

/// <summary>Base of what lays out its children.</summary>
public abstract class LayoutGroup : Component, ILayoutElement, ILayoutController
{
    /// <summary>Left, right, top, bottom.</summary>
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

    protected override void OnParentChanged() => MarkDirty();

    protected override void OnAnimatedProperties() => MarkDirty();

    protected override void OnRectChanged()
    {
        if (IsActive && IsRootGroup)
            LayoutRebuilder.MarkResized(Rect);
    }

    readonly LayoutSizes[] totals = new LayoutSizes[2];
}

/// <summary>One row or one column.</summary>
public abstract class HorizontalOrVerticalLayoutGroup : LayoutGroup
{
    [Authored]
    public float Spacing
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>Off: children keep the size they have.</summary>
    [Authored]
    public bool ChildControlWidth
    {
        get;
        set => Set(ref field, value);
    } = true;

    [Authored]
    public bool ChildControlHeight
    {
        get;
        set => Set(ref field, value);
    } = true;

    [Authored]
    public bool ChildForceExpandWidth
    {
        get;
        set => Set(ref field, value);
    } = true;

    [Authored]
    public bool ChildForceExpandHeight
    {
        get;
        set => Set(ref field, value);
    } = true;

    /// <summary>Room that a child wants around itself: before it, and in all.</summary>
    protected virtual (float Before, float All) MarginOf(RectTransform child, RectAxis axis) => default;

    protected void CalcAlongAxis(RectAxis axis, bool vertical)
    {
        var line = cells[(int)axis];
        line.Clear();
        foreach (var child in RectChildren)
            line.Add(new(SizesOf(child, axis), MarginOf(child, axis).All));
        SetTotal(axis, Line(axis, vertical).Measure(CollectionsMarshal.AsSpan(line)));
    }

    protected void SetChildrenAlongAxis(RectAxis axis, bool vertical)
    {
        var line = cells[(int)axis];
        Line(axis, vertical).Arrange(CollectionsMarshal.AsSpan(line), Total(axis));
        for (int i = 0; i < RectChildren.Count && i < line.Count; i++)
            Place(RectChildren[i], axis, line[i].Position, line[i].Length);
    }

    /// <summary>What each child answered when it was measured, by axis.</summary>
    readonly List<LineCell>[] cells =
    [
        [],
        [],
    ];

    LineLayout Line(RectAxis axis, bool vertical) => new(Area, axis, Spacing, across: vertical != (axis == RectAxis.Vertical));

    bool Controls(RectAxis axis) => axis == RectAxis.Horizontal ? ChildControlWidth : ChildControlHeight;

    LayoutSizes SizesOf(RectTransform child, RectAxis axis)
    {
        float own = child.Size[(int)axis];
        var sizes = Controls(axis) ? LayoutUtility.Sizes(child, axis) : new(own, own, 0);
        bool expand = axis == RectAxis.Horizontal ? ChildForceExpandWidth : ChildForceExpandHeight;
        return expand ? sizes.Expanded : sizes;
    }

    void Place(RectTransform child, RectAxis axis, float position, float size)
    {
        position += MarginOf(child, axis).Before;
        if (Controls(axis))
            SetChildAlongAxis(child, axis, position, size);
        else
            SetChildAlongAxis(child, axis, position + (size - child.Size[(int)axis]) * Area.AlignmentAlong(axis));
    }
}

public class HorizontalLayoutGroup : HorizontalOrVerticalLayoutGroup
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        CalcAlongAxis(RectAxis.Horizontal, false);
    }

    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, false);

    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, false);

    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, false);
}

public class VerticalLayoutGroup : HorizontalOrVerticalLayoutGroup
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        CalcAlongAxis(RectAxis.Horizontal, true);
    }

    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, true);

    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, true);

    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, true);
}
