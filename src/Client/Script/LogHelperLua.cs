/// <summary>The logger's in-memory lists for scripts.</summary>
[LuaVisible("LogHelperLua")]
public class LogHelperLua : Component
{
    public static List<string> GetLogMsg() => LoggerHelper.localShowLog;
    public static List<string> GetErrorMsg() => LoggerHelper.localShowLog_error;
    public static void ClearErrorMsg() => LoggerHelper.localShowLog_error = [];
}
