using BUILD;
using kq.city;

// The tile layers, and the area that opens with the city's level.
public partial class BuildMapManager
{
    /// <summary>The layer whose tiles show the open area and the next ring.</summary>
    const string GroundLayerName = "di";
    const string BuildingLayerName = "building";

    /// <summary>The open cells by x and y: 1 where buildings may be placed. Levels only ever open more cells.</summary>
    int[,] openArray = new int[0, 0];

    LayerInfo? MarkLayer => layerInfoDic.TryGetValue(markLayerName, out var marks) ? marks : null;

    public void setLayerShow(string layerName, bool isShow, bool resetColor)
    {
        if (luaScript?.OnsetLayerShow is { IsSet: true } instead)
        {
            instead.Invoke(layerName, isShow, resetColor);
            return;
        }
        foreach (var layer in LayersNamed(layerName))
            layer.setLayerVisible(isShow, resetColor);
    }

    /// <summary>Has the layers drawn, and the open area filled, at the end of this frame.</summary>
    public void UpdatePartOfLayer()
    {
        if (luaScript?.OnUpdatePartOfLayer is { IsSet: true } instead)
        {
            instead.Invoke();
            return;
        }
        if (MarkLayer != null)
            foreach (var layer in layerComponents)
                if (layer.getLayerName() is var name && name != gridsLayerName && name != gridsRedLayerName && name != markLayerName)
                    StartTask(DrawAtFrameEnd(layer), TaskLife.UntilDestroyed);
        setLayerShow(gridsLayerName, false, false);
        setLayerShow(gridsRedLayerName, false, false);
    }

    /// <summary>Opens the area of the current level. The ground shows that area and the next ring.</summary>
    public void ChangePartOfLayer()
    {
        luaScript?.OnChangePartOfLayer?.Invoke();
        if (MarkLayer is { } marks && markLayerName != GroundLayerName)
            foreach (var ground in LayersNamed(GroundLayerName))
            {
                OpenCellsOfLevel(marks);
                ShowOpenAreaAndNextRing(ground, marks);
            }
        if (!IsPlacing && !stopCameraDrag) // a building in the hand still needs its green and red cells
            delayHideGrids(false, GridsFadeSeconds);
    }

    /// <param name="openLv">The new level; 0 keeps the present one.</param>
    public void UpdateLayerForLua(int openLv)
    {
        if (openLv != 0)
            baseLevel = openLv;
        ChangePartOfLayer();
    }

    /// <summary>
    /// Whether a cell is open according to the mark layer. Unlike <see cref="CheckOpenArray"/>, this counts the city's rim as open at the
    /// top level.
    /// </summary>
    public bool isOpen(int gridX, int gridY) =>
        MarkLayer is { } marks && IsOpenGrid(gridX, gridY, LimitOf(baseLevel), marks) != OpenState.Closed;

    /// <summary>Returns 1 for an open cell; 0 outside the map.</summary>
    public int CheckOpenArray(int x, int y) => IsInOpenArray(x, y) ? openArray[x, y] : 0;

    public void ResetOpenArray(int x, int y, int val)
    {
        if (IsInOpenArray(x, y))
            openArray[x, y] = val;
    }

    /// <summary>Offers a tap to the layers, the topmost first, until one has a tile there.</summary>
    public void OnClickLayer(int gridX, int gridY)
    {
        if (luaScript?.OnClickLayer is { IsSet: true } instead)
            instead.Invoke(gridX, gridY);
        else
            layerComponents.FindLast(layer => layer.OnClick(gridX, gridY));
    }

    IEnumerable<LayerComponent> LayersNamed(string name) => layerComponents.Where(layer => layer.getLayerName() == name);

    void BuildLayers(BuildMapInfo map)
    {
        foreach (var (position, layer) in map.layerInfo.Index())
        {
            layerComponents.Add(new LayerComponent(layer, this));
            if (!layerInfoDic.TryAdd(layer.name, layer))
                throw new InvalidDataException($"map \"{map.name}\" has two layers named \"{layer.name}\"");
            if (layer.name != markLayerName)
                continue;
            markLayerIndexInComponents = position;
            markNumsArr = [.. markNumsArr.Union(layer.DistinctValues()).Order()];
        }
        if (buildingBottomLayerIndex == -1)
            FindGridsLayers();
        UpdatePartOfLayer();
        ClearLastValues();
    }

    void FindGridsLayers()
    {
        Occupancy.gridLayer = null; // a city without a layer of buildable cells must not keep the last city's
        foreach (var (position, layer) in layerComponents.Index())
        {
            string name = layer.getLayerName();
            if (name == gridsLayerName)
            {
                buildingBottomLayerIndex = position;
                Occupancy.gridLayer = layer;
            }
            else if (name == gridsRedLayerName)
                buildingRedLayerIndex = position;
            else if (name == BuildingLayerName)
                buildingLayerIndex = position;
        }
    }

    IEnumerator DrawAtFrameEnd(LayerComponent layer)
    {
        if (!unloadLayers.Contains(layer.getLayerName()))
        {
            yield return Wait.EndOfFrame;
            layer.UpdateLayer();
        }
        if (layer.getLayerName() == GroundLayerName && MarkLayer is { } marks)
            OpenCellsOfLevel(marks);
    }

    /// <summary>
    /// Opens the cells of the current level. The cells with the largest mark are the city's rim, and stay closed at every level.
    /// </summary>
    void OpenCellsOfLevel(LayerInfo marks)
    {
        uint limit = LimitOf(baseLevel);
        bool isTopLevel = baseLevel + 1 >= markNumsArr.Count;
        for (int x = 0; x < GetMapWidth(); x++)
        for (int y = 0; y < GetMapHeight(); y++)
        {
            var state = IsOpenGrid(x, y, limit, marks);
            if (state == OpenState.Inside || (state == OpenState.OuterRing && !isTopLevel))
                openArray[x, y] = 1;
        }
    }

    void ShowOpenAreaAndNextRing(LayerComponent ground, LayerInfo marks)
    {
        uint nextLimit = LimitOf(baseLevel + 1);
        for (int x = 0; x < GetMapWidth(); x++)
        for (int y = 0; y < GetMapHeight(); y++)
            ground.setGridShow(x, y, IsOpenGrid(x, y, nextLimit, marks) != OpenState.Closed);
    }

    /// <summary>The largest mark that is open at a level.</summary>
    uint LimitOf(int lv) => OpenLevels.LimitOf(markNumsArr, lv);

    /// <summary>Returns a cell's state for a limit. Cell (0, 0) stands for "no cell" in many results, so it never opens.</summary>
    static OpenState IsOpenGrid(int gridX, int gridY, uint limit, LayerInfo marks) =>
        gridX == 0 && gridY == 0 ? OpenState.Closed : OpenLevels.StateOf(marks.CellAt(gridX, gridY), limit);

    bool IsInOpenArray(int x, int y) => (uint)x < openArray.GetLength(0) && (uint)y < openArray.GetLength(1);

    bool IsOpenCell(int x, int y) => CheckOpenArray(x, y) == 1;

    /// <summary>Whether a cell is open for taps and swaps, which do not count row 0 as open.</summary>
    bool IsOpenBelowFirstRow(int x, int y) => y >= 1 && IsOpenCell(x, y);
}
