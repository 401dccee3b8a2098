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

    // The deepest nesting of calls between host and scripts: each takes native stack, which the script library does not check.
    const int Deepest = 160;
    int depth;

    // Set once a call was refused, until the outermost one has ended: each level may have more to call, which would go as deep again, and
    // the number of calls would double from level to level.
    bool unwinding;

    nint[] functions = new nint[4096];
    (string name, bool ofObject)[] names = new (string, bool)[4096];
    int functionCount = 1;
    Exception? lastFailure;
    string? lastText;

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
        var (name, ofObject) = names[(int)lua_tonumber(L, Up1)];
        string text = e is LuaArgumentException a ? $"{name}: {a.Describe(ofObject ? 1 : 0)}" : e.Message;
        lua_settop(L, 0);
        lua_rawgeti(L, Registry, failed);
        if (e is not LuaException) // a script error names its file and line already
        {
            luaL_where(L, 2);
            text = Text(L, -1) + text;
            lua_settop(L, 1);
        }
        lastFailure = e;
        lastText = text;
        PushText(L, text);
        return 2;
    }

    /// <summary>Pushes a host function without its wrapper: the function returns failures instead of raising them.</summary>
    void PushFunction(nint L, delegate* <nint, int> function, string name, bool ofObject = false)
    {
        if (functionCount == functions.Length)
        {
            Array.Resize(ref functions, functionCount * 2);
            Array.Resize(ref names, functionCount * 2);
        }
        functions[functionCount] = (nint)function;
        names[functionCount] = (name, ofObject);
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
