public static partial class LuaUtil
{
    /// <summary>
    /// These four calls ask no publisher: each logs through NotBuilt and returns "" or 0.
    /// </summary>
    public static string getgtid() { NotBuilt.Log(); return ""; }
    public static int GetGTLoginStatus() { NotBuilt.Log(); return 0; }
    public static int GetGTLoginErrorCode() { NotBuilt.Log(); return 0; }
    public static string GetGTLoginError() { NotBuilt.Log(); return ""; }
}
