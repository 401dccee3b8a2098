/// <summary>Resets the city's static state, which outlives its scene, for a restart.</summary>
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
