/*
 * Settles the start settings in layers: the packaged config comes first, then the saved showlog
 * preference or the player's custom.cfg, and last the testin switch, which turns the log on
 * whatever the others chose.
 */
using System.Globalization;
using kq.res;

/// <summary>The packaged settings, the player's own, and the level of the log.</summary>
public partial class ProjectRoot
{
    static void LoadParam()
    {
        CustomConfig.LoadGameConfig(Assets.BuiltIn<TextAsset>("config")?.Text ?? "");
        LoggerHelper.appver = AndroidUtil.GetVersionName();
        string file = FileUtilNew.GetPersisitPath() + "/custom.cfg";
        LoggerHelper.Debug($"local cfg:{file},exitst:{File.Exists(file)}");
        Log.Filter = LogFilter.Everything;

        // 0 stands for unset as well as for off; with the publisher's services in use it silences
        // the log, until custom.cfg or testin decides otherwise.
        int showlog = Prefs.GetInt("showlog");
        if (SDKFactory.getInterface != null && SDKFactory.USE_SDK && showlog == 0)
            LuaUtil.showlog(0);
        if (File.Exists(file))
            LoadCustomConfig(File.ReadAllText(file));
        else if (showlog > 0)
            LuaUtil.showlog(1);
        LoggerHelper.srvListUrl = GameConfig.srvListUrl;
        GameConfig.isTestin = LuaUtil.testin() != 0;
        if (GameConfig.isTestin)
            LuaUtil.showlog(1);
        CustomConfig.PrintLog();
    }

    static void LoadCustomConfig(string text)
    {
        if (!CustomConfig.LoadConfig(text))
        {
            LoggerHelper.Error("custom.cfg is no JSON object and is ignored");
            return;
        }
        // A ptid that is missing or no whole number leaves appPtid as it was.
        if (int.TryParse(CustomConfig.ptid, NumberStyles.Integer, CultureInfo.InvariantCulture, out int ptid))
            ChannelConstant.appPtid = ptid;
        // A missing showlog counts as off: with 1 saved in the preferences and no entry in the
        // file, the log gets 0.
        LuaUtil.showlog(CustomConfig.showlog == true ? 1 : 0);
        // Null means the file has no such entry, so the present value stays.
        if (CustomConfig.debuglua is { } debuglua)
            LuaUtil.DEBUG_LUA = debuglua;
        if (CustomConfig.debugres is { } debugres)
            AssetLoader2.debugRes = debugres;
        if (!string.IsNullOrEmpty(CustomConfig.testcalculate))
            GameObjectUtil.testFlag = CustomConfig.testcalculate;
        if (!string.IsNullOrEmpty(CustomConfig.handIconUrl))
            GameConfig.handIconReportUrl = CustomConfig.handIconUrl;
    }
}
