/// <summary>Fixed settings of the script host.</summary>
public static class LuaConst
{
    /// <summary>Whether the socket modules are on offer; they are loaded when a script first requires them.</summary>
    public static bool openLuaSocket;

    /// <summary>Whether messages name script files by the path where they were found, for a debugger that opens them.</summary>
    public static bool openLuaDebugger;

    /// <summary>Folder of the remote debugger's scripts.</summary>
    public static string zbsDir => FileUtilNew.GetPersisitPath() + "/mobdebug/";
}
