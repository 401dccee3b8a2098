using System.Runtime.CompilerServices;
using static Scripting.Lua;

namespace Scripting;

/// <summary>
/// Conversions that generated code and native modules use. The type tests are decided when a method is compiled: numbers and
/// small structs cross without boxing.
/// </summary>
public static unsafe class Arg
{
    public static int Count(nint L) => lua_gettop(L);

    /// <summary>Returns the object whose member a script uses: the first argument.</summary>
    public static T Self<T>(nint L)
        where T : class => LuaHost.Current!.ObjectAt(L, 1) is T t ? t : throw NoSelf<T>(L);

    /// <summary>Pushes nil and returns true when the object whose member is used has been destroyed.</summary>
    public static bool PushNilForDestroyedSelf(nint L)
    {
        if (LuaHost.Current!.ObjectAt(L, 1) is not LuaHost.Gone)
            return false;
        lua_pushnil(L);
        return true;
    }

    /// <summary>Returns the boxed struct whose member a script uses; scripts share one copy of the struct.</summary>
    public static ref T Boxed<T>(nint L)
        where T : struct
    {
        object? o = LuaHost.Current!.ObjectAt(L, 1);
        if (o is T)
            return ref Unsafe.Unbox<T>(o);
        throw NoSelf<T>(L);
    }

    static InvalidOperationException NoSelf<T>(nint L) =>
        new(
            LuaHost.Current!.ObjectAt(L, 1) is LuaHost.Gone gone
                ? $"{gone.Name} is destroyed"
                : $"{typeof(T).Name} expected (call with ':')"
        );

    public static T To<T>(nint L, int i)
    {
        if (typeof(T) == typeof(float))
            return As<float, T>((float)Number(L, i));
        if (typeof(T) == typeof(double))
            return As<double, T>(Number(L, i));
        if (typeof(T) == typeof(bool))
            return As<bool, T>(lua_toboolean(L, i) != 0);
        if (typeof(T) == typeof(int))
            return As<int, T>((int)Bits(L, i));
        if (typeof(T) == typeof(uint))
            return As<uint, T>((uint)Bits(L, i));
        if (typeof(T) == typeof(long))
            return As<long, T>(LuaHost.Current!.ToLong(L, i));
        if (typeof(T) == typeof(ulong))
            return As<ulong, T>(LuaHost.Current!.ToULong(L, i));
        if (typeof(T) == typeof(short))
            return As<short, T>((short)Whole(L, i, short.MinValue, short.MaxValue));
        if (typeof(T) == typeof(ushort))
            return As<ushort, T>((ushort)Whole(L, i, ushort.MinValue, ushort.MaxValue));
        if (typeof(T) == typeof(byte))
            return As<byte, T>((byte)Whole(L, i, byte.MinValue, byte.MaxValue));
        if (typeof(T) == typeof(sbyte))
            return As<sbyte, T>((sbyte)Whole(L, i, sbyte.MinValue, sbyte.MaxValue));
        if (typeof(T) == typeof(nint))
            return As<nint, T>((nint)LuaHost.Current!.ToLong(L, i));
        if (typeof(T).IsEnum)
            return ToEnum<T>(L, i);
        if (typeof(T).IsValueType)
            return ToStruct<T>(L, i);
        if (typeof(T) != typeof(object) && LuaHost.Current!.ObjectAt(L, i) is T t)
            return t;
        return (T)LuaHost.Current!.ToReference(L, i, typeof(T))!;
    }

    /// <summary>Reads an optional argument; returns the fallback when the argument is nil or missing.</summary>
    public static T Or<T>(nint L, int i, T fallback) => lua_type(L, i) <= TNil ? fallback : To<T>(L, i);

    /// <summary>Reads all arguments from the index <paramref name="first"/> on.</summary>
    public static T[] Rest<T>(nint L, int first)
    {
        var rest = new T[Math.Max(0, lua_gettop(L) - first + 1)];
        for (int i = 0; i < rest.Length; i++)
            rest[i] = To<T>(L, first + i);
        return rest;
    }

    /// <summary>Reads a script function as a host delegate: the same function gives an equal delegate while one is in use.</summary>
    public static T? Function<T>(nint L, int i, Func<LuaFunctionRef, T> make)
        where T : Delegate => LuaHost.Current!.ToDelegate(L, i, make);

    public static void Push<T>(nint L, T v)
    {
        if (typeof(T) == typeof(float))
            lua_pushnumber(L, As<T, float>(v));
        else if (typeof(T) == typeof(double))
            lua_pushnumber(L, As<T, double>(v));
        else if (typeof(T) == typeof(bool))
            lua_pushboolean(L, As<T, bool>(v) ? 1 : 0);
        else if (typeof(T) == typeof(int))
            lua_pushnumber(L, As<T, int>(v));
        else if (typeof(T) == typeof(uint))
            lua_pushnumber(L, As<T, uint>(v));
        else if (typeof(T) == typeof(long))
            LuaHost.Current!.PushLong(L, As<T, long>(v));
        else if (typeof(T) == typeof(ulong))
            LuaHost.Current!.PushULong(L, As<T, ulong>(v));
        else if (typeof(T).IsValueType && LuaHost.ValueType.Of<T>.It is { } type)
            PushStruct(L, v, type);
        else
            LuaHost.Current!.Push(L, v);
    }

