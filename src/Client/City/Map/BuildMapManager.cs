using BUILD;
using kq.city;

/// <summary>The player's city as a diamond tile map: its layers, its open area and its objects. Scripts set it up and drive it.</summary>
[LuaVisible, Authored]
public partial class BuildMapManager : Component, ITileMap, IMapPointerReceiver
{
    /// <summary>A cell coordinate that names no cell.</summary>
    [LuaHidden]
    public const int NoCell = -1;

    /// <summary>The gid of the building that is being placed.</summary>
    [LuaHidden]
    public const int NewBuildingGid = 666666;

    /// <summary>Pixels a map unit.</summary>
    public float spriteScale = 100;
    public Transform root;
    public Transform selectTrans;
    public Transform tempTrans;
    public Camera sCamera;
    public loadmap? loadmap;
    public Transform? layerParent;
    public Transform? tilePool;
    public string markLayerName = "";
    public string gridsLayerName = "";
    public string gridsRedLayerName = "";
    public Transform? UnderTrans;
    public Material? treeMat;

    // sorting orders, and their steps from cell to cell
    public int BuildingUnderOrder = 30;
    public int BuildingShadowOrder = 50;
    public int BuildingOrder = 101;
    public int BuildingIconOrder = 420;
    public int BulletOrder = 500;
    public int TreeOrder = 101;
    public int orderYScale = 4;
    public int orderXScale = 3;

    // margins within which a point counts as out of view
    public float minXView = 3.5f;
    public float minYView = 3.5f;
    public float yViewCorrect = 0.5f;

    public Vector2 noDrag = new(3, 3);
    public SpriteRenderer?[] openSR = [];
    public SpriteRenderer?[] openflickerSR = [];
    public float openFadeTime = 1;

    /// <summary>Milliseconds that a dragged building must rest over another before they swap.</summary>
    public uint delayToPush = 500;
    public Transform BuildingRoot;
    public int baseLevel = 1;
    public int newSearchRange = 15;
    public string[] unloadLayers = [];
    public float conTime = 0.1f;
    public int buildingBottomLayerIndex = -1;
    public int buildingRedLayerIndex = -1;
    public int buildingLayerIndex;
    public int Landing_Area_Max_Count = 10;
    public CameraEffectBase_SG? camEffect;
    public float MinBrightness = 0.3f;
    public float ColorChangeTime = 0.8f;
    public bool selectroot_activeenable = true;

    [Authored]
    public ICityFight? battleManager;

    public List<LayerComponent> layerComponents = [];
    public Dictionary<string, LayerInfo> layerInfoDic = [];
    public List<uint> markNumsArr = [];
    public int markLayerIndexInComponents;

    public GameObject? getBuildRoot => NotBuilt.Answer<GameObject?>();

    /// <summary>Of the loaded map.</summary>
    [LuaHidden]
    public DiamondGrid Grid { get; private set; }

    float ITileMap.SpriteScale => spriteScale;

    public Transform? GetLayerParent() => layerParent;

    public Transform? GetTilePoolParent() => tilePool;

    public SpriteRenderer GetSprite() => TileSprites.Take(tilePool);

    public void ReleaseSprite(GameObject obj) => TileSprites.GiveBack(obj, tilePool);

    public float GetScaleGridWidth() => Grid.Width;

    public float GetScaleGridHeight() => Grid.Height;

    public void GridToWorldPos(int gridX, int gridY, out float worldX, out float worldY)
    {
        var centre = Grid.CentreOf(gridX, gridY);
        worldX = centre.X;
        worldY = centre.Y;
    }

    public void WorldToGridPos(float worldX, float worldY, out int gridX, out int gridY) =>
        (gridX, gridY) = Grid.CellAt(new(worldX, worldY));

    public Vector2 GetBuildingCenterPos(int x, int y, int len) => Grid.CentreOfFootprint(x, y, len);

    public void KeyToPos(int key, out int x, out int y) => (x, y) = Cell.OfObjectKey(key);

    internal int PosToKey(int x, int y) => new Cell(x, y).ObjectKey;

    public void Init(string mapName, int baseLv) => NotBuilt.Log();

    public void Release() => NotBuilt.Log();

    public void ScreenPosToGridPos(Vector3 screenPos, out int x, out int y)
    {
        NotBuilt.Log();
        x = y = 0;
    }

    public Vector3 GridToUiPos(int gridX, int gridY) => NotBuilt.Answer<Vector3>();

    public Vector2 PosToUIPos(Vector3 pos) => NotBuilt.Answer<Vector2>();

    public BuildMapInfo? GetMapInfo() => NotBuilt.Answer<BuildMapInfo?>();

    public int GetMapWidth() => NotBuilt.Answer<int>();

    public int GetMapHeight() => NotBuilt.Answer<int>();

    public int GetTileWidth() => NotBuilt.Answer<int>();

    public int GetTileHeight() => NotBuilt.Answer<int>();

    public BuildCameraCtrl? GetBuildCameraCtrl() => NotBuilt.Answer<BuildCameraCtrl?>();

    public int GetFirstGid(string layerName) => NotBuilt.Answer<int>();

    public int GetTileValue(int gridX, int gridY, string layerName) => NotBuilt.Answer<int>();

    public void setLayerShow(string layerName, bool isShow, bool resetColor) => NotBuilt.Log();

    public void UpdatePartOfLayer() => NotBuilt.Log();

    public void ChangePartOfLayer() => NotBuilt.Log();

    public void UpdateLayerForLua(int openLv) => NotBuilt.Log();

    public bool isOpen(int gridX, int gridY) => NotBuilt.Answer<bool>();

    public int CheckOpenArray(int x, int y) => NotBuilt.Answer<int>();

    public void ResetOpenArray(int x, int y, int val) => NotBuilt.Log();

    public void OnClickLayer(int gridX, int gridY) => NotBuilt.Log();

    public void AddObjLayer(int type, string para) => NotBuilt.Log();

    public void AddObj(int id, int type, int pos, float worldCenterX, float worldCenterY, string? spriteName, bool titleShow) =>
        NotBuilt.Log();

    public void MoveObj(int gid, int id, int type, int gridX, int gridY) => NotBuilt.Log();

    public void SetObjAlpha(int gid, int type, float alpha) => NotBuilt.Log();

    public void ShowObj(int gid, int type, bool show) => NotBuilt.Log();

    public void RemoveObj(int id, int type) => NotBuilt.Log();

    internal void AddATile(int gid, BuildBuildingCtrl ctrl) => NotBuilt.Log();

    public Transform? getTreeByPosId(int posId) => NotBuilt.Answer<Transform?>();

    public void hide() => NotBuilt.Log();

    public void show() => NotBuilt.Log();

    public void showEffect_Alpha0(float seconds) => NotBuilt.Log();

    public void showEffect_Alpha1(float seconds) => NotBuilt.Log();

    // scripts still call these two
    public void LandingAreaChangeFlash() { }

    public void OnDestroyRoot() { }
}
