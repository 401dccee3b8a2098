namespace Engine;

/// <summary>A member that templates may fill. The value is of exactly <see cref="Type"/>.</summary>
public sealed record AuthoredField(string Name, Type Type, Func<object, object?> Get, Action<object, object?> Set)
{
    /// <summary>Sets a float member without boxing, since animations set such members every frame.</summary>
    public Action<object, float>? SetFloat { get; init; }
}

/// <summary>The registry's description of a component class, or of a record that templates nest.</summary>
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

    /// <summary>Returns the field that a template names, the first letter in either case; null when there is none.</summary>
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
