namespace Engine;

/// <summary>How models and sprites share the depth buffer.</summary>
public enum DepthMode
{
    /// <summary>Shared for perspective cameras, by unit for orthographic ones.</summary>
    Auto,
    /// <summary>A model with all it carries draws as one unit at its place in the order.</summary>
    ByUnit,
    /// <summary>One depth buffer; sprites, particles and lines only test.</summary>
    Shared,
}

public enum ClearMode { Color, DepthOnly, Nothing }

/// <summary>Where the commands of a <see cref="CameraCommands"/> run.</summary>
public enum CameraPoint { AfterTransparent, AfterEverything }

/// <summary>Draws what its mask allows, in one sorted list. Screen points are logical pixels from the bottom left.</summary>
[Authored]
public sealed class Camera : Component
{
    /// <summary>The enabled camera marked main; null while its object is off.</summary>
    public static Camera? Main => throw new NotImplementedException();
    /// <summary>All enabled ones by depth, equal depth in creation order.</summary>
    public static IReadOnlyList<Camera> All => throw new NotImplementedException();

    [Authored] public bool IsMain { get; set; }
    /// <summary>Vertical, in degrees.</summary>
    [Authored] public float FieldOfView { get; set; } = 60;
    [Authored] public bool Orthographic { get; set; }
    /// <summary>Half the height.</summary>
    [Authored] public float OrthographicSize { get; set; } = 5;
    [Authored] public float Near { get; set; } = 0.3f;
    [Authored] public float Far { get; set; } = 1000;
    /// <summary>Order of drawing among cameras.</summary>
    [Authored] public float Depth { get; set; }
    /// <summary>One bit a layer; 0 draws nothing.</summary>
    [Authored] public int CullingMask { get; set; } = -1;
    [Authored] public DepthMode DepthMode { get; set; }
    [Authored] public ClearMode Clear { get; set; }
    [Authored] public Color Background { get; set; } = new(0.19f, 0.3f, 0.47f, 0);
    [Authored] public bool DepthTexture { get; set; }
    [Authored] public RenderTexture? Target { get; set; }
    public float Aspect { get; set; }

    public void CopyFrom(Camera other) => throw new NotImplementedException();
    public void ResetAspect() => throw new NotImplementedException();

    public Matrix4x4 View => throw new NotImplementedException();
    public Matrix4x4 Projection { get; set; }
    public void ResetViewProjection() => throw new NotImplementedException();
    /// <summary>While set, front faces wind the other way: for mirrored projections.</summary>
    public static bool InvertCulling { get; set; }

    /// <summary>z is the distance along the camera's axis.</summary>
    public Vector3 WorldToScreen(Vector3 world) => throw new NotImplementedException();
    /// <summary>z is the distance along the camera's axis.</summary>
    public Vector3 ScreenToWorld(Vector3 screen) => throw new NotImplementedException();
    public Vector3 WorldToViewport(Vector3 world) => throw new NotImplementedException();
    public Vector3 ViewportToWorld(Vector3 viewport) => throw new NotImplementedException();
    public Vector3 ScreenToViewport(Vector3 screen) => throw new NotImplementedException();
    public Ray ScreenToRay(Vector2 screen) => throw new NotImplementedException();
    public Ray ViewportToRay(Vector2 viewport) => throw new NotImplementedException();

    /// <summary>Draws once, outside the normal frame.</summary>
    public void RenderNow() => throw new NotImplementedException();
    public void Attach(CameraPoint point, CameraCommands commands) => throw new NotImplementedException();
    public void Detach(CameraPoint point, CameraCommands commands) => throw new NotImplementedException();
    public void DetachAll(CameraPoint point) => throw new NotImplementedException();
    /// <summary>Once, after the next time this camera has drawn.</summary>
    public void AfterRender(Action call) => throw new NotImplementedException();
}

/// <summary>A named list of steps that a camera runs at a point of its drawing.</summary>
public sealed class CameraCommands(string name) : IDisposable
{
    public string Name { get; } = name;
    public void Clear() => throw new NotImplementedException();
    public void DrawRenderer(Renderer renderer, Material material, int pass = 0) => throw new NotImplementedException();
    /// <summary>A null source is the camera's picture so far, a null target the camera's target.</summary>
    public void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) => throw new NotImplementedException();
    public void SetGlobalTexture(string property, Texture texture) => throw new NotImplementedException();
    public void Dispose() => throw new NotImplementedException();
}
