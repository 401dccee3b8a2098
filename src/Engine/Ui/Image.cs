namespace Engine;

public enum ImageType
{
    Simple,
    Sliced,
    Tiled,
    Filled,
}

public enum FillMethod
{
    Horizontal,
    Vertical,
    Radial90,
    Radial180,
    Radial360,
}

/// <summary>A sprite: whole, with fixed borders, repeated, or in part. Without a sprite a plain colour.</summary>
public class Image : Graphic, ILayoutElement
{
    [Authored]
    public Sprite? Sprite
    {
        get;
        set
        {
            if (!ReferenceEquals(field, value))
            {
                field = value;
                MarkSpriteChanged();
            }
        }
    }

    /// <summary>A sprite that is shown instead of <see cref="Sprite"/> while it is set.</summary>
    public Sprite? OverrideSprite
    {
        get;
        set
        {
            if (!ReferenceEquals(field, value))
            {
                field = value;
                MarkSpriteChanged();
            }
        }
    }

    [Authored]
    public ImageType Type
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public FillMethod FillMethod
    {
        get;
        set => Set(ref field, value);
    } = FillMethod.Radial360;

    /// <summary>
    /// Where filling begins. Horizontal: left, right. Vertical: bottom, top. A quarter: bottom left, top left, top right, bottom right.
    /// A half: bottom, left, top, right. Full circle: bottom, right, top, left.
    /// </summary>
    [Authored]
    public int FillOrigin
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public bool FillClockwise
    {
        get;
        set => Set(ref field, value);
    } = true;

    [Authored]
    public float FillAmount
    {
        get;
        set => Set(ref field, Math.Clamp(value, 0, 1));
    } = 1;

    public override Texture? MainTexture => Shown?.Texture;
    internal override Material? PictureMaterial => Shown?.SplitMaterial;

    public void SetNativeSize()
    {
        if (Shown == null)
            return;
        Rect.AnchorMax = Rect.AnchorMin;
        Rect.SizeDelta = NaturalSize;
    }

    public Rect PixelAdjustedRect => Rect.Rect;

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => NaturalSize.X;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;
    public virtual float PreferredHeight => NaturalSize.Y;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    /// <summary>The sprite that is drawn; a destroyed one counts as none.</summary>
    protected Sprite? Shown =>
        OverrideSprite != null ? OverrideSprite
        : Sprite != null ? Sprite
        : null;

    protected override void PopulateMesh(UiMesh mesh)
    {
        var sprite = Shown;
        if (sprite == null)
        {
            base.PopulateMesh(mesh);
            return;
        }
        var place = Rect.Rect;
        var part = new SpritePart(sprite, place, Color);
        if (Type == ImageType.Filled)
            Fill(mesh, part);
        else if (Type == ImageType.Simple)
            part.Add(mesh, new(0, 0, 1, 1));
        else
            Slice(mesh, sprite, place);
    }

    /// <summary>Pixels of a sprite and canvas units are the same at this many pixels a unit.</summary>
    const float PixelsPerUnit = 100;
    const int MaxTiles = 128;

    Vector2 NaturalSize => Shown is { } s ? s.Size * (PixelsPerUnit / s.PixelsPerUnit) : default;

