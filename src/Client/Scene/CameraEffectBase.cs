/// <summary>Base of what changes the picture of the camera beside it. Without a shader it only keeps its state.</summary>
public abstract partial class CameraEffectBase : Component
{
    [Authored] public Shader? shader;
    protected Material? mat;
    protected Camera? cam;

    /// <summary>How far the picture is covered.</summary>
    public float alpha
    {
        get => mat?.GetFloat("_A") ?? 0;
        set => mat?.SetFloat("_A", value);
    }

    protected override void OnStart()
    {
        cam = GetComponent<Camera>();
        if (shader != null) mat = new Material(shader);
    }

    protected override void OnDestroyed() => Destroy(mat);

    /// <summary>Draws over the whole screen, once the camera has drawn.</summary>
    protected void DrawOver(int pass)
    {
        if (mat != null) ScreenEffects.Blit(cam?.Target, null, mat, pass);
    }
}
