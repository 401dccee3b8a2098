using kq.city;

namespace SLG;

/// <summary>
/// Streams the tiles of the world map: only the three by three blocks of cells around the view's centre carry sprites. Hidden layers
/// are skipped, so release the window before a layer is hidden or shown, or gets other records.
/// </summary>
sealed class BlockWindow(IReadOnlyList<LayerComponent> layers)
{
    /// <summary>The middle one of the blocks that are placed; null while none are.</summary>
    Cell? prevBlockPos;

    /// <summary>The width of a block, in cells.</summary>
    public int BLOCK_WIDTH { get; private set; } = 1;
    public int BLOCK_HEIGHT { get; private set; } = 1;

    /// <summary>Sets the block size in cells. Call it only while no blocks are placed.</summary>
    public void SetBlockSize(int width, int height)
    {
        // a corner of the view that misses the map's plane can give any size
        BLOCK_WIDTH = Math.Max(1, width);
        BLOCK_HEIGHT = Math.Max(1, height);
    }

    /// <summary>Releases the blocks that leave the window, then places those that enter it.</summary>
    public void UpdateBlocks(Cell centre, MapInfo map)
    {
        var blockPos = new Cell(centre.X / BLOCK_WIDTH, centre.Y / BLOCK_HEIGHT);
        var before = prevBlockPos;
        if (before == blockPos)
            return;
        prevBlockPos = blockPos;
        UpdateWindow(before, except: blockPos, map, release: true);
        UpdateWindow(blockPos, except: before, map, release: false);
    }

    public void ReleaseAll(MapInfo map)
    {
        var before = prevBlockPos;
        prevBlockPos = null;
        UpdateWindow(before, except: null, map, release: true);
    }

    static bool IsInWindow(Cell block, Cell? window) =>
        window is { } middle && Math.Abs(block.X - middle.X) <= 1 && Math.Abs(block.Y - middle.Y) <= 1;

    void UpdateWindow(Cell? window, Cell? except, MapInfo map, bool release)
    {
        if (window is not { } middle)
            return;
        for (int x = middle.X - 1; x <= middle.X + 1; x++)
        for (int y = middle.Y - 1; y <= middle.Y + 1; y++)
            if (x >= 0 && y >= 0 && !IsInWindow(new Cell(x, y), except))
                UpdateBlock(new Cell(x, y), map, release);
    }

    void UpdateBlock(Cell block, MapInfo map, bool release)
    {
        int endX = Math.Min((block.X + 1) * BLOCK_WIDTH, map.allWidth);
        int endY = Math.Min((block.Y + 1) * BLOCK_HEIGHT, map.allHeight);
        foreach (var layer in layers)
        {
            if (!layer.GetLayerActive())
                continue;
            for (int x = block.X * BLOCK_WIDTH; x < endX; x++)
            for (int y = block.Y * BLOCK_HEIGHT; y < endY; y++)
            {
                if (release)
                    layer.ReleaseTile(x, y);
                else
                    layer.UpdateTile(x, y);
            }
        }
    }
}
