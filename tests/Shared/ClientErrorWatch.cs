/// <summary>Watches the client's levelled log as well as the engine's.</summary>
sealed class ClientErrorWatch : ErrorWatch
{
    /// <summary>The log levels that must be switched on for failures to be logged at all.</summary>
    public const LogLevel Failures = LogLevel.ERROR | LogLevel.EXCEPT | LogLevel.CRITICAL;

    public ClientErrorWatch() => LoggerHelper.OnLog += OnClientLog;

    public override void Dispose()
    {
        LoggerHelper.OnLog -= OnClientLog;
        base.Dispose();
    }

    void OnClientLog(string line, LogLevel level)
    {
        // the client's log repeats the engine's lines, which are counted already
        string text = line[Math.Max(0, line.IndexOf('['))..];
        if ((level & Failures) != 0 && !text.StartsWith("[SYS_"))
            Add(text);
    }
}
