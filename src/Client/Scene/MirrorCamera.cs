/// <summary>Mirrors the picture of its camera left to right, so that the skills of enemies are seen from their side.</summary>
public partial class MirrorCamera : Component
{
    Camera camera;

    protected override void OnCreated() => camera = GetComponent<Camera>()!;

    protected override void OnDestroyed() => camera?.ResetViewProjection();

    protected override void OnPreCull()
    {
        camera.ResetViewProjection();
        camera.Projection *= Matrix4x4.CreateScale(-1, 1, 1);
    }

    protected override void OnPreRender() => Camera.InvertCulling = true;

    protected override void OnPostRender() => Camera.InvertCulling = false;
}
