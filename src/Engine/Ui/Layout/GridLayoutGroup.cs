/*
 * Connects a group's children to the arithmetic in GridLayout. Measuring turns the wanted numbers
 * of columns and rows into totals for the parent; placing first sets widths, then, in the vertical
 * pass, both positions and the heights. Setters go through Set, and the grid is built from the
 * current values at each use.
 */
namespace Engine;

public enum GridCorner
{
    UpperLeft,
    UpperRight,
    LowerLeft,
    LowerRight,
}

public enum GridConstraint
{
    Flexible,
    FixedColumnCount,
    FixedRowCount,
}

/// <summary>A layout group with cells of one size, filled line by line.</summary>
public class GridLayoutGroup : LayoutGroup
{
    [Authored]
    public Vector2 CellSize
    {
        get;
        set => Set(ref field, value);
    } = new(100, 100);

    [Authored]
    public Vector2 Spacing
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public GridCorner StartCorner
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public RectAxis StartAxis
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public GridConstraint Constraint
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public int ConstraintCount
    {
        get;
        // At least 1, because GridLayout divides by this count to find the number of lines.
        set => Set(ref field, Math.Max(1, value));
    } = 2;

    public override void CalculateInputHorizontal()
    {
        // Must come first: the grid takes its cell count from RectChildren.
        base.CalculateInputHorizontal();
        Measure(RectAxis.Horizontal);
    }

    public override void CalculateInputVertical() => Measure(RectAxis.Vertical);

    /// <summary>Sets only the children's widths: their positions wait until the group's width is final.</summary>
    public override void SetLayoutHorizontal()
    {
        foreach (var child in RectChildren)
            SetChildAlongAxis(child, RectAxis.Horizontal, 0, CellSize.X);
    }

    public override void SetLayoutVertical()
    {
        // Arrange needs at least one cell; with none, its clamp would get an upper bound of 0
        // below the lower bound of 1 and throw.
        if (RectChildren.Count == 0)
            return;
        var places = Grid.Arrange(StartCorner, StartAxis);
        for (int i = 0; i < RectChildren.Count; i++)
        {
            SetChildAlongAxis(RectChildren[i], RectAxis.Horizontal, places[i].X, CellSize.X);
            SetChildAlongAxis(RectChildren[i], RectAxis.Vertical, places[i].Y, CellSize.Y);
        }
    }

    GridLayout Grid => new(Area, RectChildren.Count, CellSize, Spacing, Constraint, ConstraintCount);

    void Measure(RectAxis axis)
    {
        var (min, preferred) = Grid.LinesWanted(axis);
        // The -1 states no opinion on flexible size.
        SetTotal(axis, new(Length(min), Length(preferred), -1));

        // Three cells of 100 with gaps of 10 give 110 * 3 - 10 = 320 plus padding. Zero cells are
        // handled apart, as Grid.Length would return minus one gap.
        float Length(int cells) => Area.PaddingAlong(axis) + (cells == 0 ? 0 : Grid.Length(cells, axis));
    }
}
