using System.Runtime.InteropServices;

public static class WindowDll
{
    /// <summary>
    /// Shows the Windows file dialog and blocks. Returns true when a file was chosen, whose path is then in <paramref name="ofn"/>; false
    /// outside Windows.
    /// </summary>
    public static bool GetOpenFileName(OpenFileName ofn) => OperatingSystem.IsWindows() && Show(ofn);

    [DllImport("Comdlg32.dll", EntryPoint = "GetOpenFileName", CharSet = CharSet.Unicode)]
    [DefaultDllImportSearchPaths(DllImportSearchPath.System32)]
    static extern bool Show([In, Out] OpenFileName ofn);
}
