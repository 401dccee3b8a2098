public partial class UICamera : Component
{
    public static void showEffect_Alpha1(float tm) => NotBuilt.Log();
}
