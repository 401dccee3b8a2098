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

/// <summary>A placement that waits to be carried out.</summary>
public class TempBuildingInfo
{
    public int gid;
    public int id;
    public int x;
    public int y;

    public void Clear() => gid = id = x = y = 0;
}

/// <summary>A call of a building's script that waits for its turn. The building owns the table.</summary>
public class BuildingLuaInfo
{
    public int gid;
    public string funcName = "";
    public LuaTableRef? lua;
    public Transform? transform;
}

/// <summary>The title over a building. Times are seconds.</summary>
public class BuildingTitleInfo
{
    public int buildingGid;
    public GameObject? go;

    /// <summary>The progress bar.</summary>
    public Transform? spriteTrans;
    public WorldText? timeText;
    public WorldText? freeTimeText;
    public Transform? proIconSpri;
    public Transform? iconSpri;
    public Transform? otherIconSpri;
    public int allTime;

    /// <summary>The part of <see cref="allTime"/> that is done.</summary>
    public float start;
    public int freeTime;
    public string? icon;
    public string? otherIcon;
}

/// <summary>A title that was asked for before the building had its title object. Times are seconds.</summary>
public class BuildingTempTitleInfo
{
    public int buildingGid;

    /// <summary>The icon.</summary>
    public string? res;
    public int allTime;
    public float start;
    public int freeTime;

    /// <summary>The second icon, or "none".</summary>
    public string otherRes = "none";
}

public enum BuildingType
{
    Basic = 1,
    Func = 2,
    Product = 3,
    Defend = 4,
    Decorate = 5,
}

/// <summary>A building outside the city.</summary>
public struct eStOutCityBuilding
{
    public int gid;
    public int id;
    public int level;
    public int x;
    public int y;
}
