namespace kq.model;

/// <summary>An item with its count and its table row. Nothing here uses it; the scripts keep the player's items.</summary>
public class ItemInfo
{
    public int id { get; set; }
    public int num { get; set; }
    public ItemConfig? cfg { get; set; }

    public ItemInfo Clone() => (ItemInfo)MemberwiseClone();
}