    void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkVerticesDirty();
    }

    void MarkSpriteChanged()
    {
        MarkVerticesDirty();
        MarkLayoutDirty();
    }

    /// <summary>A piece of a sliced image on one axis: From and To on the canvas, A and B in the sprite (0 to 1).</summary>
    readonly record struct Span(float From, float To, float A, float B);

    void Slice(UiMesh mesh, Sprite sprite, Rect place)
    {
        List<Span> columns = Scratch<Span>.Rent();
        List<Span> rows = Scratch<Span>.Rent();
        float unit = PixelsPerUnit / sprite.PixelsPerUnit;
        Cut(columns, place.X, place.Width, sprite.Border.X, sprite.Border.Z, sprite.Size.X, unit);
        Cut(rows, place.Y, place.Height, sprite.Border.Y, sprite.Border.W, sprite.Size.Y, unit);
        foreach (var x in columns)
        foreach (var y in rows)
            new SpritePart(sprite, new(x.From, y.From, x.To - x.From, y.To - y.From), Color).Add(mesh, x.A, y.A, x.B, y.B);
        Scratch<Span>.Return(columns);
        Scratch<Span>.Return(rows);
    }

    void Cut(List<Span> into, float start, float length, float before, float after, float pixels, float unit)
    {
        if (length <= 0 || pixels <= 0)
            return;
        float borders = (before + after) * unit;
        float shrink = borders > length ? length / borders : 1;
        float from = start + before * unit * shrink;
        float to = start + length - after * unit * shrink;
        float a = before / pixels;
        float b = 1 - after / pixels;
        if (before > 0)
            into.Add(new(start, from, 0, a));
        if (to > from && b > a)
            Center(into, from, to, a, b, Type == ImageType.Tiled ? (b - a) * pixels * unit : to - from);
        if (after > 0)
            into.Add(new(to, start + length, b, 1));
    }

    static void Center(List<Span> into, float from, float to, float a, float b, float tile)
    {
        tile = Math.Max(tile, (to - from) / MaxTiles);
        // tiles are counted, not summed: far from the pivot, adding a small tile to a float position may not change it
        for (int i = 0; i < MaxTiles && from + i * tile < to - 0.001f; i++)
        {
            float x = from + i * tile;
            float end = Math.Min(x + tile, to);
            into.Add(new(x, end, a, a + (b - a) * (end - x) / tile));
        }
    }

    void Fill(UiMesh mesh, in SpritePart part)
    {
        float amount = FillAmount;
        if (amount <= 0)
            return;
        if (amount >= 1)
        {
            part.Add(mesh, new(0, 0, 1, 1));
            return;
        }
        bool far = FillOrigin == 1;
        switch (FillMethod)
        {
            case FillMethod.Horizontal:
                part.Add(mesh, new(far ? 1 - amount : 0, 0, amount, 1));
                break;
            case FillMethod.Vertical:
                part.Add(mesh, new(0, far ? 1 - amount : 0, 1, amount));
                break;
            default:
                FillRound(mesh, part, amount);
                break;
        }
    }

    /// <summary>Builds a radial fill as a fan around its centre. Angles are measured in the unstretched, square picture.</summary>
    void FillRound(UiMesh mesh, in SpritePart part, float amount)
    {
        int origin = FillOrigin & 3;
        // centre, reach to both sides, first angle of a clockwise fill, whole sweep; degrees counter-clockwise from +x
        var (center, reach, start, way) = FillMethod switch
        {
            FillMethod.Radial90 => (new Vector2(origin >= 2 ? 1 : 0, origin is 1 or 2 ? 1 : 0), Vector2.One, 90f - 90 * origin, 90f),
            FillMethod.Radial180 => (
                origin switch
                {
                    0 => new Vector2(0.5f, 0),
                    1 => new(0, 0.5f),
                    2 => new(0.5f, 1),
                    _ => new(1, 0.5f),
                },
                origin % 2 == 0 ? new Vector2(0.5f, 1) : new(1, 0.5f),
                180f - 90 * origin,
                180f
            ),
            _ => (
                new Vector2(0.5f),
                new Vector2(0.5f),
                origin switch
                {
                    0 => 270f,
                    1 => 0,
                    2 => 90,
                    _ => 180,
                },
                360f
            ),
        };
        float direction = FillClockwise ? -1 : 1;
        if (!FillClockwise)
            start -= way == 360 ? 0 : way;
        float left = way * amount;
        float angle = start;
        int hub = mesh.VertexCount;
        part.AddVertex(mesh, center);
        part.AddVertex(mesh, center + reach * OnSquare(angle));
        while (left > 0.001f)
        {
            // up to the next corner
            float toCorner = Mod((45 - angle) * direction, 90);
            float step = Math.Min(left, toCorner < 0.001f ? 90 : toCorner);
            angle += step * direction;
            left -= step;
            part.AddVertex(mesh, center + reach * OnSquare(angle));
            mesh.AddTriangle(hub, mesh.VertexCount - 2, mesh.VertexCount - 1);
        }
    }

    static float Mod(float a, float b) => a - b * MathF.Floor(a / b);

    static Vector2 OnSquare(float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * Rotations.ToRadians);
        return new Vector2(cos, sin) / Math.Max(Math.Abs(cos), Math.Abs(sin));
    }
}

/// <summary>Places parts of a sprite, given from 0 to 1 of the untrimmed picture, in a rectangle of the canvas.</summary>
readonly struct SpritePart
{
    readonly Rect place;
    readonly Color color;
    readonly Vector4 uv;

    /// <summary>The packed rectangle in the untrimmed picture: left, bottom, right, top.</summary>
    readonly Vector4 packed;

    public SpritePart(Sprite sprite, Rect place, Color color)
    {
        this.place = place;
        this.color = color;
        uv = sprite.OuterUv;
        var size = sprite.Size;
        var offset = sprite.TextureOffset;
        var rect = sprite.TextureRect;
        packed =
            new Vector4(offset.X, offset.Y, offset.X + rect.Width, offset.Y + rect.Height) / new Vector4(size.X, size.Y, size.X, size.Y);
    }

    /// <summary>Adds a part of the sprite at its own position in the rectangle.</summary>
    public void Add(UiMesh mesh, Rect part) =>
        new SpritePart(
            this,
            new(place.X + place.Width * part.X, place.Y + place.Height * part.Y, place.Width * part.Width, place.Height * part.Height)
        ).Add(mesh, part.X, part.Y, part.XMax, part.YMax);

    /// <summary>Adds a part of the sprite stretched over the whole rectangle; what was trimmed away is left out.</summary>
    public void Add(UiMesh mesh, float left, float bottom, float right, float top)
    {
        float l = Math.Max(left, packed.X);
        float b = Math.Max(bottom, packed.Y);
        float r = Math.Min(right, packed.Z);
        float t = Math.Min(top, packed.W);
        if (l >= r || b >= t)
            return;
        float sx = place.Width / (right - left);
        float sy = place.Height / (top - bottom);
        var at = new Rect(place.X + (l - left) * sx, place.Y + (b - bottom) * sy, (r - l) * sx, (t - b) * sy);
        mesh.AddQuad(at, new(U(l), V(b), U(r), V(t)), color);
    }

    /// <summary>Adds a vertex at a point of the packed rectangle, given from 0 to 1.</summary>
    public void AddVertex(UiMesh mesh, Vector2 at)
    {
        float x = packed.X + (packed.Z - packed.X) * at.X;
        float y = packed.Y + (packed.W - packed.Y) * at.Y;
        mesh.AddVertex(new(place.X + place.Width * x, place.Y + place.Height * y, 0), color, new(U(x), V(y)));
    }

    SpritePart(in SpritePart other, Rect place)
    {
        this.place = place;
        color = other.color;
        uv = other.uv;
        packed = other.packed;
    }

    float U(float x) => uv.X + (uv.Z - uv.X) * (x - packed.X) / (packed.Z - packed.X);

    float V(float y) => uv.Y + (uv.W - uv.Y) * (y - packed.Y) / (packed.W - packed.Y);
}
