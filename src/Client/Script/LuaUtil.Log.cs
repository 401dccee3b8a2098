/// <summary>Logging for scripts.</summary>
public static partial class LuaUtil
{
    static bool IsDebug => LoggerHelper.CheckLogLv(LogLevel.DEBUG);

    public static void Log(string str) => LoggerHelper.Debug(str);

    /// <summary>The number comes back unchanged.</summary>
    public static ulong Logfloat(ulong value)
    {
        if (IsDebug)
            LoggerHelper.Debug(value.ToString());
        return value;
    }

    /// <summary>A step of the login, for the log and for the panel that shows it. Never fails, whatever a listener does.</summary>
    public static void LoginLog(string str)
    {
        LoggerHelper.Debug(str);
        try
        {
            Messenger.Broadcast(ClientEventType.LOG_UPDATE, str);
        }
        catch (Exception e)
        {
            LoggerHelper.Error("LOG_UPDATE:" + e, true);
        }
        if (IsDebug)
            LoggerHelper.Debug("loginlog " + str);
    }

    public static void LogWarning(string str) => LoggerHelper.Warning(str);

    public static void LogError(string str, bool showStack = true) => LoggerHelper.Error(str, showStack);

    public static void CombatLog(string str) => CombatLoggerHelper.Debug(str);

    public static void InitCombatLog(string str) => CombatLoggerHelper.InitLogWriter(str);

    /// <summary>The developer switch for everything that is logged.</summary>
    public static void showlog(int on)
    {
        bool all = on != 0;
        ReportBIToolsUtil.isDebugShow = all;
        LoggerHelper.CurrentLogLevels = all ? LoggerHelper.AllLevels : LogLevel.ERROR | LogLevel.EXCEPT | LogLevel.CRITICAL;
        Engine.Log.Filter = all ? LogFilter.Everything : LogFilter.ErrorsOnly;
        LuaManager.logMisses = all;
    }
}
