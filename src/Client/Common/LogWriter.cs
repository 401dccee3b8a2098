using System.Collections.Concurrent;
using System.Text;

/// <summary>
/// One open log file. Callers never wait for the disk: one background thread writes the lines of all files in the order in which
/// they were handed over, each at once, so that a crash loses next to nothing. A file ends at <see cref="MostBytes"/>, and files to which
/// nothing was added for a week are deleted, so that no flood of lines fills the disk.
/// </summary>
public sealed class LogWriter
{
    /// <summary>The length at which a log file ends, with a line that says so.</summary>
    public const int MostBytes = 50 << 20;
    const int MostDays = 7;

    static readonly BlockingCollection<Action> handedOver = [];

    readonly FileStream? fs;
    readonly string logPath = "";

    static LogWriter()
    {
        new Thread(WriteAll) { IsBackground = true, Name = "log writer" }.Start();
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Flush();
    }

    /// <summary>Opens a file below the persistent data folder. A failure leaves a writer that drops its lines.</summary>
    public LogWriter(string directoryname, string filename, FileMode mode)
    {
        try
        {
            logPath = Folders.Persistent + "/" + directoryname + "/";
            Directory.CreateDirectory(logPath);
            // no buffer: each line is one write
            fs = new FileStream(
                logPath + filename,
                mode == FileMode.Append ? FileMode.OpenOrCreate : mode,
                FileAccess.Write,
                FileShare.ReadWrite | FileShare.Delete,
                0
            );
            WriteLog("start.....", LogLevel.DEBUG, false);
            handedOver.Add(() => DeleteOldFiles(logPath));
            error = "success";
        }
        catch (Exception e)
        {
            Log.WriteRaw(e.Message);
            error = LoggerHelper.ContextInfo = e.Message;
        }
    }

    /// <summary>"success", or why the file could not be opened.</summary>
    public string error { get; }

    /// <summary>The log file's folder, ending in "/".</summary>
    public string LogPath => logPath;

    public void WriteLog(string msg, LogLevel level, bool writeEditorLog) => handedOver.Add(() => Write(msg, level, writeEditorLog));

    /// <summary>Closes the file after the lines handed over so far.</summary>
    public void Release()
    {
        if (fs != null)
            handedOver.Add(fs.Dispose);
    }

    /// <summary>Waits until everything handed over is on the disk, a second at most.</summary>
    public static void Flush()
    {
        var done = new ManualResetEventSlim();
        handedOver.Add(done.Set);
        done.Wait(1000);
    }

    static void WriteAll()
    {
        foreach (var step in handedOver.GetConsumingEnumerable())
        {
            // a failure goes straight to the console: logging it would queue another line, which would fail too
            try
            {
                step();
            }
            catch (Exception e)
            {
                Log.WriteRaw(e.Message);
            }
        }
    }

    void Write(string msg, LogLevel level, bool writeEditorLog)
    {
        if (writeEditorLog && IsEchoed(level))
            Log.WriteRaw(msg);
        if (fs == null)
            return;
        // seek before each write: a second client may have appended to the same file
        if (fs.Seek(0, SeekOrigin.End) >= MostBytes)
            return;
        fs.Write(Encoding.UTF8.GetBytes(msg + "\n"));
        if (fs.Position >= MostBytes)
            fs.Write(
                Encoding.UTF8.GetBytes($"The log ends here: it has reached {MostBytes >> 20} MB. Later lines of this day are lost.\n")
            );
    }

    static void DeleteOldFiles(string folder)
    {
        foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*.txt"))
            if (file.LastWriteTimeUtc < DateTime.UtcNow.AddDays(-MostDays))
                file.Delete();
    }

    /// <summary>
    /// Returns whether a line of this level is also written to the console, given the console's filter. Exceptions go to the file only.
    /// </summary>
    static bool IsEchoed(LogLevel level) =>
        level == LogLevel.ERROR || (level is LogLevel.DEBUG or LogLevel.INFO or LogLevel.WARNING && Log.Filter == LogFilter.Everything);
}
