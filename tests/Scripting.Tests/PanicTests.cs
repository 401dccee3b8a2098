using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Tests;

/// <summary>An error that no script can catch (out of memory in the middle of a host call) ends the process, but not silently.</summary>
public partial class PanicTests
{
    const string Wish = "SCRIPTING_TESTS_PANIC";

    [Fact]
    public void TheReasonIsToldBeforeTheProcessEnds()
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment[Wish] = "1";
        start.Environment["DOTNET_DbgEnableMiniDump"] = "0";
        using var process = Process.Start(start)!;
        process.ErrorDataReceived += (_, _) => { };
        process.BeginErrorReadLine();
        string output = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        Assert.Contains("scripts cannot go on: not enough memory", output);
        Assert.NotEqual(0, process.ExitCode);
    }

    /// <summary>In the second process: raises the error where nothing protects it, as the script library itself would.</summary>
    [ModuleInitializer]
    internal static unsafe void Panic()
    {
        if (Environment.GetEnvironmentVariable(Wish) == null)
            return;
        LuaHost.Dying = Console.WriteLine;
        var host = new LuaHost();
        Lua.PushText(host.State, "not enough memory");
        var raise = (delegate* unmanaged[Cdecl]<nint, int>)NativeLibrary.GetExport(NativeLibrary.Load("libluajit-5.1.so.2"), "lua_error");
        raise(host.State);
    }
}
