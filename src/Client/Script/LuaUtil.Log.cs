/// <summary>Logging for scripts.</summary>
public static partial class LuaUtil
{
    static bool IsDebug => LoggerHelper.CheckLogLv(LogLevel.DEBUG);

    public static void Log(string str) => LoggerHelper.Debug(str);

    /// <summary>Logs a number and returns it unchanged.</summary>
    public static ulong Logfloat(ulong value)
    {
        if (IsDebug)
            LoggerHelper.Debug(value.ToString());
        return value;
    }

    /// <summary>Reports a step of the login to the log and to the panel that shows the log.</summary>
    public static void LoginLog(string str)
    {
        LoggerHelper.Debug(str);
        Messenger.Broadcast(ClientEventType.LOG_UPDATE, str);
        if (IsDebug)
            LoggerHelper.Debug("loginlog " + str);
    }

    public static void LogWarning(string str) => LoggerHelper.Warning(str);

    public static void LogError(string str, bool showStack = true) => LoggerHelper.Error(str, showStack);

    public static void CombatLog(string str) => CombatLoggerHelper.Debug(str);

    public static void InitCombatLog(string str) => CombatLoggerHelper.InitLogWriter(str);

    /// <summary>Switches between logging everything (any value but 0) and logging errors only.</summary>
    public static void showlog(int on)
    {
        bool all = on != 0;
        ReportBIToolsUtil.isDebugShow = all;
        LoggerHelper.CurrentLogLevels = all ? LoggerHelper.AllLevels : LogLevel.ERROR | LogLevel.EXCEPT | LogLevel.CRITICAL;
        Engine.Log.Filter = all ? LogFilter.Everything : LogFilter.ErrorsOnly;
        LuaManager.logMisses = all;
    }
}
