namespace Engine;

/// <summary>
/// Root of interface elements. With a camera its elements have real world positions seen by that camera; without one it lies over
/// everything and a unit is a logical pixel from the bottom left. Nested canvases follow their parent's order unless they override it.
/// </summary>
public sealed class Canvas : Component
{
    static readonly List<Canvas> all = [];

    /// <summary>
    /// The canvas's own camera, which templates and copies carry: a copy of a nested canvas must not keep the camera of its former root.
    /// </summary>
    [Authored]
    Camera? camera;

    /// <summary>All enabled canvases, oldest first.</summary>
    public static IReadOnlyList<Canvas> All => all;
    internal static List<Canvas> List => all;

    /// <summary>
    /// The camera that sees the canvas. A nested canvas returns the camera of its root; its own camera counts only while it is a root.
    /// </summary>
    public Camera? Camera
    {
        get => GameObject is not null && Above(Transform.Parent) is { } outer ? outer.Camera : camera;
        set
        {
            camera = value;
            Refit();
        }
    }

    /// <summary>The height, in its own units, with which a root canvas fills the view. 0 leaves position and size as they are.</summary>
    [Authored]
    public float ReferenceHeight
    {
        get;
        set
        {
            field = value;
            Refit();
        }
    }

    /// <summary>Distance from the camera of a canvas that fills its view.</summary>
    [Authored]
    public float PlaneDistance
    {
        get;
        set
        {
            field = value;
            Refit();
        }
    } = 100;

    /// <summary>Whether the canvas keeps its position in the world instead of being fitted to the screen.</summary>
    [Authored]
    public bool WorldSpace
    {
        get;
        set
        {
            field = value;
            Refit();
        }
    }

    [Authored]
    public bool OverrideSorting
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                GameObject?.Transform.MarkTreeChanged();
            }
        }
    }

    [Authored]
    public int SortingOrder { get; set; }

    [Authored]
    public int SortingLayer { get; set; }
    protected internal override bool NeedsRect => true;

    /// <summary>Whether no canvas lies above, not even one that is switched off: that one hides all canvases below itself.</summary>
    public bool IsRoot
    {
        get
        {
            for (var t = Transform.Parent; t is not null; t = t.Parent)
                foreach (var c in t.GameObject.Components)
                    if (c is Canvas)
                        return false;
            return true;
        }
    }

    public Canvas Root
    {
        get
        {
            var root = this;
            while (Above(root.Transform.Parent) is { } above)
                root = above;
            return root;
        }
    }

    /// <summary>Brings all layout and meshes up to date now.</summary>
    public static void UpdateAll() => CanvasFrame.Update();

    /// <summary>The flattened elements of the canvas, while it is a root.</summary>
    internal CanvasTree Tree => field ??= new(this);

    /// <summary>Height of the main interface in its own units.</summary>
    internal const float InterfaceHeight = 640;

    /// <summary>The number of real pixels for one unit of the main interface.</summary>
    internal static float InterfacePixels => Screen.Height * Screen.PixelScale / InterfaceHeight;

    /// <summary>The nearest enabled canvas on the object or above it.</summary>
    internal static Canvas? Above(Transform? t)
    {
        for (; t is not null; t = t.Parent)
            foreach (var c in t.GameObject.Components)
                if (c is Canvas { IsActive: true } canvas)
                    return canvas;
        return null;
    }

    /// <summary>The camera that pointer and screen points go through; null for overlays.</summary>
    internal Camera? EventCamera =>
        Camera != null ? Camera
        : WorldSpace ? Onlooker
        : null;

    /// <summary>The camera that shows the canvas on the screen: the main one if it does, else the topmost.</summary>
    Camera? Onlooker
    {
        get
        {
            Camera? found = null;
            foreach (var seeing in Camera.All)
            {
                if (seeing.Target != null || (seeing.CullingMask & (1 << GameObject.Layer)) == 0)
                    continue;
                if (seeing.IsMain)
                    return seeing;
                found = seeing;
            }
            return found;
        }
    }
    internal bool IsOverlay => !WorldSpace && Camera == null;

    /// <summary>The number of real pixels for one unit of the canvas.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>The position of the canvas's origin on the screen, in real pixels.</summary>
    internal Vector2 PixelOrigin { get; private set; }

    /// <summary>Whether the canvas stands upright and parallel to the screen, so that text can keep to whole pixels.</summary>
    internal bool IsFlat { get; private set; }

    /// <summary>Fits a root canvas to the screen and measures its pixels. Called once a frame.</summary>
    internal void Fit()
    {
        if (ReferenceHeight > 0 && !WorldSpace)
            FillView((RectTransform)Transform, ReferenceHeight);
        else
            MeasurePixels();
    }

    /// <summary>Fits the canvas at once, so that its size is right straight after a setting has changed.</summary>
    void Refit()
    {
        if (GameObject is not null && IsActive && IsRoot)
            Fit();
    }

    void FillView(RectTransform rect, float height)
    {
        var screen = Camera != null ? Camera.PixelSize : new(Screen.Width, Screen.Height);
        float aspect = Camera != null ? Camera.Aspect : screen.X / screen.Y;
        float scale = screen.Y / height;
        Vector3 position = new(screen / 2, 0);
        if (Camera != null)
        {
            float view = Camera.Orthographic
                ? Camera.OrthographicSize * 2
                : 2 * PlaneDistance * MathF.Tan(Camera.FieldOfView * MathF.PI / 360);
            scale = view / height;
            position = Camera.Transform.Position + Camera.Transform.Forward * PlaneDistance;
            rect.Rotation = Camera.Transform.Rotation;
        }
        var size = new Vector2(MathF.Ceiling(height * aspect - 0.001f), MathF.Ceiling(height));
        if (rect.Size != size || rect.Pivot != new Vector2(0.5f))
            rect.Set(new(0.5f), new(0.5f), new(0.5f), rect.AnchoredPosition, size);
        rect.Position = position;
        rect.LocalScale = new Vector3(scale) / (rect.Parent?.LossyScale ?? Vector3.One);
        PixelsPerUnit = screen.Y * Screen.PixelScale / height;
        PixelOrigin = screen * Screen.PixelScale / 2;
        IsFlat = true;
    }

    void MeasurePixels()
    {
        const float far = 100;
        Vector3 origin = Transform.Position;
        Vector3 up = Transform.TransformPoint(new(0, far, 0));
        if (EventCamera is { } eye && eye != null)
        {
            origin = eye.WorldToScreen(origin);
            up = eye.WorldToScreen(up);
        }
        var way = new Vector2(up.X - origin.X, up.Y - origin.Y);
        PixelsPerUnit = way.Length() / far * Screen.PixelScale;
        PixelOrigin = new Vector2(origin.X, origin.Y) * Screen.PixelScale;
        IsFlat = IsOverlay && Math.Abs(way.X) < 0.001f;
    }

    protected override void OnEnabled()
    {
        int at = all.Count;
        while (at > 0 && all[at - 1].InstanceId > InstanceId)
            at--;
        all.Insert(at, this);
        Transform.MarkTreeChanged();
        if (IsRoot)
            Fit();
    }

    protected override void OnDisabled()
    {
        all.Remove(this);
        Transform.MarkTreeChanged();
    }

    internal static void ResetAll() => all.Clear();
}
