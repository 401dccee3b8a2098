/// <summary>Script functions that run in the place of operations of <see cref="BuildManager"/>.</summary>
[LuaVisible]
public class BuildManager_LuaScript
{
    /// <summary>
    /// The operation of this name yields a base cell for a new building. getNewBuildingPos uses it
    /// when either forced coordinate is 0, and sets a coordinate outside the map to 0.
    /// </summary>
    public LuaFunctionRef? getInitBuilingLoc;
    public LuaFunctionRef? searchForAvailableGrid;
    /// <summary>
    /// BuildMapManager passes isTemp as true to ask whether a building would fit once an offered
    /// swap is done.
    /// </summary>
    public LuaFunctionRef? isGridAvailable;
    /// <summary>
    /// The number is the side of a square footprint, counted from the base cell.
    /// </summary>
    public LuaFunctionRef? buildingGridSearchNum;
    public LuaFunctionRef? buildingDragSearchNum;
    public LuaFunctionRef? getBuildingBasePos;
    public LuaFunctionRef? gridToBuildingGID;
    public LuaFunctionRef? gridToBuildingGidForNew;
    public LuaFunctionRef? gridToBuildingGidForTemp;
    public LuaFunctionRef? gridToBuildingID;
    public LuaFunctionRef? gridToTreeId;
    public LuaFunctionRef? gridToTreeBaseGrid;
    public LuaFunctionRef? AddGridAndGid;
    public LuaFunctionRef? RemoveBuilding;
    public LuaFunctionRef? AddTree;
    public LuaFunctionRef? RemoveTree;
    /// <summary>
    /// addGidPosDic comes here only for NewBuildingGid; other ids go to AddGridAndGid.
    /// </summary>
    public LuaFunctionRef? AddNewGidTemp;
    /// <summary>
    /// BuildMapManager calls RemoveSelectGidTemp before this when the selection gets a new base
    /// cell.
    /// </summary>
    public LuaFunctionRef? AddSelectGidTemp;
    public LuaFunctionRef? AddTempGidTemp;
    public LuaFunctionRef? RemoveGridAndGid;
    public LuaFunctionRef? GetBaseGridByGid;
    public LuaFunctionRef? GetBuildingCenterPos;
    public LuaFunctionRef? RemoveNewGidTemp;
    public LuaFunctionRef? RemoveSelectGidTemp;
    public LuaFunctionRef? RemoveTempGidTemp;
    public LuaFunctionRef? Clear;
}
