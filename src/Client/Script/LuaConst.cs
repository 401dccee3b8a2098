/// <summary>Fixed settings of the script host.</summary>
public static class LuaConst
{
    /// <summary>The socket modules wait for the first script that requires them.</summary>
    public static bool openLuaSocket;

    /// <summary>Names script files in messages by the place where they were found, for a debugger that opens them.</summary>
    public static bool openLuaDebugger;

    /// <summary>Folder of the remote debugger's scripts.</summary>
    public static string zbsDir => FileUtilNew.GetPersisitPath() + "/mobdebug/";
}
