/// <summary>The start settings, which hold for the life of the process: a restart does not read them again.</summary>
public partial class InitConfig
{
    public static bool ShowDebug = true;
    public static bool _useLuaUI = true;
    public static bool _reloadLua;
    public static float timeScaleLua;

    /// <summary>Every asset load is asynchronous.</summary>
    public static bool asyncload;
    public static string resPath = "download_temp";
    public static bool IsTestRealName;
    public static int IsSupportRealName;
    public static int IsRealName;
    public static int IsAdult;
    public static int Age;
    public static string RealName = "";
    public static string BaseUrl_suffix = "";

    /// <summary>The writable folder below the application's data folder.</summary>
    public static string ResPath => "sub_full";
}
