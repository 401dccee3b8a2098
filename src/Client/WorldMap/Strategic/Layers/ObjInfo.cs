namespace SLG;

/// <summary>An object on an object layer of the world map.</summary>
public class ObjInfo
{
    /// <summary>The number of the object's layer.</summary>
    public int type;
    public GameObject? obj;
    public Transform? titleTr;
    public string? spriteName;
    public int gridX;
    public int gridY;

    /// <summary>The offset from the cell's centre to <see cref="obj"/>, in map units.</summary>
    public float offsetX;
    public float offsetY;

    /// <summary>Whether the object gets the title of its layer.</summary>
    public bool isShowTitle = true;
}
