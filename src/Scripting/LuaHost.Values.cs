/*
 * Moves values between the host and the script stack. Push leaves one value on the stack; ToObject
 * lets the script value decide the result, while ToType and ToReference follow a wanted type and
 * throw LuaArgumentException on a mismatch. Arrays and maps recurse through these same methods.
 * Structs of floats have to be registered first, since the lookups filled then serve both
 * directions. Integers beyond 2^53 travel in the shared 8-byte box, whose content counts only
 * until the next exchange.
 */
using System.Collections;
using System.Runtime.CompilerServices;
using static Scripting.Lua;

namespace Scripting;

/// <summary>Conversions of values whose type is known only at run time. <see cref="Arg"/> holds those of generated code.</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>Opens a struct of floats that crosses by value, as a script table with these field names.</summary>
    public void RegisterValue<T>(string name, params string[] fields)
        where T : unmanaged
    {
        nint L = running;
        // Each field name stands for 4 bytes: three names need a struct of 12 bytes.
        if (sizeof(T) != fields.Length * sizeof(float))
            throw new ArgumentException($"{typeof(T)} does not consist of {fields.Length} floats");
        // The helper gets the type's name and then the field names, hence one argument more than
        // there are fields, and leaves the metatable on the stack.
        BeginHelper(L, "value");
        PushText(L, name);
        foreach (string field in fields)
            PushText(L, field);
        Call(L, fields.Length + 1, 1);
        // The address has to be read before luaL_ref below pops the metatable. That registry
        // reference also keeps the metatable from being collected, so no other table can take over
        // its address while it serves as a key.
        nint address = lua_topointer(L, -1);
        var value = new ValueType(
            name,
            fields.Select(KeySlot).ToArray(),
            luaL_ref(L, Registry),
            address,
            (l, o) => Arg.Push(l, (T)o),
            (l, i) => Arg.To<T>(l, i)
        );
        // One description is stored three ways: by T for generic code, by Type for boxed values,
        // and by metatable address for tables that come from scripts. The slots in it belong to
        // this host's registry, so a later host needs a registration of its own.
        ValueType.Of<T>.It = value;
        valueTypes[typeof(T)] = value;
        valueTypesByMeta[address] = value;
    }

    /// <summary>Lets scripts pass a table where the host wants this class. The handle is released after the reader has returned.</summary>
    public void RegisterTableReader<T>(Func<LuaTableRef, T?> read)
        where T : class => tableReaders[typeof(T)] = read;

    /// <summary>Returns the list or map class that a script table becomes for a parameter of this type; null when it is neither.</summary>
    public static Type? CollectionFor(Type type)
    {
        // Generic structs such as int? stop here; only classes and interfaces can be collections.
        if (!type.IsGenericType || type.IsValueType)
            return null;
        // The count of type arguments picks the candidate: IReadOnlyList<int> leads to List<int>,
        // IDictionary<string, int> to Dictionary<string, int>. With three or more there is none,
        // and the test against null below is false.
        var arguments = type.GenericTypeArguments;
        var collection = arguments.Length switch
        {
            1 => typeof(List<>).MakeGenericType(arguments),
            2 => typeof(Dictionary<,>).MakeGenericType(arguments),
            _ => null,
        };
        if (type.IsAssignableFrom(collection))
            return collection;
        // A collection class that is no base of List or Dictionary is built as itself, provided it
        // has the non-generic interface: ObservableCollection<int> stays what it is, HashSet<int>
        // gives null.
        return typeof(IList).IsAssignableFrom(type) || typeof(IDictionary).IsAssignableFrom(type) ? type : null;
    }

    /// <summary>A struct of floats: the registry slots of its field names and of its script metatable.</summary>
    internal sealed record ValueType(
        string Name,
        int[] Keys,
        int Meta,
        nint Address,
        Action<nint, object> Push,
        Func<nint, int, object> Read
    )
    {
        public static class Of<T>
        {
            /// <summary>
            /// Every T has its own field, which spares generic code the dictionary lookup. It is
            /// null until T is registered.
            /// </summary>
            public static ValueType? It;
        }
    }

    readonly Dictionary<Type, ValueType> valueTypes = [];
    /// <summary>
    /// Keyed by the metatable's address, which is how ValueTypeAt recognises a struct among script
    /// tables.
    /// </summary>
    readonly Dictionary<nint, ValueType> valueTypesByMeta = [];
    /// <summary>
    /// Looked up by the exact parameter type; a reader for a base class does not serve a derived
    /// one.
    /// </summary>
    readonly Dictionary<Type, Func<LuaTableRef, object?>> tableReaders = [];

    /// <summary>
    /// Leaves one value on the stack in each case. The order matters where cases overlap: special
    /// types come before the general ones that would also match them.
    /// </summary>
    internal void Push(nint L, object? value)
    {
        switch (value)
        {
            case null:
                lua_pushnil(L);
                break;
            case HostObject:
                PushHostObject(L, value);
                break;
            case string text:
                PushText(L, text);
                break;
            case double d:
                lua_pushnumber(L, d);
                break;
            case float f:
                lua_pushnumber(L, f);
                break;
            case int i:
                lua_pushnumber(L, i);
                break;
            case bool b:
                lua_pushboolean(L, b ? 1 : 0);
                break;
            case long l:
                PushLong(L, l);
                break;
            case ulong u:
                PushULong(L, u);
                break;
            // A released handle arrives in the script as nil.
            case LuaRef r:
                r.Push(L);
                break;
            // Has to precede the Array case, which would make a table of numbers out of the bytes.
            case byte[] bytes:
                PushBytes(L, bytes);
                break;
            case LuaByteBufferRef bytes:
                PushBytes(L, bytes.Buffer);
                break;
            case Array array:
                PushArray(L, array);
                break;
            // A delegate that stands for a script function goes back as that function. When the
            // function's handle has been released, the delegate falls through to the default case
            // and is pushed as a host object.
            case Delegate d when scriptOf.TryGetValue(d, out var function) && function.IsSet:
                function.Push(L);
                break;
            case System.ValueType v when valueTypes.TryGetValue(v.GetType(), out var type):
                type.Push(L, v);
                break;
            // Takes the remaining number types, and enums too, because an enum has the type code
            // of its underlying type: a boxed enum of value 3 arrives as 3. Char lies outside the
            // range and becomes a host object. The 64-bit codes are split off since a double would
            // round large values.
            case System.ValueType v when Type.GetTypeCode(v.GetType()) is >= TypeCode.SByte and <= TypeCode.Decimal and var code:
                if (code == TypeCode.UInt64)
                    PushULong(L, Convert.ToUInt64(v));
                else if (code == TypeCode.Int64)
                    PushLong(L, Convert.ToInt64(v));
                else
                    lua_pushnumber(L, Convert.ToDouble(v));
                break;
            default:
                PushHostObject(L, value);
                break;
        }
    }

    void PushArray(nint L, Array array)
    {
        lua_createtable(L, array.Length, 0);
        for (int i = 0; i < array.Length; i++)
        {
            // Nested arrays recurse here. A null element becomes nil and leaves a hole in the
            // table. Script indices start at 1, hence i + 1 below.
            Push(L, array.GetValue(i));
            lua_rawseti(L, -2, i + 1);
        }
    }

    /// <summary>Converts a script value to the nearest host value. Functions and tables become handles that the receiver owns.</summary>
    internal object? ToObject(nint L, int i)
    {
        switch (lua_type(L, i))
        {
            // The comparison also covers an index above the top of the stack, whose type number is
            // lower than that of nil.
            case <= TNil:
                return null;
            case TNumber:
                return lua_tonumber(L, i);
            case TBool:
                return lua_toboolean(L, i) != 0;
            case TString:
                return Text(L, i);
            case TFunction:
                return new LuaFunctionRef(this, L, i);
            case TCdata:
                // ReadBox fills the box before either branch reads it. Long and ulong have no
                // common type, so each branch is boxed as its own type.
                return ReadBox(L, i) == SignedBox ? *box : *(ulong*)box;
            case TTable:
                return ValueTypeAt(L, i) is { } type ? type.Read(L, i) : new LuaTableRef(this, L, i);
            // A destroyed host object reads as null. Userdata without a host object fails this
            // guard and ends in the error below.
            case TUserdata when ObjectAt(L, i) is { } o:
                return o is Gone ? null : o;
            default:
                throw new LuaArgumentException(i, "a value that the host knows", KindAt(L, i));
        }
    }

    ValueType? ValueTypeAt(nint L, int i)
    {
        // Nothing is pushed when there is no metatable, so only the other path has something to
        // pop.
        if (lua_getmetatable(L, i) == 0)
            return null;
        nint address = lua_topointer(L, -1);
        lua_settop(L, -2);
        return valueTypesByMeta.GetValueOrDefault(address);
    }

    /// <summary>Converts a script value to exactly this type, boxed.</summary>
    internal object? ToType(nint L, int i, Type type)
    {
        // Unwraps a nullable type. For int?, nil selects object, which ToReference turns into
        // null, while 5 selects int and gives a boxed 5, the same as a boxed int? of 5.
        type =
            Nullable.GetUnderlyingType(type) is not { } inner ? type
            : lua_type(L, i) <= TNil ? typeof(object)
            : inner;
        if (!type.IsValueType)
            return ToReference(L, i, type);
        if (valueTypes.TryGetValue(type, out var value))
            return value.Read(L, i);
        // Enums enter by their underlying type and are turned into the enum at the end. Other
        // structs must come as a host object of exactly this type.
        object number = Type.GetTypeCode(type) switch
        {
            TypeCode.Boolean => Arg.To<bool>(L, i),
            TypeCode.Single => Arg.To<float>(L, i),
            TypeCode.Double => Arg.To<double>(L, i),
            TypeCode.Int32 => Arg.To<int>(L, i),
            TypeCode.UInt32 => Arg.To<uint>(L, i),
            TypeCode.Int64 => Arg.To<long>(L, i),
            TypeCode.UInt64 => Arg.To<ulong>(L, i),
            TypeCode.Byte => Arg.To<byte>(L, i),
            TypeCode.SByte => Arg.To<sbyte>(L, i),
            TypeCode.Int16 => Arg.To<short>(L, i),
            TypeCode.UInt16 => Arg.To<ushort>(L, i),
            _ => ObjectAt(L, i) is { } o && o.GetType() == type ? o : throw new LuaArgumentException(i, type.Name, KindAt(L, i)),
        };
        return type.IsEnum ? Enum.ToObject(type, number) : number;
    }

    /// <summary>
    /// The wanted type decides among the readings of one script value: a string can become text,
    /// bytes or a class. Pairs that no case accepts end in the error at the bottom.
    /// </summary>
    internal object? ToReference(nint L, int i, Type type)
    {
        if (type == typeof(object))
            return ToObject(L, i);
        switch (lua_type(L, i))
        {
            case <= TNil:
                return null;
            case TString or TTable when type == typeof(Type):
                return ToClass(L, i);
            case TString when type == typeof(string):
                return Text(L, i);
            case TString when type == typeof(byte[]):
                // The copy makes the result independent of the lifetime of the script string.
                return Bytes(L, i).ToArray();
            case TString when type == typeof(LuaByteBufferRef):
                return new LuaByteBufferRef(Bytes(L, i).ToArray());
            case TNumber when type == typeof(string):
                return Numbers.Text(lua_tonumber(L, i));
            case TCdata when type == typeof(string):
                // ToObject yields a long or ulong here, so the text has every digit.
                return ToObject(L, i)!.ToString();
            case TFunction when type == typeof(LuaFunctionRef):
                return new LuaFunctionRef(this, L, i);
            case TTable when type == typeof(LuaTableRef):
                return new LuaTableRef(this, L, i);
            case TTable when type.IsArray:
                return ToArray(L, i, type.GetElementType()!);
            case TTable when CollectionFor(type) is { } collection:
                // ToArray returns the static type Array, so CreateInstance takes it as one
                // constructor argument, even when it holds strings, and does not spread its
                // elements.
                return typeof(IDictionary).IsAssignableFrom(collection)
                    ? ToMap(L, i, collection)
                    : Activator.CreateInstance(collection, ToArray(L, i, type.GenericTypeArguments[0]));
            case TTable when tableReaders.TryGetValue(type, out var read):
                // The handle ends with this block, also when the reader throws. A reader that
                // wants to keep the table needs Copy. A null result counts as a mismatch.
                using (var table = new LuaTableRef(this, L, i))
                    return read(table) ?? throw new LuaArgumentException(i, Numbers.NameOf(type), "a table of another shape");
            // A destroyed object passes for any class and becomes null; a living one must be an
            // instance of the type.
            case TUserdata when ObjectAt(L, i) is { } o && (o is Gone || type.IsInstanceOfType(o)):
                return o is Gone ? null : o;
            default:
                throw new LuaArgumentException(i, Numbers.NameOf(type), KindAt(L, i));
        }
    }

    /// <summary>
    /// Tests without converting or throwing for a wrong shape. The index must be absolute, because
    /// lua_rawget uses it while a key lies on top of the stack.
    /// </summary>
    internal bool IsStruct(nint L, int i, Type type)
    {
        if (!valueTypes.TryGetValue(type, out var value))
            return ObjectAt(L, i)?.GetType() == type;
        if (lua_type(L, i) != TTable)
            return false;
        // A table with a registered metatable is judged by that alone, even if its fields would
        // fit another struct.
        if (ValueTypeAt(L, i) is { } own)
            return own == value;
        // A plain table fits when each field is a number. For the fields x, y, z, {x=1, y=2} fails
        // and {x=1, y=2, z=3, w=4} passes, since extra fields are not looked at.
        foreach (int key in value.Keys)
        {
            lua_rawgeti(L, Registry, key);
            lua_rawget(L, i);
            bool isNumber = lua_type(L, -1) == TNumber;
            lua_settop(L, -2);
            if (!isNumber)
                return false;
        }
        return true;
    }

    /// <summary>
    /// Looks only at the outer value and makes no handles: any table passes for an array, and a
    /// wrong element shows up in ToReference. It is stricter than the conversion in places: nil
    /// passes only for object, and a number does not pass for string.
    /// </summary>
    internal bool IsReference(nint L, int i, Type type) =>
        type == typeof(object)
        || lua_type(L, i) switch
        {
            TString => type == typeof(string) || type == typeof(Type) || type == typeof(byte[]) || type == typeof(LuaByteBufferRef),
            TFunction => type == typeof(LuaFunctionRef) || typeof(Delegate).IsAssignableFrom(type),
            TTable when type == typeof(Type) => classTables.ContainsKey(lua_topointer(L, i)),
            TTable => type == typeof(LuaTableRef) || type.IsArray || CollectionFor(type) != null || tableReaders.ContainsKey(type),
            TUserdata => ObjectAt(L, i) is { } o && (o is Gone || type.IsInstanceOfType(o)),
            _ => false,
        };

    Array ToArray(nint L, int table, Type element)
    {
        var array = Array.CreateInstance(element, Length(L, table));
        // Declared outside the try block so that the message can name the element: a failure at k
        // = 2 reads "element 3". The new exception carries the argument's index in place of the
        // element's temporary stack slot.
        int k = 0;
        try
        {
            for (; k < array.Length; k++)
            {
                lua_rawgeti(L, table, k + 1);
                array.SetValue(ToType(L, lua_gettop(L), element), k);
                lua_settop(L, -2);
            }
        }
        catch (LuaArgumentException e)
        {
            throw new LuaArgumentException(table, $"element {k + 1}: {e.Fault}");
        }
        return array;
    }

    object ToMap(nint L, int i, Type type)
    {
        var map = (IDictionary)Activator.CreateInstance(type)!;
        int top = lua_gettop(L);
        // The helper returns two parallel lists, keys at top + 1 and values at top + 2, so that
        // entry k of one belongs to entry k of the other.
        BeginHelper(L, "pairs");
        lua_pushvalue(L, i);
        Call(L, 1, 2);
        try
        {
            for (int k = 1; k <= Length(L, top + 1); k++)
            {
                lua_rawgeti(L, top + 1, k);
                lua_rawgeti(L, top + 2, k);
                // Key and value are converted from the fixed slots top + 3 and top + 4. Add throws
                // if two script keys convert to the same host key.
                map.Add(ToType(L, top + 3, type.GenericTypeArguments[0])!, ToType(L, top + 4, type.GenericTypeArguments[1]));
                lua_settop(L, top + 2);
            }
        }
        catch (LuaArgumentException e)
        {
            // The failed pair has not been popped, so the key can still be read from top + 3 for
            // the message.
            throw new LuaArgumentException(i, $"element {ToObject(L, top + 3)}: {e.Fault}");
        }
        lua_settop(L, top);
        return map;
    }

    /// <summary>Returns the kind of a script value, for error messages.</summary>
    internal string KindAt(nint L, int i) =>
        lua_type(L, i) switch
        {
            <= TNil => "nil",
            TBool => "boolean",
            TNumber => "number",
            TString => "text",
            TTable => ValueTypeAt(L, i)?.Name ?? "table",
            TFunction => "function",
            TUserdata => ObjectAt(L, i) is not { } o ? "userdata"
            : o is Gone ? "a destroyed object"
            : Numbers.NameOf(o.GetType()),
            TThread => "coroutine",
            _ => "64-bit integer",
        };

    // ---- 64-bit integers: plain numbers as far as those are exact, one interned object per value beyond ----

    const long Exact = 1L << 53;
    /// <summary>
    /// The answers of the helper readI, which ReadBox passes on; 0 means that the value is no
    /// 64-bit integer.
    /// </summary>
    const int SignedBox = 1;
    const int UnsignedBox = 2;

    // the largest doubles that fit into 64 bits: MaxValue itself rounds up to a double that does not fit
    static readonly double LargestLong = Math.BitDecrement(long.MaxValue);
    /// <summary>
    /// 2^64 - 2048, as doubles of this size lie 2048 apart; the limit for long is 2^63 - 1024.
    /// </summary>
    static readonly double LargestULong = Math.BitDecrement(ulong.MaxValue);

    internal void PushLong(nint L, long value)
    {
        // Up to 2^53 = 9007199254740992 a double holds each integer; 2^53 + 1 would already be
        // rounded.
        if (value is >= -Exact and <= Exact)
        {
            lua_pushnumber(L, value);
            return;
        }
        // The value goes through the box instead of an argument, because a script number would
        // round it. It is written right before the call, as any other 64-bit exchange overwrites
        // the box.
        BeginHelper(L, "pushI");
        *box = value;
        Call(L, 0, 1);
    }

    internal void PushULong(nint L, ulong value)
    {
        // Unsigned values need no lower bound.
        if (value <= Exact)
        {
            lua_pushnumber(L, value);
            return;
        }
        BeginHelper(L, "pushU");
        *(ulong*)box = value;
        Call(L, 0, 1);
    }

    internal long ToLong(nint L, int i)
    {
        switch (lua_type(L, i))
        {
            case TNumber:
                return (long)Arg.Whole(L, i, long.MinValue, LargestLong);
            case TCdata:
                // An unsigned value fits when its top bit is clear, which shows as *box >= 0. 2^63
                // reads as negative, is refused, and appears in the message in its unsigned form.
                return ReadBox(L, i) == SignedBox || *box >= 0
                    ? *box
                    : throw Arg.OutOfRange(i, long.MinValue, LargestLong, $"{*(ulong*)box}");
            // Text that does not parse as a long falls through to the error.
            case TString when long.TryParse(Bytes(L, i), out long value):
                return value;
            default:
                throw new LuaArgumentException(i, "integer", KindAt(L, i));
        }
    }

    internal ulong ToULong(nint L, int i)
    {
        switch (lua_type(L, i))
        {
            case TNumber:
                return (ulong)Arg.Whole(L, i, 0, LargestULong);
            case TCdata:
                // The mirror case: a signed value is accepted from 0 up, while -1, whose bits
                // would read as 2^64 - 1, is refused.
                return ReadBox(L, i) == UnsignedBox || *box >= 0 ? *(ulong*)box : throw Arg.OutOfRange(i, 0, LargestULong, $"{*box}");
            case TString when ulong.TryParse(Bytes(L, i), out ulong value):
                return value;
            default:
                throw new LuaArgumentException(i, "integer", KindAt(L, i));
        }
    }

    /// <summary>Moves a 64-bit value of a script into the box; returns <see cref="SignedBox"/> or <see cref="UnsignedBox"/>.</summary>
    int ReadBox(nint L, int i)
    {
        // The index must be absolute, since the helper is pushed before the value is copied. The
        // result has to be taken from the box before the next exchange.
        BeginHelper(L, "readI");
        lua_pushvalue(L, i);
        Call(L, 1, 1);
        int kind = (int)lua_tonumber(L, -1);
        lua_settop(L, -2);
        return kind != 0 ? kind : throw new LuaArgumentException(i, "integer", "foreign data");
    }
}
