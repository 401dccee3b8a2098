using System.Diagnostics;
using System.Runtime.CompilerServices;

[Flags]
public enum LogLevel
{
    NONE = 0,
    DEBUG = 1,
    INFO = 2,
    WARNING = 4,
    ERROR = 8,
    EXCEPT = 16,
    CRITICAL = 32,
}

/// <summary>
/// The game's levelled log: day file, hooks, the lists of the in-game console, and the error report. Any thread.
/// Build expensive debug text only after <see cref="CheckLogLv"/>.
/// </summary>
public static partial class LoggerHelper
{
    internal const LogLevel AllLevels =
        LogLevel.DEBUG | LogLevel.INFO | LogLevel.WARNING | LogLevel.ERROR | LogLevel.EXCEPT | LogLevel.CRITICAL;
    const int ConsoleLines = 10_000;

    public static LogLevel CurrentLogLevels = AllLevels;

    /// <summary>Debug lines are written only while this filter is empty.</summary>
    public static string DebugFilterStr = "";

    /// <summary>Base of the server list's address.</summary>
    public static string? srvListUrl;

    /// <summary>
    /// The in-game console, filled while <see cref="ShowLogLocal"/> is set. Lock <see cref="console"/> to walk the lists.
    /// </summary>
    public static List<string> localShowLog = [];
    public static List<string> localShowLog_error = [];
    public static bool ShowLogLocal;
    public static readonly Lock console = new();

    static ulong index;

    [ThreadStatic]
    static bool announcing;

    static LoggerHelper() => Engine.Log.Message += ProcessExceptionReport;

    /// <summary>Raised for every line, with its level, on the thread that logged the line.</summary>
    public static event Action<string, LogLevel>? OnLog;
    public static Action<string, LogLevel>? testDebugLog;

    public static bool CheckLogLv(LogLevel lv) => (CurrentLogLevels & lv) == lv;

    public static void Debug(string? message, bool isShowStack = true, int user = 0, [CallerMemberName] string caller = "")
    {
        if (DebugFilterStr != "" || !CheckLogLv(LogLevel.DEBUG))
            return;
        ulong number = Interlocked.Increment(ref index);
        Log(" [DEBUG]: " + (isShowStack ? caller + "(): " : "") + message + " Index = " + number, LogLevel.DEBUG, true);
    }

    /// <summary>Logs an interpolated text, which costs nothing while debug lines are off.</summary>
    public static void Debug(ref DebugText message, bool isShowStack = true, int user = 0, [CallerMemberName] string caller = "")
    {
        if (message.Take() is { } text)
            Debug(text, isShowStack, user, caller);
    }

    public static void Warning(string? message, bool isShowStack = true, [CallerMemberName] string caller = "")
    {
        if (CheckLogLv(LogLevel.WARNING))
            Log(" [WARNING]: " + (isShowStack ? caller + "(): " : "") + message, LogLevel.WARNING, true);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    public static void Error(string? message, bool isShowStack = true)
    {
        if (!CheckLogLv(LogLevel.ERROR))
            return;
        string text = " [ERROR]: " + message + "\n" + (isShowStack ? ScriptCall() + GetStacksInfo() : "");
        Log(text, LogLevel.ERROR, true);
        postErrors?.Add(text);
    }

    /// <summary>Logs an error that was posted to the operator before: it is not posted again.</summary>
    internal static void ErrorAgain(string message)
    {
        if (CheckLogLv(LogLevel.ERROR))
            Log(" [ERROR]: " + message + "\n", LogLevel.ERROR, true);
    }

    public static void Except(Exception ex, object? message = null)
    {
        if (!CheckLogLv(LogLevel.EXCEPT))
            return;
        string context = message == null ? "" : message + "\n";
        string call = ScriptCall();
        Log(
            " [EXCEPT]: " + context + ex.Message + ex.GetBaseException().StackTrace + (call == "" ? "" : "\n" + call),
            LogLevel.CRITICAL,
            true
        );
    }

    /// <summary>Adds a line to the in-game list of errors only.</summary>
    public static void ErrorLua(string? message)
    {
        lock (console)
            Keep(localShowLog_error, "<color=#ff0000>" + message + "</color>");
    }

    /// <summary>The call stack from the caller's caller outward, a line for each frame.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    public static string GetStacksInfo() => new StackTrace(2, false).ToString();

    /// <summary>Says which call of a script has led here, if one has.</summary>
    static string ScriptCall() => MainThread.IsCurrent ? LuaHost.DescribeCall() : "";

    static void Log(string message, LogLevel level, bool writeEditorLog)
    {
        DateTime now = DateTime.Now;
        string line = now.ToString("yyyy-MM-dd HH:mm:ss,fff") + message;
        LogWriter.WriteLog(line, level, writeEditorLog);
        OnLog?.Invoke(line, level);
        testDebugLog?.Invoke(line, level);
        if (!ShowLogLocal)
            return;
        AddToConsole(now.ToString("HH:mm:ss,fff") + message, level);
        if (level == LogLevel.ERROR)
            Announce(message);
    }

    static void AddToConsole(string line, LogLevel level)
    {
        line = level switch
        {
            LogLevel.WARNING => "[ffff00]" + line + "[-]",
            LogLevel.ERROR => "<color=#ff0000>" + line + "</color>",
            _ => line,
        };
        lock (console)
        {
            Keep(localShowLog, line);
            if (level == LogLevel.ERROR)
                Keep(localShowLog_error, line);
        }
    }

    static void Keep(List<string> list, string line)
    {
        list.Add(line);
        if (list.Count > ConsoleLines)
            list.RemoveAt(0);
    }

    /// <summary>
    /// Broadcasts an error line as "LOG_UPDATE". Errors that the listeners themselves log are written but not broadcast: that would never
    /// end.
    /// </summary>
    static void Announce(string message)
    {
        if (announcing)
            return;
        if (!MainThread.IsCurrent)
        {
            MainThread.Post(() => Announce(message));
            return;
        }
        announcing = true;
        Messenger.Broadcast(ClientEventType.LOG_UPDATE, message);
        announcing = false;
    }

    /// <summary>Writes the engine's own messages to the log, but not to the console: the engine has printed them there already.</summary>
    static void ProcessExceptionReport(string message, string stackTrace, LogType type)
    {
        if (type == LogType.Log)
            return;
        LogLevel level = type switch
        {
            LogType.Error => LogLevel.ERROR,
            LogType.Warning => LogLevel.WARNING,
            LogType.Exception => LogLevel.EXCEPT,
            _ => LogLevel.DEBUG,
        };
        if (!CheckLogLv(level))
            return;
        string text = " [SYS_" + level + "]: " + message + "\n" + stackTrace;
        Log(text, level, false);
        if (level is LogLevel.ERROR or LogLevel.EXCEPT)
            postErrors?.Add(text);
    }
}
