using kq.pool;
using kq.res;

/// <summary>Resets the pools, then the asset service that they draw on.</summary>
static class ResState
{
    public static void Reset()
    {
        UIModelPool.Dispose();
        SuperSkillResManager.GetInst().ClearPreLoadRes();
        AssetLoader2.Instance?.Dispose();
        CommonPool.OnTimersReset();
    }
}
