using kq.city;

namespace BUILD;

/// <summary>An object on an object layer of the city or the siege.</summary>
public class ObjInfo
{
    /// <summary>The type number of the object's layer.</summary>
    public int type;
    public GameObject? obj;
    public Transform? titleTr;
    public string? spriteName;

    /// <summary>With <see cref="gridY"/>, the object's base cell.</summary>
    public int gridX;
    public int gridY;
    public float worldCenterX;
    public float worldCenterY;
}
