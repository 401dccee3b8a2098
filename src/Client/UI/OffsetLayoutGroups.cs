/*
 * Arranges elements in a row or a column and adds a margin to those that carry a
 * LayoutElementOffset. The abstract base turns that component into numbers in MarginOf, while the
 * two concrete groups only choose the direction: the row passes false and the column true to the
 * same inherited calculate and set steps, once per axis.
 */
namespace uiext;

/// <summary>Room around an element of an offset group: left, right, top, bottom.</summary>
public sealed class LayoutElementOffset : Component
{
    [Authored]
    public Vector4 offset;
}

/// <summary>A row or column whose elements bring margins of their own.</summary>
public abstract class HorizontalOrVerticalLayoutGroupOffset : HorizontalOrVerticalLayoutGroup
{
    /// <summary>
    /// Returns the room before the element and the sum of both sides on one axis. An offset of (10,
    /// 5, 3, 2) gives (10, 15) horizontally and (3, 5) vertically.
    /// </summary>
    protected override (float Before, float All) MarginOf(RectTransform child, RectAxis axis)
    {
        // An element without the component gets (0, 0), so plain and offset elements can be mixed
        // in one group.
        if (child.GameObject.GetComponent<LayoutElementOffset>() is not { offset: var margin })
            return default;
        return axis == RectAxis.Horizontal ? (margin.X, margin.X + margin.Y) : (margin.Z, margin.Z + margin.W);
    }
}

[LuaVisible("HorizontalLayoutGroupOffset")]
public sealed class HorizontalLayoutGroupOffset : HorizontalOrVerticalLayoutGroupOffset
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        CalcAlongAxis(RectAxis.Horizontal, false);
    }

    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, false);

    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, false);

    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, false);

    /// <summary>
    /// Ends in the empty override below, so a call starts no new layout here.
    /// </summary>
    public void TransformDimensionsChange() => OnRectChanged();

    /// <summary>Lists that snap change their own size all the time.</summary>
    protected override void OnRectChanged() { }
}

public sealed class VerticalLayoutGroupOffset : HorizontalOrVerticalLayoutGroupOffset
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
