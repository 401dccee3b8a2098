/// <summary>Events that the parts of the campaign map send to each other and to the scripts.</summary>
public static class BigMapEventType
{
    /// <summary>The view has moved. Carries its centre, width and height, in units of the small map.</summary>
    public const string VIEW_MOVED = "SMALL_MAP_MOVE";

    /// <summary>Scripts ask to move the view to a point of the small map.</summary>
    public const string MOVE_VIEW = "SMALL_MAP_TO_MOVE_MAP";

    /// <summary>The camera has moved over the map.</summary>
    public const string UPDATE = "BIG_MAP_UPDATE";
    public const string SET_SIZE = "BIG_MAP_SET_SIZE";
    public const string ROLE_MOVE = "BIG_MAP_RPG_ROLE_MOVE";
}
