/// <summary>Requests to the device, each one call of the host by name.</summary>
public static class AndroidUtil
{
    /// <summary>
    /// The host finds its method by the string, here ReportError, so the C# name can change freely
    /// while a changed string breaks the call.
    /// </summary>
    public static void ReportMsg(string msg) => HostCalls.Do("ReportError", msg);

    public static string GetDownLoadPath() => HostCalls.Text("GetDownloadPath");

    public static void ShowExit() => HostCalls.Do("ShowExit");

    public static string GetMemInfo() => HostCalls.Text("GetMemInfo");

    public static void TestCrash() => HostCalls.Do("TestCrash");

    public static string GetVersionName() => HostCalls.Text("GetVersionName");

    public static int GetVersionCode() => HostCalls.Int("GetVersionCode");

    public static string GetDCIMPath() => HostCalls.Text("GetDCIMPath");

    public static void RefreshFile(string filename) => HostCalls.Do("RefreshFile", filename);

    public static void Sharetolvak(string title, string desc, string url)
    {
        // The log line comes after the call, so it shows that the host call returned without an
        // exception, not that anything was shared.
        HostCalls.Do("Sharetolvak", title, desc, url);
        LoggerHelper.Debug($"Sharetolvak step 1");
    }

    /// <summary>
    /// Null when the host has no activity; CopyLableText passes the result on unchecked.
    /// </summary>
    public static IHostActivity? getActivity() => Host.Activity;

    /// <summary>Copies the text to the clipboard. The host's method takes the host itself as the second argument.</summary>
    public static void CopyLableText(string msg) => HostCalls.Do("CopyLabelText", msg, getActivity());

    public static string GetCpuInfo() => HostCalls.Text("GetCpuInfo");

    public static string GetChannelResName() => HostCalls.Text("GetChannelResName");

    public static string GetOpenGLinfo() => HostCalls.Text("GetOpenGLinfo");

    public static int getProcessCpuRate() => HostCalls.Int("getProcessCpuRate");

    /// <summary>
    /// The host's name for this request is pfptid, unlike the name here.
    /// </summary>
    public static int getptid() => HostCalls.Int("pfptid");

    public static int getExtendInt(string key) => HostCalls.Int("getExtendInt", key);

    public static string getExtendStr(string key) => HostCalls.Text("getExtendStr", key);

    public static int getTestin() => HostCalls.Int("getTestin");

    public static bool TakeCameraPermissions() => HostCalls.Bool("TakeCameraPermissions");

    public static bool TakeWriteExternalStoragePermissions() => HostCalls.Bool("TakeWriteExternalStoragePermissions");

    // the chosen picture arrives later, at the first scene's loader
    public static void TakePhoto_getPhoto() => HostCalls.Do("TakePhoto", "takeSave");

    /// <summary>
    /// One host method, TakePhoto, serves the camera, the album and the saved picture; the argument
    /// alone chooses between them, so it must match the host's spelling exactly.
    /// </summary>
    public static void OpenCamera() => HostCalls.Do("TakePhoto", "takePhoto");

    public static void OpenPhoto() => HostCalls.Do("TakePhoto", "openPhoto");

    /// <summary>
    /// Calls requestP on the host, a name that a search for testApi will not find.
    /// </summary>
    public static void testApi() => HostCalls.Do("requestP");

    public static void getlocation() => HostCalls.Do("getlocation");

    public static bool CheckDynamicsPermission_Voice() => HostCalls.Bool("CheckDynamicsPermission_Voice");

    public static void StartScreenRecord(string filename) => HostCalls.Do("StartScreenRecord", filename);

    public static void StopScreenRecord() => HostCalls.Do("StopScreenRecord");

    public static string GetScreenRecordFilePath() => HostCalls.Text("GetScreenRecordFilePath");

    public static bool isNotchScreen() => HostCalls.Bool("isNotchScreen");

    public static void Logcat(string tag, string log) => HostCalls.Do("Logcat", tag, log);

    /// <summary>
    /// Reads a file that ships with the program, named by what follows "jar://" in its path. Returns null when there is no such file.
    /// </summary>
    public static byte[]? ReadAssetFile(string filename)
    {
        const string Package = "!assets/";
        // Finds the first marker by exact characters, so case counts and the device's language has
        // no influence.
        int inside = filename.IndexOf(Package, StringComparison.Ordinal);
        // Keeps what follows the marker: in "base.apk!assets/cfg/a.txt" the marker starts at 8 and
        // is 8 long, so the rest from 16 is "cfg/a.txt". A name without the marker is taken whole,
        // as already relative to the streaming folder.
        string relative = inside < 0 ? filename : filename[(inside + Package.Length)..];
        // The result can be null, which needs no check of its own, because File.Exists answers
        // false for null and the method then returns null.
        string? path = Folders.Inside(Folders.Streaming, relative);
        // Reads the whole file into memory on the calling thread. An empty file gives an empty
        // array, not null; a file that exists but cannot be opened throws.
        return File.Exists(path) ? File.ReadAllBytes(path) : null;
    }
}
