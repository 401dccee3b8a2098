using System.Runtime.InteropServices;

namespace WexTarlo;

/// <summary>The launcher of a game platform on Windows. Where its library is absent, every step does nothing.</summary>
public sealed class WexTarloSDKHelper
{
    const string Library = "TarloGameLauncher.dll";
    const int Absent = -1;

    public static WexTarloSDKHelper instance { get; } = new();

    delegate int Open();
    delegate int OpenAddress(string url);
    delegate int Authenticate(nint window);

    /// <summary>Returns false whatever happens.</summary>
    public bool LaunchTarloGame()
    {
        Export<Open>("Wex_OpenTarloGame")?.Invoke();
        return false;
    }

    public void Pay(string strUrl) => Export<OpenAddress>("Wex_OpenPayUrl")?.Invoke(strUrl);

    /// <summary>The launcher's answer; -1 without one.</summary>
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

    /// <summary>Only from the client's own folder: the system's search would also take a library from the working folder.</summary>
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
