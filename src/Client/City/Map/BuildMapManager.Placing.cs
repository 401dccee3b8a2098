using BUILD;
using kq.city;

// Placing a new building, where a building fits, and the green and red cells under it.
public partial class BuildMapManager
{
    const float GridsFadeSeconds = 0.8f;

    /// <summary>The base cell on which the next new building starts.</summary>
    public Vector2 newBuildingPos;

    LayerComponent? GreenLayer => layerComponents.ElementAtOrDefault(buildingBottomLayerIndex);
    LayerComponent? RedLayer => layerComponents.ElementAtOrDefault(buildingRedLayerIndex);

    /// <summary>
    /// Chooses the base cell of a new building: the given cell when neither coordinate is 0, else a free place. A coordinate outside the
    /// map becomes 0, and the view moves to that cell.
    /// </summary>
    public Vector2 getNewBuildingPos(int buildingId, int forceX, int forceY)
    {
        var wanted = forceX != 0 && forceY != 0 ? new Vector2(forceX, forceY) : Occupancy.getInitBuilingLoc(buildingId);
        newBuildingPos = new(
            wanted.X >= 0 && wanted.X < GetMapWidth() ? wanted.X : 0,
            wanted.Y >= 0 && wanted.Y < GetMapHeight() ? wanted.Y : 0
        );
        if (newBuildingPos != wanted)
            CameraMoveWithCallback((int)newBuildingPos.X, (int)newBuildingPos.Y, true, DefaultMoveTime, null);
        return newBuildingPos;
    }

    /// <summary>Starts placing a building of that kind on <see cref="newBuildingPos"/>. The view comes from the scripts.</summary>
    public void CreateNewBuilding(int buildingId)
    {
        if (luaScript?.OnCreateNewBuilding is { IsSet: true } instead)
        {
            instead.Invoke(buildingId);
            return;
        }
        if (selectBuildingGID != 0 && !IsPlacing)
        {
            WithdrawSwap();
            BuildBuildingUtil.ResetMatProperty(selectBuildingGID);
            clickCallback.Report(
                lastAvailableGridX,
                lastAvailableGridY,
                selectBuildingGID,
                selectBuildingId,
                (int)ClickKind.BuildingDeselected
            );
            Occupancy.RemoveSelectGidTemp();
        }
        selectBuildingGID = NewBuildingGid;
        selectBuildingId = buildingId;
        setLayerShow(gridsLayerName, true, true);
        setLayerShow(gridsRedLayerName, true, false);
        var start = Cell.Of(newBuildingPos);
        OnGridPos(start.X, start.Y, buildingId, isClickNotDrag: true, callClickLuaFun: false, isNew: true);
        delayShowGrids(false, GridsFadeSeconds);
    }

    /// <summary>Ends the placing: selects the building that the scripts have put on that base cell.</summary>
    public void SelectCreatingBuilding(int x, int y)
    {
        if (luaScript?.OnSelectCreatingBuilding is { IsSet: true } instead)
        {
            instead.Invoke(x, y);
            return;
        }
        WithdrawSwap();
        stopCameraDrag = false;
        var position = new Vector2(x, y);
        int gid = selectBuildingGID = Occupancy.gridToBuildingGID(position);
        int kind = selectBuildingId = Occupancy.gridToBuildingID(position);
        selectOriVector = position;
        OnGridPos(x, y, kind, isClickNotDrag: true, callClickLuaFun: false, isNew: false);
        FlashSelection();
        Occupancy.RemoveSelectGidTemp();
        Occupancy.AddSelectGidTemp(position, gid, kind);
    }

    public void CancleBuildingCreate()
    {
        stopCameraDrag = false;
        ClearLastValues();
        delayHideGrids(false, GridsFadeSeconds);
        SetActive_SelectRoot(false);
        BuildBuildingUtil.CancelPreview(selectTrans);
        BuildBuildingUtil.DelBuilding(NewBuildingGid, waitForLoaded: true);
    }

    /// <summary>Puts the marker on a base cell and tests the place. Returns whether the click callback was called.</summary>
    public bool OnGridPos(int x, int y, int buildingId, bool isClickNotDrag, bool callClickLuaFun, bool isNew)
    {
        int side = Occupancy.buildingGridSearchNum(buildingId);
        PutOnFootprint(selectTrans, new Cell(x, y), side);
        bool reports = isClickNotDrag && clickCallback is { IsSet: true };
        if (isClickNotDrag)
        {
            // reported before the test, because scripts lift a selected building off its cells in this callback
            clickCallback.Report(x, y, selectBuildingGID, buildingId, (int)ClickKind.MarkerPlaced);
            if (IsOpenBelowFirstRow(x, y) && isGridAvailable(x, y, side))
                RememberAvailable(x, y);
        }
        if (!isClickNotDrag || isNew)
            setBuildingBottomGrids(x, y, buildingId);
        lastClickGridX = x;
        lastClickGridY = y;
        return reports;
    }

