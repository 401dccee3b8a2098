using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using static Scripting.Lua;

namespace Scripting;

/// <summary>
/// Host objects in scripts: one userdata each, as long as scripts hold it. The userdata carries a slot number; the slot holds the object.
/// </summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>
    /// Cuts a destroyed object off from scripts; the engine calls this. Scripts may still hold the value, but no longer the object; this
    /// also breaks reference cycles through both heaps, which neither collector could free.
    /// </summary>
    public static void Forget(HostObject o)
    {
        if (o.LuaSlot > 0 && Current is { } host)
            host.slots[o.LuaSlot] = new Gone(o.GetType().Name);
        o.LuaSlot = -1;
    }

    /// <summary>Gives scripts that hold the old object the new one in its place, where that is still unknown to them.</summary>
    public static void Replace(HostObject old, HostObject by)
    {
        if (old.LuaSlot <= 0 || by.LuaSlot != 0 || Current is not { } host)
            return;
        nint L = host.running;
        if (!host.PushKnown(L, old.LuaSlot))
            return;
        lua_rawgeti(L, Registry, host.MetaOf(L, by.GetType()));
        lua_setmetatable(L, -2);
        lua_settop(L, -2);
        host.slots[old.LuaSlot] = by;
        (by.LuaSlot, old.LuaSlot) = (old.LuaSlot, -1);
    }

    /// <summary>
    /// Attaches a script value to a host object: the value lives as long as scripts hold the object. If the object held a handle instead, a
    /// function that uses the object would keep both alive for ever, since each collector sees only its half of the circle.
    /// </summary>
    public void Attach(object to, LuaRef? value)
    {
        nint L = running;
        int top = lua_gettop(L);
        PushHostObject(L, to);
        lua_createtable(L, 0, 1);
        PushKey(L, AttachedValue);
        Push(L, value);
        lua_rawset(L, -3);
        lua_setfenv(L, -2);
        lua_settop(L, top);
    }

    /// <summary>Returns the value that is attached to a host object, or null; the caller releases the handle.</summary>
    public object? Attached(object to)
    {
        nint L = running;
        int top = lua_gettop(L);
        PushHostObject(L, to);
        lua_getfenv(L, -1);
        object? value = null;
        if (lua_type(L, -1) == TTable) // a destroyed object has none
        {
            PushKey(L, AttachedValue);
            lua_rawget(L, -2);
            value = ToObject(L, lua_gettop(L));
        }
        lua_settop(L, top);
        return value;
    }

    /// <summary>How many host objects scripts hold.</summary>
    public int ObjectCount => slotCount - 1 - freeCount;

    /// <summary>Stands in the slot of a destroyed object.</summary>
    internal sealed record Gone(string Name);

    const int Magic = 0x4b51_0b1e;

    /// <summary>The key of an attached value. An object without one shares the table of the global variables.</summary>
    const string AttachedValue = "(attached to a host object)";

    object?[] slots = new object?[1024];
    int[] free = new int[1024];
    int freeCount;
    int slotCount = 1;
    readonly Dictionary<object, int> slotOf = new(ReferenceEqualityComparer.Instance);
    readonly int userdata; // slot -> userdata, weak

    void PushHostObject(nint L, object o)
    {
        if (o is HostObject known)
        {
            if (known.LuaSlot < 0)
                lua_pushnil(L);
            else if (known.LuaSlot == 0 || !PushKnown(L, known.LuaSlot))
                known.LuaSlot = NewUserdata(L, o);
            return;
        }
        if (!slotOf.TryGetValue(o, out int slot) || !PushKnown(L, slot))
            slotOf[o] = NewUserdata(L, o);
    }

    /// <summary>
    /// Pushes the userdata of a slot. Returns false when the userdata is collected but not finalized yet: then the object needs a new one,
    /// with a new slot.
    /// </summary>
    bool PushKnown(nint L, int slot)
    {
        lua_rawgeti(L, Registry, userdata);
        lua_rawgeti(L, -1, slot);
        lua_remove(L, -2);
        if (lua_type(L, -1) == TUserdata)
            return true;
        lua_settop(L, -2);
        return false;
    }

    int NewUserdata(nint L, object o)
    {
        int meta = MetaOf(L, o.GetType());
        int slot = freeCount > 0 ? free[--freeCount] : slotCount++;
        if (slot >= slots.Length)
        {
            Array.Resize(ref slots, slots.Length * 2);
            Array.Resize(ref free, slots.Length);
        }
        slots[slot] = o; // the slot is taken before the next line, which may run finalizers
        int* p = (int*)lua_newuserdata(L, 8);
        p[0] = Magic;
        p[1] = slot;
        lua_rawgeti(L, Registry, meta);
        lua_setmetatable(L, -2);
        lua_rawgeti(L, Registry, userdata);
        lua_pushvalue(L, -2);
        lua_rawseti(L, -2, slot);
        lua_settop(L, -2);
        if (o is IWeighty weighty)
            CollectAsAfter(weighty.Bytes);
        return slot;
    }

    /// <summary>
    /// Returns the object behind a script value; <see cref="Gone"/> when it was destroyed, null when the value is no host object.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal object? ObjectAt(nint L, int i)
    {
        if (lua_type(L, i) != TUserdata || lua_objlen_ofobject(L, i) != 8)
            return null;
        int* p = (int*)lua_touserdata(L, i);
        return p[0] == Magic ? slots[p[1]] : null;
    }

    /// <summary>Finalizer of userdata. It must never fail: the error would surface in any later allocation.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Finalize(nint L)
    {
        try
        {
            Current?.Release((int*)lua_touserdata(L, 1));
        }
        catch
        { /* nothing here may reach the collector */
        }
        return 0;
    }

    void Release(int* p)
    {
        int slot = p[1];
        if (slot == 0)
            return;
        p[1] = 0;
        object o = slots[slot]!;
        slots[slot] = null;
        free[freeCount++] = slot;
        // the object may have a newer userdata by now
        if (o is HostObject known)
        {
            if (known.LuaSlot == slot)
                known.LuaSlot = 0;
        }
        else if (slotOf.TryGetValue(o, out int now) && now == slot)
            slotOf.Remove(o);
    }
}
