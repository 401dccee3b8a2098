using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using static Scripting.Lua;

namespace Scripting;

/// <summary>Script values by name, and script functions as host delegates.</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>
    /// Returns a function by its dotted name, or null: the table before the last dot is looked up normally, the function must be the
    /// table's own. The caller releases the handle.
    /// </summary>
    public LuaFunctionRef? Function(string name) => Find(name, true) as LuaFunctionRef;

    /// <summary>Returns any value by its dotted name; the caller releases handles.</summary>
    public object? Value(string name) => Find(name, false);

    /// <summary>Why the latest look-up by name found nothing, when scripts made it an error; otherwise null.</summary>
    public string? LookupFault { get; private set; }

    public LuaTableRef NewTable()
    {
        nint L = running;
        lua_createtable(L, 0, 0);
        var table = new LuaTableRef(this, L, lua_gettop(L));
        lua_settop(L, -2);
        return table;
    }

    /// <summary>Starts a call by dotted name without allocation; returns false when there is no such function.</summary>
    public bool Begin(string name, out LuaCall call)
    {
        call = default;
        nint L = running;
        int top = lua_gettop(L);
        Begin(L);
        PushByName(L, name, true);
        lua_insert(L, top + 2);
        lua_settop(L, top + 2);
        if (lua_type(L, -1) == TFunction)
        {
            call = new(this, L);
            return true;
        }
        lua_settop(L, top);
        return false;
    }

    /// <summary>How many script values the host holds.</summary>
    public int HandleCount { get; internal set; }

    const int MostKeys = 16384;
    readonly ConcurrentQueue<int> released = new();
    readonly Dictionary<string, int> keys = [];
    readonly Dictionary<string, string[]> paths = [];
    readonly Dictionary<(nint, Type), WeakReference<Delegate>> delegates = [];
    readonly ConditionalWeakTable<Delegate, LuaFunctionRef> scriptOf = [];
    int delegateLimit = 256;

    /// <summary>Queues a registry slot to be freed by <see cref="Drain"/>. Safe on any thread, since finalizers call it.</summary>
    internal void Release(int slot) => released.Enqueue(slot);

    internal void Free(int slot)
    {
        luaL_unref(main, Registry, slot);
        HandleCount--;
    }

    /// <summary>
    /// Returns the registry slot of a string that is often used as a key: <c>lua_rawgeti(L, Registry, slot)</c> is the quickest way to push
    /// it.
    /// </summary>
    public int KeySlot(string key)
    {
        if (keys.TryGetValue(key, out int slot))
            return slot;
        PushText(running, key);
        return keys[key] = luaL_ref(running, Registry);
    }

    /// <summary>
    /// Pushes a string as a key. The cache of keys is limited: names that scripts make up as they run must not fill the registry.
    /// </summary>
    internal void PushKey(nint L, string key)
    {
        if (keys.Count < MostKeys || keys.ContainsKey(key))
            lua_rawgeti(L, Registry, KeySlot(key));
        else
            PushText(L, key);
    }

    object? Find(string name, bool own)
    {
        if (Closed)
            return null;
        nint L = running;
        int top = lua_gettop(L);
        try
        {
            PushByName(L, name, own);
            return own && lua_type(L, -1) != TFunction ? null : ToObject(L, lua_gettop(L));
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    /// <summary>Leaves the value of a dotted name on top of the stack, above the tables that lead to it.</summary>
    void PushByName(nint L, string name, bool own)
    {
        if (!paths.TryGetValue(name, out var path))
        {
            path = name.Split('.');
            if (paths.Count < MostKeys)
                paths[name] = path;
        }
        LookupFault = null;
        lua_pushvalue(L, Globals);
        for (int i = 0; i < path.Length; i++)
        {
            int table = lua_gettop(L);
            if (lua_type(L, table) == TTable)
            {
                PushKey(L, path[i]);
                lua_rawget(L, table);
                if (lua_type(L, -1) != TNil || (own && i == path.Length - 1))
                    continue;
                lua_settop(L, table);
            }
            if (lua_type(L, table) == TNil)
                return;
            BeginHelper(L, "find");
            lua_pushvalue(L, table);
            PushText(L, path[i]);
            Call(L, 2, 2);
            if (lua_type(L, -1) == TString)
                LookupFault = Text(L, -1);
            lua_settop(L, -2);
        }
    }

    /// <summary>
    /// Converts a script function to a delegate. The same function gives an equal delegate while one is in use: else nobody could remove a
    /// listener or a timer. A living delegate keeps its function alive, so the function's address is a safe key.
    /// </summary>
    internal T? ToDelegate<T>(nint L, int i, Func<LuaFunctionRef, T> make)
        where T : Delegate
    {
        if (lua_type(L, i) <= TNil)
            return null;
        if (lua_type(L, i) != TFunction)
            return (T?)ToReference(L, i, typeof(T));
        var key = (lua_topointer(L, i), typeof(T));
        if (delegates.TryGetValue(key, out var known) && known.TryGetTarget(out var living))
            return (T)living;
        var function = new LuaFunctionRef(this, L, i);
        T made = make(function);
        delegates[key] = new(made);
        scriptOf.Add(made, function);
        if (delegates.Count > delegateLimit)
            DropDeadDelegates();
        return made;
    }

    void DropDeadDelegates()
    {
        foreach (var (key, reference) in delegates)
            if (!reference.TryGetTarget(out _))
                delegates.Remove(key);
        delegateLimit = delegates.Count * 2 + 256;
    }
}
