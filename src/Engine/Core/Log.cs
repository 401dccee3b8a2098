namespace Engine;

public enum LogType
{
    Error,
    Assertion,
    Warning,
    Log,
    Exception,
}

public enum LogFilter
{
    Everything,
    ErrorsOnly,
}

/// <summary>The platform's own log; the game's levelled logger stands above it.</summary>
public static class Log
{
    public static LogFilter Filter { get; set; }

    /// <summary>Raised with the text, stack trace and type of each log entry, on the writing thread.</summary>
    public static event Action<string, string, LogType>? Message;

    public static void Info(string text) => Write(text, "", LogType.Log);

    public static void Warning(string text) => Write(text, "", LogType.Warning);

    public static void Error(string text) => Write(text, "", LogType.Error);

    public static void Exception(Exception e, string? what = null) =>
        Write(what == null ? e.Message : what + ": " + e.Message, e.ToString(), LogType.Exception);

    /// <summary>
    /// Writes without raising <see cref="Message"/>: for the listeners of that event. A line that cannot be written is dropped: desktops send
    /// these lines to a file, whose disk may be full, and a terminal may be closed while the game goes on.
    /// </summary>
    public static void WriteRaw(string text)
    {
        try
        {
            Console.Error.WriteLine(text);
        }
        catch (IOException) { }
    }

    /// <summary>
    /// Formats a console line. Failures carry the same tag as in the game's log file, because "./play" picks them out by that tag.
    /// </summary>
    static string ConsoleLine(string text, string stack, LogType type) =>
        type switch
        {
            LogType.Error => "[SYS_ERROR]: " + text,
            LogType.Exception => "[SYS_EXCEPT]: " + text + Environment.NewLine + stack,
            _ => text,
        };

    static void Write(string text, string stack, LogType type)
    {
        if (Filter == LogFilter.ErrorsOnly && type is LogType.Log or LogType.Warning)
            return;
        WriteRaw(ConsoleLine(text, stack, type));
        foreach (var listener in Delegate.EnumerateInvocationList(Message))
        {
            try
            {
                listener(text, stack, type);
            }
            catch (Exception e)
            {
                WriteRaw("a listener of the log failed: " + e);
            }
        }
    }
}
