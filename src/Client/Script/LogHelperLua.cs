/// <summary>The logger's in-memory lists for scripts.</summary>
[LuaVisible("LogHelperLua")]
public class LogHelperLua : Component
{
    public static List<string> GetLogMsg() => Copy(LoggerHelper.localShowLog);

    public static List<string> GetErrorMsg() => Copy(LoggerHelper.localShowLog_error);

    public static void ClearErrorMsg()
    {
        lock (LoggerHelper.console)
            LoggerHelper.localShowLog_error = [];
    }

    /// <summary>Copies a list under the lock, since other threads go on logging.</summary>
    static List<string> Copy(List<string> list)
    {
        lock (LoggerHelper.console)
            return [.. list];
    }
}
