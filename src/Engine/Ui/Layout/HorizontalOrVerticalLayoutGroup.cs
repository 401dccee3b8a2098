using System.Runtime.InteropServices;

namespace Engine;

/// <summary>A layout group of one row or one column.</summary>
public abstract class HorizontalOrVerticalLayoutGroup : LayoutGroup
{
    [Authored]
    public float Spacing
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>Whether the group sets the widths of its children; if not, the children keep their own.</summary>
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

    /// <summary>Returns the margin that a child wants: before the child, and on both sides together.</summary>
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

    internal override bool IsSettled => HoldsAlong(RectAxis.Horizontal) && HoldsAlong(RectAxis.Vertical);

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
        var sizes = Controls(axis) ? LayoutUtility.Sizes(child, axis) : OwnSize(child, axis);
        bool expand = axis == RectAxis.Horizontal ? ChildForceExpandWidth : ChildForceExpandHeight;
        return expand ? sizes.Expanded : sizes;
    }

    /// <summary>Returns the size that the child has by itself. A child that fits its content takes that size first.</summary>
    static LayoutSizes OwnSize(RectTransform child, RectAxis axis)
    {
        LayoutUtility.Fit(child, axis);
        float own = child.Size[(int)axis];
        return new(own, own, 0);
    }

    bool HoldsAlong(RectAxis axis)
    {
        if (Controls(axis))
            return true;
        var line = cells[(int)axis];
        for (int i = 0; i < RectChildren.Count && i < line.Count; i++)
            if (line[i].Sizes.Min != RectChildren[i].Size[(int)axis])
                return false;
        return true;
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
