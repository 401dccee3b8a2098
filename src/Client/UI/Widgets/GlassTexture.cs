public partial class GlassTexture : Component
{
    [Authored]
    public Canvas? cas;

    /// <summary>Takes a blurred picture of the scene and stops drawing it.</summary>
    public void EnableAirDistortion(int colorType) => NotBuilt.Log();
}
