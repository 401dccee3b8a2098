using BUILD;
using kq.city;

// A dragged building that rests over another one of its size is offered that one's place. The other, displaced building is previewed on
// the dragged one's own place, and keeps its cells until the drop.
public partial class BuildMapManager
{
    const int PreviewOrder = 400;

    /// <summary>The building that the swap preview has displaced, and its own base cell.</summary>
    public BuildingInfo tempBuilding = new();
    public Vector2 tempGrid;

    /// <summary>For the next swap test: the building under the pointer, and the base cell that the dragged one wants.</summary>
    readonly TempBuildingInfo delayTempInfo = new();

    /// <summary>True while the scripts are told of a drop: they move the displaced building now, so it must not go back.</summary>
    bool isDroppingSwap;

    bool HasDisplacedBuilding => tempBuilding.gid != 0 && tempBuilding.id != 0 && !isDroppingSwap;

    /// <summary>The delegate of the swap test, cached because it is the timer's key.</summary>
    Action SwapTest => field ??= TestSwap;

    /// <summary>Tests a swap with that building after <see cref="delayToPush"/>, in the place of a test that is waiting.</summary>
    /// <param name="x">The cell under the pointer.</param>
    public void AddTimer_delayDoTemp(int curTempGId, int curTempId, int x, int y)
    {
        delayTempInfo.gid = curTempGId;
        delayTempInfo.id = curTempId;
        (delayTempInfo.x, delayTempInfo.y) = Cell.Of(new Vector2(x, y) - selectOffset);
        TimerManager2.AddTimer(delayToPush, 0, SwapTest);
    }

    /// <summary>Returns the displaced building to its own place, and forgets it.</summary>
    public void RestLastTempBuilding()
    {
        if (!HasDisplacedBuilding)
            return;
        MoveDisplacedView(Cell.Of(tempGrid));
        BuildBuildingUtil.ShowBuilding(tempBuilding.gid, true);
        FlashSelection(); // the swap preview set the shared selection material to float, which also lifted the selected building
        ForgetDisplacedBuilding();
    }

    /// <summary>Ends the swap. A building that is still displaced loses its old cells.</summary>
    public void ClearTempInfo()
    {
        FreeDisplacedCells();
        ForgetDisplacedBuilding();
        tempGrid = Vector2.Zero;
        delayTempInfo.Clear();
        Occupancy.RemoveTempGidTemp();
        TimerManager2.DelTimer(SwapTest);
    }

    void HoverOver(Cell cell)
    {
        int gid = Occupancy.gridToBuildingGID(cell.Position);
        int kind = Occupancy.gridToBuildingID(cell.Position);
        if (gid != tempBuilding.gid || gid == 0)
            WithdrawSwap();
        if (gid != 0 && kind != 0 && gid != NewBuildingGid)
            AddTimer_delayDoTemp(gid, kind, cell.X, cell.Y);
    }

    /// <summary>Takes back a swap that is shown or waits for its test.</summary>
    void WithdrawSwap()
    {
        if (tempBuilding.gid == 0 && delayTempInfo.gid == 0)
            return;
        HidePreview();
        RestLastTempBuilding();
        ClearTempInfo();
    }

    void DropSwap()
    {
        if (HasDisplacedBuilding)
        {
            int gid = tempBuilding.gid;
            FreeDisplacedCells();
            isDroppingSwap = true;
            pushTempCallback.Report(gid, tempBuilding.id, selectOriVector.X, selectOriVector.Y);
            isDroppingSwap = false;
            ForgetDisplacedBuilding();
            BuildBuildingUtil.ShowBuilding(gid, true);
            FlashSelection();
        }
        HidePreview();
        ClearTempInfo();
    }

    void TestSwap()
    {
        int gid = delayTempInfo.gid;
        int kind = delayTempInfo.id;
        var target = new Cell(delayTempInfo.x, delayTempInfo.y);
        // a building that is being placed has no place of its own to offer
        if (gid == 0 || kind == 0 || IsPlacing)
            return;
        int side = Occupancy.buildingGridSearchNum(kind);
        if (side != Occupancy.buildingGridSearchNum(selectBuildingId) || !IsOwnPlaceFree(side))
            return;
        ReserveOwnPlaceFor(gid, kind);
        if (!Fits(target.X, target.Y, side, afterSwap: true))
        {
            ReserveOwnPlaceFor(tempBuilding.gid, tempBuilding.id);
            return;
        }
        RestLastTempBuilding();
        Displace(gid, kind, side);
        setBuildingBottomGrids(target.X, target.Y, selectBuildingId);
    }

    bool IsOwnPlaceFree(int side)
    {
        var own = Cell.Of(selectOriVector);
        return own.AllOfSquare(side, IsOpenBelowFirstRow) && isGridAvailable(own.X, own.Y, side);
    }

    /// <param name="gid">The building that gets the place; 0 for none.</param>
    void ReserveOwnPlaceFor(int gid, int kind)
    {
        Occupancy.RemoveTempGidTemp();
        if (gid != 0)
            Occupancy.AddTempGidTemp(selectOriVector, gid, kind);
    }

    void Displace(int gid, int kind, int side)
    {
        var own = Cell.Of(selectOriVector);
        tempBuilding.gid = gid;
        tempBuilding.id = kind;
        tempGrid = Occupancy.GetBaseGridByGid(gid);
        tempTrans.GameObject.SetActive(true);
        PutOnFootprint(tempTrans, own, side);
        ChangeTempSelectSprite(null, gid, PreviewOrder);
        BuildBuildingUtil.SetSelectTranslateAndFlash(tempTrans, BuildBuildingUtil.Lifted, 0, 0);
        MoveDisplacedView(own);
        BuildBuildingUtil.ShowBuilding(gid, false);
    }

    void ChangeTempSelectSprite(string? spriteName, int gid, int sortingOrder) =>
        BuildBuildingUtil.SetTempSprite(tempTrans, spriteName, sortingOrder, gid, isCreating: false, isTemp: true);

    /// <summary>
    /// Moves the displaced building's view, which keeps the sorting order of its own base cell until the scripts move it for good.
    /// </summary>
    void MoveDisplacedView(Cell to)
    {
        var centre = Occupancy.GetBuildingCenterPos(to.X, to.Y, Occupancy.buildingGridSearchNum(tempBuilding.id));
        int order = OrderAt(BuildingOrder, (int)tempGrid.X, (int)tempGrid.Y);
        BuildBuildingUtil.MoveBuilding(tempBuilding.gid, tempBuilding.id, to.ObjectKey, centre, order);
    }

    /// <summary>
    /// Frees the displaced building's old cells, unless the scripts have placed it elsewhere: the new cells would be freed then.
    /// </summary>
    void FreeDisplacedCells()
    {
        if (HasDisplacedBuilding && Occupancy.GetBaseGridByGid(tempBuilding.gid) == tempGrid)
            Occupancy.RemoveBuilding(tempBuilding.gid);
    }

    void ForgetDisplacedBuilding() => tempBuilding.gid = tempBuilding.id = 0;

    void HidePreview()
    {
        if (tempTrans == null)
            return;
        BuildBuildingUtil.CancelPreview(tempTrans);
        tempTrans.GameObject.SetActive(false);
    }
}
