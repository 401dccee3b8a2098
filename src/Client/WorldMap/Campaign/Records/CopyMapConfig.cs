namespace kq.bigmap;

/// <summary>The campaign map itself. What the host has no use for is carried for the scripts.</summary>
[LuaVisible]
public struct CopyMapConfig : IMapConfig
{
    public int id;
    public string name;

    /// <summary>The stem of the names of the picture's pieces.</summary>
    public string image;
    public int width;
    public int height;
    public int row;
    public int column;
    public string gotoDir;

    /// <summary>The zoom ratio at the start; in thousandths, like <see cref="minRatio"/> and <see cref="maxRatio"/>.</summary>
    public int initRatio;
    public int minRatio;
    public int maxRatio;
    public string description;
    public int cellUpWidth;
    public int cellSideWidth;
    public int cellHeight;

    /// <summary>The speed of the walking figure, in map units a second.</summary>
    public int speed;
    public int modelsize;

    /// <summary>The bundle of the pieces.</summary>
    public string imgFullName;

    public LuaTableRef? luaTable { get; private set; }

    public void SetConfig(LuaTableRef table)
    {
        luaTable = table;
        id = table.ReadInt(nameof(id));
        name = table.RequireText(nameof(name));
        image = table.RequireText(nameof(image));
        width = table.ReadInt(nameof(width));
        height = table.ReadInt(nameof(height));
        row = table.ReadInt(nameof(row));
        column = table.ReadInt(nameof(column));
        gotoDir = table.RequireText(nameof(gotoDir));
        initRatio = table.ReadInt(nameof(initRatio));
        minRatio = table.ReadInt(nameof(minRatio));
        maxRatio = table.ReadInt(nameof(maxRatio));
        description = table.RequireText(nameof(description));
        cellUpWidth = table.ReadInt(nameof(cellUpWidth));
        cellSideWidth = table.ReadInt(nameof(cellSideWidth));
        cellHeight = table.ReadInt(nameof(cellHeight));
        speed = table.ReadInt(nameof(speed));
        modelsize = table.ReadInt(nameof(modelsize));
        imgFullName = "tianxiamap/" + image;
    }
}
