/*
 * Draws textured bands that face the camera, either along given points or along the path an object
 * has travelled. Collect enters a renderer in the draw list if it has at least two points, and
 * Draw later feeds the points in order to a Band, which puts a quad between each point and the one
 * before. A trail also registers with ParticleFrame while enabled, and its Advance drops old
 * points and records new ones. Draw only reads those points.
 */
namespace Engine;

/// <summary>A band along points, turned towards the viewer, with the picture of its material.</summary>
public sealed class LineRenderer : Renderer
{
    [Authored]
    public Vector3[] Points { get; set; } = [];

    /// <summary>The points move with the object; else they are places in the world.</summary>
    [Authored]
    public bool LocalSpace { get; set; }

    /// <summary>The picture comes again after each unit of length, or as often as its scale says; else it lies along the whole line.</summary>
    [Authored]
    public bool Repeats { get; set; }

    [Authored]
    public float StartWidth { get; set; } = 0.1f;

    [Authored]
    public float EndWidth { get; set; } = 0.1f;

    [Authored]
    public Color StartColor { get; set; } = Color.White;

    [Authored]
    public Color EndColor { get; set; } = Color.White;

    public void SetPoint(int index, Vector3 place)
    {
        // Grows the array so that the index exists, filling any gap with zero vectors: with two
        // points, index 4 gives five, of which 2 and 3 stay at the origin. The array is replaced,
        // so a reference taken earlier no longer sees changes.
        if (index >= Points.Length)
            Points = [.. Points, .. new Vector3[index + 1 - Points.Length]];
        Points[index] = place;
    }

    public override Bounds Bounds
    {
        get
        {
            // Half the larger width is added on all sides because the band can turn any way around
            // its points.
            var bounds = Bounds.Around(Points, Math.Max(StartWidth, EndWidth) / 2);
            return LocalSpace ? bounds.Transformed(Transform.LocalToWorld) : bounds;
        }
    }

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Points.Length < 2)
            return;
        var bounds = Bounds;
        AddPicture(list, view, bounds.Center, bounds.Extents.Length());
    }

    internal override void Draw(Painter painter, int part)
    {
        float length = 0;
        float at = 0;
        // The whole length is needed before the first point can be placed as a share of it.
        for (int i = 1; i < Points.Length; i++)
            length += Vector3.Distance(Points[i - 1], Points[i]);
        // With all points in one spot, the division below would give NaN.
        if (length <= 0)
            return;
        var band = new Band(painter, SharedMaterial);
        var place = LocalSpace ? Place.LocalToWorld : Matrix4x4.Identity;
        for (int i = 0; i < Points.Length; i++)
        {
            if (i > 0)
                at += Vector3.Distance(Points[i - 1], Points[i]);
            // Points at x = 0, 1 and 4 give t = 0, 0.25 and 1; a repeating texture gets 0, 1 and 4
            // instead. Both sums add the same distances in the same order, so t ends at exactly 1.
            float t = at / length;
            // The direction runs from the previous point to the next, so the band bends evenly at
            // a corner; the two ends use their single segment.
            var way = Points[Math.Min(i + 1, Points.Length - 1)] - Points[Math.Max(i - 1, 0)];
            band.Add(
                Vector3.Transform(Points[i], place),
                Vector3.TransformNormal(way, place),
                float.Lerp(StartWidth, EndWidth, t),
                Repeats ? at : t,
                t,
                Color.Lerp(StartColor, EndColor, t)
            );
        }
    }
}

/// <summary>A trail along the path that its object went.</summary>
public sealed class TrailRenderer : Renderer
{
    /// <summary>
    /// The least distance the object must move before another point is recorded.
    /// </summary>
    const float Step = 0.02f;

    readonly List<(Vector3 Place, float Born)> points = []; // oldest first
    /// <summary>
    /// The sum of the seconds passed to Advance. Only differences to Born matter, so Clear need not
    /// reset it.
    /// </summary>
    float clock;

    [Authored]
    public float Time { get; set; } = 1;

    [Authored]
    public float StartWidth { get; set; } = 0.1f;

    [Authored]
    public float EndWidth { get; set; }

    [Authored]
    public Color StartColor { get; set; } = Color.White;

