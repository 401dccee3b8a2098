namespace uiext;

/// <summary>A row or column whose elements bring margins of their own.</summary>
public abstract class HorizontalOrVerticalLayoutGroupOffset : HorizontalOrVerticalLayoutGroup
{
    protected override (float Before, float All) MarginOf(RectTransform child, RectAxis axis)
    {
        if (child.GameObject.GetComponent<LayoutElementOffset>() is not { offset: var margin })
            return default;
        return axis == RectAxis.Horizontal ? (margin.X, margin.X + margin.Y) : (margin.Z, margin.Z + margin.W);
    }
}
