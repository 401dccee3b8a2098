using static Scripting.Lua;

namespace Scripting;

/// <summary>A call that is being put together: nothing else may use scripts between its start and its end.</summary>
public ref struct LuaCall
{
    readonly LuaHost host;
    readonly nint L;
    int count;

    internal LuaCall(LuaHost host, nint L, int count = 0)
    {
        this.host = host;
        this.L = L;
        this.count = count;
    }

    public void Add<T>(T argument)
    {
        Arg.Push(L, argument);
        count++;
    }

    public readonly void Run() => host.Call(L, count, 0);

    /// <summary>Runs the call and converts its first result.</summary>
    public readonly T Run<T>()
    {
        host.Call(L, count, 1);
        int at = lua_gettop(L);
        try
        {
            return Arg.To<T>(L, at);
        }
        catch (LuaArgumentException e)
        {
            throw new InvalidCastException("script result: " + e.Fault);
        }
        finally
        {
            lua_settop(L, at - 1);
        }
    }
}
