using BUILD;

// Where a building fits, the green and red cells under it, and swaps.
public partial class BuildMapManager
{
    public Vector2 newBuildingPos;

    /// <summary>The building that the swap preview has displaced, and its own base cell.</summary>
    public BuildingInfo tempBuilding = new();
    public Vector2 tempGrid;

    public Vector2 getNewBuildingPos(int buildingId, int forceX, int forceY) => NotBuilt.Answer<Vector2>();

    public void CreateNewBuilding(int buildingId) => NotBuilt.Log();

    public void SelectCreatingBuilding(int x, int y) => NotBuilt.Log();

    public void CancleBuildingCreate() => NotBuilt.Log();

    public bool OnGridPos(int x, int y, int buildingId, bool isClickNotDrag, bool callClickLuaFun, bool isNew) => NotBuilt.Answer<bool>();

    public bool isGridAvailable(int gridX, int gridY, int searchNum) => NotBuilt.Answer<bool>();

    public void setBuildingBottomGrids(int gridX, int gridY, int buildingId) => NotBuilt.Log();

    public void delayShowGrids(bool resetColor, float time) => NotBuilt.Log();

    public void delayHideGrids(bool resetColor, float time) => NotBuilt.Log();

    public void setLayerGridsColor(int gridX, int gridY, Color color, uint time, int layerIndex) => NotBuilt.Log();

    public void AddTimer_delayDoTemp(int curTempGId, int curTempId, int x, int y) => NotBuilt.Log();

    public void RestLastTempBuilding() => NotBuilt.Log();

    public void ClearTempInfo() => NotBuilt.Log();

    public void ChangeSelectSprite(int gid, int sortingOrder) => NotBuilt.Log();

    public void addGidPosDic(int x, int y, int gid, int id) => NotBuilt.Log();

    public void removeGidPosDic(int x, int y, int gid, int id) => NotBuilt.Log();

    public void addTreePosDic(int x, int y, int gid, int id, int length) => NotBuilt.Log();

    public void removeTreePosDic(int x, int y, int gid, int id) => NotBuilt.Log();

    public void changeSelectVector(int gid, float x, float y) => NotBuilt.Log();
}
