namespace kq.game;

/// <summary>Finds paths on a grid of walk levels. A walker of level w may enter cells below w.</summary>
public interface IPathFinder
{
    /// <summary>Appends the path, the target first and the start last; nothing when there is none.</summary>
    void find(
        List<WalkStep> steps,
        int sx,
        int sy,
        int ex,
        int ey,
        int walkLevel,
        bool useFloyd,
        Dictionary<string, List<WalkStep>>? midData
    );
    int mapWidth();
    int mapHeight();

    /// <summary>
    /// Reads the grid: two 16-bit sizes, then a byte per cell with the walk level and, in the top bit, whether the cell is transparent.
    /// Null empties the grid.
    /// </summary>
    bool fillData(ByteArray? data);
    bool isTransparent(int x, int y);
    bool canWalk(int x, int y, int walkLevel);

    /// <summary>Returns the cell's walk level; -1 outside the grid.</summary>
    int getWalkLevel(int x, int y);
    uint version();
    float origin_x();
    float origin_z();
    void BindHelper(IPathFinderHelper helper);
    void UnbindHelper(IPathFinderHelper helper);
}
