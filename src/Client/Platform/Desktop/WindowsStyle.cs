using WexTarlo;

/// <summary>The window's own requests, and its style on Windows; elsewhere those functions answer 0 or false.</summary>
[LuaVisible("WindowsStyle")]
public static partial class WindowsStyle
{
    public const int SW_SHOWRESTORE = 1;
    public const int SW_SHOWMINIMIZED = 2;
    public const int SW_SHOWMAXIMIZED = 3;
    public const int GWL_STYLE = -16;
    public const int WS_CAPTION = 0xC00000;
    public const int WS_SYSMENU = 0x80000;

    static LuaFunctionRef? luaCallback;

    /// <summary>The answer of scripts that want to be asked before the window closes.</summary>
    public static bool IsWantsToQuit { get; set; }

    public static void SetCallback(LuaFunctionRef? callback)
    {
        luaCallback?.Dispose();
        luaCallback = callback;
    }

    public static long GetForegroundWindow() => OperatingSystem.IsWindows() ? Win32API.GetForegroundWindow() : 0;

    public static bool ShowWindow(long hwd, int cmdShow) => OperatingSystem.IsWindows() && Win32API.ShowWindow((nint)hwd, cmdShow);

    public static int GetWindowLong(long hwd, int nIndex) => OperatingSystem.IsWindows() ? Win32API.GetWindowLong((nint)hwd, nIndex) : 0;

    /// <summary>Returns the value before. Only the lower 32 bits of the new one count, whatever sign a script gives it.</summary>
    public static int SetWindowLong(long hwd, int nIndex, long dwNewLong) =>
        OperatingSystem.IsWindows() ? Win32API.SetWindowLong((nint)hwd, nIndex, unchecked((int)dwNewLong)) : 0;

    /// <summary>Whether the window may close: not while files are being changed; otherwise scripts decide once they have set a callback.</summary>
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
