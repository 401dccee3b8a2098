/*
 * Keeps one shared shader for each entry of Effects.All, found by name, and one table of global
 * property values. The constructor is private and the shaders are built once, when the type is
 * initialised, so Find hands out the same instance each time. The SetGlobal methods turn a
 * property name into its id and write to Globals; ResetGlobals brings back the standard values.
 */
namespace Engine;

/// <summary>A named effect of the engine.</summary>
public sealed class Shader : EngineObject
{
    /// <summary>
    /// Must stand above Default and Copy: static initialisers run from top to bottom, and those two
    /// read this table.
    /// </summary>
    static readonly Dictionary<string, Shader> all = Effects.All.ToDictionary(e => e.Name, e => new Shader(e));
    static readonly HashSet<string> reported = [];

    internal static readonly Shader Default = all[Effects.Default.Name];
    internal static readonly Shader Copy = all[Effects.Copy.Name];

    Shader(Effect effect)
    {
        Effect = effect;
        Name = effect.Name;
    }

    internal Effect Effect { get; }
    internal static PropertyValues Globals { get; } = StandardGlobals();

    public bool Supported => true;

    /// <summary>Returns the shader of that name; null for an unknown name, which is logged once.</summary>
    public static Shader? Find(string name)
    {
        if (all.TryGetValue(name, out var found))
            return found;
        // Add returns true only for a name not yet in the set, which keeps repeated lookups from
        // flooding the log.
        if (reported.Add(name))
            Log.Warning($"There is no shader '{name}'");
        return null;
    }

    /// <summary>Compiles the shader ahead as <see cref="Material.WarmUp"/> does, for materials without keywords.</summary>
    public void WarmUp(Texture? texture = null) => new Material(this) { MainTexture = texture }.WarmUp();

    public static void SetGlobalFloat(string property, float value) => Globals.Set(PropertyIds.Of(property), new Vector4(value, 0, 0, 0));

    public static void SetGlobalColor(string property, Color value) => Globals.Set(PropertyIds.Of(property), value.ToVector());

    public static void SetGlobalVector(string property, Vector4 value) => Globals.Set(PropertyIds.Of(property), value);

    public static void SetGlobalTexture(string property, Texture? value) => Globals.Set(PropertyIds.Of(property), value);

    internal static void ResetGlobals()
    {
        // After this an unknown name is logged once more.
        reported.Clear();
        Globals.CopyFrom(StandardGlobals());
    }

    static PropertyValues StandardGlobals()
    {
        var g = new PropertyValues();
        // The vector has length 1.5, so the stored direction is about (-0.33, -0.67, 0.67).
        g.Set(PropertyIds.ShadowDir, new Vector4(Vector3.Normalize(new(-0.5f, -1, 1)), 0));
        g.Set(PropertyIds.ShadowColor, new Vector4(0, 0, 0, 0.3f));
        return g;
    }
}
