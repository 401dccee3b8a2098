/*
 * Leaves the scene building to Crowds.Army, whose default count gives the 120 figures.
 */
namespace Gallery.Shown;

sealed class Army : GalleryScene
{
    public override string Name => "army";
    public override string Shows => "120 marching figures with shadows";

    public override void Build() => Crowds.Army();
}