    /// <summary>Returns whether the script value fits a parameter of this type. Used only to choose among overloads.</summary>
    public static bool Is<T>(nint L, int i)
    {
        int type = lua_type(L, i);
        if (typeof(T) == typeof(float) || typeof(T) == typeof(double))
            return type == TNumber;
        if (typeof(T) == typeof(bool))
            return type == TBool;
        if (typeof(T) == typeof(long) || typeof(T) == typeof(ulong))
            return type == TCdata || IsWhole(L, i);
        if (typeof(T).IsEnum || typeof(T).IsPrimitive)
            return IsWhole(L, i);
        if (typeof(T).IsValueType)
            return LuaHost.Current!.IsStruct(L, i, typeof(T));
        return type <= TNil || LuaHost.Current!.IsReference(L, i, typeof(T));
    }

    /// <summary>Reads a number and rounds it. Throws an error that names the argument for NaN and for a number outside the range.</summary>
    public static double Whole(nint L, int i, double least, double most)
    {
        double whole = Math.Round(Number(L, i));
        return whole >= least && whole <= most ? whole : throw OutOfRange(i, least, most, Numbers.Text(whole));
    }

    /// <summary>
    /// Turns arguments that are texts of numbers into numbers. Returns whether there were any: then another overload may fit.
    /// </summary>
    public static bool ReadTexts(nint L)
    {
        bool found = false;
        for (int i = lua_gettop(L); i > 0; i--)
        {
            if (lua_type(L, i) != TString || lua_isnumber(L, i) == 0)
                continue;
            lua_pushnumber(L, lua_tonumber(L, i));
            lua_insert(L, i);
            lua_remove(L, i + 1);
            found = true;
        }
        return found;
    }

    internal static LuaArgumentException OutOfRange(int i, double least, double most, string got) =>
        new(i, $"overflow: a number from {Numbers.Text(least)} to {Numbers.Text(most)}", got);

    static bool IsWhole(nint L, int i) => lua_type(L, i) == TNumber && lua_tonumber(L, i) is var d && d == Math.Floor(d);

    /// <summary>
    /// Reads 32 bits. Ids and colours come signed or unsigned, as server and tables have them: -1 and 4294967295 stand for the same bits.
    /// </summary>
    static long Bits(nint L, int i) => (long)Whole(L, i, int.MinValue, uint.MaxValue);

    /// <summary>Reads a number, also from a text: scripts cut ids out of texts.</summary>
    static double Number(nint L, int i) =>
        IsNumber(L, i) ? lua_tonumber(L, i) : throw new LuaArgumentException(i, "number", LuaHost.Current!.KindAt(L, i));

    static bool IsNumber(nint L, int i) => lua_type(L, i) is TNumber or TString && lua_isnumber(L, i) != 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static TO As<TI, TO>(TI v) => Unsafe.As<TI, TO>(ref v);

    static T ToEnum<T>(nint L, int i)
    {
        long value = (long)Math.Round(Number(L, i));
        return Unsafe.SizeOf<T>() switch
        {
            1 => As<byte, T>((byte)value),
            2 => As<short, T>((short)value),
            4 => As<int, T>((int)value),
            _ => As<long, T>(value),
        };
    }

    static void PushStruct<T>(nint L, T v, LuaHost.ValueType type)
    {
        float* field = (float*)Unsafe.AsPointer(ref v);
        lua_createtable(L, 0, type.Keys.Length);
        foreach (int key in type.Keys)
        {
            lua_rawgeti(L, Registry, key);
            lua_pushnumber(L, *field++);
            lua_rawset(L, -3);
        }
        lua_rawgeti(L, Registry, type.Meta);
        lua_setmetatable(L, -2);
    }

    static T ToStruct<T>(nint L, int i)
    {
        if (LuaHost.ValueType.Of<T>.It is not { } type)
            return (T)LuaHost.Current!.ToType(L, i, typeof(T))!;
        if (lua_type(L, i) != TTable)
            throw new LuaArgumentException(i, type.Name, LuaHost.Current!.KindAt(L, i));
        T v = default!;
        float* field = (float*)Unsafe.AsPointer(ref v);
        foreach (int key in type.Keys)
        {
            lua_rawgeti(L, Registry, key);
            lua_rawget(L, i);
            if (!IsNumber(L, -1))
                throw WrongField(L, i, type, key);
            *field++ = (float)lua_tonumber(L, -1);
            lua_settop(L, -2);
        }
        return v;
    }

    /// <summary>Says which field of a struct is no number. The value of that field is on top of the stack.</summary>
    static LuaArgumentException WrongField(nint L, int i, LuaHost.ValueType type, int key)
    {
        var host = LuaHost.Current!;
        string kind = host.KindAt(L, i);
        if (kind != type.Name)
            return new LuaArgumentException(i, type.Name, kind);
        string got = host.KindAt(L, lua_gettop(L));
        lua_rawgeti(L, Registry, key);
        return new LuaArgumentException(i, $"a number as '{Text(L, -1)}' of {kind}", got);
    }
}
