/// <summary>Raw lines of a battle trace, one file for each battle. Main thread.</summary>
public static class CombatLoggerHelper
{
    const int ConsoleLines = 1000;

    public static LogLevel CurrentLogLevels = LoggerHelper.AllLevels;
    public static string DebugFilterStr = "";
    public static List<string> localShowLog = [];
    public static bool ShowLogLocal;

    /// <summary>The current battle's file; null before the first one.</summary>
    public static LogWriter? LogWriter { get; private set; }

    public static void InitLogWriter(string str)
    {
        LogWriter?.Release();
        string name = Folders.CleanName(str + "_" + DateTime.UtcNow.ToString("yyyyMMddHHmmss") + ".txt");
        LogWriter = new LogWriter("combatlog", name, FileMode.Create);
    }

    public static void Debug(string message, bool isShowStack = true, int user = 0)
    {
        if (DebugFilterStr != "" || (CurrentLogLevels & LogLevel.DEBUG) == 0)
            return;
        LogWriter?.WriteLog(message, LogLevel.DEBUG, false);
        if (!ShowLogLocal)
            return;
        localShowLog.Add(message);
        if (localShowLog.Count > ConsoleLines)
            localShowLog.RemoveAt(0);
    }
}
