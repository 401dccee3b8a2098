namespace BUILD;

/// <summary>A title that was asked for before the building had its title object. Times are seconds.</summary>
public class BuildingTempTitleInfo
{
    public int buildingGid;

    /// <summary>The name of the icon's sprite.</summary>
    public string? res;
    public int allTime;
    public double start;
    public int freeTime;

    /// <summary>The second icon, or "none".</summary>
    public string otherRes = "none";
}
