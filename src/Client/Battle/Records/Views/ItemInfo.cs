namespace kq.model;

public class ItemInfo
{
    public int id { get; set; }
    public int num { get; set; }
    public ItemConfig? cfg { get; set; }

    public ItemInfo Clone() => (ItemInfo)MemberwiseClone();
}
