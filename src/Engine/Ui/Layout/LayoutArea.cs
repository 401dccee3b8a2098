namespace Engine;

/// <summary>The room that a layout group has for its cells.</summary>
/// <param name="Padding">The padding on the left, right, top and bottom.</param>
public readonly record struct LayoutArea(Vector2 Size, Vector4 Padding, TextAlignment Alignment)
{
    public float PaddingAlong(RectAxis axis) => axis == RectAxis.Horizontal ? Padding.X + Padding.Y : Padding.Z + Padding.W;

    public float PaddingBefore(RectAxis axis) => axis == RectAxis.Horizontal ? Padding.X : Padding.Z;

    /// <summary>Returns the fraction of the free space that stands before the content: 0, 0.5 or 1.</summary>
    public float AlignmentAlong(RectAxis axis) => (axis == RectAxis.Horizontal ? (int)Alignment % 3 : (int)Alignment / 3) * 0.5f;

    /// <summary>Where content of this length begins, from the left or the top edge.</summary>
    public float StartOffset(RectAxis axis, float requiredWithoutPadding)
    {
        float free = Size[(int)axis] - requiredWithoutPadding - PaddingAlong(axis);
        return PaddingBefore(axis) + free * AlignmentAlong(axis);
    }
}
