using System.Runtime.InteropServices;

public static class WindowDll
{
    /// <summary>Waits for the player. True when he chose a file, whose path then stands in the record. False outside Windows.</summary>
    public static bool GetOpenFileName(OpenFileName ofn) => OperatingSystem.IsWindows() && Show(ofn);

    [DllImport("Comdlg32.dll", EntryPoint = "GetOpenFileName", CharSet = CharSet.Unicode)]
    [DefaultDllImportSearchPaths(DllImportSearchPath.System32)]
    static extern bool Show([In, Out] OpenFileName ofn);
}
