using System.Net;
using System.Text;

/// <summary>The log's files, and the reports that the log posts to the report servers.</summary>
public static partial class LoggerHelper
{
    /// <summary>A text that is sent ahead of every error report.</summary>
    public static string ContextInfo = "";
    public static string? userid;
    public static string? appver;
    public static string? ptid;
    public static string? deviceModel;
    public static string? operatingSystem;
    public static string? graphicsDeviceName;
    public static int systemMemorySize;
    public static string packageName = "";

    /// <summary>The address to which errors are reported; nothing is posted while it is empty.</summary>
    public static string? reportUrl;

    /// <summary>The address to which the player's own reports are posted.</summary>
    public static string? errorAndImgUrl;

    static readonly Lock opening = new();
    static LogWriter? logWriter;
    static LogWriter? testLogWriter;
    static LogWriter? _f2LogWriter;
    static PostQueue? postErrors;
    static PostQueue? postReportData;

    /// <summary>The day's log file, which keeps its name when the program runs on into the next day.</summary>
    public static LogWriter LogWriter => logWriter ?? Open(ref logWriter, "log_", "yyyyMMdd");
    public static LogWriter TestLogWriter => testLogWriter ?? Open(ref testLogWriter, "LogTest_", "yyyyMMddHHmm");
    public static LogWriter f2LogWriter => _f2LogWriter ?? Open(ref _f2LogWriter, "f2Log_", "yyyyMMdd");

    public static void CreateTestLog(string msg)
    {
        TestLogWriter.WriteLog(msg, LogLevel.INFO, false);
        Close(ref testLogWriter);
    }

    public static void writef2Log(string msg) => f2LogWriter.WriteLog(msg, LogLevel.INFO, true);

    public static void ReleaseF2Log()
    {
        _f2LogWriter?.WriteLog("ReleaseF2Log", LogLevel.INFO, true);
        Close(ref _f2LogWriter);
    }

    /// <summary>Starts reporting error lines. Main thread, because the device is asked for its facts.</summary>
    public static void StartPostError()
    {
        if (postErrors != null)
            return;
        deviceModel = Device.Model;
        operatingSystem = Device.OperatingSystem;
        graphicsDeviceName = Device.GraphicsName;
        systemMemorySize = Device.MemoryMb;
        packageName = Device.PackageId;
        postErrors = new PostQueue("error reports", () => reportUrl, (url, line) => PostWebRequest(url, ErrorReport(line), Encoding.UTF8));
    }

    public static void StartPostReportData() =>
        postReportData ??= new PostQueue("player reports", () => errorAndImgUrl, (url, form) => PostWebRequest(url, form, Encoding.UTF8));

    /// <summary>Ends the error reports; the player's own reports go on.</summary>
    public static void Dispose()
    {
        postErrors?.Stop();
        postErrors = null;
    }

    /// <summary>Posts a complete form text.</summary>
    public static void reportErrorAndImgData(string message) => postReportData?.Add(message);

    public static void reportData(string message) { }

    /// <summary>Posts a form and blocks until the answer comes. Returns "" on any failure.</summary>
    public static string PostWebRequest(string postUrl, string paramData, Encoding dataEncode) =>
        Http.Post(postUrl, dataEncode.GetBytes(paramData));

    /// <summary>Closes the log files, for tests: the next line opens its file anew.</summary>
    internal static void CloseFiles()
    {
        Close(ref logWriter);
        Close(ref testLogWriter);
        Close(ref _f2LogWriter);
        LogWriter.Flush();
    }

    static string ErrorReport(string line) =>
        "ptid="
        + Plain(ptid)
        + "&msg="
        + WebUtility.UrlEncode(ContextInfo + "\n")
        + WebUtility.UrlEncode(line)
        + "&tp=0&appVer="
        + Plain(appver)
        + "&device="
        + Plain(deviceModel)
        + ";o:"
        + Plain(operatingSystem)
        + ";g:"
        + Plain(graphicsDeviceName)
        + ";m:"
        + systemMemorySize
        + "&userid="
        + Plain(userid)
        + "&pn="
        + Plain(packageName);

    /// <summary>Escapes only what would break the form: the server reads these values unescaped.</summary>
    internal static string Plain(string? value) =>
        string.Concat(
            (value ?? "").Select(c => c is '&' or '%' or '+' || char.IsControl(c) ? WebUtility.UrlEncode(c.ToString()) : c.ToString())
        );

    static LogWriter Open(ref LogWriter? writer, string prefix, string time)
    {
        lock (opening)
            return writer ??= new LogWriter("log", prefix + DateTime.Now.ToString(time) + ".txt", FileMode.Append);
    }

    static void Close(ref LogWriter? writer)
    {
        lock (opening)
        {
            writer?.Release();
            writer = null;
        }
    }
}
