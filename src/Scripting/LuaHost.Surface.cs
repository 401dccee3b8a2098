using System.Reflection;

namespace Scripting;

/// <summary>What the host offers to scripts, for reference pages and checks. Uses reflection; a running game calls none of this.</summary>
public sealed unsafe partial class LuaHost
{
    /// <summary>All classes that scripts know, with their script names.</summary>
    public IEnumerable<(string Name, Type Type)> Classes => classes.Where(c => c.Find != 0).Select(c => (c.Path, c.Type));

    /// <summary>Returns whether a script table is accepted where the host wants this class or struct.</summary>
    public bool ReadsTableAs(Type type) => valueTypes.ContainsKey(type) || tableReaders.ContainsKey(type);

    /// <summary>
    /// Returns the constructors, method overloads, fields, properties and events that the class itself offers; not those of open base
    /// classes.
    /// </summary>
    public IEnumerable<MemberInfo> OpenMembers(Type type)
    {
        const BindingFlags Public = BindingFlags.Public | BindingFlags.Static | BindingFlags.Instance | BindingFlags.FlattenHierarchy;
        var members = type.GetMembers(Public).Concat(type.IsInterface ? type.GetInterfaces().SelectMany(i => i.GetMembers()) : []);
        return members.Where(m => !m.IsDefined(typeof(LuaHiddenAttribute)) && IsOffered(type, m));
    }

    /// <summary>Returns the name that scripts use for a member.</summary>
    public static string ScriptName(MemberInfo member) => member.GetCustomAttribute<LuaVisibleAttribute>()?.Name ?? member.Name;

    bool IsOffered(Type type, MemberInfo member)
    {
        string name = ScriptName(member);
        return member switch
        {
            ConstructorInfo c => !type.IsSubclassOf(typeof(Delegate)) && Offers(type, "New", true) && CanCross(c),
            MethodInfo m => IsPlainMethod(m) && Offers(type, name, m.IsStatic) && CanCross(m) && CanCross(m.ReturnType),
            PropertyInfo p when p.GetIndexParameters().Length > 0 => Offers(type, "get_Item", false) || Offers(type, "set_Item", false),
            PropertyInfo p => Offers(type, name, (p.GetMethod ?? p.SetMethod)!.IsStatic),
            FieldInfo f => Offers(type, name, f.IsStatic),
            EventInfo e => Offers(type, "add_" + name, e.AddMethod!.IsStatic),
            _ => false,
        };
    }

    static bool IsPlainMethod(MethodInfo m) => !m.IsGenericMethod && (!m.IsSpecialName || m.Name.StartsWith("op_"));

    bool Offers(Type type, string member, bool isStatic) =>
        classOf.TryGetValue(type, out int id) && ((delegate* <string, bool, Member>)classes[id].Find)(member, isStatic).Found;

    /// <summary>Returns whether an overload is offered: the generator leaves out those with spans, pointers and unknown structs.</summary>
    bool CanCross(MethodBase form) => form.GetParameters().All(p => CanCross(p.ParameterType));

    bool CanCross(Type type)
    {
        if (type.IsPointer || type == typeof(char))
            return false;
        if ((type.GetElementType() ?? Nullable.GetUnderlyingType(type)) is { } inner)
            return CanCross(inner);
        bool isStruct = type.IsValueType && !type.IsPrimitive && !type.IsEnum && type != typeof(void);
        return !isStruct || valueTypes.ContainsKey(type) || classOf.ContainsKey(type);
    }
}
