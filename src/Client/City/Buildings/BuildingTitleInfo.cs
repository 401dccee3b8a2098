namespace BUILD;

/// <summary>The title over a building. Times are seconds.</summary>
public class BuildingTitleInfo
{
    /// <summary>The building whose construction look ends with this title; 0 for a title that never had a count-down.</summary>
    public int buildingGid;
    public GameObject? go;

    /// <summary>
    /// Tells whether <see cref="go"/> still is this building's title: title objects are pooled and may be in use elsewhere.
    /// </summary>
    public ModelUse use;

    /// <summary>The progress bar.</summary>
    public Transform? spriteTrans;
    public WorldText? timeText;
    public WorldText? freeTimeText;
    public Transform? proIconSpri;
    public Transform? iconSpri;
    public Transform? otherIconSpri;
    public int allTime;

    /// <summary>The part of <see cref="allTime"/> that is done. A float that holds days could not take steps of a tenth.</summary>
    public double start;
    public int freeTime;
    public string? icon;
    public string? otherIcon;
}
