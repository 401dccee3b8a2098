/// <summary>A switch for each value of an enumeration, kept in the preferences under a prefix and the value's name. All start on.</summary>
sealed class StoredSwitches<T>
    where T : struct, Enum
{
    readonly string prefix;
    readonly Dictionary<T, bool> switches = [];

    public StoredSwitches(string prefix)
    {
        this.prefix = prefix;
        foreach (var kind in Enum.GetValues<T>())
            this[kind] = Prefs.GetInt(prefix + kind, 1) != 0;
    }

    /// <summary>The switch of a value. A number that the enumeration does not name reads the switch of 0.</summary>
    public bool this[T kind]
    {
        get => switches.TryGetValue(kind, out bool on) ? on : switches[default];
        set
        {
            switches[kind] = value;
            Prefs.SetInt(prefix + kind, value ? 1 : 0);
        }
    }
}
