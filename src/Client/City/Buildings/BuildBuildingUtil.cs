/// <summary>The views of the city's buildings, by gid. Their models load in the background. Main thread.</summary>
[LuaVisible]
public static class BuildBuildingUtil
{
    /// <summary>The city map that was set up last.</summary>
    public static BuildMapManager? mapManager;

    public static bool GetIsCameraDragging() => mapManager != null && mapManager.GetIsCameraDragging();

    public static void SetColorChangeTime(float value) => NotBuilt.Log();

    public static void SetMinBrightness(float value) => NotBuilt.Log();

    public static void SetBuildingTitlePath(string? path) => NotBuilt.Log();

    public static void AddBuilding(int gid, int id, int posId, Vector2 worldPos, string resname, int sortingOrder, LuaTableRef? lua) =>
        NotBuilt.Log();

    public static void MoveBuilding(int gid, int id, int posId, Vector2 worldPos, int sortingOrder) => NotBuilt.Log();

    public static void DelBuilding(int gid, bool waitForLoaded) => NotBuilt.Log();

    public static void ResetBuildingParent(int gid, Transform parent) => NotBuilt.Log();

    public static void ResetMatProperty(int gid) => NotBuilt.Log();

    public static void ShowBuilding(int gid, bool show) => NotBuilt.Log();

    public static void SetSelectTree(int posId, string? resname, int sortingOrder) => NotBuilt.Log();

    public static void SetTempSprite(Transform trans, string? resname, int sortingOrder, int gid, bool isCreating, bool isTemp) =>
        NotBuilt.Log();

    public static void OnLoadSelect(GameObject? instance, object?[] parameters) => NotBuilt.Log();

    public static void SetSelectTranslateAndFlash(Transform selectTrans, Vector4 value, float colorChangeTime, float brightness) =>
        NotBuilt.Log();

    public static void LoadBuildingOnUI(string modelName, Transform parent, int sortingOrder) => NotBuilt.Log();

    public static GameObject? GetBuilding(int gid) => NotBuilt.Answer<GameObject?>();

    public static GameObject? GetBuildingTitle(int gid) => NotBuilt.Answer<GameObject?>();

    public static BuildBuilding? GetBuildingSrc(int gid) => NotBuilt.Answer<BuildBuilding?>();

    public static void SetBuildingCreate(int gid, bool show) => NotBuilt.Log();

    public static void PlayAttackAniLookAt(int gid, float x, float y) => NotBuilt.Log();

    public static int PlayEffect(
        string effectName,
        Transform? bindTf,
        int ownId,
        Vector3 pos,
        float liveTime,
        float delayTime,
        Vector3 worldUp,
        float scale,
        int sortingOrder,
        bool alphaDispose,
        Vector3 forceAngle
    ) => NotBuilt.Answer<int>();

    public static void RemoveEffect(int index) => NotBuilt.Log();

    public static void Clear() => NotBuilt.Log();

    public static void DestroyAllBuildings() => NotBuilt.Log();

    internal static void SetBuildingSelected(int gid, int sortingOrder) => NotBuilt.Log();
}
