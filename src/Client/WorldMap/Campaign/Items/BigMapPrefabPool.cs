using System.Runtime.CompilerServices;
using Common;
using kq.res;
using static BigMapItemManager;

/// <summary>
/// Keeps the children of the campaign map's items while they are far from the screen, those of territories also from one visit to the
/// next. A city id other than 0 means the territory of that city, which has a template of its own.
/// </summary>
public class BigMapPrefabPool : Component
{
    static BigMapPrefabPool? instacne;

    readonly Dictionary<PrefabType, List<GameObject>> unuseGoDic = [];

    /// <summary>What each child was made from: another map, or a script, may have another template for the same kind.</summary>
    readonly ConditionalWeakTable<GameObject, GameObject> templates = [];
    readonly Dictionary<int, GameObject> unuseCellGoDic = [];
    readonly Dictionary<int, GameObject> cellPrefabDic = [];
    GameObject? poolParent;

    public static BigMapPrefabPool Instance
    {
        get
        {
            if (instacne != null)
                return instacne;
            var holder = new GameObject(nameof(BigMapPrefabPool));
            holder.SetActive(false);
            GameObject.DontDestroyOnLoad(holder);
            return instacne = holder.AddComponent<BigMapPrefabPool>();
        }
    }

    /// <summary>Makes the parent of parked children; nothing is parked before this call.</summary>
    public void Init()
    {
        if (poolParent != null)
            return;
        poolParent = new GameObject("PoolParent");
        poolParent.Transform.SetParent(Transform, false);
    }

    /// <summary>Returns a parked or a new child; null when there is no template to make one from.</summary>
    public GameObject? GetGameObject(PrefabType type, GameObject? template, int cityId)
    {
        if (cityId != 0)
            return GetCell(cityId);
        if (TakeParked(type, template) is { } parked)
            return parked;
        if (template == null)
            return null;
        var child = GameObject.Instantiate(template);
        templates.Add(child, template);
        return child;
    }

    public void DisposeGameObject(PrefabType type, GameObject? child, int cityId)
    {
        if (poolParent == null || child == null)
            return;
        // with its world rotation kept, a child would take the turn of the map along to its next use
        child.Transform.SetParent(poolParent.Transform, false);
        if (cityId != 0)
        {
            if (unuseCellGoDic.GetValueOrDefault(cityId) == null)
                unuseCellGoDic[cityId] = child;
            return;
        }
        if (!unuseGoDic.TryGetValue(type, out var parked))
            unuseGoDic[type] = parked = [];
        parked.Add(child);
    }

    public void Clean()
    {
        unuseGoDic.Clear();
        unuseCellGoDic.Clear();
        cellPrefabDic.Clear();
        Destroy(poolParent);
        poolParent = null;
    }

    internal static void Reset()
    {
        if (instacne != null)
        {
            instacne.Clean();
            DestroyImmediate(instacne.GameObject);
        }
        instacne = null;
    }

    /// <summary>
    /// Parks a child if there is a pool. Unlike <see cref="Instance"/> it makes none, which would outlive a restart that is under way.
    /// </summary>
    internal static void Park(PrefabType type, GameObject? child, int cityId)
    {
        if (instacne != null)
            instacne.DisposeGameObject(type, child, cityId);
    }

    /// <summary>Destroys what is parked when a map is left, since its templates go with it. Territories are the same on every map.</summary>
    internal static void LeaveMap()
    {
        if (instacne == null)
            return;
        foreach (var child in instacne.unuseGoDic.Values.SelectMany(parked => parked))
            Destroy(child);
        instacne.unuseGoDic.Clear();
    }

    GameObject? TakeParked(PrefabType type, GameObject? template)
    {
        if (!unuseGoDic.TryGetValue(type, out var parked))
            return null;
        parked.RemoveAll(child => !child.IsStaying);
        int index = parked.FindIndex(child => !templates.TryGetValue(child, out var made) || ReferenceEquals(made, template));
        if (index < 0)
            return null;
        var found = parked[index];
        parked.RemoveAt(index);
        return found;
    }

    GameObject? GetCell(int cityId)
    {
        if (unuseCellGoDic.Remove(cityId, out var parked) && parked.IsStaying)
            return parked;
        GameObject? template = cellPrefabDic.GetValueOrDefault(cityId);
        if (template == null)
            template =
                AssetLoader2.Instance?.loadUIObject($"prefab/bigmap/cell/{cityId}.vaskel", $"{cityId}", typeof(GameObject)) as GameObject;
        if (template == null)
        {
            LoggerHelper.Error($"地图块预设不存在 id:{cityId}");
            return null;
        }
        cellPrefabDic[cityId] = template;
        return GameObject.Instantiate(template);
    }
}
