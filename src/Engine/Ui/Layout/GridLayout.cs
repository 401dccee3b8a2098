namespace Engine;

/// <summary>The arithmetic of a grid of equal cells, for groups of real elements and of mere records alike.</summary>
public readonly struct GridLayout(
    LayoutArea area,
    int count,
    Vector2 cellSize,
    Vector2 spacing,
    GridConstraint constraint,
    int constraintCount
)
{
    /// <summary>How many columns or rows the grid needs at least, and how many it prefers. Rows depend on the area's width.</summary>
    public (int Min, int Preferred) LinesWanted(RectAxis axis)
    {
        int lines;
        if (IsFixed(axis))
            lines = constraintCount;
        else if (axis == RectAxis.Vertical)
            lines = Lines(CellsThatFit(RectAxis.Horizontal));
        else if (constraint == GridConstraint.FixedRowCount)
            lines = Lines(constraintCount);
        else
            return (1, (int)Math.Ceiling(Math.Sqrt(count)));
        return (lines, lines);
    }

    /// <summary>Returns the length of a line of cells with the gaps between them; for 0 cells, the negative of one gap.</summary>
    public float Length(int cells, RectAxis axis) => (cellSize[(int)axis] + spacing[(int)axis]) * cells - spacing[(int)axis];

    /// <summary>Returns the positions of the cells. The grid must have at least one cell.</summary>
    public Places Arrange(GridCorner startCorner, RectAxis startAxis)
    {
        int columns = constraint == GridConstraint.FixedRowCount ? Lines(constraintCount) : CellsThatFit(RectAxis.Horizontal);
        int rows = constraint == GridConstraint.FixedColumnCount ? Lines(constraintCount) : CellsThatFit(RectAxis.Vertical);
        bool byRow = startAxis == RectAxis.Horizontal;
        int perLine = byRow ? columns : rows;
        int lines = Lines(perLine);
        int usedColumns = Math.Clamp(columns, 1, byRow ? count : lines);
        int usedRows = Math.Clamp(rows, 1, byRow ? lines : count);
        var first = new Vector2(
            area.StartOffset(RectAxis.Horizontal, Length(usedColumns, RectAxis.Horizontal)),
            area.StartOffset(RectAxis.Vertical, Length(usedRows, RectAxis.Vertical))
        );
        var step = cellSize + spacing;
        if (startCorner is GridCorner.UpperRight or GridCorner.LowerRight)
        {
            first.X += step.X * (usedColumns - 1);
            step.X = -step.X;
        }
        if (startCorner is GridCorner.LowerLeft or GridCorner.LowerRight)
        {
            first.Y += step.Y * (usedRows - 1);
            step.Y = -step.Y;
        }
        return new(first, step, perLine, byRow);
    }

    /// <summary>Where the cells stand: their insets from the left and the top edge, by index.</summary>
    public readonly struct Places(Vector2 first, Vector2 step, int perLine, bool byRow)
    {
        public Vector2 this[int index]
        {
            get
            {
                var (line, inLine) = Math.DivRem(index, perLine);
                return first + step * (byRow ? new Vector2(inLine, line) : new Vector2(line, inLine));
            }
        }
    }

    bool IsFixed(RectAxis axis) =>
        constraint == (axis == RectAxis.Horizontal ? GridConstraint.FixedColumnCount : GridConstraint.FixedRowCount);

    int Lines(int perLine) => count == 0 ? 0 : (count - 1) / perLine + 1;

    int CellsThatFit(RectAxis axis)
    {
        if (IsFixed(axis))
            return constraintCount;
        float step = cellSize[(int)axis] + spacing[(int)axis];
        if (step <= 0)
            return int.MaxValue;
        return Math.Max(1, (int)Math.Floor((area.Size[(int)axis] - area.PaddingAlong(axis) + spacing[(int)axis] + 0.001f) / step));
    }
}
