namespace Engine;

/// <summary>A member that templates may fill. The value is of exactly <see cref="Type"/>.</summary>
public sealed record AuthoredField(string Name, Type Type, Func<object, object?> Get, Action<object, object?> Set)
{
    /// <summary>For floats: without boxing, since animations set them every frame.</summary>
    public Action<object, float>? SetFloat { get; init; }
}

/// <summary>A method that may be called by name. <see cref="ArgumentType"/> is null without a parameter.</summary>
public sealed record CallableMethod(string Name, Type? ArgumentType, Func<object, object?, object?> Call)
{
    /// <summary>The form of the same name that takes a second argument: the value that a wired control reports.</summary>
    public ReportMethod? WithReport { get; init; }

    internal object? Invoke(object target, object? arg) => Call(target, Fit(arg, ArgumentType));

    internal object? Invoke(object target, object? arg, object? report) =>
        WithReport is { } m ? m.Call(target, Fit(arg, m.ArgumentType), Fit(report, m.ReportType)) : Invoke(target, arg);

    /// <summary>The argument as the method wants it: numbers are converted, a text is read as in a template, nothing becomes the type's zero.</summary>
    static object? Fit(object? arg, Type? type)
    {
        if (type == null)
            return null;
        if (type.IsInstanceOfType(arg))
            return arg;
        if (arg == null)
            return type.IsValueType ? System.Runtime.CompilerServices.RuntimeHelpers.GetUninitializedObject(type) : null;
        if (arg is string text && !type.IsPrimitive && ValueReader.TryRead(type, text, out object? value))
            return value;
        return type.IsEnum ? Enum.ToObject(type, arg) : Convert.ChangeType(arg, type);
    }
}

public sealed record ReportMethod(Type ArgumentType, Type ReportType, Func<object, object?, object?, object?> Call);

/// <summary>What is known of a component class, or of a record that templates nest.</summary>
public sealed record AuthoredClass(
    string Name,
    Type Type,
    Func<object>? Create,
    IReadOnlyDictionary<string, AuthoredField> Fields,
    IReadOnlyDictionary<string, CallableMethod> Methods
)
{
    /// <summary>Copies the authored values from one object of the class to another.</summary>
    public Action<object, object, CopyMap>? Copy { get; init; }

    /// <summary>By the name that a template says, the first letter in either case.</summary>
    public AuthoredField? FindField(string name)
    {
        if (name.Length == 0)
            return null;
        if (Fields.TryGetValue(name, out var field))
            return field;
        char first = char.IsUpper(name[0]) ? char.ToLowerInvariant(name[0]) : char.ToUpperInvariant(name[0]);
        return Fields.GetValueOrDefault(first + name[1..]);
    }
}

/// <summary>
/// Classes by the name that templates say: the simple class name, or the full one where two classes share it. Filled by
/// generated code when an assembly is loaded; there is no other road from a text to a class.
/// </summary>
public static class ComponentRegistry
{
    static readonly Dictionary<string, Entry> byFullName = [];
    static readonly Dictionary<string, Entry?> bySimpleName = [];
    static readonly Dictionary<Type, AuthoredClass?> byType = [];

    public static void Add(AuthoredClass c) => Add(c.Type.FullName!, () => c);

    /// <summary>The class is described when somebody asks for it.</summary>
    public static void Add(string fullName, Func<AuthoredClass> describe)
    {
        var entry = new Entry(fullName, describe);
        lock (byFullName)
        {
            byFullName[fullName] = entry;
            string simple = fullName[(fullName.LastIndexOfAny(['.', '+']) + 1)..];
            if (!bySimpleName.TryAdd(simple, entry) && bySimpleName[simple]?.FullName != fullName)
                bySimpleName[simple] = null;
            byType.Clear();
        }
    }

    public static AuthoredClass? Find(string name)
    {
        lock (byFullName)
            return (bySimpleName.GetValueOrDefault(name) ?? byFullName.GetValueOrDefault(name))?.Class;
    }

    public static AuthoredClass? Find(Type type)
    {
        lock (byFullName)
        {
            if (byType.TryGetValue(type, out var found))
                return found;
            return byType[type] = byFullName.GetValueOrDefault(type.FullName ?? "")?.Class;
        }
    }

    public static IEnumerable<AuthoredClass> All
    {
        get
        {
            lock (byFullName)
                return [.. byFullName.Values.Select(e => e.Class)];
        }
    }

    sealed class Entry(string fullName, Func<AuthoredClass> describe)
    {
        AuthoredClass? described;
        public string FullName => fullName;
        public AuthoredClass Class => described ??= describe();
    }
}
