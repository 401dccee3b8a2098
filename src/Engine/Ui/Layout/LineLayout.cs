namespace Engine;

/// <summary>A cell of a row or column: what it asks for, and after arranging where it stands.</summary>
public struct LineCell(LayoutSizes sizes, float margin = 0)
{
    public readonly LayoutSizes Sizes = sizes;

    /// <summary>Room that the cell wants around itself, both sides together.</summary>
    public readonly float Margin = margin;
    public float Position;
    public float Length;
}

/// <summary>The arithmetic of a row or column on one axis, for groups of real elements and of mere records alike.</summary>
/// <param name="across">Whether the axis runs across the line, so that the cells stand side by side on it, not one after another.</param>
public readonly struct LineLayout(LayoutArea area, RectAxis axis, float spacing, bool across)
{
    public LayoutSizes Measure(ReadOnlySpan<LineCell> cells)
    {
        float padding = area.PaddingAlong(axis);
        float min = padding;
        float preferred = padding;
        float flexible = 0;
        foreach (ref readonly var cell in cells)
        {
            if (across)
            {
                min = Math.Max(min, cell.Sizes.Min + padding + cell.Margin);
                preferred = Math.Max(preferred, cell.Sizes.Preferred + padding + cell.Margin);
                flexible = Math.Max(flexible, cell.Sizes.Flexible + cell.Margin);
                continue;
            }
            min += cell.Sizes.Min + spacing + cell.Margin;
            preferred += cell.Sizes.Preferred + spacing + cell.Margin;
            flexible += cell.Sizes.Flexible + cell.Margin;
        }
        if (!across && cells.Length > 0)
        {
            min -= spacing;
            preferred -= spacing;
        }
        return new(min, Math.Max(min, preferred), flexible);
    }

    /// <summary>Fills in position and length of every cell.</summary>
    /// <param name="total">What <see cref="Measure"/> returned.</param>
    public void Arrange(Span<LineCell> cells, LayoutSizes total)
    {
        if (across)
            ArrangeAcross(cells);
        else
            ArrangeAlong(cells, total);
    }

    void ArrangeAcross(Span<LineCell> cells)
    {
        float size = area.Size[(int)axis];
        float inner = size - area.PaddingAlong(axis);
        foreach (ref var cell in cells)
        {
            cell.Length = Math.Max(cell.Sizes.Min, Math.Min(inner, cell.Sizes.Flexible > 0 ? size : cell.Sizes.Preferred));
            cell.Position = area.StartOffset(axis, cell.Length);
        }
    }

    void ArrangeAlong(Span<LineCell> cells, LayoutSizes total)
    {
        float size = area.Size[(int)axis];
        float surplus = size - total.Preferred;
        float position = area.PaddingBefore(axis);
        if (surplus > 0 && total.Flexible == 0)
            position = area.StartOffset(axis, total.Preferred - area.PaddingAlong(axis));
        float share = surplus > 0 && total.Flexible > 0 ? surplus / total.Flexible : 0;
        float towardsPreferred = total.Min == total.Preferred ? 0 : Math.Clamp((size - total.Min) / (total.Preferred - total.Min), 0, 1);
        foreach (ref var cell in cells)
        {
            cell.Position = position;
            cell.Length = cell.Sizes.Min + (cell.Sizes.Preferred - cell.Sizes.Min) * towardsPreferred + cell.Sizes.Flexible * share;
            position += cell.Length + spacing + cell.Margin;
        }
    }
}
