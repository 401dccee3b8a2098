using Common;
using kq.res;
using static BigMapItemManager;

/// <summary>
/// Keeps the children of the campaign map's items while they are far from the screen, also from one visit to the next. A city id other
/// than 0 means the territory of that city, which has a template of its own.
/// </summary>
public class BigMapPrefabPool : Component
{
    static BigMapPrefabPool? instacne;

    readonly Dictionary<PrefabType, Queue<GameObject>> unuseGoDic = [];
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
        if (unuseGoDic.TryGetValue(type, out var parked))
            while (parked.TryDequeue(out var child))
                if (child.IsStaying)
                    return child;
        return template != null ? GameObject.Instantiate(template) : null;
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
        parked.Enqueue(child);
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
