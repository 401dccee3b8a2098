/*
 * Loads a scene in two stages: Update polls until the bundle is ready, then starts the scene load
 * and polls that. Both outcomes pass through End, which reports to the callback and gives the
 * bundle reference back.
 */
namespace kq.res;

/// <summary>The load of a scene that lies in a bundle.</summary>
public sealed class AssetBundleLoadLevelOperation(string assetBundleName, string levelName, bool isAdditive, LoadSceneCallback? callback)
    : AssetBundleLoadOperation(assetBundleName, assetBundleName)
{
    AsyncOp? request;
    float lastTime = Time.Now;

    public override bool Update()
    {
        if (request == null)
        {
            if (!TryGetBundle(out var ab))
            {
                LogWaiting();
                return true;
            }
            if (ab == null)
            {
                LoggerHelper.Error($"Could not find the scene '{levelName}' ({m_AssetBundleName})"); // other lines have the file's hash only
                return End(false);
            }
            LoggerHelper.Debug($"scene bundle loaded:{m_AssetBundleName}");
            request = Scenes.LoadAsync(levelName, isAdditive);
            return true;
        }
        // While the load runs, the left side is true and End is not reached; afterwards End
        // returns false, which stops the polling.
        return !request.Done || End(request.Error == null);
    }

    bool End(bool success)
    {
        // A throwing callback must not skip GiveBack, or the bundle would keep this operation's
        // reference.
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
