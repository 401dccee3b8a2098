using System.Text.Json.Nodes;
using Scripting.Bindings;

/// <summary>
/// The script host: one component on the root object. Everything in the client calls scripts through it, by dotted global name.
/// Main thread only.
/// </summary>
public sealed class LuaManager : Component
{
    /// <summary>The running script host; null before it exists and after it was closed.</summary>
    public static LuaManager? Instance { get; private set; }

    /// <summary>Whether calls to functions that do not exist are logged.</summary>
    public static bool logMisses = true;

    const int MostArguments = 9;

    static LuaHost? leaving; // a host that one of its own scripts has closed; disposed when that script has returned

    LuaHost? lua;
    LuaLoader? loader;
    LuaLooper? loop;

    public LuaHost? luaState => lua;

    /// <summary>
    /// Whether scripts can run: false when the script library or one of its modules could not be loaded, and after <see cref="Close"/>.
    /// </summary>
    internal bool IsReady => loop is not null;

    /// <summary>Runs a module once; failures reach the caller.</summary>
    public void Require(string filename) => lua?.Require(filename);

    /// <summary>
    /// Like <see cref="Require"/>, with each "/" turned into ".". The two spellings are different names, so a module required both ways
    /// runs twice.
    /// </summary>
    public bool PrepareFile(string fileName)
    {
        Require(fileName.Replace('/', '.'));
        return true;
    }

    /// <summary>Calls a function with up to 9 arguments; a missing one does nothing, a failing one is logged.</summary>
    public void CallFunVoid(string funcName, params object?[]? args)
    {
        if (CallCatching(funcName, args) is { } failure)
            LogFailure(failure);
    }

    /// <summary>As <see cref="CallFunVoid"/>, but returns the failure instead of logging it.</summary>
    internal Exception? CallCatching(string funcName, params object?[]? args)
    {
        try
        {
            if (!HasTooMany(args, MostArguments, funcName) && Begin(funcName, out var call))
                Run(call, args);
            return null;
        }
        catch (Exception e)
        {
            return e;
        }
    }

    /// <summary>Calls a function and returns its first result; the type's default when the function is missing or fails.</summary>
    public R1? CallFunR1<R1>(string funcName, params ReadOnlySpan<string?> args)
    {
        try
        {
            if (!Begin(funcName, out var call))
                return default;
            foreach (string? arg in args)
                call.Add(arg);
            return call.Run<R1>();
        }
        catch (Exception e)
        {
            LogFailure(e);
            return default;
        }
    }

    /// <summary>
    /// Calls a function and returns all results; null when there are none or the function is missing. Failures reach the caller.
    /// </summary>
    public object?[]? CallFunction(string funcName, params object?[]? args)
    {
        using var function = GetFunction(funcName);
        return function?.Call(args ?? []);
    }

    /// <summary>Returns a function by its dotted name, or null when it is missing. The caller releases the function.</summary>
    public LuaFunctionRef? GetFunction(string funcName)
    {
        var function = lua?.Function(funcName);
        if (function == null)
            LogMiss(funcName);
        return function;
    }

    /// <summary>Any global value by its dotted name; the caller releases a table or function.</summary>
    public object? GetObject(string name) => lua?.Value(name);

    /// <summary>Calls a function with up to 9 arguments; failures reach the caller.</summary>
    public void CallLuaFun(LuaFunctionRef? fun, object?[]? args)
    {
        if (fun == null || HasTooMany(args, MostArguments, "a function") || !fun.Begin(out var call))
            return;
        Run(call, args);
    }

    /// <summary>A method call: the table goes first, then up to 8 arguments.</summary>
    public void CallLuaFunSelf(LuaFunctionRef? fun, LuaTableRef self, object?[]? args)
    {
        if (fun == null || HasTooMany(args, MostArguments - 1, "a method") || !fun.Begin(out var call))
            return;
        call.Add(self);
        Run(call, args);
    }

    /// <summary>Calls a script's listener; its failure is logged, so that the caller's next steps still run.</summary>
    public static void CallGuarded<A>(LuaFunctionRef? fun, A argument)
    {
        try
        {
            fun?.Invoke(argument);
        }
        catch (Exception e)
        {
            LogFailure(e);
        }
    }

    public void LuaGC() => lua?.Collect();

    /// <summary>Does nothing: a hook for objects that script-bound behaviours release.</summary>
    public void removeObjPool(object? o) { }

