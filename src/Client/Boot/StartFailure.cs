/// <summary>
/// Tells the player why the login cannot be reached. The step that fails often knows only the consequence, so the first error that was
/// logged before it is named as well. Errors may be logged on any thread; all else is for the main thread.
/// </summary>
sealed class StartFailure : IDisposable
{
    const int LongestCause = 240;

    string? firstError;

    public StartFailure() => LoggerHelper.OnLog += OnLog;

    /// <summary>Whether the start-up screen is shown, on which the error line can be read.</summary>
    public bool HasScreen { get; set; }

    public bool Reported { get; private set; }
    public bool SawError => firstError != null;

    /// <summary>Forgets the errors logged so far: they have been dealt with.</summary>
    public void ForgetErrors() => firstError = null;

    /// <summary>Runs a step of the start and reports its failure. Returns whether it went through.</summary>
    public bool Guard(string what, Action step)
    {
        try
        {
            step();
            return true;
        }
        catch (Exception e)
        {
            LoggerHelper.Error($"{e.Message}\n{e}");
            Report(what);
            return false;
        }
    }

    /// <summary>Shows a failure to the player. Only the first one is shown: the others follow from it.</summary>
    public void Report(string what)
    {
        if (Reported)
            return;
        Reported = true;
        string?[] lines =
        [
            "启动失败：" + what,
            FileUtilNew.IsDiskFull() ? ResUpdate.DISK_FULL : firstError,
            "日志：" + LoggerHelper.LogWriter.LogPath,
        ];
        string text = string.Join('\n', lines.OfType<string>());
        LoggerHelper.Error("start failed:" + text.Replace('\n', ' '));
        GameConfig.invalidClose = false;
        MessageBox.showErrorCode(text);
        StoredFiles.DiscardDamaged();
        LogWriter.Flush();
        if (!HasScreen || GameWindow.IsOffscreen)
            GameWindow.EndWithMessage(text);
    }

    public void Dispose() => LoggerHelper.OnLog -= OnLog;

    void OnLog(string line, LogLevel level)
    {
        if (firstError != null || level < LogLevel.ERROR)
            return;
        string text = line[(line.IndexOf("]: ") + 3)..].Split('\n')[0];
        Interlocked.CompareExchange(ref firstError, text.Length > LongestCause ? text[..LongestCause] + "…" : text, null);
    }
}
