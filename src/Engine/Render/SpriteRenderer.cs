/*
 * Turns a sprite into coloured, textured quads in world space and hands them to the painter.
 * Setters only mark the quads stale; Collect rebuilds them when needed, or just moves the single
 * quad of a simple sprite when only the transform changed. It then lists the renderer with the
 * cached centre and radius. Draw reads what Collect left behind, so Collect has to run first.
 * Sliced and tiled sprites build their quads through Add, simple ones fill their one quad
 * directly, and all share the corner order that Fill sets.
 */
using System.Runtime.CompilerServices;

namespace Engine;

public enum SpriteDrawMode
{
    Simple,
    Sliced,
    Tiled,
}

/// <summary>A sprite in the world. Its quads are kept until the sprite or the transform changes.</summary>
public sealed class SpriteRenderer : Renderer
{
    /// <summary>
    /// A square grid at this limit has 64 tiles a side, which is where the cap in Tile comes from.
    /// </summary>
    const int MostTiles = 4096;

    /// <summary>
    /// Holds the four corners inside the renderer itself, so a simple sprite needs no array on the
    /// heap.
    /// </summary>
    [InlineArray(4)]
    struct Quad
    {
        DrawVertex first;
    }

    Quad quad;
    /// <summary>
    /// Null means that the single quad is in use; Corners, Collect and Draw choose their path by
    /// this.
    /// </summary>
    DrawVertex[]? quads; // the quads of a sliced or tiled sprite
    int quadsUsed;

    // cached from the sprite
    Texture? texture;
    Material? split;
    Vector3 centre;
    float radius;

    // the corners of a simple sprite, in the object's space
    Vector2 lowerLeft;
    Vector2 upperRight;

    /// <summary>
    /// The transform version that the quads were built for; a different one means that the object
    /// has moved.
    /// </summary>
    int placeVersion = -1;
    bool stale = true;
    bool reportedTiles;
    Vector2? size;

    public override Material DefaultMaterial => Sprite?.SplitMaterial ?? base.DefaultMaterial;

    [Authored]
    public Sprite? Sprite
    {
        get;
        set
        {
            field = value;
            stale = true;
            if (value is not null)
                return;
            // without a sprite nothing refreshes the cached texture and material, which would keep the picture in memory
            texture = null;
            split = null;
        }
    }

    /// <summary>
    /// The colour is packed into each vertex, so a change needs new quads.
    /// </summary>
    [Authored]
    public Color Color
    {
        get;
        set
        {
            field = value;
            stale = true;
        }
    } = Color.White;

    [Authored]
    public bool FlipX
    {
        get;
        set
        {
            field = value;
            stale = true;
        }
    }

    [Authored]
    public bool FlipY
    {
        get;
        set
        {
            field = value;
            stale = true;
        }
    }

    [Authored]
    public SpriteDrawMode DrawMode
    {
        get;
        set
        {
            field = value;
            stale = true;
        }
    }

    /// <summary>The size of a sliced or tiled sprite in world units; until set, the sprite's own size.</summary>
    [Authored]
    public Vector2 Size
    {
        get => size ?? NaturalSize;
        set
        {
            size = value;
            stale = true;
        }
    }

    /// <summary>
    /// Rebuilds the quads on each read, so the result is right even before the renderer was
    /// collected, but it is not free for large tiled sprites.
    /// </summary>
    public override Bounds Bounds
    {
        get
        {
            if (Sprite is null)
                return base.Bounds;
            UpdateQuads();
            var corners = Corners;
            Vector3 min = corners[0].Position;
            Vector3 max = min;
            foreach (ref readonly var c in corners)
                (min, max) = (Vector3.Min(min, c.Position), Vector3.Max(max, c.Position));
            return Bounds.FromMinMax(min, max);
        }
    }

