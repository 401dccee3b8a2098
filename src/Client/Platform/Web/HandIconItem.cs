/// <summary>One head icon in memory, and the scripts that wait for it.</summary>
public sealed class HandIconItem
{
    /// <summary>The player's id; null for the icons of computer-controlled players.</summary>
    public string? userid;
    public string? zone;

    /// <summary>The look-up's query, and the key in the disk cache.</summary>
    public string msg = "";
    public readonly Queue<LuaFunctionRef?> callbacks = [];
    public Texture2D? img;
    public Sprite? sp;

    /// <summary>File name and update time of <see cref="img"/>: set only once the picture is there.</summary>
    public IconCofng? shown;

    /// <summary>When a request for the icon last succeeded, in seconds since the start.</summary>
    public float updateTm;
}
