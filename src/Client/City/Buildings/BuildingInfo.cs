namespace BUILD;

/// <summary>A building's claim on cells.</summary>
[LuaVisible]
public class BuildingInfo
{
    /// <summary>The id of this one building.</summary>
    public int gid;

    /// <summary>The building's kind: a row of the building definitions.</summary>
    public int id;

    /// <summary>The occupancy keys of the building's cells.</summary>
    public List<int> maps = [];
}
