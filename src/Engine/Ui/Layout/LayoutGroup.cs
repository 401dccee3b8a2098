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

    public virtual float MinWidth => TotalMin(RectAxis.Horizontal);
    public virtual float PreferredWidth => TotalPreferred(RectAxis.Horizontal);
    public virtual float FlexibleWidth => TotalFlexible(RectAxis.Horizontal);
    public virtual float MinHeight => TotalMin(RectAxis.Vertical);
    public virtual float PreferredHeight => TotalPreferred(RectAxis.Vertical);
    public virtual float FlexibleHeight => TotalFlexible(RectAxis.Vertical);
    public virtual int LayoutPriority => 0;

    protected float TotalMin(RectAxis axis) => totals[(int)axis].X;

    protected float TotalPreferred(RectAxis axis) => totals[(int)axis].Y;

    protected float TotalFlexible(RectAxis axis) => totals[(int)axis].Z;

    protected void SetInputForAxis(float min, float preferred, float flexible, RectAxis axis) =>
        totals[(int)axis] = new(min, preferred, flexible);

    protected float PaddingAlong(RectAxis axis) => axis == RectAxis.Horizontal ? Padding.X + Padding.Y : Padding.Z + Padding.W;

    protected float PaddingBefore(RectAxis axis) => axis == RectAxis.Horizontal ? Padding.X : Padding.Z;

    /// <summary>0, 0.5 or 1 of the free space stands before the content.</summary>
    protected float AlignmentAlong(RectAxis axis) =>
        (axis == RectAxis.Horizontal ? (int)ChildAlignment % 3 : (int)ChildAlignment / 3) * 0.5f;

    protected float StartOffset(RectAxis axis, float requiredWithoutPadding)
    {
        float free = Rect.Size[(int)axis] - requiredWithoutPadding - PaddingAlong(axis);
        return PaddingBefore(axis) + free * AlignmentAlong(axis);
    }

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

    readonly Vector3[] totals = new Vector3[2];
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
        float pad = PaddingAlong(axis),
            min = pad,
            preferred = pad,
            flexible = 0;
        bool across = IsAcross(axis, vertical);
        var sizes = childSizes[(int)axis];
        sizes.Clear();
        foreach (var child in RectChildren)
        {
            var s = SizesOf(child, axis);
            sizes.Add(s);
            float margin = MarginOf(child, axis).All;
            if (across)
            {
                min = Math.Max(min, s.Min + pad + margin);
                preferred = Math.Max(preferred, s.Preferred + pad + margin);
                flexible = Math.Max(flexible, s.Flexible + margin);
                continue;
            }
            min += s.Min + Spacing + margin;
            preferred += s.Preferred + Spacing + margin;
            flexible += s.Flexible + margin;
        }
        if (!across && RectChildren.Count > 0)
        {
            min -= Spacing;
            preferred -= Spacing;
        }
        SetInputForAxis(min, Math.Max(min, preferred), flexible, axis);
    }

    protected void SetChildrenAlongAxis(RectAxis axis, bool vertical)
    {
        if (IsAcross(axis, vertical))
            ArrangeAcross(axis);
        else
            ArrangeAlong(axis);
    }

    /// <summary>What each child answered when it was measured, by axis.</summary>
    readonly List<(float Min, float Preferred, float Flexible)>[] childSizes =
    [
        [],
        [],
    ];

    static bool IsAcross(RectAxis axis, bool vertical) => vertical != (axis == RectAxis.Vertical);

    bool Controls(RectAxis axis) => axis == RectAxis.Horizontal ? ChildControlWidth : ChildControlHeight;

    (float Min, float Preferred, float Flexible) SizesOf(RectTransform child, RectAxis axis)
    {
        float own = child.Size[(int)axis];
        var s = Controls(axis) ? LayoutUtility.Sizes(child, axis) : (own, own, 0);
        bool expand = axis == RectAxis.Horizontal ? ChildForceExpandWidth : ChildForceExpandHeight;
        return expand ? (s.Item1, s.Item2, Math.Max(1, s.Item3)) : s;
    }

    void ArrangeAcross(RectAxis axis)
    {
        float size = Rect.Size[(int)axis],
            inner = size - PaddingAlong(axis);
        for (int i = 0; i < RectChildren.Count && i < childSizes[(int)axis].Count; i++)
        {
            var s = childSizes[(int)axis][i];
            float required = Math.Max(s.Min, Math.Min(inner, s.Flexible > 0 ? size : s.Preferred));
            Place(RectChildren[i], axis, StartOffset(axis, required), required);
        }
    }

    void ArrangeAlong(RectAxis axis)
    {
        float size = Rect.Size[(int)axis],
            min = TotalMin(axis),
            preferred = TotalPreferred(axis),
            flexible = TotalFlexible(axis);
        float surplus = size - preferred,
            position = PaddingBefore(axis);
        if (surplus > 0 && flexible == 0)
            position = StartOffset(axis, preferred - PaddingAlong(axis));
        float share = surplus > 0 && flexible > 0 ? surplus / flexible : 0;
        float towardsPreferred = min == preferred ? 0 : Math.Clamp((size - min) / (preferred - min), 0, 1);
        for (int i = 0; i < RectChildren.Count && i < childSizes[(int)axis].Count; i++)
        {
            var s = childSizes[(int)axis][i];
            float length = s.Min + (s.Preferred - s.Min) * towardsPreferred + s.Flexible * share;
            Place(RectChildren[i], axis, position, length);
            position += length + Spacing + MarginOf(RectChildren[i], axis).All;
        }
    }

    void Place(RectTransform child, RectAxis axis, float position, float size)
    {
        position += MarginOf(child, axis).Before;
        if (Controls(axis))
            SetChildAlongAxis(child, axis, position, size);
        else
            SetChildAlongAxis(child, axis, position + (size - child.Size[(int)axis]) * AlignmentAlong(axis));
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
