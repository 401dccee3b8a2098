using static BigmapItem;
using static BigMapItemManager;

/// <summary>
/// Gives the items of the campaign map their children as they come near the screen, and takes them back as they leave. It rests until
/// it is woken by a new item or a move of the view.
/// </summary>
sealed class ItemStreamer
{
    /// <summary>The most items that get their first child in one frame.</summary>
    const int Max_Load_Count = 20;

    /// <summary>Seconds between two checks of waiting cities and territories. The picture's pieces are checked in every frame.</summary>
    const float loadInterval = 0.1f;

    /// <summary>
    /// The range in which items count as near: from 1 / 1.5 screens left of and below the screen to half a screen right of and above it.
    /// </summary>
    const float screenRadio = 1.5f;

    /// <summary>How far an item reaches from its middle: half a piece, and a little more, since the view moves after the check.</summary>
    static readonly Vector3 Reach = new(600, 600, 0);

    // the items that have never been near the screen
    readonly List<BigmapItem> mapList = [];
    readonly List<BigmapItem> cityList = [];
    readonly List<BigmapItem> effectList = [];

    /// <summary>The items that have been near the screen; their children come and go with the view.</summary>
    readonly List<BigmapItem> loadOverList = [];
    bool isUpdate;
    float curTime;

    public void Add(BigmapItem item)
    {
        List<BigmapItem> waiting = item.type switch
        {
            ItemType.Map => mapList,
            ItemType.City => cityList,
            _ => effectList,
        };
        waiting.Add(item);
        Wake();
    }

    /// <summary>Wakes the streamer so that its next step checks all kinds of items.</summary>
    public void Start()
    {
        curTime = loadInterval;
        Wake();
    }

    public void Wake() => isUpdate = true;

    public void Step(Camera camera)
    {
        if (!isUpdate)
            return;
        int room = Max_Load_Count;
        Admit(mapList, camera, ref room);
        if (curTime < loadInterval)
            curTime += Time.Delta;
        else
        {
            curTime = 0;
            Admit(cityList, camera, ref room);
            Admit(effectList, camera, ref room);
            isUpdate = room < Max_Load_Count;
        }
        FollowView(camera);
    }

    public void DisposeAll()
    {
        foreach (var list in new[] { mapList, cityList, effectList, loadOverList })
        {
            list.ForEach(item => item.Dispose());
            list.Clear();
        }
    }

    /// <summary>
    /// Moves waiting items that are near the screen to <see cref="loadOverList"/>. An item that a script has had loaded by name goes on
    /// waiting, and so keeps its child.
    /// </summary>
    void Admit(List<BigmapItem> waiting, Camera camera, ref int room)
    {
        waiting.RemoveAll(IsGone);
        for (int i = 0; i < waiting.Count && room > 0; i++)
        {
            BigmapItem item = waiting[i];
            if (!item.isNeedLoadChild || item.isLoad || !IsNear(item, camera))
                continue;
            waiting.RemoveAt(i--);
            loadOverList.Add(item);
            room--;
        }
    }

    /// <summary>Loads near items and unloads far ones. Loops by index: each load calls scripts, which may dispose of all items.</summary>
    void FollowView(Camera camera)
    {
        loadOverList.RemoveAll(IsGone);
        for (int i = 0; i < loadOverList.Count; i++)
        {
            BigmapItem item = loadOverList[i];
            if (IsNear(item, camera))
                item.Load();
            else if (!IsVanishing(item))
                item.DisposeChild();
        }
    }

    /// <summary>
    /// Whether the item is a territory that is vanishing. Such an item keeps its child: in the pool the effect would stop half way, and
    /// never report its end.
    /// </summary>
    static bool IsVanishing(BigmapItem item) => item.param is CellImage { IsVanishing: true };

    /// <summary>Whether the item is disposed, or its holder was destroyed.</summary>
    static bool IsGone(BigmapItem item) => item.go == null;

    static bool IsNear(BigmapItem item, Camera camera)
    {
        Vector3 p = camera.WorldToViewport(item.GetPos());
        if (p.X is > -1 / screenRadio and < screenRadio && p.Y is > -1 / screenRadio and < screenRadio)
            return true;
        return (item.prefabType is PrefabType.Map or PrefabType.Cell) && ReachesScreen(item, camera);
    }

    /// <summary>
    /// Whether the item's extent overlaps the screen. At a near zoom the rim of a piece or territory can be visible while its middle is far
    /// away.
    /// </summary>
    static bool ReachesScreen(BigmapItem item, Camera camera)
    {
        if (item.go == null)
            return false;
        Vector3 low = camera.WorldToViewport(item.go.Transform.TransformPoint(-Reach));
        Vector3 high = camera.WorldToViewport(item.go.Transform.TransformPoint(Reach));
        return low.X < 1 && low.Y < 1 && high.X > 0 && high.Y > 0;
    }
}
