using System.Diagnostics.CodeAnalysis;

/// <summary>The base of effects on the picture of the camera on the same object. Without a shader an effect only keeps its state.</summary>
public abstract partial class CameraEffectBase : Component
{
    [Authored]
    public Shader? shader;
    protected Material? mat;
    public Camera? cam { get; private set; }

    /// <summary>How far the picture is covered.</summary>
    public float alpha
    {
        get => mat?.GetFloat("_A") ?? 0;
        set => mat?.SetFloat("_A", value);
    }

    protected override void OnStart()
    {
        cam = GetComponent<Camera>();
        if (shader != null)
            mat = MakeMaterial(shader);
    }

    protected override void OnDestroyed() => Destroy(mat);

    protected static Material MakeMaterial(Shader shader) => new(shader);

    /// <summary>Makes sure that the render texture has this size. Returns true when a new one was created.</summary>
    protected static bool MakeTex([NotNull] ref RenderTexture? rt, int w, int h)
    {
        if (rt != null && rt.Width == w && rt.Height == h)
            return false;
        ReleaseTex(ref rt);
        rt = new RenderTexture(w, h, depth: 0);
        return true;
    }

    protected static void ReleaseTex(ref RenderTexture? rt)
    {
        RenderTexture.Release(rt);
        rt = null;
    }

    /// <summary>Creates a second camera at the place of the first, switched off, that draws over what is there.</summary>
    protected Camera CreateSubCamera()
    {
        var sub = new GameObject("SubCamera");
        sub.Transform.SetParent(Transform, false);
        var camera = sub.AddComponent<Camera>();
        if (cam != null)
            camera.CopyFrom(cam);
        camera.DepthTexture = false;
        camera.Clear = ClearMode.Nothing;
        camera.Enabled = false;
        return camera;
    }

    /// <summary>Draws over the whole screen, once the camera has drawn.</summary>
    protected void DrawOver(int pass)
    {
        if (mat != null)
            ScreenEffects.Blit(cam?.Target, null, mat, pass);
    }
}
