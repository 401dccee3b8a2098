using System.Runtime.InteropServices;

namespace WexTarlo;

/// <summary>
/// Calls the launcher of a game platform on Windows; without the launcher's library every call does nothing. Nothing here uses it; login
/// and payment go through <see cref="ISDKInterface"/>.
/// </summary>
public sealed class WexTarloSDKHelper
{
    const string Library = "TarloGameLauncher.dll";
    const int Absent = -1;

    public static WexTarloSDKHelper instance { get; } = new();

    delegate int Open();
    delegate int OpenAddress(string url);
    delegate int Authenticate(nint window);

    /// <summary>Asks the launcher to open the game. Always returns false.</summary>
    public bool LaunchTarloGame()
    {
        Export<Open>("Wex_OpenTarloGame")?.Invoke();
        return false;
    }

    public void Pay(string strUrl) => Export<OpenAddress>("Wex_OpenPayUrl")?.Invoke(strUrl);

    /// <summary>Asks the launcher to authenticate the player. Returns the launcher's answer, or -1 without a launcher.</summary>
    public int UserAuthentic()
    {
        if (Export<Authenticate>("Wex_UserAuthentic") is not { } authenticate)
            return Absent;
        nint window = Win32API.GetProcessWnd();
        int answer = authenticate(window);
        if (answer is 1 or 2)
        {
            Win32API.EnableWindow(window, true);
            Win32API.SetFocus(window);
        }
        return answer;
    }

    /// <summary>
    /// Loads the launcher's library from the client's own folder only: the system's search would also take one from the working folder.
    /// </summary>
    static nint LoadTarloDll()
    {
        if (!OperatingSystem.IsWindows())
            return 0;
        string file = Path.Combine(AppContext.BaseDirectory, Library);
        nint loaded = Win32API.GetModuleHandle(file);
        return loaded != 0 ? loaded : Win32API.LoadLibrary(file);
    }

    static T? Export<T>(string name)
        where T : Delegate
    {
        nint library = LoadTarloDll();
        nint function = library == 0 ? 0 : Win32API.GetProcAddress(library, name);
        return function == 0 ? null : Marshal.GetDelegateForFunctionPointer<T>(function);
    }
}