    /// <summary>
    /// A sprite 200 pixels wide at 100 pixels per unit is 2 units wide; without a sprite the size
    /// is zero.
    /// </summary>
    Vector2 NaturalSize => Sprite is { } s ? s.Size / s.PixelsPerUnit : default;
    ReadOnlySpan<DrawVertex> Corners => quads == null ? quad : quads.AsSpan(0, quadsUsed);

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Sprite is not { IsDestroyed: false })
            return;
        // A move alone takes the fast path only for a simple sprite; sliced and tiled quads are
        // rebuilt in full.
        if (stale || placeVersion != Place.Version)
        {
            if (stale || quads != null)
                UpdateQuads();
            else
                MoveQuad();
        }
        AddPicture(list, view, centre, radius);
    }

    internal override void Draw(Painter painter, int part)
    {
        // The cast treats the painter's four vertices in a row as one struct. A shared material
        // wins over the split one, and null for both is passed on as it is.
        if (quads == null)
            Unsafe.As<DrawVertex, Quad>(ref painter.Quad(texture, SharedMaterial ?? split)[0]) = quad; // one copy for all four corners
        else
            painter.Quads(Corners, texture, SharedMaterial ?? split);
        foreach (var more in MoreMaterials)
            painter.Quads(Corners, texture, more);
    }

    /// <summary>Rebuilds the quads, in world space.</summary>
    void UpdateQuads()
    {
        var sprite = Sprite!;
        var place = Transform;
        stale = false;
        placeVersion = place.Version;
        texture = sprite.Texture;
        split = sprite.SplitMaterial;
        var world = place.LocalToWorld;
        uint color = DrawVertex.Pack(Color);
        if (DrawMode == SpriteDrawMode.Simple)
        {
            quads = null;
            // the packed part of the picture, seen from the pivot
            var from = (sprite.TextureOffset - sprite.Pivot * sprite.Size) / sprite.PixelsPerUnit;
            // A 100 x 100 picture with its pivot in the middle, a packed part of 60 x 50 at offset
            // (10, 20) and 100 pixels per unit give from (-0.4, -0.3) and to (0.2, 0.2).
            var to = from + sprite.TextureRect.Size / sprite.PixelsPerUnit;
            Fill(quad, world, from, to, sprite.OuterUv, color);
            // Stores the corners already mirrored, as Fill mirrors them, so that MoveQuad need not
            // look at the flips: -0.4 to 0.2 becomes -0.2 to 0.4.
            lowerLeft = new(FlipX ? -to.X : from.X, FlipY ? -to.Y : from.Y);
            upperRight = new(FlipX ? -from.X : to.X, FlipY ? -from.Y : to.Y);
        }
        else
        {
            // Room for the nine quads of a sliced sprite, four corners each; Add enlarges it for
            // more tiles, and later rebuilds reuse it.
            quads ??= new DrawVertex[36];
            quadsUsed = 0;
            var from = -sprite.Pivot * Size;
            if (DrawMode == SpriteDrawMode.Sliced)
                Slice(sprite, world, from, from + Size, color);
            else
                Tile(sprite, world, from, from + Size, color);
        }
        Measure();
    }

    /// <summary>Moves the quad of a simple sprite when nothing else has changed: the fast path that crowds take in every frame.</summary>
    void MoveQuad()
    {
        // Writes positions only; texture coordinates and colours stay from the last rebuild. The
        // corners must keep the order used by Fill.
        placeVersion = Place.Version;
        var world = Place.LocalToWorld;
        // The first two rows of the matrix are the object's axes in the world. The sprite lies at
        // z = 0, so the third row adds nothing.
        var across = new Vector3(world.M11, world.M12, world.M13);
        var up = new Vector3(world.M21, world.M22, world.M23);
        var left = across * lowerLeft.X + world.Translation;
        var right = across * upperRight.X + world.Translation;
        var bottom = up * lowerLeft.Y;
        var top = up * upperRight.Y;
        quad[0].Position = left + bottom;
        quad[1].Position = left + top;
        quad[2].Position = right + top;
        quad[3].Position = right + bottom;
        // Left and right each contain the translation, so half the sum holds it once.
        centre = (left + right + bottom + top) * 0.5f;
        var width = right - left;
        var height = top - bottom;
        // Parent scaling can skew the quad and make its diagonals differ, so the longer one
        // counts. Comparing squares saves a root.
        radius = MathF.Sqrt(Math.Max((width + height).LengthSquared(), (width - height).LengthSquared())) / 2;
    }

    void Slice(Sprite sprite, in Matrix4x4 world, Vector2 from, Vector2 to, uint color)
    {
        var border = sprite.Border / sprite.PixelsPerUnit;
        // Shrinks the borders when the sprite is too small for them: borders of 0.3 + 0.3 in a
        // width of 0.3 give 0.5, so each becomes 0.15 and no middle is left. The tiny minimum
        // avoids a division by zero.
        float tight = Math.Min(
            1,
            Math.Min((to.X - from.X) / Math.Max(border.X + border.Z, 1e-6f), (to.Y - from.Y) / Math.Max(border.Y + border.W, 1e-6f))
        );
        border *= Math.Max(tight, 0);
        Span<float> x = [from.X, from.X + border.X, to.X - border.Z, to.X];
        Span<float> y = [from.Y, from.Y + border.Y, to.Y - border.W, to.Y];
        Span<float> u = [sprite.OuterUv.X, sprite.InnerUv.X, sprite.InnerUv.Z, sprite.OuterUv.Z];
        Span<float> v = [sprite.OuterUv.Y, sprite.InnerUv.Y, sprite.InnerUv.W, sprite.OuterUv.W];
        // Empty columns and rows are skipped, so a zero or negative size yields no quads at all.
        for (int i = 0; i < 3; i++)
        for (int k = 0; k < 3; k++)
            if (x[i + 1] > x[i] && y[k + 1] > y[k])
                Add(world, new(x[i], y[k]), new(x[i + 1], y[k + 1]), new(u[i], v[k], u[i + 1], v[k + 1]), color);
    }

    void Tile(Sprite sprite, in Matrix4x4 world, Vector2 from, Vector2 to, uint color)
    {
        var step = NaturalSize;
        var area = to - from;
        // Leaves no quads, which Measure handles; it also keeps a zero step out of the divisions
        // below.
        if (step is not { X: > 0, Y: > 0 } || area is not { X: > 0, Y: > 0 })
            return;
        var tiles = TilesOver(area, step);
        if (tiles.X * tiles.Y > MostTiles)
        {
            if (!reportedTiles)
                Excess.Report(this, $"'{sprite.Name}' needs {tiles.X} x {tiles.Y} tiles, allowed are {MostTiles}; they are drawn larger");
            // Is not set back, so a renderer reports this only once.
            reportedTiles = true;
            // Caps each side at 64 and stretches the step to still cover the area: 200 x 50 tiles
            // become 64 x 50, each 3.125 times as wide.
            tiles = Vector2.Min(tiles, new(MathF.Sqrt(MostTiles)));
            step = Vector2.Max(step, area / tiles);
        }
        var uv = sprite.OuterUv;
        for (int row = 0; row < tiles.Y; row++)
        for (int column = 0; column < tiles.X; column++)
        {
            float x = from.X + column * step.X;
            float y = from.Y + row * step.Y;
            // Cuts the last tile at the edge: an area 2.5 tiles wide has three columns, the third
            // with w = 0.5, and its texture coordinates are cut by the same share.
            float w = Math.Min(1, (to.X - x) / step.X);
            float h = Math.Min(1, (to.Y - y) / step.Y);
            Add(
                world,
                new(x, y),
                new(x + step.X * w, y + step.Y * h),
                new(uv.X, uv.Y, uv.X + (uv.Z - uv.X) * w, uv.Y + (uv.W - uv.Y) * h),
                color
            );
        }
    }

    /// <summary>Returns the columns and rows of tiles that cover an area; a sliver that comes of rounding does not count.</summary>
    static Vector2 TilesOver(Vector2 area, Vector2 tile) =>
        Vector2.Max(Vector2.One, Vector2.Round((area - new Vector2(1e-4f)) / tile, MidpointRounding.ToPositiveInfinity));

    void Add(in Matrix4x4 world, Vector2 from, Vector2 to, Vector4 uv, uint color)
    {
        // The array may be replaced here, so the span for Fill is taken only afterwards. The tenth
        // quad takes it from 36 to 72 vertices.
        if (quadsUsed + 4 > quads!.Length)
            Array.Resize(ref quads, quads.Length * 2);
        Fill(quads.AsSpan(quadsUsed, 4), world, from, to, uv, color);
        quadsUsed += 4;
    }

    void Fill(Span<DrawVertex> into, in Matrix4x4 world, Vector2 from, Vector2 to, Vector4 uv, uint color)
    {
        // Mirrors about the pivot, which is the origin here. The ends are swapped as well as
        // negated, so from stays the lower corner, and swapping the texture coordinates turns the
        // picture round.
        if (FlipX)
        {
            (from.X, to.X) = (-to.X, -from.X);
            uv = new(uv.Z, uv.Y, uv.X, uv.W);
        }
        if (FlipY)
        {
            (from.Y, to.Y) = (-to.Y, -from.Y);
            uv = new(uv.X, uv.W, uv.Z, uv.Y);
        }
        into[0] = new(Vector3.Transform(new Vector3(from, 0), world), new(uv.X, uv.Y), color);
        // The order is lower left, upper left, upper right, lower right in the object's space;
        // MoveQuad and Measure rely on it.
        into[1] = new(Vector3.Transform(new Vector3(from.X, to.Y, 0), world), new(uv.X, uv.W), color);
        into[2] = new(Vector3.Transform(new Vector3(to, 0), world), new(uv.Z, uv.W), color);
        into[3] = new(Vector3.Transform(new Vector3(to.X, from.Y, 0), world), new(uv.Z, uv.Y), color);
    }

    void Measure()
    {
        var corners = Corners;
        if (corners.IsEmpty)
        {
            // Without quads the centre falls back to the object's position.
            centre = Transform.Position;
            radius = 0;
            return;
        }
        // the first quad is at the lower left, the last one at the upper right
        Vector3 a = corners[0].Position;
        // Second from the end is the upper right corner of the last quad.
        Vector3 b = corners[^2].Position;
        centre = (a + b) / 2;
        // For a single quad these are its two diagonals, of which a skewed transform can make
        // either the longer.
        radius = Math.Max(Vector3.Distance(a, b), Vector3.Distance(corners[1].Position, corners[^1].Position)) / 2;
    }
}
