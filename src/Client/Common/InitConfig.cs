/// <summary>Settings that stand in the first scene. They hold for the whole run; a restart does not read them again.</summary>
[Authored]
public partial class InitConfig : Component
{
    public static bool ShowDebug = true;
    public static bool _useLuaUI = true;
    public static bool _reloadLua;
    public static float timeScaleLua;
    /// <summary>Every asset load is asynchronous.</summary>
    public static bool asyncload;
    public static string resPath = "download_temp";
    public static bool IsTestRealName;
    public static int IsSupportRealName, IsRealName, IsAdult, Age;
    public static string RealName = "", BaseUrl_suffix = "";
    /// <summary>The writable folder below the application's data folder.</summary>
    public static string ResPath => "sub_full";

    public bool ShowDebugBtn = true;
    public bool ShowLogOnUI;
    public bool UseLocalUI;
    public bool UseLocalLua;
    public float timeScale = 1;
    public bool testCalculate;
    public bool adjustliuhai;
    public bool isRemoveDebugLogAndWarning;
    public bool isRemoveBaseMethodWarning;
    public bool _IsTestRealName;
    public int _IsSupportRealName;
    public int _IsRealName;
    public int _IsAdult;
    public int _Age;
    public string _RealName = "";
    public bool isOpenAllClickRecord;
    public string _BaseUrl_suffix = "";

    protected override void OnStart()
    {
        Time.Scale = timeScaleLua = timeScale;
        LoggerHelper.ShowLogLocal = ShowLogOnUI;
        IsTestRealName = _IsTestRealName;
        IsSupportRealName = _IsSupportRealName;
        IsRealName = _IsRealName;
        IsAdult = _IsAdult;
        Age = _Age;
        RealName = _RealName;
        BaseUrl_suffix = _BaseUrl_suffix;
        ShowDebug = false;                          // the channel alone decides about the debug button
        GameConfig.isOpenAllClickRecord = isOpenAllClickRecord;
    }
}
