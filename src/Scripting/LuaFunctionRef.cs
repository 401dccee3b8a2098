using static Scripting.Lua;

namespace Scripting;

/// <summary>A script function held by the host. Two handles are equal when the script function is the same.</summary>
public sealed class LuaFunctionRef : LuaRef
{
    internal LuaFunctionRef(LuaHost host, nint L, int i)
        : base(host, L, i) { }

    /// <summary>
    /// Calls the function; script errors reach the caller. Returns all results; null when there are none or the handle is released.
    /// </summary>
    public object?[]? Call(params object?[] args)
    {
        if (!IsSet)
            return null;
        nint L = Host.running;
        int top = lua_gettop(L);
        Push(L);
        try
        {
            return Host.CallAll(L, top + 1, args);
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    /// <summary>
    /// Starts a call without allocation; returns false when the handle is released. Add the arguments, then run the call.
    /// </summary>
    public bool Begin(out LuaCall call)
    {
        call = default;
        if (!IsSet)
            return false;
        nint L = Host.running;
        Host.Begin(L);
        Push(L);
        call = new(Host, L);
        return true;
    }

    public void Invoke()
    {
        if (Begin(out var call))
            call.Run();
    }

    public void Invoke<A>(A a)
    {
        if (!Begin(out var call))
            return;
        call.Add(a);
        call.Run();
    }

    public void Invoke<A, B>(A a, B b)
    {
        if (!Begin(out var call))
            return;
        call.Add(a);
        call.Add(b);
        call.Run();
    }

    public void Invoke<A, B, C>(A a, B b, C c)
    {
        if (!Begin(out var call))
            return;
        call.Add(a);
        call.Add(b);
        call.Add(c);
        call.Run();
    }
}
