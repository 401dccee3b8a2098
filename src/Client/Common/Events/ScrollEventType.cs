/// <summary>Events of snapping scroll views. Both carry the row's name and the number of its stop, counted from 1.</summary>
public static class ScrollEventType
{
    /// <summary>Sent in every frame in which the content is nearly at its stop.</summary>
    public const string ITEM_SELECT = "SCROLLRECT_ITEMSELECT";

    /// <summary>Sent once, when the content has arrived at its stop.</summary>
    public const string ITEM_IN_CENTER = "SCROLLRECT_ITEMINCENTER";
}
