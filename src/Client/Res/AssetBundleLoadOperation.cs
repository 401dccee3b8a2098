namespace kq.res;

/// <summary>
/// What a sub-loader advances once a frame until the callers have their answer. It takes one reference on its bundle when it
/// asks for it and gives that one back at its end, whatever the end is.
/// </summary>
public abstract class AssetBundleLoadOperation(string assetBundleName, string referrer)
{
    public SubAssetLoader loader;

    /// <summary>Bundle and asset of a shared request; "" for others.</summary>
    public string key = "";
    public object?[]? param;
    protected readonly string m_AssetBundleName = assetBundleName;
    LoadedAssetBundle? record;

    /// <summary>True while the operation must be advanced again.</summary>
    public abstract bool Update();

    /// <summary>
    /// Asks for the bundle as soon as the manifest is there. True once the answer stands: an opened bundle with all that it
    /// depends on, or null.
    /// </summary>
    public bool TryGetBundle(out LoadedAssetBundle? opened)
    {
        opened = null;
        if (record == null)
        {
            if (!loader.CanLoad(m_AssetBundleName))
                return false;
            record = loader.LoadAssetBundle(m_AssetBundleName, null);
            if (record == null)
                return true;
            record.AddRef(referrer);
        }
        if (!record.IsReady())
            return false;
        if (record.m_AssetBundle != null)
            opened = record;
        return true;
    }

    /// <summary>The loader dropped all its bundles: ask again.</summary>
    public virtual void Restart() => record = null;

    protected void GiveBack()
    {
        if (record != null)
            loader.GiveBack(record, referrer, true);
        record = null;
    }
}

public abstract class AssetBundleLoadAssetOperation(string assetBundleName, string assetName)
    : AssetBundleLoadOperation(assetBundleName, assetName)
{
    /// <summary>A synchronous load has delivered the asset.</summary>
    protected bool loaded;

    public abstract T? GetAsset<T>()
        where T : EngineObject;
    public abstract void AddCallback(LoadAssetCallback? cb, object?[]? param);
    public abstract void SyncLoaded(EngineObject? obj);
}

/// <summary>The read of one asset for everybody who asked for it meanwhile.</summary>
public sealed class AssetBundleLoadAssetOperationFull(string assetBundleName, string assetName, Type type)
    : AssetBundleLoadAssetOperation(assetBundleName, assetName)
{
    readonly string m_AssetName = assetName;
    readonly List<CallbackItem> callbacks = [];
    AsyncOp<EngineObject>? m_Request;

    public readonly record struct CallbackItem(LoadAssetCallback callback, object?[]? param);

    public override T? GetAsset<T>()
        where T : class => m_Request is { Done: true } ? m_Request.Result as T : null;

    public override void AddCallback(LoadAssetCallback? cb, object?[]? param)
    {
        if (cb != null)
            callbacks.Add(new(cb, param));
    }

    public override bool Update()
    {
        if (loaded)
            return false;
        if (m_Request == null)
        {
            if (!TryGetBundle(out var ab))
                return true;
            if (ab != null)
            {
                m_Request = loader.RequestAsyncLoad(ab, m_AssetName, type);
                return true;
            }
            Answer(null);
            LoggerHelper.Error("failed to get assetbundle :" + m_AssetBundleName);
            return false;
        }
        if (!m_Request.Done)
            return true;
        Answer(m_Request.Result);
        return false;
    }

    public override void SyncLoaded(EngineObject? obj)
    {
        loaded = true;
        Answer(obj);
    }

    public override void Restart()
    {
        base.Restart();
        Free();
    }

    void Answer(EngineObject? asset)
    {
        Free();
        loader.EndRequest(this); // whoever asks from now on starts a new one
        try
        {
            foreach (var item in callbacks)
                item.callback(asset, item.param);
        }
        catch (Exception e)
        {
            LoggerHelper.Error("callback error:" + e);
        }
        GiveBack();
    }

    void Free()
    {
        if (m_Request == null)
            return;
        loader.AsyncLoadEnd(m_Request);
        if (!m_Request.Done)
            m_Request.Cancel();
        m_Request = null;
    }
}

/// <summary>The load of a scene that lies in a bundle.</summary>
public sealed class AssetBundleLoadLevelOperation(string assetBundleName, string levelName, bool isAdditive, LoadSceneCallback? callback)
    : AssetBundleLoadOperation(assetBundleName, assetBundleName)
{
    AsyncOp? m_Request;
    float lastTime = Time.Now;

    public override bool Update()
    {
        if (m_Request == null)
        {
            if (!TryGetBundle(out var ab))
            {
                LogWaiting();
                return true;
            }
            if (ab == null)
                return End(false);
            LoggerHelper.Debug($"scene bundle loaded:{m_AssetBundleName}");
            m_Request = Scenes.LoadAsync(levelName, isAdditive);
            return true;
        }
        return !m_Request.Done || End(m_Request.Error == null);
    }

    bool End(bool success)
    {
        try
        {
            callback?.Invoke(success, param);
        }
        catch (Exception e)
        {
            LoggerHelper.Error("callback error:" + e);
        }
        GiveBack();
        return false;
    }

    void LogWaiting()
    {
        if (Time.Now - lastTime <= 5)
            return;
        lastTime = Time.Now;
        LoggerHelper.Debug($"level bundle:{m_AssetBundleName}");
    }
}
