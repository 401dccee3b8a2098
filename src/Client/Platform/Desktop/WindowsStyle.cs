using WexTarlo;

/// <summary>
/// Lets scripts answer the request to close the window, and change the window's style on Windows. Elsewhere the style functions return 0 or
/// false. A template may carry it as a component, which does nothing by itself.
/// </summary>
[LuaVisible("WindowsStyle")]
public sealed partial class WindowsStyle : Component
{
    public const int SW_SHOWRESTORE = 1;
    public const int SW_SHOWMINIMIZED = 2;
    public const int SW_SHOWMAXIMIZED = 3;
    public const int GWL_STYLE = -16;
    public const int WS_CAPTION = 0xC00000;
    public const int WS_SYSMENU = 0x80000;

    static LuaFunctionRef? luaCallback;

    /// <summary>Whether the scripts allow the window to close; read after their callback has run.</summary>
    public static bool IsWantsToQuit { get; set; }

    public static void SetCallback(LuaFunctionRef? callback)
    {
        luaCallback?.Dispose();
        luaCallback = callback;
    }

    public static long GetForegroundWindow() => OperatingSystem.IsWindows() ? Win32API.GetForegroundWindow() : 0;

    public static bool ShowWindow(long hwd, int cmdShow) => OperatingSystem.IsWindows() && Win32API.ShowWindow((nint)hwd, cmdShow);

    public static int GetWindowLong(long hwd, int nIndex) => OperatingSystem.IsWindows() ? Win32API.GetWindowLong((nint)hwd, nIndex) : 0;

    /// <summary>
    /// Sets a window attribute and returns its previous value. Only the lower 32 bits of the new value count, whatever its sign.
    /// </summary>
    public static int SetWindowLong(long hwd, int nIndex, long dwNewLong) =>
        OperatingSystem.IsWindows() ? Win32API.SetWindowLong((nint)hwd, nIndex, unchecked((int)dwNewLong)) : 0;

    /// <summary>
    /// Whether the window may close: never while <see cref="GameConfig.invalidClose"/> is set; else a script callback decides, if there is one.
    /// </summary>
    public static bool WantsToQuit()
    {
        if (GameConfig.invalidClose)
            return false;
        if (luaCallback is not { IsSet: true })
            return true;
        luaCallback.Report();
        return IsWantsToQuit;
    }
}
