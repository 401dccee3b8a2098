/// <summary>Empties what the world maps keep beyond their scenes.</summary>
public static class WorldMapState
{
    public static void Reset()
    {
        MapManager.Reset();
        SLG.SlgMapTool.Reset();
        BigMapPrefabPool.Reset();
        kq.bigmap.BigMapData.Reset();
        BigMapItemManager.isShowName = false;
        MapController.camera = null;
    }
}
