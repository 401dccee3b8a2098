namespace kq.model;

/// <summary>The logic types of items. Nothing here uses it; the rules for items are in the scripts.</summary>
public static class ItemLogicType
{
    public const int ITEM_LOGCI_TYPE_EXP = 1001;
    public const int ITEM_LOGCI_TYPE_GROCERIES = 1002;
    public const int ITEM_LOGIC_TYPE_WRAITHSTONE = 1003;
    public const int ITEM_LOGIC_TYPE_ITENSIFYSTONE = 1004;
    public const int ITEM_LOGIC_TYPE_GIFT = 1005;
    public const int ITEM_LOGIC_TYPE_TREASURE = 1006;
    public const int ITEM_LOGIC_TYPE_EQUIP = 1007;
}
