namespace BUILD;

/// <summary>The categories of buildings. Nothing here uses it; the scripts tell the categories apart by number.</summary>
public enum BuildingType
{
    Basic = 1,
    Func = 2,
    Product = 3,
    Defend = 4,
    Decorate = 5,
}
