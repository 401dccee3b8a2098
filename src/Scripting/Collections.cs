/*
 * Gives scripts access to live IList and IDictionary objects of the host. In both classes Find
 * turns a member name into a MemberKind and a function pointer, and unknown or static names give
 * the default Member. Each function fetches the collection with Self, reads its arguments from
 * stack position 2 on, works on the collection itself and returns how many results it pushed.
 * ListMembers.Typed converts script values for lists and maps alike. Faults leave the functions as
 * host exceptions.
 */
using System.Collections;
using static Scripting.Lua;

namespace Scripting;

/// <summary>
/// Lists of the host in scripts: the list itself, not a copy. <c>list[i]</c> counts from 0, <c>#list</c> is its length.
/// </summary>
static unsafe class ListMembers
{
    public static Member Find(string name, bool isStatic) =>
        isStatic
            ? default
            : name switch
            {
                "Count" => new(MemberKind.Property, &Count),
                "get_Item" => new(MemberKind.One, &Get),
                "set_Item" => new(MemberKind.Void, &Set),
                "Add" => new(MemberKind.Void, &Add),
                "Contains" => new(MemberKind.One, &Contains),
                "Remove" => new(MemberKind.Void, &Remove),
                "RemoveAt" => new(MemberKind.Void, &RemoveAt),
                "Clear" => new(MemberKind.Void, &Clear),
                "Sort" => new(MemberKind.Void, &Sort),
                "ToTable" => new(MemberKind.One, &ToTable),
                _ => default,
            };

    static IList Self(nint L) => Arg.Self<IList>(L);

    /// <summary>
    /// Reads position 2 as an index and checks it against the current length: with three elements 0
    /// to 2 pass, while -1 and 3 throw. A text is refused even if it reads as a number, because it
    /// is taken for a misspelt member.
    /// </summary>
    static int Index(nint L)
    {
        // every name that is no member ends up at the indexer
        if (lua_type(L, 2) == TString)
            throw new ArgumentException($"List has no member '{Text(L, 2)}'");
        int index = Arg.To<int>(L, 2);
        if (index < 0 || index >= Self(L).Count)
            throw new ArgumentOutOfRangeException(null, $"index {index} is outside of a list of {Self(L).Count}");
        return index;
    }

    /// <summary>
    /// Type argument 0 is the element type, so a value for a List&lt;int&gt; is converted to int.
    /// Arrays and ArrayList are not generic at run time, and their values are converted to object.
    /// </summary>
    static object? Element(nint L, int i) => Typed(L, i, Self(L), 0);

    /// <summary>Converts a script value to the collection's element, key or value type.</summary>
    internal static object? Typed(nint L, int i, object collection, int argument) =>
        LuaHost.Current!.ToType(
            L,
            i,
            collection.GetType() is { IsGenericType: true } t ? t.GenericTypeArguments[argument] : typeof(object)
        );

    static int Count(nint L)
    {
        lua_pushnumber(L, Self(L).Count);
        return 1;
    }

    static int Get(nint L)
    {
        LuaHost.Current!.Push(L, Self(L)[Index(L)]);
        return 1;
    }

    static int Set(nint L)
    {
        // C# evaluates the index before the right-hand side, so a bad index throws before the
        // value is converted, and the list stays unchanged.
        Self(L)[Index(L)] = Element(L, 3);
        return 0;
    }

    static int Add(nint L)
    {
        Self(L).Add(Element(L, 2));
        return 0;
    }

    static int Contains(nint L)
    {
        Arg.Push(L, Self(L).Contains(Element(L, 2)));
        return 1;
    }

    static int Remove(nint L)
    {
        // Takes out the first equal element only. A value that is not in the list changes nothing,
        // and the script is not told.
        Self(L).Remove(Element(L, 2));
        return 0;
    }

    static int RemoveAt(nint L)
    {
        Self(L).RemoveAt(Index(L));
        return 0;
    }

    static int Clear(nint L)
    {
        Self(L).Clear();
        return 0;
    }

