using kq.city;

// Taps and drags, and the selection.
public partial class BuildMapManager
{
    /// <summary>The fifth argument of the click callback.</summary>
    enum ClickKind
    {
        MarkerPlaced = 0,
        BuildingDeselected = 1,
        TreeSelected = 2,
        TreeDeselected = 3,
        Plain = 4,
        SelectedAgain = 5,
    }

    /// <summary>The pointer drags a building: the camera's whole frame step waits.</summary>
    public bool stopCameraDrag
    {
        get;
        set
        {
            field = value;
            isBuildingLeft = false;
        }
    }
    public bool stopCameraZoom;

    /// <summary>The offset from the base cell of the selected building to the cell where it was grabbed.</summary>
    public Vector2 selectOffset;
    public int lastClickGridX = NoCell;
    public int lastClickGridY = NoCell;
    public int lastAvailableGridX = NoCell;
    public int lastAvailableGridY = NoCell;
    public int lastClickGridSearchNum = -1;
    public int selectBuildingGID;
    public int selectBuildingId;

    /// <summary>Where the selected building stood when it was selected.</summary>
    public Vector2 selectOriVector;
    public int selectTreeId;
    public Vector3 lastScreenPos;

    readonly HashSet<string> clickGameobjectNames = [];

    /// <summary>The pointer has let go of a building that found no place yet, and that still stops the camera.</summary>
    bool isBuildingLeft;

    bool IsPlacing => selectBuildingGID == NewBuildingGid;
    bool IsCameraBusy => buildCameraCtrl != null && buildCameraCtrl.IsTweeningOrMoving;
    bool TakesTaps => !IsPlacing && !IsCameraBusy;

    public int GetSelectGid() => selectBuildingGID;

    void IMapPointerReceiver.OnPointerClick(Vector3 position, List<HitResult> hits) => OnPointerClick(position, hits, NoCell, NoCell);

    public void OnPointerDown(Vector3 position, List<HitResult>? hits, int defaultX, int defaultY)
    {
        if (luaScript?.OnPointerDown is { IsSet: true } instead)
            instead.Call(position, hits, defaultX, defaultY);
        else if (TakesTaps && FirstObjectOverMap(hits) is { } pressed)
            LuaManager.CallGuarded(downGameobjectCallback, pressed);
    }

    public void OnPointerUp(Vector3 position, List<HitResult>? hits, int defaultX, int defaultY)
    {
        if (luaScript?.OnPointerUp is { IsSet: true } instead)
            instead.Call(position, hits, defaultX, defaultY);
        else if (TakesTaps && hits is [var first, ..])
            LuaManager.CallGuarded(upGameobjectCallback, first.GameObject);
    }

    /// <summary>Handles a tap on the given cell, or on the cell under the pointer when either coordinate is -1.</summary>
    public void OnPointerClick(Vector3 position, List<HitResult>? hits, int defaultX, int defaultY)
    {
        if (luaScript?.OnPointerClick is { IsSet: true } instead)
        {
            instead.Call(position, hits, defaultX, defaultY);
            return;
        }
        if (!TakesTaps)
            return;
        if (clickGameobjectCallback is { IsSet: true } && FirstObjectOverMap(hits) is { } tapped)
        {
            LuaManager.CallGuarded(clickGameobjectCallback, tapped);
            return;
        }
        var cell = defaultX != NoCell && defaultY != NoCell ? new Cell(defaultX, defaultY) : CellUnder(position);
        if (Occupancy.gridToBuildingGID(cell.Position) is not 0 and var gid)
            ClickBuilding(cell, gid);
        else if (selectBuildingGID != 0 && Occupancy.gridToBuildingGidForNew(cell.Position) == selectBuildingGID)
            ReportSelectedAgain();
        else
            ClickGround(cell);
    }

    /// <summary>Grabs the selected building when the drag begins on its handle. Any other drag moves the camera.</summary>
    public void OnPointerDragBegin(Vector3 position)
    {
        if (luaScript?.OnPointerDragBegin is { IsSet: true } instead)
        {
            instead.Invoke(position);
            return;
        }
        if (IsCameraBusy)
            return;
        var cell = CellUnder(position);
        stopCameraDrag = selectBuildingGID != 0 && isDraggingSelect(cell.X, cell.Y);
        if (!stopCameraDrag)
            return;
        selectOffset = new(cell.X - lastClickGridX, cell.Y - lastClickGridY);
        setLayerShow(gridsLayerName, true, false);
        setLayerShow(gridsRedLayerName, true, false);
        delayShowGrids(false, GridsFadeSeconds);
        dragBeginCallback.Report(selectBuildingGID, cell.X, cell.Y);
    }

    public void OnPointerDrag(Vector3 position)
    {
        if (luaScript?.OnPointerDrag is { IsSet: true } instead)
        {
            instead.Invoke(position);
            return;
        }
        if (!stopCameraDrag || IsCameraBusy)
            return;
        lastScreenPos = position;
        var cell = CellUnder(position);
        HoverOver(cell);
        var target = Cell.Of(cell.Position - selectOffset);
        OnGridPos(target.X, target.Y, selectBuildingId, isClickNotDrag: false, callClickLuaFun: false, isNew: false);
    }

