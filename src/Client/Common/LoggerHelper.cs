using System.Runtime.CompilerServices;

[Flags]
public enum LogLevel { NONE = 0, DEBUG = 1, INFO = 2, WARNING = 4, ERROR = 8, EXCEPT = 16, CRITICAL = 32 }

/// <summary>The game's levelled log. Any thread.</summary>
public static class LoggerHelper
{
    public static LogLevel CurrentLogLevels = (LogLevel)63;
    public static string DebugFilterStr = "";
    public static string? errorAndImgUrl;
    public static List<string> localShowLog = [];
    public static List<string> localShowLog_error = [];
    public static bool ShowLogLocal;
    public static string ContextInfo = "";
    public static string? userid;
    public static string? appver;
    public static string? ptid;
    public static string? reportUrl;
    public static string? srvListUrl;

    public static event Action<string, LogLevel>? OnLog;

    public static bool CheckLogLv(LogLevel lv) => (CurrentLogLevels & lv) == lv;

    public static void Debug(string? message, bool isShowStack = true, int user = 0, [CallerMemberName] string caller = "")
    {
        if (DebugFilterStr == "" && CheckLogLv(LogLevel.DEBUG)) Log(" [DEBUG]: " + (isShowStack ? caller + "(): " : "") + message, LogLevel.DEBUG);
    }

    public static void Warning(string? message, bool isShowStack = true, [CallerMemberName] string caller = "")
    {
        if (CheckLogLv(LogLevel.WARNING)) Log(" [WARNING]: " + (isShowStack ? caller + "(): " : "") + message, LogLevel.WARNING);
    }

    public static void Error(string? message, bool isShowStack = true)
    {
        if (CheckLogLv(LogLevel.ERROR)) Log(" [ERROR]: " + message, LogLevel.ERROR);
    }

    public static void Except(Exception ex, object? message = null)
    {
        if (CheckLogLv(LogLevel.EXCEPT)) Log(" [EXCEPT]: " + message + ex, LogLevel.CRITICAL);
    }

    public static void ErrorLua(string? message) => localShowLog_error.Add("<color=#ff0000>" + message + "</color>");

    static void Log(string message, LogLevel level)
    {
        Engine.Log.WriteRaw(message);
        OnLog?.Invoke(message, level);
    }
}
