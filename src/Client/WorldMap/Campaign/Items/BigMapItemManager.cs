using Common;
using kq.bigmap;
using static BigmapItem;

/// <summary>
/// Makes everything that lies on the campaign map: the pieces of its picture, cities, their territories ("cells") and the range pieces of
/// those. Scripts register templates and callbacks, have the items made, and call <see cref="Init"/>.
/// </summary>
[LuaVisible]
public partial class BigMapItemManager : Component
{
    /// <summary>Kinds of templates; 1 to 6 are also the kinds of cities.</summary>
    [LuaVisible]
    public enum PrefabType
    {
        None,
        Main,
        CommonDup,
        Famous,
        EssenceDup,
        Fight2Player,
        Fight2Npc,
        Cell,
        Range,
        Map,
    }

    /// <summary>The side of a piece of the map's picture.</summary>
    const int Image_Interval = 1024;

    /// <summary>The first load parameter of a territory's item.</summary>
    const int CellEffect = 4;

    /// <summary>Whether holders and children get readable names.</summary>
    public static bool isShowName;

    /// <summary>The camera that decides which items are near the screen; without it no item loads by itself.</summary>
    [Authored]
    public Camera? cam;

    [Authored]
    public Color cellColor1;

    /// <summary>The colour of a marked territory.</summary>
    [Authored]
    public Color cellColor2;

    /// <summary>The inner tone of the borders.</summary>
    [Authored]
    public Color rangeColor1;

    [Authored]
    public Color rangeColor2;

    readonly ItemStreamer items = new();
    readonly Dictionary<int, BigmapItem> mapDic = [];
    readonly Dictionary<int, BigmapItem> cityDic = [];
    readonly Dictionary<int, BigmapItem> cellDic = [];
    readonly Dictionary<int, Transform> subZoneDic = [];

    /// <summary>The range pieces of each city, with their indices.</summary>
    readonly Dictionary<int, List<(int Index, BigmapItem Item)>> cellRangeDic = [];
    readonly Dictionary<ItemType, LuaFunctionRef?> loadStartLuaFuncDic = [];
    readonly Dictionary<ItemType, LuaFunctionRef?> loadOverLuaFuncDic = [];
    readonly Dictionary<PrefabType, GameObject?> prefabDic = [];
    bool isInit;

    MapController Controller => GetComponent<MapController>() ?? throw new InvalidOperationException($"{Name} has no MapController");

    static BigMapData Data => BigMapData.Instance;

    public void PreLoadPrefab(int kind, GameObject? template) => prefabDic[(PrefabType)kind] = template;

    /// <summary>Sets the callback that gets the holder and the record's table of each new item of that <see cref="ItemType"/>.</summary>
    public void PreLoadStartLuaFunc(int kind, LuaFunctionRef? func) => loadStartLuaFuncDic[(ItemType)kind] = func;

    /// <summary>
    /// Sets the callback that gets the child and the record's table whenever an item of that <see cref="ItemType"/> loads.
    /// </summary>
    public void PreLoadOverLuaFunc(int kind, LuaFunctionRef? func) => loadOverLuaFuncDic[(ItemType)kind] = func;

    /// <summary>
    /// Makes an item; returns null for an unknown type. The template and both callbacks must have been registered, if only as nil.
    /// </summary>
    public BigmapItem? CreateItem(
        ItemType type,
        PrefabType prefabType,
        Transform? parent,
        float x,
        float y,
        string? name,
        IMapConfig? config,
        object?[]? values
    )
    {
        if (type is not (ItemType.Map or ItemType.City or ItemType.Effect))
            return null;
        LuaFunctionRef? onStart = Registered(loadStartLuaFuncDic, type, "start function");
        var item = new BigmapItem
        {
            type = type,
            prefabType = prefabType,
            name = name ?? "",
            config = config,
            loadParams = values ?? [],
            prefab =
                prefabType == PrefabType.Cell ? prefabDic.GetValueOrDefault(prefabType) : Registered(prefabDic, prefabType, "template"),
            loadOverLuaFunc = Registered(loadOverLuaFuncDic, type, "over function"),
            loadGoFunc = type switch
            {
                ItemType.Map => SetUpPiece,
                ItemType.Effect => SetUpCell,
                _ => null,
            },
            moved = items.Wake,
        };
        item.Create(parent, new Vector3(x, y, 0));
        items.Add(item);
        item.Tell(onStart, item.go);
        return item;
    }

    public void LoadAll()
    {
        CreateMap();
        CreateAllCity();
        CreateAllEffect();
    }

    /// <summary>Makes the pieces of the picture. The pieces cover the map from its top left corner; the last ones may hang over.</summary>
    public void CreateMap()
    {
        DisposeAll(mapDic);
        CopyMapConfig map = Data.MapConfig;
        Controller.SetMapSize(map.width, map.height);
        Controller.SetScaleEnable(true);
        Controller.SetScrollRatioRange(map.minRatio / 1000f, map.maxRatio / 1000f);
        Controller.SetScrollInitDepth(map.initRatio / 1000f);
        for (int row = 0; row < map.row; row++)
        for (int column = 0; column < map.column; column++)
        {
            int key = row * map.column + column + 1;
            float x = (column + 0.5f) * Image_Interval - map.width / 2f;
            float y = map.height / 2f - (row + 0.5f) * Image_Interval;
            mapDic[key] = CreateItem(
                ItemType.Map,
                PrefabType.Map,
                Controller.ImageRoot?.Transform,
                x,
                y,
                $"{column + 1}x{row + 1}",
                map,
                [key]
            )!;
        }
    }

