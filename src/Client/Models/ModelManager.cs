using kq.res;
using kq.util;

/// <summary>
/// The one source of 3D models and effects. A model is named by the path of its bundle; copies come from a pool and go back to it with
/// <see cref="GameObjectUtil.DisposeGameObject"/>. Every request is answered exactly once, with null when the model cannot be loaded, and
/// possibly before the call returns. Script tables among a request's parameters are released after the answer. Main thread only.
/// </summary>
[LuaVisible("ModelManager")]
public class ModelManager
{
    public const string PRELOAD_ABORT = "model.preload.abort";
    public const string PRELOAD_SUCCESS = "model.preload.success";
    public const string PRELOAD_PROGRESS = "model.preload.progress";
    public const string PRELOAD_AUDIO_SUCCESS = "model.preload.audio.success";

    const int ASYNC = 1;
    const float IDLE_SECONDS = 60;

    static readonly ModelManager inst = new();

    readonly Dictionary<string, PendingLoad> pendingLoad = [];
    CommonObjectPool? pool;
    GameObject? battle1Model;
    bool resetting;

    ModelManager() { }

    public static ModelManager GetInst() => inst;

    /// <param name="layer">The render layer for the whole copy; a negative one keeps the model's own.</param>
    public void LoadRole(string modelName, int layer, LoadAssetCallback? loadOverCallback, object?[]? param = null) =>
        LoadModel("role/" + modelName, modelName, layer, loadOverCallback, param);

    public void LoadHorse(string modelName, int layer, LoadAssetCallback? loadOverCallback, object?[]? param = null) =>
        LoadModel("horse/" + modelName, modelName, layer, loadOverCallback, param);

    /// <summary>Loads the model that is named like the last part of the bundle's path.</summary>
    public void LoadModel(string bundleName, int layer, LoadAssetCallback? loadOverCallback, object?[]? param = null)
    {
        string modelName = LastPart(bundleName);
        if (modelName == "")
            new LoadingItem(param, layer, loadOverCallback).Answer(null);
        else
            LoadModel(bundleName, modelName, layer, loadOverCallback, param);
    }

    public void LoadModel(string bundleName, string modelName, int layer, LoadAssetCallback? loadOverCallback, object?[]? param = null) =>
        LoadModelNew(bundleName, modelName, layer, ASYNC, loadOverCallback, param);

    public void LoadModelNew(string bundleName, int layer, int loadType, LoadAssetCallback? loadOverCallback, object?[]? param = null) =>
        LoadModelNew(bundleName, LastPart(bundleName), layer, loadType, loadOverCallback, param);

    /// <param name="loadType">
    /// 1 reads the bundle in the background; any other value reads it inside the call, unless it is being read already.
    /// </param>
    public void LoadModelNew(
        string bundleName,
        string modelName,
        int layer,
        int loadType,
        LoadAssetCallback? loadOverCallback,
        object?[]? param = null
    )
    {
        string key = bundleName.ToLowerInvariant();
        var request = new LoadingItem(param, layer, loadOverCallback);
        if (Spawn(key, layer) is { } copy)
            request.Answer(copy);
        else if (resetting || AssetLoader2.Instance is not { } loader)
            request.Answer(null);
        else
            WaitFor(key, modelName, loadType, request, loader);
    }

    /// <summary>
    /// Loads the models of comma-separated paths and reports on the event bus. A model that fails to load counts as done.
    /// </summary>
    public void PreloadRes(string? res)
    {
        string[] paths = (res ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries);
        var outstanding = paths.Select(path => path.ToLowerInvariant()).Where(key => !Pool.havePrefab(key)).ToHashSet();
        int total = outstanding.Count;
        if (total == 0)
        {
            Messenger.Broadcast(PRELOAD_SUCCESS);
            return;
        }
        foreach (string path in paths)
        {
            int loadType = LuaManager.Instance?.CallFunR1<int>("UIController.Getbattle1loadType") ?? 0;
            LoadModelNew(path, -1, loadType, (copy, _) => OnPreLoadOver(path, copy as GameObject));
        }

        void OnPreLoadOver(string path, GameObject? copy)
        {
            if (resetting)
                return;
            outstanding.Remove(path.ToLowerInvariant());
            GameObjectUtil.DisposeGameObject(copy);
            LoggerHelper.Debug($"OnPreLoadOver obj:{copy},remain:{outstanding.Count}");
            if (outstanding.Count == 0)
                Messenger.Broadcast(PRELOAD_SUCCESS);
            else
                Messenger.Broadcast(PRELOAD_PROGRESS, outstanding.Count, total);
        }
    }

