/// <summary>A picture of an activity.</summary>
[LuaVisible("ImageInfo")]
public class ImageInfo
{
    public Texture2D? descImages;

    /// <summary>The picture's file name without its extension.</summary>
    public string name = "";
}
