/// <summary>The component in the first scene whose authored values become the start settings.</summary>
[Authored]
public partial class InitConfig : Component
{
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

    /// <summary>
    /// Copies the authored values once, when the component starts; a field changed later does not
    /// reach the settings through here.
    /// </summary>
    protected override void OnStart()
    {
        // The assignment runs from right to left, so both scales begin at the authored value,
        // which is 1 unless the scene sets another.
        Time.Scale = timeScaleLua = timeScale;
        LoggerHelper.ShowLogLocal = ShowLogOnUI;
        IsTestRealName = _IsTestRealName;
        IsSupportRealName = _IsSupportRealName;
        IsRealName = _IsRealName;
        IsAdult = _IsAdult;
        Age = _Age;
        RealName = _RealName;
        BaseUrl_suffix = _BaseUrl_suffix;
        ShowDebug = false; // the channel alone decides about the debug button
        GameConfig.isLiuHai = LuaUtil.isNotchScreen();
        GameConfig.isOpenAllClickRecord = isOpenAllClickRecord;
        // Only a starting value: a testcalculate in custom.cfg and the debug panel, under
        // DeveloperSwitch, write the same field, and the last writer counts.
        GameObjectUtil.testFlag = "2";
        Log.Info("GameObjectUtil.testFlag: B " + GameObjectUtil.testFlag);
    }
}
