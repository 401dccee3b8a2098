using static Scripting.Lua;

namespace Scripting;

/// <summary>A script table held by the host. Two handles are equal when the script table is the same.</summary>
public sealed class LuaTableRef : LuaRef
{
    internal LuaTableRef(LuaHost host, nint L, int i)
        : base(host, L, i) { }

    /// <summary>
    /// Returns the value of a key; null when the key is missing or the handle is released. Tables and functions are handles of their own.
    /// </summary>
    public object? Get(object key) => Get<object?>(key);

    /// <summary>Returns the value of a key as this type; the type's default when the key is missing.</summary>
    public T? Get<T>(object key) => Read(key, static (L, i, _) => Arg.Or<T?>(L, i, default), null);

    /// <summary>Returns the value of a key as this type, boxed, with the rules for arguments; null when the key is missing.</summary>
    public object? Get(object key, Type type) =>
        Read(key, static (L, i, type) => lua_type(L, i) <= TNil ? null : LuaHost.Current!.ToType(L, i, type!), type);

    T? Read<T>(object key, Func<nint, int, Type?, T?> convert, Type? type)
    {
        if (!IsSet)
            return default;
        nint L = Host.running;
        int top = lua_gettop(L);
        try
        {
            PushValue(L, key);
            return convert(L, lua_gettop(L), type);
        }
        catch (LuaArgumentException e)
        {
            throw new InvalidCastException($"field '{key}': {e.Fault}");
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    public void Set(object key, object? value)
    {
        if (!IsSet)
            return;
        nint L = Host.running;
        int top = lua_gettop(L);
        try
        {
            Host.BeginHelper(L, "set");
            Push(L);
            Host.Push(L, key);
            Host.Push(L, value);
            Host.Call(L, 3, 0);
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    /// <summary>Makes an empty table under a key. The caller owns the handle.</summary>
    public LuaTableRef? NewTable(object key)
    {
        if (!IsSet)
            return null;
        var table = Host.NewTable();
        Set(key, table);
        return table;
    }

    /// <summary>How many elements the array part has.</summary>
    public int Length
    {
        get
        {
            if (!IsSet)
                return 0;
            nint L = Host.running;
            Push(L);
            int length = Lua.Length(L, -1);
            lua_settop(L, -2);
            return length;
        }
    }

    /// <summary>Returns the elements of the table's array part.</summary>
    public object?[] ToArray()
    {
        var array = new object?[Length];
        for (int i = 0; i < array.Length; i++)
            array[i] = Get(i + 1);
        return array;
    }

    /// <summary>Returns all keys with their values, as they are now.</summary>
    public List<(object Key, object? Value)> Pairs()
    {
        if (!IsSet)
            return [];
        nint L = Host.running;
        int top = lua_gettop(L);
        try
        {
            Host.BeginHelper(L, "pairs");
            Push(L);
            Host.Call(L, 1, 2);
            var pairs = new List<(object, object?)>();
            for (int i = 1; i <= Lua.Length(L, top + 1); i++)
            {
                lua_rawgeti(L, top + 1, i);
                lua_rawgeti(L, top + 2, i);
                pairs.Add((Host.ToObject(L, top + 3)!, Host.ToObject(L, top + 4)));
                lua_settop(L, top + 2);
            }
            return pairs;
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    /// <summary>Calls a function of the table with the table as first argument; returns null when the function is missing.</summary>
    public object?[]? Call(string function, params object?[] args)
    {
        using var f = Get(function) as LuaFunctionRef;
        return f?.Call([this, .. args]);
    }

    /// <summary>
    /// Starts a call of one of the table's functions without allocation, with the table as first argument; returns false when the function
    /// is missing. The field is read anew each time.
    /// </summary>
    public bool Begin(string function, out LuaCall call)
    {
        call = default;
        if (!IsSet)
            return false;
        nint L = Host.running;
        int top = lua_gettop(L);
        Host.Begin(L);
        PushValue(L, function, "find"); // pushes the table, then the function
        lua_insert(L, top + 2);
        lua_settop(L, top + 3);
        if (lua_type(L, top + 2) != TFunction)
        {
            lua_settop(L, top);
            return false;
        }
        call = new(Host, L, 1);
        return true;
    }

    /// <summary>Returns a second handle to the same table, to be released separately; null when this handle is released.</summary>
    public LuaTableRef? Copy()
    {
        if (!IsSet)
            return null;
        nint L = Host.running;
        Push(L);
        var copy = new LuaTableRef(Host, L, lua_gettop(L));
        lua_settop(L, -2);
        return copy;
    }

    /// <summary>Leaves the value of a key on the stack. A plain field needs no protected call.</summary>
    void PushValue(nint L, object key, string helper = "get")
    {
        Push(L);
        if (key is string name)
            Host.PushKey(L, name);
        else
            Host.Push(L, key);
        lua_rawget(L, -2);
        if (lua_type(L, -1) != TNil || lua_getmetatable(L, -2) == 0)
            return;
        Host.BeginHelper(L, helper);
        Push(L);
        Host.Push(L, key);
        Host.Call(L, 2, 1);
    }
}
