/// <summary>What the controls of a small map tell the script of its panel.</summary>
public static class SmallMapEventType
{
    /// <summary>Whether the map is being dragged.</summary>
    public const string DRAGGING_MAP = "SmallMap_SetDragingMapStatus";

    /// <summary>Whether the flag is being dragged.</summary>
    public const string DRAGGING_FLAG = "SmallMap_SetDragingQiziStatus";

    /// <summary>The wanted scale in x and y, and the smallest in x.</summary>
    public const string SCALE_CHANGED = "SmallMap_ScaleChanged";
    public const string SCROLLBAR_PRESSED = "SmallMap_ScrollBar_PointerDown";
}