    /// <summary>Drops the dragged building, unless it is still being placed or does not fit there. Scripts carry the move out.</summary>
    public void OnPointerDragEnd(Vector3 position)
    {
        if (luaScript?.OnPointerDragEnd is { IsSet: true } instead)
        {
            instead.Invoke(position);
            return;
        }
        if (!stopCameraDrag)
        {
            WithdrawSwap();
            return;
        }
        isBuildingLeft = true;
        if (IsPlacing)
        {
            dragEndCallback.Report(0, 0, NewBuildingGid, selectBuildingId);
            return;
        }
        DropSwap();
        if (lastAvailableGridX != lastClickGridX || lastAvailableGridY != lastClickGridY)
            return;
        stopCameraDrag = false;
        var cell = CellUnder(position);
        if (isDraggingSelect(cell.X, cell.Y))
            delayHideGrids(false, GridsFadeSeconds);
        dragEndCallback.Report(lastAvailableGridX, lastAvailableGridY, selectBuildingGID, selectBuildingId);
    }

    /// <summary>Ends the stop of the camera when the player wants to zoom, unless the pointer still drags a building.</summary>
    internal void LeaveCameraToPlayer()
    {
        if (isBuildingLeft)
            stopCameraDrag = false;
    }

    /// <summary>Whether a cell lies in the square around the marker by which the selected building can be dragged.</summary>
    public bool isDraggingSelect(int x, int y)
    {
        var marker = Grid.CellAt(selectTrans.Position.AsVector2());
        int half = Occupancy.buildingDragSearchNum(selectBuildingId) / 2;
        return Math.Abs(x - marker.X) <= half && Math.Abs(y - marker.Y) <= half;
    }

    public void SetActive_SelectRoot(bool active)
    {
        if (selectroot_activeenable && selectTrans != null)
            selectTrans.GameObject.SetActive(active);
    }

    /// <summary>Records the name of a tappable object for scripts. Taps are reported whatever the name.</summary>
    public void setClickGameobjectName(string name) => clickGameobjectNames.Add(name);

    static GameObject? FirstObjectOverMap(List<HitResult>? hits) =>
        hits?.Select(hit => hit.GameObject).FirstOrDefault(found => found != null && found.Name != ContentName);

    void ClickBuilding(Cell cell, int gid)
    {
        var basePosition = Occupancy.getBuildingBasePos(gid);
        selectOffset = cell.Position - basePosition;
        if (gid == selectBuildingGID)
        {
            ReportSelectedAgain();
            return;
        }
        var baseCell = Cell.Of(basePosition);
        WithdrawSwap();
        BuildBuildingUtil.ResetMatProperty(selectBuildingGID);
        bool hadSelection = selectBuildingGID != 0;
        if (hadSelection)
        {
            ReportDeselected(baseCell);
            delayHideGrids(false, 0);
            Occupancy.RemoveSelectGidTemp();
        }
        int kind = Occupancy.gridToBuildingID(basePosition);
        selectBuildingGID = gid;
        selectBuildingId = kind;
        selectOriVector = basePosition;
        OnGridPos(baseCell.X, baseCell.Y, kind, isClickNotDrag: true, callClickLuaFun: false, isNew: false);
        // the click callback may have ended the selection, or left the city
        if (selectBuildingGID == gid)
            Occupancy.AddSelectGidTemp(basePosition, gid, kind);
        if (!hadSelection)
            ReportClick(ClickKind.Plain, baseCell);
    }

    void ClickGround(Cell cell)
    {
        WithdrawSwap();
        BuildBuildingUtil.ResetMatProperty(selectBuildingGID);
        SetActive_SelectRoot(false);
        bool hadSelection = selectBuildingGID != 0;
        if (hadSelection)
            ReportDeselected(cell);
        bool concernsTree = SelectTreeOn(cell) || DeselectTree(cell);
        stopCameraDrag = false;
        ClearLastValues();
        delayHideGrids(false, GridsFadeSeconds);
        if (!hadSelection && !concernsTree)
            ReportClick(ClickKind.Plain, cell);
    }

    /// <summary>Selects the tree on a cell. Returns false when no tree stands there, or the cell is closed.</summary>
    bool SelectTreeOn(Cell cell)
    {
        int treeId = Occupancy.gridToTreeId(cell.Position);
        if (treeId == 0 || !IsOpenBelowFirstRow(cell.X, cell.Y))
            return false;
        var treeBase = Occupancy.gridToTreeBaseGrid(cell.Position);
        if (treeBase == Vector2.Zero)
            treeBase = cell.Position;
        selectTreeId = treeId;
        selectTrans.Position = new Vector3(Grid.CentreOf(cell.X, cell.Y), 0);
        clickCallback.Report(treeBase.X, treeBase.Y, treeId, treeId, (int)ClickKind.TreeSelected, cell.X, cell.Y);
        return true;
    }

    /// <summary>Deselects the tree. Returns false when none was selected.</summary>
    bool DeselectTree(Cell cell)
    {
        if (selectTreeId == 0)
            return false;
        ReportClick(ClickKind.TreeDeselected, cell);
        selectTreeId = 0;
        return true;
    }

    void ReportClick(ClickKind kind, Cell cell) => clickCallback.Report(0, 0, 0, 0, (int)kind, cell.X, cell.Y);

    void ReportSelectedAgain() => clickCallback.Report(0, 0, selectBuildingGID, selectBuildingId, (int)ClickKind.SelectedAgain, 0, 0);

    void ReportDeselected(Cell tapped) =>
        clickCallback.Report(
            lastAvailableGridX,
            lastAvailableGridY,
            selectBuildingGID,
            selectBuildingId,
            (int)ClickKind.BuildingDeselected,
            tapped.X,
            tapped.Y
        );

    void ClearLastValues()
    {
        WithdrawSwap();
        selectBuildingGID = 0;
        selectBuildingId = 0;
        lastAvailableGridX = lastAvailableGridY = NoCell;
        lastClickGridX = lastClickGridY = NoCell;
        Occupancy.RemoveSelectGidTemp();
    }
}
