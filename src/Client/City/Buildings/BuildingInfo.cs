namespace BUILD;

/// <summary>A building's claim on cells.</summary>
[LuaVisible]
public class BuildingInfo
{
    /// <summary>The building itself.</summary>
    public int gid;

    /// <summary>Its kind: a row of the building definitions.</summary>
    public int id;

    /// <summary>The occupancy keys of its cells.</summary>
    public List<int> maps = [];
}
