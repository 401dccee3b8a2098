/// <summary>Resets the static state of the world maps, which outlives their scenes, for a restart.</summary>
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
