namespace BUILD;

public enum BuildingType
{
    Basic = 1,
    Func = 2,
    Product = 3,
    Defend = 4,
    Decorate = 5,
}
