namespace Engine;

/// <summary>A band along points, turned towards the viewer, with the picture of its material.</summary>
public sealed class LineRenderer : Renderer
{
    /// <summary>The corners of the line; null clears it.</summary>
    [Authored]
    public Vector3[] Points
    {
        get;
        set => field = value ?? [];
    } = [];

    /// <summary>Whether the points are in the object's space; otherwise they are world positions.</summary>
    [Authored]
    public bool LocalSpace { get; set; }

    /// <summary>
    /// Whether the texture repeats after each unit of length, or as often as its scale says; otherwise it stretches along the whole line.
    /// </summary>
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
        if (index >= Points.Length)
            Points = [.. Points, .. new Vector3[index + 1 - Points.Length]];
        Points[index] = place;
    }

    public override Bounds Bounds
    {
        get
        {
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
        for (int i = 1; i < Points.Length; i++)
            length += Vector3.Distance(Points[i - 1], Points[i]);
        if (length <= 0)
            return;
        var band = new Band(painter, SharedMaterial);
        var place = LocalSpace ? Place.LocalToWorld : Matrix4x4.Identity;
        for (int i = 0; i < Points.Length; i++)
        {
            if (i > 0)
                at += Vector3.Distance(Points[i - 1], Points[i]);
            float t = at / length;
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
