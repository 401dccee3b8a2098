namespace BUILD;

/// <summary>A call of a building's script that waits for its turn. The building owns the table.</summary>
public class BuildingLuaInfo
{
    public int gid;
    public string funcName = "";
    public LuaTableRef? lua;
    public Transform? transform;
}
