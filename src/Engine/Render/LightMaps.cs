namespace Engine;

/// <summary>The scene's light maps.</summary>
public static class LightMaps
{
    internal static Texture2D?[] All { get; private set; } = [];

    /// <summary>The light map textures; reading returns a copy of the array.</summary>
    public static Texture2D?[] Maps
    {
        get => [.. All];
        set => All = [.. value];
    }

    /// <summary>Whether models cast planar shadows on the ground at height "_H".</summary>
    public static bool Shadows { get; set; }

    internal static void Reset()
    {
        All = [];
        Shadows = false;
    }
}
