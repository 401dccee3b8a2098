using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using static Scripting.Lua;

namespace Scripting;

/// <summary>Calls in both directions. Failures of one side arrive on the other one as its own kind of failure.</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>Runs source text and returns all results; null when there are none.</summary>
    public object?[]? Run(string code, string name = "=host")
    {
        nint L = running;
        int top = lua_gettop(L);
        try
        {
            Load(L, Encoding.UTF8.GetBytes(code), name);
            return CallAll(L, top + 1, []);
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    /// <summary>
    /// Describes the call of a script that the host is working on: the member, its arguments that are nil, and the script's stack trace.
    /// Empty when no script runs. Main thread only.
    /// </summary>
    public static string DescribeCall() => Current is { IsBusy: true } host ? host.DescribeRunning() : "";

    // Apart from the question whether a script runs: the JIT compiler loads the script library for a method that calls it. Where the library
    // is missing, the log asks too, and must still be able to say so.
    [MethodImpl(MethodImplOptions.NoInlining)]
    string DescribeRunning()
    {
        nint L = running;
        luaL_traceback(L, L, null, ScriptLevel);
        string trace = Text(L, -1);
        lua_settop(L, -2);
        var called = names[(int)lua_tonumber(L, Up1)];
        return $"in {called.Name}{NilArguments(L, called)}\n{trace}\n";
    }

    // The deepest nesting of calls between host and scripts: each takes native stack, which the script library does not check.
    const int Deepest = 160;
    int depth;

    // Set once a call was refused, until the outermost one has ended: each level may have more to call, which would go as deep again, and
    // the number of calls would double from level to level.
    bool unwinding;

    nint[] functions = new nint[4096];
    HostFunction[] names = new HostFunction[4096];
    int functionCount = 1;
    Exception? lastFailure;
    string? lastText;

    /// <param name="Required">How many arguments the function needs, besides the object.</param>
    readonly record struct HostFunction(string Name, bool OfObject, int Required);

    // Above a host function stands its wrapper in the prelude, and above that the script.
    const int ScriptLevel = 2;

    /// <summary>The only entry point for calls from scripts. The index of the function to run is the closure's upvalue.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Entry(nint L)
    {
        var host = Current!;
        nint before = host.running;
        host.running = L;
        try
        {
            return ((delegate* <nint, int>)host.functions[(int)lua_tonumber(L, Up1)])(L);
        }
        catch (Exception e)
        {
            return host.Fail(L, e);
        }
        finally
        {
            host.running = before;
        }
    }

    /// <summary>Returns the error mark and the error text to the script, whose wrapper raises the error.</summary>
    int Fail(nint L, Exception e)
    {
        var called = names[(int)lua_tonumber(L, Up1)];
        string text = e switch
        {
            LuaArgumentException a => $"{called.Name}: {a.Describe(called.OfObject ? 1 : 0)}",
            NullReferenceException or ArgumentNullException when NilArguments(L, called) is { Length: > 0 } nils =>
                $"{called.Name}{nils} ({e.Message})",
            _ => e.Message,
        };
        lua_settop(L, 0);
        lua_rawgeti(L, Registry, failed);
        if (e is not LuaException) // a script error names its file and line already
        {
            luaL_where(L, ScriptLevel);
            text = Text(L, -1) + text;
            lua_settop(L, 1);
        }
        lastFailure = e;
        lastText = text;
        PushText(L, text);
        return 2;
    }

    /// <summary>
    /// Names the arguments of a call that are nil or missing, as ": argument 2 is nil"; empty when there are none. Many members take nil, so
    /// this is asked only when a call has failed.
    /// </summary>
    string NilArguments(nint L, HostFunction called)
    {
        int objects = called.OfObject ? 1 : 0;
        int count = Math.Max(lua_gettop(L) - objects, called.Required);
        var nils = Enumerable.Range(1, count).Where(i => lua_type(L, i + objects) <= TNil).ToList();
        return string.Concat(nils.Select((i, k) => $"{(k == 0 ? ":" : ",")} argument {i} is nil"));
    }

    /// <summary>Pushes a host function without its wrapper: the function returns failures instead of raising them.</summary>
    void PushFunction(nint L, delegate* <nint, int> function, string name, bool ofObject = false, int required = 0)
    {
        if (functionCount == functions.Length)
        {
            Array.Resize(ref functions, functionCount * 2);
            Array.Resize(ref names, functionCount * 2);
        }
        functions[functionCount] = (nint)function;
        names[functionCount] = new(name, ofObject, required);
        lua_pushnumber(L, functionCount++);
        lua_pushcclosure(L, &Entry, 1);
    }

    /// <summary>Starts a call: pushes the error handler. The function and its arguments follow, then <see cref="Call"/>.</summary>
    internal void Begin(nint L)
    {
        unwinding |= depth >= Deepest;
        if (unwinding)
            throw new InvalidOperationException("calls between scripts and host are nested too deep");
        lua_rawgeti(L, Registry, handler);
    }

    internal void BeginHelper(nint L, string helper)
    {
        Begin(L);
        lua_rawgeti(L, Registry, helpers[helper]);
    }

    /// <summary>
    /// Runs the call that was started. Leaves the results on the stack, or throws with the stack as it was before <see cref="Begin"/>.
    /// </summary>
    internal void Call(nint L, int arguments, int results)
    {
        int at = lua_gettop(L) - arguments - 1;
        depth++;
        int result = lua_pcall(L, arguments, results, at);
        depth--;
        unwinding &= depth > 0;
        if (result != 0)
            Throw(L, at);
        lua_remove(L, at);
    }

    [DoesNotReturn]
    void Throw(nint L, int at)
    {
        string text = ErrorText(L);
        lua_settop(L, at - 1);
        var inner = lastText != null && LuaException.MessageOf(text).EndsWith(lastText, StringComparison.Ordinal) ? lastFailure : null;
        lastFailure = null;
        lastText = null;
        throw new LuaException(text, inner);
    }

    /// <summary>Returns the text of the error value on top of the stack.</summary>
    static string ErrorText(nint L) => lua_type(L, -1) == TString ? Text(L, -1) : "(error value without text)";

    /// <summary>
    /// Calls a function with any number of arguments and returns all results. A script helper unpacks the arguments, so that the small
    /// native stack always suffices.
    /// </summary>
    internal object?[]? CallAll(nint L, int function, object?[] arguments)
    {
        int top = lua_gettop(L);
        try
        {
            BeginHelper(L, "pack");
            lua_pushvalue(L, function);
            PushArray(L, arguments);
            lua_pushnumber(L, arguments.Length);
            Call(L, 3, 2);
            var results = new object?[(int)lua_tonumber(L, -2)];
            for (int i = 0; i < results.Length; i++)
            {
                lua_rawgeti(L, -1, i + 1);
                results[i] = ToObject(L, lua_gettop(L));
                lua_settop(L, -2);
            }
            return results.Length == 0 ? null : results;
        }
        finally
        {
            lua_settop(L, top);
        }
    }
}
