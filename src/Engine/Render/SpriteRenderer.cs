using System.Runtime.CompilerServices;

namespace Engine;

public enum SpriteDrawMode
{
    Simple,
    Sliced,
    Tiled,
}

/// <summary>A sprite in the world. Its quads are kept until the sprite or its place changes.</summary>
public sealed class SpriteRenderer : Renderer
{
    const int MostTiles = 4096;

    [InlineArray(4)]
    struct Quad
    {
        DrawVertex first;
    }

    Quad quad;
    DrawVertex[]? quads; // sliced and tiled ones
    int quadsUsed;

    // what the sprite holds, found once
    Texture? texture;
    Material? split;
    Vector3 centre;
    float radius;
    int placeVersion = -1;
    bool stale = true;
    Vector2? size;

    [Authored]
    public Sprite? Sprite
    {
        get;
        set
        {
            field = value;
            stale = true;
        }
    }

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

    /// <summary>In world units, for sliced and tiled ones; that of the sprite until it is set.</summary>
    [Authored]
    public Vector2 Size
    {
        get => size ?? NaturalSize;
        set => (size, stale) = (value, true);
    }

    public override Bounds Bounds
    {
        get
        {
            if (Sprite is null)
                return base.Bounds;
            UpdateQuads();
            var corners = Corners;
            Vector3 min = corners[0].Position,
                max = min;
            foreach (ref readonly var c in corners)
                (min, max) = (Vector3.Min(min, c.Position), Vector3.Max(max, c.Position));
            return Bounds.FromMinMax(min, max);
        }
    }

    Vector2 NaturalSize => Sprite is { } s ? s.Size / s.PixelsPerUnit : default;
    ReadOnlySpan<DrawVertex> Corners => quads == null ? quad : quads.AsSpan(0, quadsUsed);

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (Sprite is not { IsDead: false })
            return;
        if (stale || placeVersion != Place.Version)
            UpdateQuads();
        AddPicture(list, view, centre, radius);
    }

    internal override void Draw(Painter painter, int part)
    {
        painter.Quads(Corners, texture, SharedMaterial ?? split);
        foreach (var more in MoreMaterials)
            painter.Quads(Corners, texture, more);
    }

    /// <summary>Makes the quads anew, in the world.</summary>
    void UpdateQuads()
    {
        var sprite = Sprite!;
        var place = Transform;
        (stale, placeVersion, texture, split) = (false, place.Version, sprite.Texture, sprite.SplitMaterial);
        var world = place.LocalToWorld;
        uint color = DrawVertex.Pack(Color);
        if (DrawMode == SpriteDrawMode.Simple)
        {
            quads = null;
            // the packed part of the picture, seen from the pivot
            var from = (sprite.TextureOffset - sprite.Pivot * sprite.Size) / sprite.PixelsPerUnit;
            var to = from + sprite.TextureRect.Size / sprite.PixelsPerUnit;
            Fill(quad, world, from, to, sprite.OuterUv, color);
        }
        else
        {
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

    void Slice(Sprite sprite, in Matrix4x4 world, Vector2 from, Vector2 to, uint color)
    {
        var border = sprite.Border / sprite.PixelsPerUnit;
        float tight = Math.Min(
            1,
            Math.Min((to.X - from.X) / Math.Max(border.X + border.Z, 1e-6f), (to.Y - from.Y) / Math.Max(border.Y + border.W, 1e-6f))
        );
        border *= Math.Max(tight, 0);
        Span<float> x = [from.X, from.X + border.X, to.X - border.Z, to.X],
            y = [from.Y, from.Y + border.Y, to.Y - border.W, to.Y];
        Span<float> u = [sprite.OuterUv.X, sprite.InnerUv.X, sprite.InnerUv.Z, sprite.OuterUv.Z],
            v = [sprite.OuterUv.Y, sprite.InnerUv.Y, sprite.InnerUv.W, sprite.OuterUv.W];
        for (int i = 0; i < 3; i++)
        for (int k = 0; k < 3; k++)
            if (x[i + 1] > x[i] && y[k + 1] > y[k])
                Add(world, new(x[i], y[k]), new(x[i + 1], y[k + 1]), new(u[i], v[k], u[i + 1], v[k + 1]), color);
    }

    void Tile(Sprite sprite, in Matrix4x4 world, Vector2 from, Vector2 to, uint color)
    {
        var step = NaturalSize;
        if (step.X <= 0 || step.Y <= 0 || (to.X - from.X) / step.X * ((to.Y - from.Y) / step.Y) > MostTiles)
            return;
        var uv = sprite.OuterUv;
        for (float y = from.Y; y < to.Y - 1e-4f; y += step.Y)
        for (float x = from.X; x < to.X - 1e-4f; x += step.X)
        {
            float w = Math.Min(1, (to.X - x) / step.X),
                h = Math.Min(1, (to.Y - y) / step.Y);
            Add(
                world,
                new(x, y),
                new(x + step.X * w, y + step.Y * h),
                new(uv.X, uv.Y, uv.X + (uv.Z - uv.X) * w, uv.Y + (uv.W - uv.Y) * h),
                color
            );
        }
    }

    void Add(in Matrix4x4 world, Vector2 from, Vector2 to, Vector4 uv, uint color)
    {
        if (quadsUsed + 4 > quads!.Length)
            Array.Resize(ref quads, quads.Length * 2);
        Fill(quads.AsSpan(quadsUsed, 4), world, from, to, uv, color);
        quadsUsed += 4;
    }

    void Fill(Span<DrawVertex> into, in Matrix4x4 world, Vector2 from, Vector2 to, Vector4 uv, uint color)
    {
        if (FlipX)
            (from.X, to.X, uv) = (-to.X, -from.X, new(uv.Z, uv.Y, uv.X, uv.W));
        if (FlipY)
            (from.Y, to.Y, uv) = (-to.Y, -from.Y, new(uv.X, uv.W, uv.Z, uv.Y));
        into[0] = new(Vector3.Transform(new Vector3(from, 0), world), new(uv.X, uv.Y), color);
        into[1] = new(Vector3.Transform(new Vector3(from.X, to.Y, 0), world), new(uv.X, uv.W), color);
        into[2] = new(Vector3.Transform(new Vector3(to, 0), world), new(uv.Z, uv.W), color);
        into[3] = new(Vector3.Transform(new Vector3(to.X, from.Y, 0), world), new(uv.Z, uv.Y), color);
    }

    void Measure()
    {
        var corners = Corners;
        if (corners.IsEmpty)
        {
            (centre, radius) = (Transform.Position, 0);
            return;
        }
        // the first quad is at the lower left, the last one at the upper right
        Vector3 a = corners[0].Position,
            b = corners[^2].Position;
        centre = (a + b) / 2;
        radius = Math.Max(Vector3.Distance(a, b), Vector3.Distance(corners[1].Position, corners[^1].Position)) / 2;
    }
}