    /// <summary>Loads the sounds of comma-separated names and reports the end on the event bus.</summary>
    public void PreloadAudio(string? res)
    {
        if (string.IsNullOrEmpty(res))
            OnPreloadAudioOver();
        else
            AudioManager.Instance().PreLoadSound(res.Split(','), OnPreloadAudioOver);

        static void OnPreloadAudioOver() => Messenger.Broadcast(PRELOAD_AUDIO_SUCCESS);
    }

    /// <summary>Loads the templates of role models, without making copies. A template that fails to load counts as done.</summary>
    public void PreLoadModel(List<string> names, Action? loadOver)
    {
        int outstanding = 1; // this call counts as one load, so that loadOver cannot be called in the middle of the list
        foreach (string name in names.Distinct())
        {
            string key = "role/" + name.ToLowerInvariant();
            if (Pool.havePrefab(key) || AssetLoader2.Instance is not { } loader)
                continue;
            outstanding++;
            loader.LoadAsset(key + ".vaskel", name, typeof(GameObject), OnPreLoadModelLoadOver, [key]);
        }
        CountOne();

        void OnPreLoadModelLoadOver(EngineObject? template, object?[]? param)
        {
            Pool.AddPrefab((string)param![0]!, template as GameObject);
            CountOne();
        }

        void CountOne()
        {
            if (--outstanding == 0)
                loadOver?.Invoke();
        }
    }

    /// <summary>Drops templates and idle copies. Copies in use are destroyed when they come back; waiting requests stay.</summary>
    public void ClearPoolModel() => pool?.Clear();

    /// <summary>Does nothing; scripts still call this method. Preloaded models expire with the pool.</summary>
    public void ClearPreLoadModel() { }

    /// <summary>Puts weapons into the hands of a model: "left|right", each a name below "weapon2/" or a whole path.</summary>
    public void LoadWeapon(GameObject target, string? weapon)
    {
        LoggerHelper.Warning("++++++++++++++++++++ LoadWeapon " + target.Name + " | " + weapon);
        string[] entries = (weapon ?? "").ToLowerInvariant().Split('|', StringSplitOptions.TrimEntries);
        var use = new ModelUse(target);
        foreach (var (hand, entry) in entries.Index())
        {
            if (entry == "")
                continue;
            string path = entry.Contains('/') ? entry : "weapon2/" + entry;
            LoadModel(path, path.Split('/')[1], target.Layer, (copy, _) => OnWeaponLoad(copy as GameObject, target, use, hand));
        }
    }

    public void LoadWeapon(Transform target, string? weapon) => LoadWeapon(target.GameObject, weapon);

    /// <summary>The number of models that requests are waiting for.</summary>
    internal int PendingCount => pendingLoad.Count;

    /// <summary>Clears the pool and answers all waiting requests with null. Used at a restart, which ends the running loads.</summary>
    internal void Reset()
    {
        ClearPoolModel();
        resetting = true;
        foreach (var (key, load) in pendingLoad.ToArray())
            OnLoadModel(key, load, null);
        resetting = false;
    }

    /// <summary>
    /// The model pool, which lives as long as the world: the object "battle1" is made with the pool, and its destruction shows that the
    /// world has ended.
    /// </summary>
    CommonObjectPool Pool
    {
        get
        {
            if (battle1Model != null)
                return pool!;
            battle1Model = new GameObject("battle1");
            GameObject.DontDestroyOnLoad(battle1Model);
            return pool = new CommonObjectPool("model", IDLE_SECONDS) { OnSpawned = OnSpawn, OnDespawned = OnDespawn };
        }
    }

