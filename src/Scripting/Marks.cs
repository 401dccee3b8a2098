namespace Scripting;

/// <summary>Opens a class (or a single member of one) to scripts, under the name that scripts use.</summary>
[AttributeUsage(AttributeTargets.All)]
public sealed class LuaVisibleAttribute(string? name = null) : Attribute
{
    public string? Name { get; } = name;
}

/// <summary>Keeps a public member of a visible class away from scripts.</summary>
[AttributeUsage(AttributeTargets.All)]
public sealed class LuaHiddenAttribute : Attribute;

/// <summary>
/// Marks a method with one result that returns nil when a script calls it on a destroyed object. Other methods raise an error.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class LuaNilWhenDestroyedAttribute : Attribute;

/// <summary>Marks a class whose objects scripts only hold and hand back: open members may name it, its own members stay closed.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Interface, Inherited = false)]
public sealed class LuaHandleAttribute : Attribute;

/// <summary>Marks a small struct of two to four floats that crosses by value, as a script table with these field names.</summary>
[AttributeUsage(AttributeTargets.Struct)]
public sealed class LuaValueAttribute(params string[] fields) : Attribute
{
    public string[] Fields { get; } = fields;
}

/// <summary>
/// Opens a class that carries no mark. The members of such a class were not written with scripts in mind: those that cannot cross are left
/// out. ".ctor" among the hidden members keeps scripts from making such objects, and those of derived classes.
/// </summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
public sealed class LuaImportAttribute(Type type, string? name = null, params string[] hidden) : Attribute
{
    public Type Type { get; } = type;
    public string? Name { get; } = name;
    public string[] Hidden { get; } = hidden;
}
