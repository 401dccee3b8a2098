namespace Engine;

/// <summary>The scene's light maps.</summary>
public static class LightMaps
{
    internal static Texture2D?[] All { get; private set; } = [];

    /// <summary>A copy when read.</summary>
    public static Texture2D?[] Maps
    {
        get => [.. All];
        set => All = [.. value];
    }

    /// <summary>Planar shadows of models on the ground at height "_H".</summary>
    public static bool Shadows { get; set; }

    internal static void Reset()
    {
        All = [];
        Shadows = false;
    }
}
