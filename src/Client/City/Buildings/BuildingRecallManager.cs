using BUILD;

/// <summary>
/// Spreads the calls that buildings make to their scripts over frames, oldest first, so that a whole city that arrives at once does not
/// stall a frame. Serves the city and the siege; the buildings still own their script tables.
/// </summary>
[LuaHandle]
public class BuildingRecallManager : Component
{
    /// <summary>The manager that was created last; null once its scene is gone.</summary>
    public static BuildingRecallManager? Instance
    {
        get => field != null ? field : null;
        private set;
    }

    /// <summary>The most calls that run in one frame.</summary>
    [Authored]
    public int Max = 30;

    /// <summary>The latest call of each building.</summary>
    readonly Dictionary<int, BuildingLuaInfo> luaDic = [];

    /// <summary>The queue of gids. A building that is queued twice gets its latest call twice.</summary>
    readonly List<int> buildingList = [];

    /// <summary>Whether waiting calls may run.</summary>
    public bool SetCheck { get; set; }

    /// <summary>Queues a call of the table's function of that name, with the table and the transform as arguments.</summary>
    public void SetRecallItem(int gid, string funcName, LuaTableRef? lua, Transform? transform)
    {
        luaDic[gid] = new BuildingLuaInfo
        {
            gid = gid,
            funcName = funcName,
            lua = lua,
            transform = transform,
        };
        buildingList.Add(gid);
    }

    /// <summary>Withdraws the first waiting call of a building.</summary>
    public void ClearByIndex(int gid)
    {
        buildingList.Remove(gid);
        if (buildingList.Count == 0)
            Clear();
    }

    public void Clear()
    {
        SetCheck = false;
        buildingList.Clear();
        luaDic.Clear();
    }

    protected override void OnCreated() => Instance = this;

    protected override void OnLateUpdate()
    {
        // each call leaves the list before it runs: its script may add and withdraw others
        for (int left = Math.Min(Max, buildingList.Count); left > 0 && SetCheck && buildingList.Count > 0; left--)
        {
            var next = luaDic[buildingList[0]];
            buildingList.RemoveAt(0);
            Run(next);
        }
    }

    static void Run(BuildingLuaInfo item)
    {
        try
        {
            if (item.lua == null || !item.lua.Begin(item.funcName, out var call))
                return;
            call.Add(item.transform);
            call.Run();
        }
        catch (LuaException e)
        {
            LoggerHelper.Error($"call method error:{item.funcName} of building {item.gid}: {e}");
        }
    }
}
