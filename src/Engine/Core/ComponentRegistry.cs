namespace Engine;

/// <summary>A member that templates may fill. The value is of exactly <see cref="Type"/>.</summary>
public sealed record AuthoredField(string Name, Type Type, Func<object, object?> Get, Action<object, object?> Set);

/// <summary>A method that may be called by name. <see cref="ArgumentType"/> is null without a parameter.</summary>
public sealed record CallableMethod(string Name, Type? ArgumentType, Func<object, object?, object?> Call);

/// <summary>What is known of a component class, or of a record that templates nest.</summary>
public sealed record AuthoredClass(string Name, Type Type, Func<object>? Create,
    IReadOnlyDictionary<string, AuthoredField> Fields, IReadOnlyDictionary<string, CallableMethod> Methods);

/// <summary>
/// Classes by the name that templates say: the simple class name, or the full one where two classes share it. Filled by
/// generated code when an assembly is loaded; there is no other road from a text to a class.
/// </summary>
public static class ComponentRegistry
{
    public static void Add(AuthoredClass c) => throw new NotImplementedException();
    public static AuthoredClass? Find(string name) => throw new NotImplementedException();
    public static AuthoredClass? Find(Type type) => throw new NotImplementedException();
    public static IEnumerable<AuthoredClass> All => throw new NotImplementedException();
}
