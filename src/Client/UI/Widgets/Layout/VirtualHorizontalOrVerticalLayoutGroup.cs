/*
 * Lines up virtual entries, with LineLayout doing the arithmetic. Both passes copy the records'
 * sizes into one reused list. Arrange then has LineLayout fill in positions and lengths there, and
 * writes them back by index.
 */
using System.Runtime.InteropServices;

namespace uiext;

/// <summary>Virtual entries in one row or one column.</summary>
public abstract class VirtualHorizontalOrVerticalLayoutGroup(RectAxis mainAxis) : VirtualLayoutGroup
{
    readonly List<LineCell> cells = [];

    [Authored]
    public float spacing
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public bool childForceExpandWidth
    {
        get;
        set => Set(ref field, value);
    } = true;

    [Authored]
    public bool childForceExpandHeight
    {
        get;
        set => Set(ref field, value);
    } = true;

    protected override void Measure(RectAxis axis) => SetTotal(axis, Line(axis).Measure(CollectCells(axis)));

    protected override void Arrange(RectAxis axis)
    {
        var line = CollectCells(axis);
        // Uses the totals that Measure stored for this axis, so measuring must come first.
        Line(axis).Arrange(line, Total(axis));
        for (int i = 0; i < line.Length; i++)
            SetChildAlongAxis(children[i], axis, line[i].Position, line[i].Length);
    }

    LineLayout Line(RectAxis axis) => new(Area, axis, spacing, across: axis != mainAxis);

    /// <summary>
    /// The span views the shared list, so the next call overwrites it: use it up before collecting
    /// again.
    /// </summary>
    Span<LineCell> CollectCells(RectAxis axis)
    {
        bool expand = axis == RectAxis.Horizontal ? childForceExpandWidth : childForceExpandHeight;
        cells.Clear();
        foreach (var child in children)
        {
            var sizes = child.GetSizes(axis);
            cells.Add(new(expand ? sizes.Expanded : sizes));
        }
        return CollectionsMarshal.AsSpan(cells);
    }
}
