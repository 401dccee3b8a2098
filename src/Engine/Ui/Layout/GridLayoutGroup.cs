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

/// <summary>Cells of one size, filled line by line.</summary>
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
        set => Set(ref field, Math.Max(1, value));
    } = 2;

    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        int n = RectChildren.Count;
        var (min, preferred) = Constraint switch
        {
            GridConstraint.FixedColumnCount => (ConstraintCount, ConstraintCount),
            GridConstraint.FixedRowCount => (Lines(n, ConstraintCount), Lines(n, ConstraintCount)),
            _ => (1, (int)Math.Ceiling(Math.Sqrt(n))),
        };
        SetInputForAxis(
            Length(min, RectAxis.Horizontal) + PaddingAlong(RectAxis.Horizontal),
            Length(preferred, RectAxis.Horizontal) + PaddingAlong(RectAxis.Horizontal),
            -1,
            RectAxis.Horizontal
        );
    }

    public override void CalculateInputVertical()
    {
        int rows =
            Constraint == GridConstraint.FixedRowCount ? ConstraintCount : Lines(RectChildren.Count, CellsThatFit(RectAxis.Horizontal));
        float height = Length(rows, RectAxis.Vertical) + PaddingAlong(RectAxis.Vertical);
        SetInputForAxis(height, height, -1, RectAxis.Vertical);
    }

    /// <summary>Sizes only: places wait until the width is final.</summary>
    public override void SetLayoutHorizontal()
    {
        foreach (var child in RectChildren)
            SetChildAlongAxis(child, RectAxis.Horizontal, 0, CellSize.X);
    }

    public override void SetLayoutVertical()
    {
        int n = RectChildren.Count;
        if (n == 0)
            return;
        int columns = CellsThatFit(RectAxis.Horizontal),
            rows = CellsThatFit(RectAxis.Vertical);
        if (Constraint == GridConstraint.FixedColumnCount)
            rows = Lines(n, columns);
        if (Constraint == GridConstraint.FixedRowCount)
            columns = Lines(n, rows);
        bool byRow = StartAxis == RectAxis.Horizontal;
        int perLine = byRow ? columns : rows,
            lines = Lines(n, perLine);
        int usedColumns = Math.Clamp(columns, 1, byRow ? n : lines),
            usedRows = Math.Clamp(rows, 1, byRow ? lines : n);
        float startX = StartOffset(RectAxis.Horizontal, Length(usedColumns, RectAxis.Horizontal));
        float startY = StartOffset(RectAxis.Vertical, Length(usedRows, RectAxis.Vertical));
        for (int i = 0; i < n; i++)
        {
            int column = byRow ? i % perLine : i / perLine,
                row = byRow ? i / perLine : i % perLine;
            if (StartCorner is GridCorner.UpperRight or GridCorner.LowerRight)
                column = usedColumns - 1 - column;
            if (StartCorner is GridCorner.LowerLeft or GridCorner.LowerRight)
                row = usedRows - 1 - row;
            SetChildAlongAxis(RectChildren[i], RectAxis.Horizontal, startX + (CellSize.X + Spacing.X) * column, CellSize.X);
            SetChildAlongAxis(RectChildren[i], RectAxis.Vertical, startY + (CellSize.Y + Spacing.Y) * row, CellSize.Y);
        }
    }

    static int Lines(int cells, int perLine) => cells == 0 ? 0 : (cells - 1) / perLine + 1;

    float Length(int cells, RectAxis axis) => cells == 0 ? 0 : (CellSize[(int)axis] + Spacing[(int)axis]) * cells - Spacing[(int)axis];

    int CellsThatFit(RectAxis axis)
    {
        if (Constraint == GridConstraint.FixedColumnCount && axis == RectAxis.Horizontal)
            return ConstraintCount;
        if (Constraint == GridConstraint.FixedRowCount && axis == RectAxis.Vertical)
            return ConstraintCount;
        float step = CellSize[(int)axis] + Spacing[(int)axis];
        if (step <= 0)
            return int.MaxValue;
        return Math.Max(1, (int)Math.Floor((Rect.Size[(int)axis] - PaddingAlong(axis) + Spacing[(int)axis] + 0.001f) / step));
    }
}