    /// <summary>Makes the city markers. Stages and sieges get the container of their zone, but no marker: the scripts make those.</summary>
    public void CreateAllCity()
    {
        DisposeCities();
        foreach (CityConfig city in Data.CityConfigDic.Values.ToArray())
        {
            var kind = (PrefabType)city.cityType;
            if (kind == PrefabType.Main && city.id != Data.MapSortConfig.cityId)
                continue;
            Transform zone = SubZone(city.subZoneId);
            if (kind is not (PrefabType.CommonDup or PrefabType.EssenceDup or PrefabType.Fight2Player or PrefabType.Fight2Npc))
                cityDic[city.id] = CreateItem(ItemType.City, kind, zone, city.posX, city.posY, $"{city.id}", city, null)!;
        }
    }

    public void CreateCells()
    {
        cellDic.Clear();
        foreach (CityConfig city in Data.CityConfigDic.Values.Where(city => city.cityType == (int)PrefabType.Famous).ToArray())
            cellDic[city.id] = CreateEffect(PrefabType.Cell, city.cellPosX, city.cellPosY, $"{city.id}_cell", [CellEffect, city.id]);
    }

    public void CreateAllEffect()
    {
        DisposeCells();
        CreateCells();
    }

    public void CreateCellRanges()
    {
        cellRangeDic.Clear();
        foreach (var effect in Data.MapEffectConfigDic.Values.Where(effect => effect.effectType == MapEffectConfig.RangePiece).ToArray())
        {
            int city = int.Parse(effect.effectParam);
            if (effect.effectParam2 == "")
            {
                LoggerHelper.Error($"Effect null id = {effect.id}");
                continue;
            }
            int index = int.Parse(effect.effectParam2);
            var item = CreateEffect(
                PrefabType.Range,
                effect.posX,
                effect.posY,
                $"{city}_{index}_{effect.id}",
                [effect.effectType, effect.imgName]
            );
            if (!cellRangeDic.TryGetValue(city, out var pieces))
                cellRangeDic[city] = pieces = [];
            pieces.Add((index, item));
        }
    }

    /// <summary>Starts streaming: from now on the items' children come and go with the view.</summary>
    public void Init()
    {
        isInit = true;
        items.Start();
    }

    /// <summary>Loads all that belongs to the city, wherever it is, and returns the child of its marker.</summary>
    public GameObject? FindCity(int id)
    {
        if (!cityDic.TryGetValue(id, out var marker))
            return null;
        marker.Load();
        foreach (BigmapItem part in TerritoryOf(id))
            part.Load();
        return marker.childGo;
    }

    protected override void OnCreated()
    {
        Messenger.AddListener<Vector2, float, float>(BigMapEventType.VIEW_MOVED, OnViewMoved);
        Messenger.AddListener(BigMapEventType.UPDATE, items.Wake);
    }

    protected override void OnUpdate()
    {
        if (isInit && cam != null)
            items.Step(cam);
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener<Vector2, float, float>(BigMapEventType.VIEW_MOVED, OnViewMoved);
        Messenger.RemoveListener(BigMapEventType.UPDATE, items.Wake);
        items.DisposeAll();
        BigMapPrefabPool.LeaveMap();
        foreach (var func in loadStartLuaFuncDic.Values.Concat(loadOverLuaFuncDic.Values))
            func?.Dispose();
        loadStartLuaFuncDic.Clear();
        loadOverLuaFuncDic.Clear();
        prefabDic.Clear();
    }

    void OnViewMoved(Vector2 centre, float width, float height) => items.Wake();

    static T Registered<TKind, T>(Dictionary<TKind, T> known, TKind kind, string what)
        where TKind : notnull =>
        known.TryGetValue(kind, out T? found) ? found : throw new KeyNotFoundException($"no {what} is registered for {kind}");

    BigmapItem CreateEffect(PrefabType kind, float x, float y, string name, object?[] values) =>
        CreateItem(ItemType.Effect, kind, Controller.EffectRoot?.Transform, x, y, name, null, values)!;

    Transform SubZone(int id)
    {
        if (subZoneDic.TryGetValue(id, out var zone))
            return zone;
        return subZoneDic[id] = GameObject.NewElement(isShowName ? $"{id}" : "SubZone", Controller.AreanRoot?.Transform).Transform;
    }

    static void SetUpPiece(BigmapItem item)
    {
        if (item.childGo!.GetComponent<RawImage>() is not { } picture)
            return;
        item.param = picture;
        picture.RaycastTarget = false;
        picture.Rect.SizeDelta = new Vector2(Image_Interval);
        if (item is { config: CopyMapConfig map, loadParams: [{ } key, ..] })
            LuaUtil.SetRawImage(picture, map.imgFullName, $"{map.image}_{Convert.ToInt32(key):00}");
    }

    void SetUpCell(BigmapItem item)
    {
        if (item.childGo!.GetComponent<CellImage>() is not { } cell)
            return;
        item.param = cell;
        cell.Color = item.keptColor ?? cellColor1;
        cell.DrawRange(rangeColor1, rangeColor2);
        cell.LoadAllIdxPoints();
    }

    void DisposeCities()
    {
        DisposeAll(cityDic);
        foreach (Transform zone in subZoneDic.Values)
            if (zone != null)
                Destroy(zone.GameObject);
        subZoneDic.Clear();
    }

    void DisposeCells()
    {
        DisposeAll(cellDic);
        foreach (var (_, piece) in cellRangeDic.Values.SelectMany(pieces => pieces))
            piece.Dispose();
        cellRangeDic.Clear();
    }

    static void DisposeAll(Dictionary<int, BigmapItem> group)
    {
        foreach (BigmapItem item in group.Values)
            item.Dispose();
        group.Clear();
    }
}
