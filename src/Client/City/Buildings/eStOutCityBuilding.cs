namespace BUILD;

/// <summary>
/// The record of a building outside the city. Nothing here uses it; scripts read such buildings from the server's messages.
/// </summary>
public struct eStOutCityBuilding
{
    public int gid;
    public int id;
    public int level;
    public int x;
    public int y;
}
