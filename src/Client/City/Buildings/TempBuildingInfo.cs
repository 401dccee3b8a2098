namespace BUILD;

/// <summary>A placement that waits to be carried out.</summary>
public class TempBuildingInfo
{
    public int gid;
    public int id;
    public int x;
    public int y;

    public void Clear() => gid = id = x = y = 0;
}
