namespace Engine;

/// <summary>How models and sprites share the depth buffer.</summary>
public enum DepthMode
{
    /// <summary><see cref="Shared"/> for perspective cameras, <see cref="ByUnit"/> for orthographic ones.</summary>
    Auto,

    /// <summary>A model with all it carries draws as one unit at its place in the order.</summary>
    ByUnit,

    /// <summary>All models share one depth buffer; sprites, particles and lines test the depth but do not write it.</summary>
    Shared,
}

public enum ClearMode
{
    Color,
    DepthOnly,
    Nothing,
}

/// <summary>Draws the layers of its culling mask, in one sorted list. Screen points are logical pixels from the bottom left.</summary>
[Authored]
public sealed partial class Camera : Component
{
    static readonly List<Camera> all = [];
    float depth;
    float aspect;
    Matrix4x4? projection;

    /// <summary>The enabled camera marked main; null while its object is off.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var c in all)
                if (c.IsMain)
                    return c;
            return null;
        }
    }

    /// <summary>All enabled cameras by depth; equal depths keep creation order.</summary>
    public static IReadOnlyList<Camera> All => all;

    [Authored]
    public bool IsMain { get; set; }

    /// <summary>The vertical field of view in degrees.</summary>
    [Authored]
    public float FieldOfView { get; set; } = 60;

    [Authored]
    public bool Orthographic { get; set; }

    /// <summary>Half the height of an orthographic view, in world units.</summary>
    [Authored]
    public float OrthographicSize { get; set; } = 5;

    [Authored]
    public float Near { get; set; } = 0.3f;

    [Authored]
    public float Far { get; set; } = 1000;

    /// <summary>Order of drawing among cameras.</summary>
    [Authored]
    public float Depth
    {
        get => depth;
        set
        {
            depth = value;
            if (all.Remove(this))
                Enlist();
        }
    }

    /// <summary>The layers to draw, one bit for each; 0 draws nothing.</summary>
    [Authored]
    public int CullingMask { get; set; } = -1;

    [Authored]
    public DepthMode DepthMode { get; set; }

    [Authored]
    public ClearMode Clear { get; set; }

    [Authored]
    public Color Background { get; set; } = new(0.19f, 0.3f, 0.47f, 0);

    [Authored]
    public bool DepthTexture { get; set; }

    [Authored]
    public RenderTexture? Target { get; set; }

    /// <summary>The ratio of width to height; until set, that of the target or the screen.</summary>
    public float Aspect
    {
        get => aspect > 0 ? aspect : PixelSize.X / PixelSize.Y;
        set => aspect = value;
    }

    /// <summary>Copies the settings of another camera; the transform and <see cref="IsMain"/> stay.</summary>
    public void CopyFrom(Camera other)
    {
        FieldOfView = other.FieldOfView;
        Orthographic = other.Orthographic;
        OrthographicSize = other.OrthographicSize;
        Near = other.Near;
        Far = other.Far;
        Depth = other.Depth;
        CullingMask = other.CullingMask;
        DepthMode = other.DepthMode;
        Clear = other.Clear;
        Background = other.Background;
        DepthTexture = other.DepthTexture;
        Target = other.Target;
        aspect = other.aspect;
        projection = other.projection;
    }

    public Matrix4x4 View => Projections.View(Transform.Position, Transform.Rotation);

    /// <summary>The projection matrix; until set, it is computed from the camera's settings.</summary>
    public Matrix4x4 Projection
    {
        get =>
            projection
            ?? (
                Orthographic
                    ? Projections.Orthographic(OrthographicSize, Aspect, Near, Far)
                    : Projections.Perspective(FieldOfView, Aspect, Near, Far)
            );
        set => projection = value;
    }

    public void ResetViewProjection() => projection = null;

    /// <summary>While set, front faces wind the other way: for mirrored projections.</summary>
    public static bool InvertCulling { get; set; }

    /// <summary>Converts a world point to a screen point, whose z is the distance along the camera's axis.</summary>
    public Vector3 WorldToScreen(Vector3 world) => ViewportToScreen(WorldToViewport(world));

    /// <summary>Converts a screen point, whose z is the distance along the camera's axis, to a world point.</summary>
    public Vector3 ScreenToWorld(Vector3 screen) => ViewportToWorld(ScreenToViewport(screen));

    public Vector3 ScreenToViewport(Vector3 screen) => new(screen.X / PixelSize.X, screen.Y / PixelSize.Y, screen.Z);

    Vector3 ViewportToScreen(Vector3 viewport) => new(viewport.X * PixelSize.X, viewport.Y * PixelSize.Y, viewport.Z);

    public Vector3 WorldToViewport(Vector3 world)
    {
        var seen = Vector3.Transform(world, View);
        var clip = Vector4.Transform(seen, Projection);
        float w = clip.W == 0 ? 1e-6f : clip.W; // a point in the camera's own plane lands somewhere far outside
        return new(clip.X / w * 0.5f + 0.5f, clip.Y / w * 0.5f + 0.5f, seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 viewport) =>
        Transform.Position + Vector3.Transform(ViewportToView(viewport), Transform.Rotation);

    public Ray ScreenToRay(Vector2 screen) => ViewportToRay(new(screen.X / PixelSize.X, screen.Y / PixelSize.Y));

    /// <summary>Returns the ray through a viewport point, starting at the near plane.</summary>
    public Ray ViewportToRay(Vector2 viewport)
    {
        Vector3 from = ViewportToView(new(viewport, Near));
        Vector3 to = ViewportToView(new(viewport, Near + 1));
        var turn = Transform.Rotation;
        return new(Transform.Position + Vector3.Transform(from, turn), Vector3.Normalize(Vector3.Transform(to - from, turn)));
    }

    /// <summary>Draws once, outside the normal frame.</summary>
    public void RenderNow() => CameraFrame.Draw(this, once: true);

    /// <summary>The size of the camera's target, or of the screen, in logical pixels.</summary>
    internal Vector2 PixelSize => Target is { IsDestroyed: false } t ? new(t.Width, t.Height) : new(Screen.Width, Screen.Height);

    /// <summary>The light room that the camera is in; null for a camera of the scene.</summary>
    internal LightRoom? Room { get; private set; }

    internal bool SharesDepth => DepthMode == DepthMode.Shared || (DepthMode == DepthMode.Auto && !Orthographic);

    internal static void ResetAll()
    {
        all.Clear();
        InvertCulling = false;
    }

    protected override void OnEnabled()
    {
        Room = GetComponentInParent<LightRoom>();
        Enlist();
    }

    protected override void OnParentChanged() => Room = GetComponentInParent<LightRoom>();

    protected override void OnDisabled() => all.Remove(this);

    void Enlist()
    {
        int at = all.Count;
        while (at > 0 && (all[at - 1].depth > depth || (all[at - 1].depth == depth && all[at - 1].InstanceId > InstanceId)))
            at--;
        all.Insert(at, this);
    }

    /// <summary>
    /// Converts a viewport point (x and y from 0 to 1, z the distance along the axis) to the camera's own space, for any projection.
    /// </summary>
    Vector3 ViewportToView(Vector3 viewport)
    {
        var m = Projection;
        float z = viewport.Z;
        float w = z * m.M34 + m.M44;
        float a = (viewport.X * 2 - 1) * w - z * m.M31 - m.M41;
        float b = (viewport.Y * 2 - 1) * w - z * m.M32 - m.M42;
        float det = m.M11 * m.M22 - m.M12 * m.M21;
        return new((a * m.M22 - b * m.M21) / det, (b * m.M11 - a * m.M12) / det, z);
    }
}