    /// <summary>Whether a square is free and buildable. The square need not be open.</summary>
    public bool isGridAvailable(int gridX, int gridY, int searchNum) => Fits(gridX, gridY, searchNum, afterSwap: false);

    /// <summary>
    /// Shows a footprint in green where the building fits, else in red. The colour treats an offered swap as done, but the cell is
    /// remembered as the last available one only when the building fits without the swap.
    /// </summary>
    public void setBuildingBottomGrids(int gridX, int gridY, int buildingId)
    {
        if (luaScript?.OnsetBuildingBottomGrids is { IsSet: true } instead)
        {
            instead.Invoke(gridX, gridY, buildingId);
            return;
        }
        if (GreenLayer is not { } green)
            return;
        int side = Occupancy.buildingGridSearchNum(buildingId);
        bool open = new Cell(gridX, gridY).AllOfSquare(side, IsOpenCell);
        bool fits = isGridAvailable(gridX, gridY, side) && open;
        bool isGreen = Fits(gridX, gridY, side, afterSwap: true) && open;
        green.HideAllCells();
        RedLayer?.HideAllCells();
        (isGreen ? green : RedLayer)?.ShowSquare(gridX, gridY, side);
        if (fits)
            RememberAvailable(gridX, gridY);
        if (IsPlacing)
            canBuildCallback.Report(isGreen ? 1 : 0, lastAvailableGridX, lastAvailableGridY);
        lastClickGridSearchNum = side;
    }

    public void delayShowGrids(bool resetColor, float time) => FadeGrids(1, time);

    public void delayHideGrids(bool resetColor, float time) => FadeGrids(0, time);

    /// <summary>Colours one cell of a layer, at once.</summary>
    public void setLayerGridsColor(int gridX, int gridY, Color color, uint time, int layerIndex)
    {
        if (luaScript?.OnsetLayerGridsColor is { IsSet: true } instead)
            instead.Call(gridX, gridY, color, time, layerIndex);
        else
            layerComponents.ElementAtOrDefault(layerIndex)?.GetGridObj(gridX, gridY)?.GetComponent<SpriteRenderer>()?.Color = color;
    }

    /// <summary>Hangs a building's view on the marker and lets it flash.</summary>
    public void ChangeSelectSprite(int gid, int sortingOrder) => BuildBuildingUtil.SetBuildingSelected(gid, sortingOrder);

    public void addGidPosDic(int x, int y, int gid, int id)
    {
        if (gid == NewBuildingGid)
            Occupancy.AddNewGidTemp(new(x, y), gid, id);
        else
            Occupancy.AddGridAndGid(new(x, y), gid, id);
    }

    public void removeGidPosDic(int x, int y, int gid, int id)
    {
        if (gid == NewBuildingGid)
            Occupancy.RemoveNewGidTemp();
        else
            Occupancy.RemoveGridAndGid(new(x, y), gid, id);
    }

    public void addTreePosDic(int x, int y, int gid, int id, int length) => Occupancy.AddTree(new(x, y), id, length);

    public void removeTreePosDic(int x, int y, int gid, int id) => Occupancy.RemoveTree(new(x, y));

    /// <summary>Sets the selected building's own base cell. If the building is being dragged, the place under it is tested again.</summary>
    public void changeSelectVector(int gid, float x, float y)
    {
        if (gid != selectBuildingGID)
            return;
        selectOriVector = new(x, y);
        RememberAvailable((int)x, (int)y);
        Occupancy.RemoveSelectGidTemp();
        Occupancy.AddSelectGidTemp(selectOriVector, selectBuildingGID, selectBuildingId);
        OnPointerDrag(lastScreenPos);
    }

    bool Fits(int gridX, int gridY, int side, bool afterSwap) =>
        Occupancy.isGridAvailable(new(gridX, gridY), side, isNew: false, isTemp: afterSwap)
        && IsLayerGridAvailable(gridsLayerName, gridX, gridY, side);

    bool IsLayerGridAvailable(string layerName, int gridX, int gridY, int searchNum) =>
        luaScript?.OnisLayerGridAvailable is { IsSet: true } instead
            ? instead.Ask<bool>([layerName, gridX, gridY, searchNum], nameof(luaScript.OnisLayerGridAvailable))
            : LayersNamed(layerName).All(layer => new Cell(gridX, gridY).AllOfSquare(searchNum, layer.getGridIsAvailable));

    void RememberAvailable(int x, int y)
    {
        lastAvailableGridX = x;
        lastAvailableGridY = y;
    }

    void FadeGrids(float alpha, float seconds)
    {
        if (GreenLayer is not { } green)
            return;
        green.FadeAllCells(alpha, seconds);
        RedLayer?.FadeAllCells(alpha, seconds);
    }

    void FlashSelection() => BuildBuildingUtil.SetSelectTranslateAndFlash(selectTrans, Vector4.Zero, ColorChangeTime, MinBrightness);

    static void PutOnFootprint(Transform marker, Cell baseCell, int side) =>
        marker.Position = new Vector3(Occupancy.GetBuildingCenterPos(baseCell.X, baseCell.Y, side), marker.Position.Z);
}
