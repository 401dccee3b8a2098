using kq.city;

/// <summary>
/// The views of the city's buildings, by gid. Their models load in the background: a building is registered when its model has come,
/// and until then only <see cref="DelBuilding"/> and <see cref="SetBuildingCreate"/> reach it. Main thread.
/// </summary>
[LuaVisible]
public static partial class BuildBuildingUtil
{
    const string DefaultTitlePath = "prefab/building/buildingtitle2";
    const float DefaultColorChangeTime = 0.8f;
    const float DefaultMinBrightness = 0.7f;

    /// <summary>The city map that was set up last.</summary>
    public static BuildMapManager? mapManager;

    static readonly Dictionary<int, BuildBuilding> allScripts = [];
    static readonly BuildingLoads loads = new();

    /// <summary>The gids of building sites whose model has not loaded yet.</summary>
    static readonly HashSet<int> waitToShowCreateList = [];
    static string titlePath = DefaultTitlePath;

    // period and depth of the selection's flash
    static float ColorChangeTime = DefaultColorChangeTime;
    static float MinBrightness = DefaultMinBrightness;

    public static bool GetIsCameraDragging() => mapManager != null && mapManager.GetIsCameraDragging();

    public static void SetColorChangeTime(float value) => ColorChangeTime = value;

    public static void SetMinBrightness(float value) => MinBrightness = value;

    public static void SetBuildingTitlePath(string? path)
    {
        if (!string.IsNullOrEmpty(path))
            titlePath = path;
    }

    /// <summary>Shows the model "fight2/" + resname, in the place of an earlier view of that gid.</summary>
    /// <param name="posId">The object key of the building's base cell.</param>
    /// <param name="lua">The script table: gets "SetTransform" when the model stands, and "AttackDone" with each shot.</param>
    public static void AddBuilding(int gid, int id, int posId, Vector2 worldPos, string resname, int sortingOrder, LuaTableRef? lua)
    {
        var record = new BuildBuilding
        {
            ID = gid,
            ResName = resname,
            Lua = lua,
        };
        loads.Start(
            resname,
            Layers.SlgMap,
            new()
            {
                Record = record,
                Accepts = HasPlace,
                Show = model => Register(record, model, posId, worldPos, sortingOrder),
            }
        );

        bool HasPlace()
        {
            if (worldPos != Vector2.Zero)
                return mapManager != null;
            LoggerHelper.Error("load role error : building unit worldPos is null");
            return false;
        }
    }

    /// <summary>Moves a building's view to a world position. A selected building also leaves the selection marker.</summary>
    public static void MoveBuilding(int gid, int id, int posId, Vector2 worldPos, int sortingOrder)
    {
        if (GetBuilding(gid) is not { } model || mapManager == null)
            return;
        model.Name = NameOf(gid, posId);
        model.Transform.SetParent(mapManager.BuildingRoot, false);
        model.Transform.Position = new Vector3(worldPos, 0);
        PartOrders.Set(model, sortingOrder);
    }

    /// <param name="waitForLoaded">Also cancels the views of that gid that are still loading, but not a preview.</param>
    public static void DelBuilding(int gid, bool waitForLoaded)
    {
        if (waitForLoaded && gid != 0 && loads.Cancel(load => load.Record?.ID == gid))
            waitToShowCreateList.Remove(gid);
        Unregister(gid);
    }

    public static void ResetBuildingParent(int gid, Transform? parent) => GetBuilding(gid)?.Transform.SetParent(parent, true);

    /// <summary>Ends a building's flash or grey look.</summary>
    public static void ResetMatProperty(int gid)
    {
        if (GetBuilding(gid) is { } model)
            BuildingMatManager.ResetMat(model);
    }

    public static void ShowBuilding(int gid, bool show) => GetBuilding(gid)?.SetActive(show);

    public static GameObject? GetBuilding(int gid) => GetBuildingSrc(gid)?.Body is var body && body != null ? body.GameObject : null;

    public static GameObject? GetBuildingTitle(int gid) => GetBuildingSrc(gid)?.TitileGo is var title && title != null ? title : null;

    public static BuildBuilding? GetBuildingSrc(int gid) => allScripts.GetValueOrDefault(gid);

