/// <summary>What scripts do to the territory of a famous city. Each method skips the parts that the city lacks.</summary>
public partial class BigMapItemManager
{
    // the colours as scripts name them
    const int Normal = 1;
    const int Marked = 2;

    /// <summary>Hides the cities of "hideList", and marks those of "attackList".</summary>
    public void InitAllCells(LuaTableRef table)
    {
        foreach (uint id in table.ReadUInts("hideList"))
            HideFamousEffect((int)id);
        foreach (uint id in table.ReadUInts("attackList"))
            ChangeCellColor((int)id, Marked);
    }

    public void ShowFamousEffect(int id) => TerritoryOf(id).ForEach(part => part.SetActive(true));

    public void HideFamousEffect(int id) => TerritoryOf(id).ForEach(part => part.SetActive(false));

    /// <summary>Marks the territory and lets it vanish, a cell each interval; then calls the function.</summary>
    public void PlayFamousEffect(int id, float interval, LuaFunctionRef? func)
    {
        ShowFamousEffect(id);
        ChangeCellColor(id, Marked);
        if (GraphicOf(id) is { } cell)
            cell.PointEffect(interval, index => HideRange(id, index), () => func.ReportEnd());
    }

    /// <summary>Changes the territory's colour, one cell after another.</summary>
    public void PlayFamousChangeColor(int id, float interval, int from, int to)
    {
        if (!cellDic.TryGetValue(id, out var item))
            return;
        Color last = to == Normal ? cellColor1 : cellColor2;
        item.keptColor = last;
        GraphicOf(id)?.PlayChangeColorEffect(interval, from == Marked ? cellColor2 : cellColor1, last);
    }

    public void ChangeCellColor(int id, int color)
    {
        if (color is not (Normal or Marked) || !cellDic.TryGetValue(id, out var item))
            return;
        item.keptColor = color == Normal ? cellColor1 : cellColor2;
        GraphicOf(id)?.Fill(item.keptColor.Value);
    }

    CellImage? GraphicOf(int id) => cellDic.GetValueOrDefault(id)?.param is CellImage cell && cell != null ? cell : null;

    /// <summary>Returns a copy of the list of a city's cell and range pieces: each load calls scripts, which may make new items.</summary>
    List<BigmapItem> TerritoryOf(int id)
    {
        List<BigmapItem> parts = cellDic.TryGetValue(id, out var cell) ? [cell] : [];
        if (cellRangeDic.TryGetValue(id, out var pieces))
            parts.AddRange(pieces.Select(piece => piece.Item));
        return parts;
    }

    void HideRange(int id, int index)
    {
        foreach (var piece in cellRangeDic.GetValueOrDefault(id) ?? [])
            if (piece.Index == index)
                piece.Item.SetActive(false);
    }
}
