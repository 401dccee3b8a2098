/// <summary>Empties what the city keeps beyond its scene.</summary>
public static class CityState
{
    public static void Reset()
    {
        BuildBuildingUtil.Reset();
        BuildMapManager.Reset();
        BuildCameraCtrl.main = null;
        BuildOfflineManager.Reset();
        BuildManager.Reset();
        MainCityCtrl.instance = null;
        MainSceneDragger.instance = null;
        BuildingMatManager.Reset();
    }
}
