namespace BUILD;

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
