using static Scripting.Lua;

namespace Scripting;

/// <summary>Loading of script modules, and the scripts' updates in each frame (see <see cref="LuaBeat"/>).</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>
    /// The callback that reads a module. It gets the name with "/" for each "." and returns the bytes (text or compiled), or null.
    /// </summary>
    public Func<string, byte[]?>? ReadModule;

    /// <summary>
    /// The callback for a module that does not compile. It returns true when reading the module again gives another copy.
    /// </summary>
    public Func<string, bool>? DiscardModule;

    /// <summary>
    /// The callback that names a module for error messages and debuggers; without one the name is the module's path with ".lua".
    /// </summary>
    public Func<string, string>? NameModule;

    /// <summary>The callback for failures of script tasks and beat listeners. A failure ends that task or call, nothing else.</summary>
    public Action<LuaException> Failed = e => Console.Error.WriteLine(e);

    /// <summary>Loads and runs a module, once for each name; failures reach the caller.</summary>
    public void Require(string module)
    {
        nint L = running;
        BeginHelper(L, "require");
        PushText(L, module);
        Call(L, 1, 0);
    }

    /// <summary>Runs one beat of the frame: the scripts' listeners and waiting tasks. Times are in seconds.</summary>
    public void Beat(LuaBeat beat, double time, double delta)
    {
        nint L = running;
        BeginHelper(L, "beat");
        lua_pushnumber(L, (int)beat);
        lua_pushnumber(L, time);
        lua_pushnumber(L, delta);
        Call(L, 3, 0);
    }

    static int ReadModuleFor(nint L)
    {
        string name = Text(L, 1).Replace('.', '/');
        try
        {
            LoadModule(L, name);
        }
        catch (LuaException) when (Current!.DiscardModule?.Invoke(name) == true)
        {
            LoadModule(L, name);
        }
        return 1;
    }

    static void LoadModule(nint L, string name)
    {
        if (Current!.ReadModule?.Invoke(name) is { } code)
            Load(L, code, "@" + (Current.NameModule?.Invoke(name) ?? name + ".lua"));
        else
            PushText(L, $"\n\tno script '{name}'");
    }

    static int ReportFailure(nint L)
    {
        Current!.Failed(new(ErrorText(L)));
        return 0;
    }
}

/// <summary>The moments of a frame at which scripts run by themselves.</summary>
public enum LuaBeat
{
    Update = 1,
    Late = 2,
    Fixed = 3,
}