    [Authored]
    public Color EndColor { get; set; } = Color.Clear;

    public void Clear() => points.Clear();

    public override Bounds Bounds
    {
        get
        {
            // Starts from the object's position, so the bounds are valid even without points.
            var (min, max) = (Transform.Position, Transform.Position);
            foreach (var p in points)
                (min, max) = (Vector3.Min(min, p.Place), Vector3.Max(max, p.Place));
            return Bounds.FromMinMax(min - new Vector3(StartWidth / 2), max + new Vector3(StartWidth / 2));
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The clock stands still while disabled, so old points would survive and be joined to the
        // object's new place.
        Clear();
        ParticleFrame.Add(this);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ParticleFrame.Remove(this);
    }

    internal void Advance(float seconds)
    {
        clock += seconds;
        int old = 0;
        // The oldest come first, so the expired points form a prefix. With Time 1 and clock 5, a
        // point born at 3.5 goes and one born at 4 stays.
        while (old < points.Count && clock - points[old].Born > Time)
            old++;
        points.RemoveRange(0, old);
        var here = Place.Position;
        // A resting object adds nothing, so its trail shrinks until a single point is left, which
        // is not drawn.
        if (points.Count == 0 || Vector3.DistanceSquared(points[^1].Place, here) > Step * Step)
            points.Add((here, clock));
    }

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (points.Count < 2)
            return;
        var bounds = Bounds;
        AddPicture(list, view, bounds.Center, bounds.Extents.Length());
    }

    internal override void Draw(Painter painter, int part)
    {
        var band = new Band(painter, SharedMaterial);
        for (int i = points.Count - 1; i >= 0; i--)
        {
            // Age runs from 0 at the newest point to 1 at the end of its life, and sets width,
            // texture position and colour. The lower bound keeps a Time of 0 from dividing by
            // zero.
            float age = Math.Clamp((clock - points[i].Born) / Math.Max(Time, 1e-4f), 0, 1);
            // Drawing goes from newest to oldest, so the direction points towards the older
            // neighbour.
            var way = points[Math.Max(i - 1, 0)].Place - points[Math.Min(i + 1, points.Count - 1)].Place;
            band.Add(points[i].Place, way, float.Lerp(StartWidth, EndWidth, age), age, age, Color.Lerp(StartColor, EndColor, age));
        }
    }
}

/// <summary>Builds the quads between points of a band.</summary>
internal ref struct Band(Painter painter, Material? material)
{
    /// <summary>
    /// The edge pair of the previous point, which the next call joins to its own. Points must
    /// therefore come in order, and one Band serves one line.
    /// </summary>
    DrawVertex left;
    DrawVertex right;
    bool begun;

    public void Add(Vector3 at, Vector3 way, float width, float u, float along, Color color)
    {
        var camera = painter.Camera;
        // An orthographic camera sees every point from the same direction; a perspective one needs
        // the direction from this point.
        var towards =
            camera == null ? -Vector3.UnitZ
            : camera.Orthographic ? -camera.Transform.Forward
            : camera.Transform.Position - at;
        var side = Vector3.Cross(way, towards);
        // The cross product is zero when the way is zero or points straight at the viewer; the
        // band then narrows to nothing here instead of becoming NaN. A way along +X seen from -Z
        // with width 0.1 gives a side of 0.05 along +Y.
        side = side.LengthSquared() > 0 ? Vector3.Normalize(side) * (width / 2) : Vector3.Zero;
        uint c = DrawVertex.Pack(color);
        // Stores 0 to 1 as 0 to 65535, cutting off the fraction: 0.5 becomes 32767. The callers
        // keep the value within that range.
        ushort part = (ushort)(along * ushort.MaxValue);
        DrawVertex a = new(at + side, new(u, 0), c) { Along = part };
        DrawVertex b = new(at - side, new(u, 1), c) { Along = part };
        if (begun)
        {
            // The corners go around the quad, down the old edge and back up the new one; swapping
            // a and b would cross it over.
            var q = painter.Quad(material?.MainTexture, material);
            (q[0], q[1], q[2], q[3]) = (left, right, b, a);
        }
        left = a;
        right = b;
        begun = true;
    }
}
