namespace kq.bigmap;

/// <summary>A city of the campaign map.</summary>
[LuaVisible]
public struct CityConfig : IMapConfig
{
    public int id;

    /// <summary>The kind of city, a <see cref="BigMapItemManager.PrefabType"/>.</summary>
    public int cityType;
    public int subZoneId;
    public string subZonePos;
    public string cityPos;
    public string cityNameBgPos;
    public string cityNamePos;
    public int mapId;
    public string param1;
    public string param2;

    /// <summary>The position "x,y" on the first variant of the map, or empty.</summary>
    public string road1Pos;
    public string road2Pos;
    public string road3Pos;
    public string road4Pos;
    public string imgName;

    /// <summary>The position of the city's territory.</summary>
    public float cellPosX;
    public float cellPosY;

    /// <summary>The city's position, which <see cref="SetPos"/> chooses.</summary>
    public float posX;
    public float posY;

    public LuaTableRef? luaTable { get; private set; }

    public void SetConfig(LuaTableRef table)
    {
        luaTable = table;
        id = table.ReadInt(nameof(id));
        cityType = table.ReadInt(nameof(cityType));
        subZoneId = table.ReadInt(nameof(subZoneId));
        subZonePos = table.RequireText(nameof(subZonePos));
        cityPos = table.RequireText(nameof(cityPos));
        cityNameBgPos = table.RequireText(nameof(cityNameBgPos));
        cityNamePos = table.RequireText(nameof(cityNamePos));
        mapId = table.ReadInt(nameof(mapId));
        param1 = table.RequireText(nameof(param1));
        param2 = table.RequireText(nameof(param2));
        road1Pos = table.RequireText(nameof(road1Pos));
        road2Pos = table.RequireText(nameof(road2Pos));
        road3Pos = table.RequireText(nameof(road3Pos));
        road4Pos = table.RequireText(nameof(road4Pos));
        imgName = table.RequireText(nameof(imgName));
        cellPosX = (float)table.ReadNumber(nameof(cellPosX));
        cellPosY = (float)table.ReadNumber(nameof(cellPosY));
    }

    /// <summary>Takes the position on that variant of the map, or else the usual one.</summary>
    public void SetPos(int index)
    {
        string? road = index switch
        {
            1 => road1Pos,
            2 => road2Pos,
            3 => road3Pos,
            4 => road4Pos,
            _ => null,
        };
        (posX, posY) = MapPosition.Parse(string.IsNullOrEmpty(road) ? cityPos : road);
    }
}
