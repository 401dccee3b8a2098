/// <summary>Web requests for scripts. Each request ends in exactly one callback, in a later frame, and outlives scene changes.</summary>
[LuaVisible("WWWUtil")]
public static class WWWUtil
{
    static WWWRunner? runner;

    /// <summary>Calls back with the body, or with "error " and the reason.</summary>
    public static void GetUrl(string url, LuaFunctionRef? cb) => GetRunner(url).StartGet(url, cb);

    /// <param name="outtime">The time-out in whole seconds, at least one.</param>
    /// <param name="outtimecb">Called in the place of <paramref name="cb"/> after any failure.</param>
    public static void GetUrl(string url, LuaFunctionRef? cb, float outtime, LuaFunctionRef? outtimecb) =>
        GetRunner(url).StartGet2(url, cb, outtime, outtimecb);

    /// <summary>Calls back with "ok" and the picture, or with the reason and none.</summary>
    public static void GetUrlTexture(string url, Action<string, Texture2D?>? cb) => GetRunner(url).StartGet(url, cb);

    /// <summary>Drops all open requests, since the scripts that wait for them end with the run.</summary>
    internal static void Reset()
    {
        EngineObject.Destroy(runner?.GameObject);
        runner = null;
    }

    static WWWRunner GetRunner(string url)
    {
        LoggerHelper.Debug(url);
        if (runner != null)
            return runner;
        var holder = new GameObject("wwwrunner");
        GameObject.DontDestroyOnLoad(holder);
        return runner = holder.AddComponent<WWWRunner>();
    }
}
