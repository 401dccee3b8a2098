/*
 * Draws a band through the places where its object has been, with width and colour blended by age.
 * Advance moves the clock, drops points that outlived Time and records the present place. Collect
 * offers the trail for drawing once two points exist, and Draw walks the same list from the newest
 * point to the oldest.
 */
namespace Engine;

/// <summary>A trail along the path that its object went.</summary>
public sealed class TrailRenderer : Renderer
{
    const float Step = 0.02f;

    readonly List<(Vector3 Place, float Born)> points = []; // oldest first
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
            var (min, max) = (Transform.Position, Transform.Position);
            foreach (var p in points)
                (min, max) = (Vector3.Min(min, p.Place), Vector3.Max(max, p.Place));
            return Bounds.FromMinMax(min - new Vector3(StartWidth / 2), max + new Vector3(StartWidth / 2));
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Otherwise a band would stretch from where the trail was disabled to the present place.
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
        // The oldest points come first, so the scan can stop at the first young one: with Time 1
        // and the clock at 5, a point born at 3.9 goes and one born at 4.1 stays.
        while (old < points.Count && clock - points[old].Born > Time)
            old++;
        points.RemoveRange(0, old);
        var here = Place.Position;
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
            float age = Math.Clamp((clock - points[i].Born) / Math.Max(Time, 1e-4f), 0, 1);
            // Points from the newer neighbour to the older; at either end the point itself
            // replaces the neighbour it lacks.
            var way = points[Math.Max(i - 1, 0)].Place - points[Math.Min(i + 1, points.Count - 1)].Place;
            band.Add(points[i].Place, way, float.Lerp(StartWidth, EndWidth, age), age, age, Color.Lerp(StartColor, EndColor, age));
        }
    }
}
