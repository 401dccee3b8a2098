namespace Engine;

/// <summary>A part of a texture with all that is needed to place it.</summary>
/// <param name="rect">The packed rectangle, in pixels of the texture from the bottom left.</param>
/// <param name="pivot">The pivot, from 0 to 1 across the untrimmed picture.</param>
/// <param name="border">The border in pixels: left, bottom, right, top.</param>
public sealed class Sprite(Texture texture, Rect rect, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default) : EngineObject
{
    Vector2? size;

    public Texture Texture { get; } = texture;
    public Texture? AlphaTexture { get; init; }

    /// <summary>Untrimmed size in pixels.</summary>
    public Vector2 Size
    {
        get => size ?? TextureRect.Size;
        init => size = value;
    }

    /// <summary>The packed rectangle in the texture.</summary>
    public Rect TextureRect { get; } = rect;

    /// <summary>The position of the packed rectangle in the untrimmed picture.</summary>
    public Vector2 TextureOffset { get; init; }

    /// <summary>The border in pixels: left, bottom, right, top.</summary>
    public Vector4 Border { get; } = border;

    /// <summary>The pivot, from 0 to 1 across the untrimmed picture.</summary>
    public Vector2 Pivot { get; } = pivot;
    public float PixelsPerUnit { get; } = pixelsPerUnit > 0 ? pixelsPerUnit : 100;

    /// <summary>The texture coordinates of the packed rectangle: u0, v0, u1, v1.</summary>
    public Vector4 OuterUv { get; } =
        new(rect.X / texture.Width, rect.Y / texture.Height, rect.XMax / texture.Width, rect.YMax / texture.Height);

    /// <summary>The texture coordinates inside the border: u0, v0, u1, v1.</summary>
    internal Vector4 InnerUv { get; } =
        new(
            (rect.X + border.X) / texture.Width,
            (rect.Y + border.Y) / texture.Height,
            (rect.XMax - border.Z) / texture.Width,
            (rect.YMax - border.W) / texture.Height
        );

    /// <summary>The material for a sprite whose opacity lies in a texture of its own; null for all others.</summary>
    internal Material? SplitMaterial
    {
        get
        {
            if (AlphaTexture is null || field is not null)
                return field;
            field = new Material(Shader.Find("UI/DefaultETC1"));
            field.SetTexture("_AlphaTex", AlphaTexture);
            return field;
        }
    }

    /// <summary>Creates a sprite of a whole texture.</summary>
    public static Sprite Of(Texture texture, Vector2? pivot = null) =>
        new(texture, new(0, 0, texture.Width, texture.Height), pivot ?? new(0.5f, 0.5f));
}