    /// <summary>Ends the scripts and every handle to them. The component stays; a new start attaches another one.</summary>
    public void Close()
    {
        if (lua == null)
            return;
        EngineObject.Destroy(loop);
        if (lua.IsBusy)
        {
            leaving = lua;
            MainThread.Post(EndLeaving);
        }
        else
            lua.Dispose();
        loop = null;
        lua = null;
        loader = null;
        if (Instance == this)
            Instance = null;
    }

    /// <summary>Lets a remote debugger attach, when its scripts lie in the writable root.</summary>
    public void OpenZbsDebugger(string ip = "localhost")
    {
        if (!Directory.Exists(LuaConst.zbsDir))
        {
            Log.Warning("ZeroBraneStudio not install or LuaConst.zbsDir not right");
            return;
        }
        if (!LuaConst.openLuaSocket)
            OfferSockets();
        using var package = (LuaTableRef)GetObject("package")!;
        package.Set("path", package.Get<string>("path") + ";" + LuaConst.zbsDir + "?.lua");
        using var globals = (LuaTableRef)GetObject("_G")!;
        globals.Set("DebugServerIp", ip);
    }

    protected override void OnCreated()
    {
        EndLeaving();
        Instance = this;
        LuaConst.openLuaSocket = false;
        loader = new LuaLoader();
        lua = new LuaHost
        {
            ReadModule = loader.ReadFile,
            DiscardModule = loader.DiscardStored,
            NameModule = LuaConst.openLuaDebugger ? loader.FindFile : null,
            Failed = LogFailure,
            FindClass = name => ComponentRegistry.Find(name)?.Type,
        };
        LuaHost.Dying = LogLastWords;
        OpenModules();
        EngineBindings.RegisterAll(lua);
        ClientBindings.RegisterAll(lua);
        lua.RegisterTableReader(ToJson);
        // the library's own function would end the process on the spot, without saving anything
        lua.Run("os.exit = function() LuaUtil.QuitGame() end");
        loop = GameObject.AddComponent<LuaLooper>();
        loop.lua = lua;
    }

    protected override void OnDestroyed() => Close();

    void OpenModules()
    {
        ProtobufModule.Open(lua!, "pb");
        lua!.OfferModule("protobuf_c", "pb");
        lua.OpenNative("lpeg", "liblua5.1-lpeg.so.2", "luaopen_lpeg");
        lua.OpenNative("cjson", "liblua5.1-cjson.so.0", "luaopen_cjson");
        lua.OpenNative("cjson.safe", "liblua5.1-cjson.so.0", "luaopen_cjson_safe");
        lua.Require("bit");
        lua.OpenNative("socket.core", "liblua5.1-socket.so.2", "luaopen_socket_core");
        SqliteModule.Open(lua, "lsqlite3");
        OfferSockets();
    }

    /// <summary>Converts a script's table of settings to JSON.</summary>
    JsonObject? ToJson(LuaTableRef table)
    {
        using var encode = lua!.Function("package.loaded.cjson.encode")!;
        return CustomConfig.Decode((string)encode.Call(table)![0]!);
    }

    void OfferSockets()
    {
        LuaConst.openLuaSocket = true;
        lua!.OpenNative("socket.core", "liblua5.1-socket.so.2", "luaopen_socket_core", atOnce: false);
        lua.OpenNative("mime.core", "liblua5.1-mime.so.2", "luaopen_mime_core", atOnce: false);
    }

    bool Begin(string funcName, out LuaCall call)
    {
        call = default;
        if (lua != null && lua.Begin(funcName, out call))
            return true;
        LogMiss(funcName);
        return false;
    }

    static bool HasTooMany(object?[]? args, int most, string callee)
    {
        if (args == null || args.Length <= most)
            return false;
        LoggerHelper.Error($"call method error:{callee} was not called: {args.Length} arguments, at most {most} are allowed", true);
        return true;
    }

    static void Run(LuaCall call, object?[]? args)
    {
        foreach (object? arg in args ?? [])
            call.Add(arg);
        call.Run();
    }

    static void EndLeaving()
    {
        leaving?.Dispose();
        leaving = null;
    }

    void LogMiss(string funcName)
    {
        if (logMisses)
            Log.Warning($"Lua function {funcName} not exists" + (lua?.LookupFault is { } fault ? ": " + fault : ""));
    }

    internal static void LogFailure(Exception e) => LoggerHelper.Error("call method error:" + e, true);

    static void LogLastWords(string text)
    {
        LoggerHelper.Error(text, true);
        LogWriter.Flush();
    }
}
