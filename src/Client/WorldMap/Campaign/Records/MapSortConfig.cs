namespace kq.bigmap;

/// <summary>Which main city the campaign map shows, and the orders of the scripts' chapters.</summary>
[LuaVisible]
public struct MapSortConfig : IMapConfig
{
    public int id;
    public int cityId;
    public string ptChapterSort;
    public string jyChapterSort;
    public string fightSort;

    public LuaTableRef? luaTable { get; private set; }

    public void SetConfig(LuaTableRef table)
    {
        luaTable = table;
        id = table.ReadInt(nameof(id));
        cityId = table.ReadInt(nameof(cityId));
        ptChapterSort = table.RequireText(nameof(ptChapterSort));
        jyChapterSort = table.RequireText(nameof(jyChapterSort));
        fightSort = table.RequireText(nameof(fightSort));
    }
}
