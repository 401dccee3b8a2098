/*
 * Update returns true while it waits, first for the bundle and then for the asset request it
 * starts on it. Either Update or SyncLoaded finishes the operation through Answer, which frees the
 * request, ends the sharing, runs the callbacks in the order they were added and calls GiveBack.
 */
namespace kq.res;

/// <summary>The asynchronous load of one asset, shared by all callers that ask for the asset while it loads.</summary>
public sealed class AssetBundleLoadAssetOperationFull(string assetBundleName, string assetName, Type type)
    : AssetBundleLoadAssetOperation(assetBundleName, assetName)
{
    readonly string _assetName = assetName;
    readonly List<CallbackItem> callbacks = [];
    AsyncOp<EngineObject>? request;

    public readonly record struct CallbackItem(LoadAssetCallback callback, object?[]? param);

    /// <summary>
    /// Gives null before the request is done and again once Answer has freed it, so callbacks must
    /// use their argument.
    /// </summary>
    public override T? GetAsset<T>()
        where T : class => request is { Done: true } ? request.Result as T : null;

    public override void AddCallback(LoadAssetCallback? cb, object?[]? param)
    {
        if (cb != null)
            callbacks.Add(new(cb, param));
    }

    public override bool Update()
    {
        // SyncLoaded has already answered; going on would start another request and answer twice.
        if (loaded)
            return false;
        if (request == null)
        {
            // False means the bundle is still pending; true with a null bundle means it failed,
            // and callers get null.
            if (!TryGetBundle(out var ab))
                return true;
            if (ab != null)
            {
                request = loader.RequestAsyncLoad(ab, _assetName, type);
                return true;
            }
            Answer(null);
            LoggerHelper.Error("failed to get assetbundle :" + m_AssetBundleName);
            return false;
        }
        if (!request.Done)
            return true;
        Answer(request.Result);
        return false;
    }

    public override void SyncLoaded(EngineObject? obj)
    {
        loaded = true;
        Answer(obj);
    }

    /// <summary>
    /// The callbacks stay listed, so the next request still answers them.
    /// </summary>
    public override void Restart()
    {
        base.Restart();
        Free();
    }

    void Answer(EngineObject? asset)
    {
        Free();
        loader.EndRequest(this); // whoever asks from now on starts a new request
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
        if (request == null)
            return;
        loader.AsyncLoadEnd(request);
        // Reached unfinished when SyncLoaded or Restart overtakes the request.
        if (!request.Done)
            request.Cancel();
        request = null;
    }
}
