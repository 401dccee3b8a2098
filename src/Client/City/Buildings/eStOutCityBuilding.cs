namespace BUILD;

/// <summary>A building outside the city.</summary>
public struct eStOutCityBuilding
{
    public int gid;
    public int id;
    public int level;
    public int x;
    public int y;
}
