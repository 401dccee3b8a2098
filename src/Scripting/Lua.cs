using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

[assembly: DisableRuntimeMarshalling]

namespace Scripting;

/// <summary>
/// The C functions of the script library, for the binding and for native modules that the host writes.
/// Functions that can raise a script error are missing on purpose: an error must never jump across managed frames.
/// Calls marked SuppressGCTransition allocate no script memory and run no metamethod or finalizer.
/// </summary>
public static unsafe partial class Lua
{
    const string D = "luajit";
    public const int Registry = -10000;
    public const int Globals = -10002;
    public const int Up1 = -10003;
    public const int TNone = -1;
    public const int TNil = 0;
    public const int TBool = 1;
    public const int TLight = 2;
    public const int TNumber = 3;
    public const int TString = 4;
    public const int TTable = 5;
    public const int TFunction = 6;
    public const int TUserdata = 7;
    public const int TThread = 8;
    public const int TCdata = 10;

    [DllImport(D)]
    internal static extern nint luaL_newstate();

    [DllImport(D)]
    internal static extern void luaL_openlibs(nint L);

    [DllImport(D)]
    internal static extern void lua_close(nint L);

    [DllImport(D)]
    internal static extern int luaL_loadbuffer(nint L, byte* s, nuint n, byte* name);

    [DllImport(D)]
    internal static extern int lua_pcall(nint L, int args, int results, int handler);

    [DllImport(D)]
    internal static extern int lua_gc(nint L, int what, int data);

    [DllImport(D)]
    internal static extern void luaL_where(nint L, int level);

    [DllImport(D)]
    internal static extern void luaL_traceback(nint L, nint of, byte* message, int level);

    [DllImport(D)]
    internal static extern void lua_atpanic(nint L, delegate* unmanaged[Cdecl]<nint, int> f);

    [DllImport(D)]
    internal static extern int luaL_ref(nint L, int t);

    [DllImport(D)]
    internal static extern void luaL_unref(nint L, int t, int r);

    [DllImport(D)]
    internal static extern void* lua_newuserdata(nint L, nuint n);

    [DllImport(D)]
    internal static extern void lua_pushcclosure(nint L, delegate* unmanaged[Cdecl]<nint, int> f, int n);

    [DllImport(D)]
    public static extern void lua_pushlstring(nint L, byte* s, nuint n);

    [DllImport(D)]
    public static extern void lua_createtable(nint L, int array, int fields);

    [DllImport(D)]
    public static extern void lua_rawset(nint L, int t);

    [DllImport(D)]
    public static extern void lua_rawseti(nint L, int t, int n);

    [DllImport(D), SuppressGCTransition]
    public static extern int lua_setmetatable(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    internal static extern int lua_getmetatable(nint L, int i);

    /// <summary>Pops a table and ties it to a userdata, which keeps it alive from then on.</summary>
    [DllImport(D), SuppressGCTransition]
    internal static extern int lua_setfenv(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    internal static extern void lua_getfenv(nint L, int i);

    /// <summary>Makes room for so many more values; 0 when there cannot be so many. Without it a function may push 20.</summary>
    [DllImport(D)]
    public static extern int lua_checkstack(nint L, int more);

    [DllImport(D), SuppressGCTransition]
    public static extern int lua_gettop(nint L);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_settop(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_remove(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_insert(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_pushvalue(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern int lua_type(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern double lua_tonumber(nint L, int i);

    /// <summary>Returns whether a value is a number or a text that reads as one.</summary>
    [DllImport(D), SuppressGCTransition]
    internal static extern int lua_isnumber(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern int lua_toboolean(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    internal static extern void* lua_touserdata(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern nint lua_topointer(nint L, int i);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_pushnumber(nint L, double n);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_pushboolean(nint L, int b);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_pushnil(nint L);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_rawget(nint L, int t);

    [DllImport(D), SuppressGCTransition]
    public static extern void lua_rawgeti(nint L, int t, int n);

    // never call the next two functions on a number: they would convert it to a string, which allocates
    [DllImport(D, EntryPoint = "lua_tolstring"), SuppressGCTransition]
    static extern byte* lua_tolstring_ofstring(nint L, int i, nuint* n);

    [DllImport(D, EntryPoint = "lua_objlen"), SuppressGCTransition]
    internal static extern nuint lua_objlen_ofobject(nint L, int i);

    public static void PushText(nint L, ReadOnlySpan<char> text)
    {
        int most = text.Length * 3;
        byte[]? rented = most > 512 ? System.Buffers.ArrayPool<byte>.Shared.Rent(most) : null;
        Span<byte> bytes = rented ?? stackalloc byte[512];
        PushBytes(L, bytes[..Encoding.UTF8.GetBytes(text, bytes)]);
        if (rented != null)
            System.Buffers.ArrayPool<byte>.Shared.Return(rented);
    }

    public static void PushBytes(nint L, ReadOnlySpan<byte> bytes)
    {
        fixed (byte* p = bytes)
            lua_pushlstring(L, p, (nuint)bytes.Length);
    }

    /// <summary>Returns the bytes of a script string, valid while the string stays on the stack. Only for values of type string.</summary>
    public static ReadOnlySpan<byte> Bytes(nint L, int i)
    {
        nuint n;
        byte* p = lua_tolstring_ofstring(L, i, &n);
        return new(p, (int)n);
    }

    public static string Text(nint L, int i) => Encoding.UTF8.GetString(Bytes(L, i));

    /// <summary>The length of a script table's array part.</summary>
    public static int Length(nint L, int table) => (int)lua_objlen_ofobject(L, table);
}
