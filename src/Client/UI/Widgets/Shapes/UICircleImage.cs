/// <summary>Shows the part of its sprite that lies under a disc, a ring or a rectangle.</summary>
[LuaVisible("UICircleImage")]
public class UICircleImage : Image
{
    [LuaVisible]
    public enum MaskType
    {
        circle = 1,
        square = 2,
    }

    const int MostSegments = 4096;

    /// <summary>
    /// The most turns that are drawn. A second turn closes the shape and lies over the first; further ones show nothing new.
    /// </summary>
    const float MostTurns = 2;

    [Authored]
    public MaskType masktype
    {
        get;
        set => Change(ref field, value);
    } = MaskType.circle;

    /// <summary>The drawn part of the full turn, counter-clockwise from the right. Only exactly 1 closes the shape.</summary>
    [Authored]
    public float FillPercent
    {
        get;
        set => Change(ref field, value);
    } = 1;

    /// <summary>True for a disc, false for a ring.</summary>
    [Authored]
    public bool Fill
    {
        get;
        set => Change(ref field, value);
    } = true;

    /// <summary>The width of the ring.</summary>
    [Authored]
    public float Thickness
    {
        get;
        set => Change(ref field, value);
    } = 5;

    /// <summary>Segments of a full turn.</summary>
    [Authored]
    public int Segements
    {
        get;
        set => Change(ref field, value);
    } = 20;

    /// <summary>The width of the rectangle that is drawn when <see cref="masktype"/> is not the circle.</summary>
    [Authored]
    public float wide
    {
        get;
        set => Change(ref field, value);
    } = 1;

    [Authored]
    public float high
    {
        get;
        set => Change(ref field, value);
    } = 2;

    /// <summary>The centre of the rectangle, in the element's own space.</summary>
    [Authored]
    public Vector2 centerpos
    {
        get;
        set => Change(ref field, value);
    }

    protected override void OnCreated() => LimitThickness();

    protected override void OnRectChanged()
    {
        LimitThickness();
        base.OnRectChanged();
    }

    protected override void PopulateMesh(UiMesh mesh)
    {
        if (masktype == MaskType.circle && (FillPercent > MostTurns || Segements > MostSegments))
            Excess.Report(this, $"FillPercent is drawn up to {MostTurns}, Segements up to {MostSegments}");
        var picture = new SpriteCutout(mesh, Shown, Rect.Rect, Color);
        if (masktype != MaskType.circle)
            SetSquareMesh(mesh, picture);
        else if (Fill)
            SetDiscMesh(mesh, picture);
        else
            SetRingMesh(mesh, picture);
    }

    int DrawnSegments => Math.Clamp(Segements, 0, MostSegments);
    int RimPoints => (int)MathF.Ceiling(Math.Clamp(FillPercent, 0, MostTurns) * DrawnSegments);
    float Radius => Math.Min(Rect.Size.X, Rect.Size.Y) / 2;

    void SetDiscMesh(UiMesh mesh, in SpriteCutout picture)
    {
        picture.AddVertex(Rect.Rect.Center);
        for (int i = 0; i < RimPoints; i++)
            picture.AddVertex(OnCircle(i, Radius));
        mesh.AddFan(closed: FillPercent == 1);
    }

    void SetRingMesh(UiMesh mesh, in SpriteCutout picture)
    {
        int points = RimPoints;
        for (int i = 0; i < points; i++)
        {
            picture.AddVertex(OnCircle(i, Radius - Thickness));
            picture.AddVertex(OnCircle(i, Radius));
        }
        int segments = FillPercent == 1 ? points : points - 1;
        for (int i = 0; i < segments; i++)
        {
            int inner = 2 * i;
            int nextInner = 2 * ((i + 1) % points);
            mesh.AddTriangle(inner + 1, inner, nextInner + 1);
            mesh.AddTriangle(inner, nextInner, nextInner + 1);
        }
    }

    void SetSquareMesh(UiMesh mesh, in SpriteCutout picture)
    {
        picture.AddVertex(centerpos);
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(1, 1), new(-1, 1), new(-1, -1), new(1, -1)])
            picture.AddVertex(centerpos + corner * new Vector2(wide, high) / 2);
        mesh.AddFan(closed: true);
    }

    Vector2 OnCircle(int segment, float radius)
    {
        var (sin, cos) = MathF.SinCos(segment * MathF.Tau / DrawnSegments);
        return Rect.Rect.Center + new Vector2(cos, sin) * radius;
    }

    /// <summary>Limits the ring's thickness to the radius. An element that has no size yet keeps its thickness for later.</summary>
    void LimitThickness()
    {
        if (masktype == MaskType.circle && Rect.Size.X > 0)
            Thickness = Math.Clamp(Thickness, 0, Rect.Size.X / 2);
    }

    void Change<T>(ref T setting, T value)
    {
        setting = value;
        MarkVerticesDirty();
    }
}
