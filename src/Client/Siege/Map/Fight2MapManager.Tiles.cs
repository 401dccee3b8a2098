using kq.city;

// The tile layers: what each level shows of them, where troops may land, and coloured cells.
public partial class Fight2MapManager
{
    const string GroundLayer = "di";

    // the tiles of "random1" to "random4": where skills are not allowed, by the level of the city
    public List<GameObject> openSkill1 = [];
    public List<GameObject> openSkill2 = [];
    public List<GameObject> openSkill3 = [];
    public List<GameObject> openSkill4 = [];

    /// <summary>The tile layers, in the order of the file.</summary>
    readonly List<Fight2LayerComponent> layerComponents = [];
    readonly Dictionary<string, Fight2LayerInfo> layerInfoDic = [];
    readonly HashSet<Cell> landingCells = [];

    /// <summary>The cells that are coloured for a while; all turn white together.</summary>
    readonly List<(Fight2LayerComponent Layer, Cell Cell)> flashingCells = [];

    /// <summary>The area that each level opens; null for a map without a mark layer.</summary>
    OpenLevels? levels;
    Fight2LayerComponent? bottomLayer;

    public bool isOpen(int gridX, int gridY) => StateOf(new Cell(gridX, gridY), baseLevel) != OpenState.Closed;

    /// <summary>Returns the first tile id of a layer's tileset; -1 when there is no such layer.</summary>
    public int GetFirstGid(string layerName) => layerInfoDic.GetValueOrDefault(layerName)?.tilesetInfo.firstGid ?? NotFound;

    /// <summary>Returns a cell's value in a layer; -1 outside the map, and when there is no such layer.</summary>
    public int GetTileValue(int gridX, int gridY, string layerName) =>
        layerInfoDic.TryGetValue(layerName, out var layer) && layer.Map.Contains(gridX, gridY) ? layer.CellAt(gridX, gridY) : NotFound;

    public void setLayerShow(string layerName, bool isShow, bool resetColor)
    {
        foreach (var layer in layerComponents)
            if (layer.getLayerName() == layerName)
                layer.setLayerVisible(isShow, resetColor);
    }

    /// <summary>
    /// Draws the layers as far as the city is opened, and finds the landing ring. A map without a mark layer shows nothing.
    /// </summary>
    public void UpdatePartOfLayer()
    {
        if (levels == null)
            return;
        ForgetDrawnCells();
        foreach (var layer in layerComponents)
            if (layer.getLayerName() != markLayerName)
                Draw(layer);
    }

    /// <summary>Shows or hides the cells on which this city allows no skills.</summary>
    public void SetSkillLimitFlash(bool show)
    {
        var overlay = baseLevel switch
        {
            1 or 2 => openSkill1,
            3 => openSkill2,
            4 => openSkill3,
            5 => openSkill4,
            _ => null,
        };
        overlay?.ForEach(tile => tile.SetActive(show));
    }

    /// <summary>Paints the footprint of a building of that kind red on the grid layer.</summary>
    public void setBuildingBottomGrids(int gridX, int gridY, int id)
    {
        int side = BuildManager.Instance.buildingGridSearchNum(id);
        for (int i = 0; i < side; i++)
        for (int j = 0; j < side; j++)
            bottomLayer?.Paint(gridX + i, gridY + j, new Color(1, 0, 0));
    }

    /// <param name="time">Milliseconds until the cell is white again; 0 for never.</param>
    /// <param name="layerIndex">The layer's position in the file.</param>
    public void setLayerGridsColor(int gridX, int gridY, float r, float g, float b, float a, uint time, int layerIndex)
    {
        if (layerComponents.ElementAtOrDefault(layerIndex) is not { } layer)
            return;
        layer.Paint(gridX, gridY, new Color(r, g, b, a));
        if (time == 0)
            return;
        flashingCells.Add((layer, new Cell(gridX, gridY)));
        TimerManager2.CallNextFrame(StartFlashTimer, time);
    }

    void StartFlashTimer(uint time)
    {
        if (flashingCells.Count > 0)
            TimerManager2.AddTimer(time, 0, EndFlash);
    }

    void EndFlash()
    {
        TimerManager2.DelTimer(EndFlash);
        foreach (var (layer, cell) in flashingCells)
            layer.Paint(cell.X, cell.Y, Color.White);
        flashingCells.Clear();
    }

    void ReplaceLayers(Fight2MapInfo map)
    {
        EndFlash();
        ForgetDrawnCells();
        layerComponents.ForEach(layer => layer.Destroy());
        layerComponents.Clear();
        layerInfoDic.Clear();
        foreach (var layer in map.layerInfo)
        {
            layerComponents.Add(new Fight2LayerComponent(layer, this));
            layerInfoDic[layer.name] = layer;
        }
        levels = layerInfoDic.TryGetValue(markLayerName, out var marks) ? new OpenLevels(marks) : null;
        bottomLayer = layerComponents.Find(layer => layer.getLayerName() == gridsLayerName);
    }

    void ForgetDrawnCells()
    {
        landingCells.Clear();
        openSkill1.Clear();
        openSkill2.Clear();
        openSkill3.Clear();
        openSkill4.Clear();
    }

    void Draw(Fight2LayerComponent layer)
    {
        string name = layer.getLayerName();
        var overlay = OverlayOf(name);
        bool isDrawn = overlay != null || !unloadLayers.Contains(name);
        for (int x = 0; x < layer.mapInfo.width; x++)
        for (int y = 0; y < layer.mapInfo.height; y++)
        {
            var cell = new Cell(x, y);
            if (name == GroundLayer && IsOnLandingRing(cell))
                landingCells.Add(cell);
            if (!isDrawn || !Shows(name, cell))
                continue;
            layer.UpdateTile(x, y);
            if (overlay != null && layer.GetGridObj(x, y) is { } tile)
                AddToOverlay(overlay, tile);
        }
    }

    List<GameObject>? OverlayOf(string layerName) =>
        layerName switch
        {
            "random1" => openSkill1,
            "random2" => openSkill2,
            "random3" => openSkill3,
            "random4" => openSkill4,
            _ => null,
        };

    void AddToOverlay(List<GameObject> overlay, GameObject tile)
    {
        overlay.Add(tile);
        tile.GetComponent<SpriteRenderer>()!.SharedMaterial = limitMat;
        tile.SetActive(false);
    }

    /// <summary>
    /// Whether a layer shows a cell. The grid covers the open area. The ground shows the ring that the next level opens, or the last ring
    /// when none is left.
    /// </summary>
    bool Shows(string layerName, Cell cell)
    {
        if (layerName == gridsLayerName)
            return isOpen(cell.X, cell.Y);
        if (layerName != GroundLayer)
            return true;
        var state = StateOf(cell, baseLevel);
        if (state == OpenState.Closed)
            return StateOf(cell, baseLevel + 1) == OpenState.OuterRing;
        return state == OpenState.OuterRing && baseLevel + 1 >= levels!.Limits.Count;
    }

    bool IsOnLandingRing(Cell cell) =>
        !isOpen(cell.X, cell.Y) && StateOf(cell, Math.Max(baseLevel, LandingStartAtOpenLv) + 1) == OpenState.OuterRing;

    OpenState StateOf(Cell cell, int level) => levels?.StateOf(cell.X, cell.Y, level) ?? OpenState.Closed;
}
