namespace Engine;

/// <summary>
/// Classes by the name that templates say: the simple class name, or the full one where two classes share it. Filled by generated code when
/// an assembly is loaded; there is no other way to look up a class by name.
/// </summary>
public static class ComponentRegistry
{
    static readonly Dictionary<string, Entry> byFullName = [];
    static readonly Dictionary<string, Entry?> bySimpleName = [];
    static readonly Dictionary<Type, AuthoredClass?> byType = [];

    public static void Add(AuthoredClass c) => Add(c.Type.FullName!, () => c);

    /// <summary>Registers a class whose description is built on first use.</summary>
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
