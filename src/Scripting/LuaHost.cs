using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using static Scripting.Lua;

namespace Scripting;

/// <summary>
/// The running script state and everything that host and scripts exchange. There is one at a time, and it belongs to the
/// main thread; a new one may start after the old one was disposed. Handles of a closed host do nothing.
/// </summary>
public sealed unsafe partial class LuaHost : IDisposable
{
    public static LuaHost? Current { get; private set; }

    /// <summary>The callback that gets the text of a fatal failure just before the process ends (out of memory).</summary>
    public static Action<string>? Dying;

    public bool Closed { get; private set; }

    /// <summary>True while a script runs further up in the call stack.</summary>
    public bool IsBusy => depth != 0 || running != main;

    /// <summary>The native state that runs now, for native modules that the host writes.</summary>
    public nint State => running;

    const int FullCollection = 2;

    internal nint main;
    internal nint running; // the coroutine that runs now; calls back into scripts must use it
    readonly Dictionary<string, int> helpers = [];
    readonly int failed;
    readonly int handler;
    readonly long* box; // 8 bytes that host and prelude share to exchange 64-bit integers

    public LuaHost()
    {
        if (Current != null)
            throw new InvalidOperationException("a script host is running already");
        nint L = main = running = luaL_newstate();
        if (L == 0)
            throw new InvalidOperationException("no memory for the script state");
        Current = this;
        lua_atpanic(L, &Panic);
        luaL_openlibs(L);
        box = (long*)NativeMemory.AllocZeroed(8);
        lua_createtable(L, 0, 0);
        failed = luaL_ref(L, Registry);
        userdata = RunBare("return setmetatable({}, { __mode = 'v' })");
        LoadHelpers(L);
        handler = helpers["handler"];
        RegisterBuiltIns();
        // without address room for compiled code the script compiler would retry for ever, so it is switched off then
        RunBare(
            "local f = function() local s = 0 for i = 1, 1000 do s = s + i end return s end for i = 1, 20 do f() end "
                + "if not require('jit.util').traceinfo(1) then jit.off() end"
        );
        // finalizers of scripts could fail inside any later allocation, and scripts must not reach raw memory
        RunBare(
            "newproxy = nil package.loaded.ffi = nil package.preload.ffi = nil debug.setmetatable, debug.getregistry, debug.setupvalue = nil"
        );
        lua_settop(L, 0);
    }

    /// <summary>Called once a frame: frees the handles that the garbage collector has released, and leaves the main stack empty.</summary>
    public void Drain()
    {
        if (Closed)
            return;
        while (released.TryDequeue(out int slot))
            Free(slot);
        if (!IsBusy)
            lua_settop(main, 0);
    }

    /// <summary>Runs a full garbage collection of the scripts.</summary>
    public void Collect()
    {
        if (!Closed)
            lua_gc(main, FullCollection, 0);
    }

    /// <summary>
    /// Advances the scripts' garbage collector as if they had allocated so many bytes. That collector counts a host object of any size as a
    /// few bytes, so it would see no reason to free the objects that scripts have dropped.
    /// </summary>
    public void CollectAsAfter(int bytes)
    {
        const int Step = 5;
        if (!Closed)
            lua_gc(running, Step, bytes >> 10);
    }

    public void Dispose()
    {
        if (Closed)
            return;
        if (IsBusy)
            throw new InvalidOperationException("a script cannot close its own host");
        lua_close(main); // runs the finalizers, which still need this host
        Closed = true;
        Current = null;
        NativeMemory.Free(box);
    }

    void LoadHelpers(nint L)
    {
        using var stream = typeof(LuaHost).Assembly.GetManifestResourceStream("prelude.lua")!;
        var code = new byte[stream.Length];
        stream.ReadExactly(code);
        Load(L, code, "=prelude");
        lua_rawgeti(L, Registry, failed);
        PushFunction(L, &Resolve, "resolve");
        lua_rawgeti(L, Registry, RunBare("return require('ffi')"));
        lua_pushnumber(L, (nint)box);
        PushFunction(L, &ReadModuleFor, "module");
        PushFunction(L, &ReportFailure, "report");
        if (lua_pcall(L, 6, 1, 0) != 0)
            throw new LuaException(Text(L, -1));
        foreach (
            string name in new[]
            {
                "handler",
                "wrap",
                "class",
                "static",
                "value",
                "pack",
                "get",
                "find",
                "set",
                "pairs",
                "pushI",
                "pushU",
                "readI",
                "beat",
                "require",
            }
        )
        {
            PushText(L, name);
            lua_rawget(L, -2);
            helpers[name] = luaL_ref(L, Registry);
        }
        lua_settop(L, 0);
    }

    static void Load(nint L, ReadOnlySpan<byte> code, string name)
    {
        int result;
        fixed (
            byte* p = code,
                n = Encoding.UTF8.GetBytes(name + "\0")
        )
            result = luaL_loadbuffer(L, p, (nuint)code.Length, n);
        if (result == 0)
            return;
        string message = Text(L, -1);
        lua_settop(L, -2);
        throw new LuaException(message);
    }

    /// <summary>Runs a chunk before the error handler exists; returns the registry slot of its result.</summary>
    int RunBare(string code)
    {
        Load(main, Encoding.UTF8.GetBytes(code), "=init");
        if (lua_pcall(main, 0, 1, 0) != 0)
            throw new LuaException(Text(main, -1));
        return luaL_ref(main, Registry);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Panic(nint L)
    {
        string text = "scripts cannot go on: " + (lua_type(L, -1) == TString ? Text(L, -1) : "unknown reason");
        try
        {
            Dying?.Invoke(text);
        }
        catch
        { /* FailFast below still reports the text */
        }
        Environment.FailFast(text);
        return 0;
    }
}