    /// <summary>Shows or hides the marker of a building site; for the building being placed, that of its preview.</summary>
    public static void SetBuildingCreate(int gid, bool show)
    {
        if (gid == BuildMapManager.NewBuildingGid)
        {
            LoggerHelper.Debug("select building:" + show);
            BuildingModels.ShowSiteMarker(mapManager?.selectTrans.Find(PreviewName), show);
        }
        else if (GetBuildingSrc(gid) is { } record)
            record.setCreateAni(show);
        else if (show)
            waitToShowCreateList.Add(gid);
        else
            waitToShowCreateList.Remove(gid);
    }

    public static void PlayAttackAniLookAt(int gid, float x, float y) => GetBuildingSrc(gid)?.PlayAttackAniLookAt(x, y);

    /// <summary>Returns the effect's handle; 0 without a city.</summary>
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
    ) =>
        mapManager == null
            ? 0
            : mapManager.PlayEffect(
                effectName,
                bindTf,
                ownId,
                pos,
                liveTime,
                delayTime,
                worldUp,
                scale,
                sortingOrder,
                alphaDispose,
                forceAngle
            );

    /// <summary>Removes an effect, also after the map's scene has gone: effects outlive the scene.</summary>
    public static void RemoveEffect(int index) => mapManager?.RemoveEffect(index);

    /// <summary>Tears the city down: its cells, its buildings and its soldiers.</summary>
    public static void Clear()
    {
        loads.Cancel(_ => true);
        waitToShowCreateList.Clear();
        BuildManager.Instance.Clear();
        DestroyAllBuildings();
        mapManager?.battleManager?.DestroyAllSoldiers();
        BuildingMatManager.Clear();
    }

    public static void DestroyAllBuildings()
    {
        foreach (int gid in allScripts.Keys.ToArray())
            Unregister(gid);
    }

    /// <summary>Hangs a building on the selection marker and lets it flash.</summary>
    internal static void SetBuildingSelected(int gid, int sortingOrder)
    {
        if (GetBuilding(gid) is not { } model || mapManager == null)
            return;
        model.Transform.SetParent(mapManager.selectTrans, false);
        model.Transform.LocalPosition = Vector3.Zero;
        PartOrders.Set(model, sortingOrder);
        Highlight(model, gid);
    }

    internal static string GetResNameByGId(int gid) => GetBuildingSrc(gid)?.ResName ?? "";

    /// <summary>Resets all state for a restart, which goes on even when a script's override of a step fails.</summary>
    internal static void Reset()
    {
        try
        {
            Clear();
        }
        catch (LuaException e)
        {
            LuaManager.LogFailure(e);
        }
        allScripts.Clear();
        mapManager = null;
        titlePath = DefaultTitlePath;
        ColorChangeTime = DefaultColorChangeTime;
        MinBrightness = DefaultMinBrightness;
    }

    /// <summary>Places a loaded model and registers its building. A view of gid 0 is shown but not registered.</summary>
    static void Register(BuildBuilding record, GameObject model, int posId, Vector2 worldPos, int sortingOrder)
    {
        var map = mapManager!;
        int gid = record.ID;
        bool isNew = gid == BuildMapManager.NewBuildingGid;
        // unregister before SetBody: disposing of the old view later would withdraw the new view's "SetTransform" call
        Unregister(gid);
        BuildingModels.Attach(model, isNew ? map.selectTrans : map.BuildingRoot, NameOf(gid, posId), Layers.SlgMap);
        if (!isNew)
            model.Transform.Position = new Vector3(worldPos, 0);
        BuildingModels.RemoveSiegeBar(model);
        PartOrders.Set(model, sortingOrder);
        record.SetBody(model);
        record.SetTitle(titlePath, map.TitleTextOrder);
        record.setCreateAni(waitToShowCreateList.Remove(gid));
        if (gid != 0)
            allScripts[gid] = record;
        if (gid != 0 && gid == map.GetSelectGid())
            Highlight(model, gid);
        BuildingMatManager.SetSharedMat(model);
    }

    static void Unregister(int gid)
    {
        ResetMatProperty(gid);
        if (allScripts.Remove(gid, out var record))
            record.Dispose();
    }

    static string NameOf(int gid, int posId)
    {
        var (x, y) = Cell.OfObjectKey(posId);
        return $"Building_{gid}_({x}-{y})";
    }
}
