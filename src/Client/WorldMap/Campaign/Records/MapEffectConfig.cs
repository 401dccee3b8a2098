/*
 * Holds one row of the map's effects, copied out of a script table by SetConfig. The position,
 * image name and range index are not read but derived there from the row's pos, name and
 * effectType. A missing text or a malformed position throws, and BigMapData then logs the row and
 * skips it.
 */
namespace kq.bigmap;

/// <summary>An effect of the campaign map; the host shows only the range pieces of famous cities.</summary>
[LuaVisible]
public struct MapEffectConfig : IMapConfig
{
    public int id;
    public int mapId;
    public int effectType;
    public string name;
    public string pos;
    public int angle;
    public int sacleX;
    public int scaleY;
    public int isFill;
    public int fillMethod;
    public int fillOrigin;

    /// <summary>For a range piece: the id of its city.</summary>
    public string effectParam;
    public string isReversal;
    public int cellX;
    public int cellY;

    /// <summary>For a range piece: its index.</summary>
    public string effectParam2;
    public float posX;
    public float posY;
    public string imgName;
    public int rangeIdx;

    internal const int RangePiece = 5;

    public LuaTableRef? luaTable { get; private set; }

    public void SetConfig(LuaTableRef table)
    {
        luaTable = table;
        id = table.ReadInt(nameof(id));
        mapId = table.ReadInt(nameof(mapId));
        effectType = table.ReadInt(nameof(effectType));
        name = table.RequireText(nameof(name));
        pos = table.RequireText(nameof(pos));
        angle = table.ReadInt(nameof(angle));
        sacleX = table.ReadInt(nameof(sacleX));
        scaleY = table.ReadInt(nameof(scaleY));
        isFill = table.ReadInt(nameof(isFill));
        fillMethod = table.ReadInt(nameof(fillMethod));
        fillOrigin = table.ReadInt(nameof(fillOrigin));
        effectParam = table.RequireText(nameof(effectParam));
        isReversal = table.RequireText(nameof(isReversal));
        cellX = table.ReadInt(nameof(cellX));
        cellY = table.ReadInt(nameof(cellY));
        effectParam2 = table.RequireText(nameof(effectParam2));
        (posX, posY) = MapPosition.Parse(pos);
        // Cuts "bigmap/" wherever it occurs in the name; a name without it stays whole.
        imgName = name.Replace("bigmap/", "");
        // Only the last character counts, so a range piece named "bigmap/a_12" gets 2. Without a
        // closing digit, or with another effectType, the index is 0.
        rangeIdx = effectType == RangePiece && imgName is [.., >= '0' and <= '9' and var digit] ? digit - '0' : 0;
    }
}
