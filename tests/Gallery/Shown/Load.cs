/*
 * Shows the world that LoadedWorld builds with its default counts.
 */
namespace Gallery.Shown;

sealed class Load : GalleryScene
{
    public override string Name => "load";
    public override string Shows => "20,000 sprites, 50 walking puppets, 200 names and a panel";

    public override void Build() => LoadedWorld.Build();
}
