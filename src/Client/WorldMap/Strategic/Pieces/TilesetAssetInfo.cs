namespace SLG;

/// <summary>Where the sprite of a tile comes from.</summary>
[LuaVisible]
public class TilesetAssetInfo
{
    /// <summary>The sprite's category.</summary>
    public string abName = "";
    public string assetName = "";

    /// <summary>Degrees about z.</summary>
    public int angle;
}