    /// <summary>
    /// Sorts in ascending order, or by a function that returns a number below 0 when its first argument goes first. A failure leaves the
    /// order unchanged.
    /// </summary>
    static int Sort(nint L)
    {
        // Disposed on every way out, also when a comparison throws. A null handle selects the
        // default order, which compares texts by the invariant culture.
        using var compare = Arg.To<LuaFunctionRef?>(L, 2);
        IComparer order = compare == null ? Comparer.DefaultInvariant : Comparer<object?>.Create((a, b) => Compare(compare, a, b));
        try
        {
            // The adapter sorts an array copy and writes it back through the IList only after the
            // sort has succeeded. An exception from a comparison arrives wrapped in an
            // InvalidOperationException, hence the catch below.
            ArrayList.Adapter(Self(L)).Sort(order);
        }
        catch (InvalidOperationException e) when (e.InnerException != null)
        {
            // the message of the sort's own exception does not say what failed
            throw e.InnerException;
        }
        return 0;
    }

    static int Compare(LuaFunctionRef compare, object? a, object? b)
    {
        compare.Begin(out var call);
        call.Add(a);
        call.Add(b);
        // Reduces the script's number to its sign: -0.5 gives -1, 0 gives 0 and 2.5 gives 1. A
        // cast to int would turn -0.5 into 0 and treat the two elements as equal.
        return call.Run<double>().CompareTo(0);
    }

    static int ToTable(nint L)
    {
        // Pushes a fresh array instead of the list, so the result is detached from later changes
        // to the list.
        var all = new object?[Self(L).Count];
        for (int i = 0; i < all.Length; i++)
            all[i] = Self(L)[i];
        Arg.Push(L, all);
        return 1;
    }
}

/// <summary>Maps of the host in scripts: <c>map[key]</c> is nil for a missing key, and setting nil removes it.</summary>
static unsafe class MapMembers
{
    public static Member Find(string name, bool isStatic) =>
        isStatic
            ? default
            : name switch
            {
                "Count" => new(MemberKind.Property, &Count),
                "get_Item" => new(MemberKind.One, &Get),
                "set_Item" => new(MemberKind.Void, &Set),
                "ContainsKey" => new(MemberKind.One, &ContainsKey),
                "Remove" => new(MemberKind.Void, &Remove),
                "Clear" => new(MemberKind.Void, &Clear),
                "ToTable" => new(MemberKind.One, &ToTable),
                _ => default,
            };

    static IDictionary Self(nint L) => Arg.Self<IDictionary>(L);

    /// <summary>
    /// Type argument 0 is the key type. Texts are ordinary keys here, unlike in the list's Index.
    /// The check for null comes first because a dictionary would throw its own exception for it.
    /// </summary>
    static object Key(nint L) => ListMembers.Typed(L, 2, Self(L), 0) ?? throw new ArgumentException("a key cannot be nil");

    static int Count(nint L)
    {
        lua_pushnumber(L, Self(L).Count);
        return 1;
    }

    static int Get(nint L)
    {
        // The non-generic indexer returns null for a missing key, where the one of Dictionary<K,
        // V> would throw.
        LuaHost.Current!.Push(L, Self(L)[Key(L)]);
        return 1;
    }

    static int ContainsKey(nint L)
    {
        Arg.Push(L, Self(L).Contains(Key(L)));
        return 1;
    }

    static int Remove(nint L)
    {
        Self(L).Remove(Key(L));
        return 0;
    }

    static int Clear(nint L)
    {
        Self(L).Clear();
        return 0;
    }

    static int Set(nint L)
    {
        // Covers TNil (0) and TNone (-1), so a call without a third argument removes the key too.
        // Other values are converted to type argument 1, the map's value type.
        if (lua_type(L, 3) <= TNil)
            Self(L).Remove(Key(L));
        else
            Self(L)[Key(L)] = ListMembers.Typed(L, 3, Self(L), 1);
        return 0;
    }

    static int ToTable(nint L)
    {
        lua_createtable(L, 0, Self(L).Count);
        // The absolute position stays right while keys and values are pushed above the table; a
        // relative one would shift.
        int table = lua_gettop(L);
        foreach (DictionaryEntry entry in Self(L))
        {
            LuaHost.Current!.Push(L, entry.Key);
            LuaHost.Current!.Push(L, entry.Value);
            // Pops the key and the value, so the stack does not grow with the size of the map.
            lua_rawset(L, table);
        }
        return 1;
    }
}
