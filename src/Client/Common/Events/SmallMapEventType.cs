/// <summary>Events that the controls of a small map send to the script of its panel.</summary>
public static class SmallMapEventType
{
    /// <summary>Carries whether the map is being dragged.</summary>
    public const string DRAGGING_MAP = "SmallMap_SetDragingMapStatus";

    /// <summary>Carries whether the flag is being dragged.</summary>
    public const string DRAGGING_FLAG = "SmallMap_SetDragingQiziStatus";

    /// <summary>Carries the wanted scale in x and y, and the smallest scale in x.</summary>
    public const string SCALE_CHANGED = "SmallMap_ScaleChanged";
    public const string SCROLLBAR_PRESSED = "SmallMap_ScrollBar_PointerDown";
}