    static string LastPart(string path) => path[(path.LastIndexOf('/') + 1)..];

    GameObject? Spawn(string key, int layer)
    {
        if (Pool.Spawn(key) is not { } copy)
            return null;
        if (layer >= 0 && copy.Layer != layer)
            Layers.SetTree(copy, layer);
        return copy;
    }

    void WaitFor(string key, string modelName, int loadType, LoadingItem request, AssetLoader2 loader)
    {
        if (!pendingLoad.TryGetValue(key, out var load))
            pendingLoad[key] = load = new PendingLoad();
        load.Requests.Add(request);
        if (load.Loader == loader)
            return;
        load.Loader = loader;
        LoggerHelper.Debug($"begin to load key:{key}");
        loader.LoadAssetNew(
            key + ".vaskel",
            modelName,
            typeof(GameObject),
            loadType,
            (template, _) => OnLoadModel(key, load, template as GameObject)
        );
    }

    void OnLoadModel(string key, PendingLoad load, GameObject? template)
    {
        if (pendingLoad.GetValueOrDefault(key) != load)
            return;
        if (template != null)
        {
            template.Name = "prefab_" + key;
            Pool.AddPrefab(key, template);
            LoggerHelper.Debug($"OnLoadModel key:{key},pending count:{pendingLoad.Count}");
        }
        pendingLoad.Remove(key); // first, since an answer may ask for the same model again
        foreach (var request in load.Requests)
        {
            try
            {
                request.Answer(resetting ? null : Spawn(key, request.layer));
            }
            catch (Exception e)
            {
                LoggerHelper.Except(e, "model callback:" + key);
            }
        }
    }

    static void OnSpawn(string key, GameObject copy)
    {
        copy.Transform.SetParent(null, false);
        copy.Transform.ResetLocal();
        copy.GetOrAdd<TemplateState>();
    }

    static void OnDespawn(string key, GameObject copy) => copy.GetComponent<TemplateState>()?.Restore();

    static void OnWeaponLoad(GameObject? weapon, GameObject target, ModelUse use, int hand)
    {
        if (weapon == null)
            return;
        if (use.IsOver || hand > 1)
        {
            GameObjectUtil.DisposeGameObject(weapon);
            return;
        }
        if (RigSearch.FindInSkeleton(target.Transform, hand == 0 ? BindPoint.LEFT_HAND : BindPoint.RIGHT_HAND) is { } point)
        {
            // on a panel, a weapon with its template's order would lie behind the canvas
            if (target.GetComponentInChildren<Renderer>(includeInactive: true) is { } body)
                GameObjectUtil.ChangeObjSorting2(weapon, body.SortingOrder, body.SortingLayer);
            weapon.Transform.AttachTo(point);
            return;
        }
        LoggerHelper.Warning("++++++++++++++++++++" + target.Name + " 没有挂点");
        GameObjectUtil.DisposeGameObject(weapon);
    }

    /// <summary>The requests for one model, in the order of their arrival.</summary>
    sealed class PendingLoad
    {
        public readonly List<LoadingItem> Requests = [];

        /// <summary>The loader that was asked. A loader that has been replaced will not answer.</summary>
        public AssetLoader2? Loader;
    }

    readonly record struct LoadingItem(object?[]? param, int layer, LoadAssetCallback? loadOverCallback)
    {
        public void Answer(GameObject? copy)
        {
            try
            {
                loadOverCallback?.Invoke(copy, param);
            }
            finally
            {
                CheckLuaTable();
            }
        }

        void CheckLuaTable()
        {
            for (int i = 0; i < param?.Length; i++)
            {
                if (param[i] is not LuaTableRef table)
                    continue;
                table.Dispose();
                param[i] = null;
            }
        }
    }
}
