/// <summary>The window's own requests.</summary>
[LuaVisible("WindowsStyle")]
public static partial class WindowsStyle
{
    static LuaFunctionRef? luaCallback;

    /// <summary>The answer of scripts that want to be asked before the window closes.</summary>
    public static bool IsWantsToQuit { get; set; }

    public static void SetCallback(LuaFunctionRef? callback)
    {
        luaCallback?.Dispose();
        luaCallback = callback;
    }

    /// <summary>Whether the window may close: not while files are being changed; otherwise scripts decide once they have set a callback.</summary>
    public static bool WantsToQuit()
    {
        if (GameConfig.invalidClose)
            return false;
        if (luaCallback is not { IsSet: true })
            return true;
        try
        {
            luaCallback.Call();
        }
        catch (Exception e)
        {
            LoggerHelper.Error("call method error:" + e);
        }
        return IsWantsToQuit;
    }
}
