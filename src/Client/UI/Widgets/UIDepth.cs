public partial class UIDepth : Component
{
    public static int addorder = 10;

    public void updateLayer(int sortingOrder) => NotBuilt.Log();
}
