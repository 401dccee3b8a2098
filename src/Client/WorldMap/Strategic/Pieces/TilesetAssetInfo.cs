namespace SLG;

/// <summary>Where the sprite of a tile comes from.</summary>
[LuaVisible]
public class TilesetAssetInfo
{
    /// <summary>The sprite's category.</summary>
    public string abName = "";
    public string assetName = "";

    /// <summary>The tile's rotation about z, in degrees.</summary>
    public int angle;
}
