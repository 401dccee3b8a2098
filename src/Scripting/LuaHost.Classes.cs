using System.Collections;
using static Scripting.Lua;

namespace Scripting;

/// <summary>Classes that scripts know by name. Members are bound when a script first uses them.</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>Opens a class to scripts under a dotted name. Called by generated code, and by hand for native modules.</summary>
    public void Register(Type type, string path, delegate* <string, bool, Member> find)
    {
        nint L = running;
        BeginHelper(L, "static");
        lua_pushnumber(L, AddClass(type, path, find));
        PushText(L, path);
        Call(L, 2, 1);
        classTables[lua_topointer(L, -1)] = type;
        luaL_ref(L, Registry); // the class table is never released, so its address stays a valid key
    }

    /// <summary>The callback that finds a class by name when a script passes the name of a class that is not open to scripts.</summary>
    public Func<string, Type?>? FindClass { get; set; }

    /// <summary>Reads an argument that stands for a class: its table (<c>Texture2D</c>) or its name.</summary>
    internal Type ToClass(nint L, int i)
    {
        if (lua_type(L, i) == TTable && classTables.TryGetValue(lua_topointer(L, i), out var type))
            return type;
        string? name = lua_type(L, i) == TString ? Text(L, i) : null;
        var named = name == null ? null : classes.Find(c => c.Path == name)?.Type ?? FindClass?.Invoke(name);
        return named ?? throw new LuaArgumentException(i, "class", name ?? KindAt(L, i));
    }

    /// <summary>Makes a registered class the result of <c>require(module)</c>.</summary>
    public void OfferModule(string module, string path) => Run($"package.loaded['{module}'] = {path}");

    /// <summary>Opens a module of the system's script packages: at once, or when a script first requires it.</summary>
    public void OpenNative(string module, string file, string opener, bool atOnce = true)
    {
        nint L = running;
        nint address = LuaLibrary.Symbol(file, opener);
        BeginHelper(L, "require");
        PushText(L, module);
        lua_pushcclosure(L, (delegate* unmanaged[Cdecl]<nint, int>)address, 0);
        lua_pushboolean(L, atOnce ? 1 : 0);
        Call(L, 3, 0);
    }

    sealed record Class(Type Type, string Path, nint Find);

    readonly List<Class> classes = [];
    readonly Dictionary<Type, int> classOf = [];
    readonly Dictionary<Type, int> metaOf = [];
    readonly Dictionary<nint, Type> classTables = [];

    int AddClass(Type type, string path, delegate* <string, bool, Member> find)
    {
        if (find != null)
            classOf[type] = classes.Count;
        classes.Add(new(type, path, (nint)find));
        return classes.Count - 1;
    }

    int MetaOf(nint L, Type type)
    {
        if (metaOf.TryGetValue(type, out int meta))
            return meta;
        BeginHelper(L, "class");
        lua_pushnumber(L, classOf.TryGetValue(type, out int known) ? known : AddClass(type, type.Name, null));
        PushText(L, type.Name);
        lua_pushcclosure(L, &Finalize, 0);
        PushFunction(L, &ToStringOf, "tostring");
        Call(L, 4, 1);
        return metaOf[type] = luaL_ref(L, Registry);
    }

    /// <summary>
    /// Looks a member up for the prelude. Takes the class number, the member's name and whether it is static; returns kind, function and
    /// setter, or nothing when there is no such member.
    /// </summary>
    static int Resolve(nint L)
    {
        var host = Current!;
        var type = host.classes[(int)lua_tonumber(L, 1)].Type;
        string name = lua_type(L, 2) == TString ? Text(L, 2) : "";
        bool isStatic = lua_toboolean(L, 3) != 0;
        if (host.PushMember(L, type, name, isStatic))
            return 3;
        // an object offers the static members of its class too
        return !isStatic && host.PushMember(L, type, name, true) ? 3 : 0;
    }

    /// <summary>Pushes kind, function and setter of the member; returns false when the class has none of that name.</summary>
    bool PushMember(nint L, Type type, string name, bool isStatic)
    {
        foreach (var t in Faces(type))
        {
            if (!classOf.TryGetValue(t, out int id))
                continue;
            var c = classes[id];
            var member = ((delegate* <string, bool, Member>)c.Find)(name, isStatic);
            if (!member.Found)
                continue;
            lua_pushnumber(L, (int)member.Kind);
            if (member.Call != null)
                PushFunction(L, member.Call, c.Path + "." + name, !isStatic, member.Required);
            else
                lua_pushboolean(L, 0);
            if (member.Set != null)
                PushFunction(L, member.Set, c.Path + "." + name, !isStatic, required: 1);
            else
                lua_pushboolean(L, 0);
            return true;
        }
        return false;
    }

    /// <summary>Returns the class, its base classes, then its interfaces.</summary>
    static IEnumerable<Type> Faces(Type type)
    {
        for (Type? t = type; t != null; t = t.BaseType)
            yield return t;
        foreach (var t in type.GetInterfaces())
            yield return t;
    }

    static int ToStringOf(nint L)
    {
        object? o = Current!.ObjectAt(L, 1);
        PushText(L, o is Gone ? "(destroyed)" : o?.ToString() ?? "null");
        return 1;
    }

    static Member FindInDelegate(string name, bool isStatic) => name == "Invoke" && !isStatic ? new(MemberKind.One, &Invoke) : default;

    /// <summary>Invokes a host delegate that a script calls like a function.</summary>
    static int Invoke(nint L)
    {
        var host = Current!;
        var d = Arg.Self<Delegate>(L);
        var parameters = d.GetType().GetMethod("Invoke")!.GetParameters();
        var arguments = new object?[parameters.Length];
        for (int i = 0; i < arguments.Length; i++)
            arguments[i] = host.ToType(L, i + 2, parameters[i].ParameterType);
        try
        {
            host.Push(L, d.DynamicInvoke(arguments));
        }
        catch (System.Reflection.TargetInvocationException e)
        {
            throw e.InnerException!;
        }
        return 1;
    }

    void RegisterBuiltIns()
    {
        AddClass(typeof(IList), "List", &ListMembers.Find);
        AddClass(typeof(IDictionary), "Map", &MapMembers.Find);
        AddClass(typeof(Delegate), "Delegate", &FindInDelegate);
        RegisterValue<System.Numerics.Vector2>("Vector2", "x", "y");
        RegisterValue<System.Numerics.Vector3>("Vector3", "x", "y", "z");
        RegisterValue<System.Numerics.Vector4>("Vector4", "x", "y", "z", "w");
        RegisterValue<System.Numerics.Quaternion>("Quaternion", "x", "y", "z", "w");
        nint L = main;
        PushText(L, "IsNull");
        BeginHelper(L, "wrap");
        PushFunction(L, &IsNull, "IsNull");
        lua_pushnumber(L, 1);
        Call(L, 2, 1);
        lua_rawset(L, Globals);
    }

    /// <summary>
    /// The scripts' <c>IsNull</c>: true for nil and for destroyed objects, whose script values never compare equal to nil.
    /// </summary>
    static int IsNull(nint L)
    {
        lua_pushboolean(L, lua_type(L, 1) <= TNil || Current!.ObjectAt(L, 1) is Gone ? 1 : 0);
        return 1;
    }
}
