using static Scripting.Lua;

namespace Scripting;

/// <summary>
/// A script value that the host holds on to. Two handles are equal when they hold the same value. Each has a slot of its own in the script
/// registry, so that releasing one never harms another. A handle that is never released is freed by the collector.
/// </summary>
public abstract class LuaRef : IDisposable, IEquatable<LuaRef>
{
    internal readonly LuaHost Host;
    readonly nint address;
    int slot;

    private protected LuaRef(LuaHost host, nint L, int i)
    {
        Host = host;
        address = lua_topointer(L, i);
        lua_pushvalue(L, i);
        slot = luaL_ref(L, Registry);
        host.HandleCount++;
    }

    ~LuaRef()
    {
        if (slot != 0)
            Host.Release(slot);
    }

    /// <summary>False after the handle's release, and after the end of the script host.</summary>
    public bool IsSet => slot != 0 && !Host.Closed;

    /// <summary>Releases the handle; later calls do nothing.</summary>
    public void Dispose()
    {
        if (IsSet)
            Host.Free(slot);
        slot = 0;
        GC.SuppressFinalize(this);
    }

    public bool Equals(LuaRef? other) =>
        ReferenceEquals(this, other) || (other is not null && IsSet && other.IsSet && address == other.address);

    public override bool Equals(object? other) => Equals(other as LuaRef);

    public override int GetHashCode() => address.GetHashCode();

    internal void Push(nint L)
    {
        if (IsSet)
            lua_rawgeti(L, Registry, slot);
        else
            lua_pushnil(L);
    }
}
