using Engine;

namespace Gallery.Shown;

sealed class Controls : GalleryScene
{
    public override string Name => "controls";
    public override string Shows => "a panel with every control";

    public override void Build()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Background = new Color(0.95f, 0.9f, 0.78f);
    }
}
