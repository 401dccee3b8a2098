/// <summary>The service library of the scripts.</summary>
public static partial class LuaUtil
{
    /// <summary>A line of login progress, for the log and the login panel.</summary>
    public static void LoginLog(string str)
    {
        bool debug = LoggerHelper.CheckLogLv(LogLevel.DEBUG);
        if (debug) LoggerHelper.Debug(str);
        Messenger.Broadcast("LOG_UPDATE", str);
        if (debug) LoggerHelper.Debug("loginlog " + str);
    }

    public static string getgtid() { NotBuilt.Log(); return ""; }
    public static int GetGTLoginStatus() { NotBuilt.Log(); return 0; }
    public static int GetGTLoginErrorCode() { NotBuilt.Log(); return 0; }
    public static string GetGTLoginError() { NotBuilt.Log(); return ""; }
}
