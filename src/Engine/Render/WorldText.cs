namespace Engine;

/// <summary>Text that stands in the world, centred on its object's position.</summary>
public sealed class WorldText : Renderer
{
    static readonly TextLayout layout = new();
    static readonly UiMesh mesh = new();

    DrawVertex[] corners = [];
    int count;
    int generation;
    float pixels; // the scale that the glyphs were drawn for, in real pixels per font pixel
    bool stale = true;
    Vector2 size;

    [Authored]
    public string Text
    {
        get;
        set => Set(ref field, value ?? "");
    } = "";

    [Authored]
    public Color Color
    {
        get;
        set => Set(ref field, value);
    } = Color.White;

    [Authored]
    public int FontSize
    {
        get;
        set => Set(ref field, value);
    } = 24;

    [Authored]
    public Font? Font
    {
        get;
        set => Set(ref field, value);
    }

    /// <summary>The size of one font pixel in world units.</summary>
    [Authored]
    public float CharacterSize { get; set; } = 0.01f;

    public override Bounds Bounds
    {
        get
        {
            if (stale)
                Build(Math.Max(pixels, 1));
            return new Bounds(default, new Vector3(size / 2, 0) * CharacterSize).Transformed(Transform.LocalToWorld);
        }
    }

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Text.Length == 0)
            return;
        var bounds = Bounds;
        AddPicture(list, view, bounds.Center, bounds.Extents.Length());
    }

    internal override void Draw(Painter painter, int part)
    {
        var place = Matrix4x4.CreateScale(CharacterSize) * Place.LocalToWorld;
        float now = painter.PixelsPerUnit(place.Translation) * new Vector3(place.M21, place.M22, place.M23).Length();
        // rebuild the glyphs when their size on the screen has changed much; small changes only stretch them, so zooming is cheap
        if (stale || layout.HasRoomAgain || generation != GlyphAtlas.Generation || now > pixels * 1.25f || now < pixels * 0.6f)
            Build(now);
        GlyphAtlas.Draw(painter, corners.AsSpan(0, count), place, SharedMaterial, 1);
    }

    void Build(float forPixels)
    {
        pixels = Math.Clamp(forPixels, 0.1f, 16);
        layout.Build(
            Text,
            new(Font != null ? Font : Font.Default, FontSize, 0, true, TextAlignment.MiddleCenter, 1, false, false),
            default
        );
        mesh.Clear();
        stale = !layout.AddGlyphs(mesh, pixels, Color);
        mesh.Compile(ref corners, out count, Color.White);
        size = layout.Size;
        generation = GlyphAtlas.Generation;
    }

    void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        stale = true;
    }
}
