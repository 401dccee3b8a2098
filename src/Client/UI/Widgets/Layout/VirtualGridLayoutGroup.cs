/*
 * Gives virtual entries equal boxes in a grid, with GridLayout doing the arithmetic. Measure turns
 * the line counts that the grid wants into the group's totals, and Arrange writes a box into each
 * record, which also places a bound element. The sizes that entries ask for are not read: cellSize
 * alone decides.
 */
namespace uiext;

/// <summary>Virtual entries in cells of one size, filled line by line.</summary>
public sealed class VirtualGridLayoutGroup : VirtualLayoutGroup
{
    [Authored]
    public GridCorner startCorner
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public RectAxis startAxis
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public Vector2 cellSize
    {
        get;
        set => Set(ref field, value);
    } = new(100, 100);

    [Authored]
    public Vector2 spacing
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public GridConstraint constraint
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public int constraintCount
    {
        get;
        // Values below 1 are stored as 1, so both 0 and -3 become 1.
        set => Set(ref field, Math.Max(1, value));
    } = 2;

    /// <summary>
    /// Built from the current settings and entry count at each read, so no cached grid can go
    /// stale.
    /// </summary>
    GridLayout Grid => new(Area, childCount, cellSize, spacing, constraint, constraintCount);

    protected override void Measure(RectAxis axis)
    {
        var grid = Grid;
        var (min, preferred) = grid.LinesWanted(axis);
        float padding = Area.PaddingAlong(axis);
        SetTotal(axis, new(padding + grid.Length(min, axis), padding + grid.Length(preferred, axis), -1));
    }

    /// <summary>Places the cells in the vertical pass only, when the width is final.</summary>
    protected override void Arrange(RectAxis axis)
    {
        if (axis == RectAxis.Horizontal || childCount == 0)
            return;
        var places = Grid.Arrange(startCorner, startAxis);
        for (int i = 0; i < children.Count; i++)
        {
            var place = places[i];
            // The horizontal pass wrote nothing, so both axes are set here, before the layout end
            // callback runs.
            SetChildAlongAxis(children[i], RectAxis.Horizontal, place.X, cellSize.X);
            SetChildAlongAxis(children[i], RectAxis.Vertical, place.Y, cellSize.Y);
        }
    }
}
