namespace Engine;

public enum TextureWrap { Repeat, Clamp }
public enum TextureFilter { Point, Bilinear }
public enum TextureFormat { Rgb24, Rgba32, Alpha8 }

/// <summary>A picture on the graphics card. Pixel (0,0) is the lower left one.</summary>
public class Texture : EngineObject
{
    internal Texture() { }
    public virtual int Width => throw new NotImplementedException();
    public virtual int Height => throw new NotImplementedException();
    public TextureWrap Wrap { get; set; } = TextureWrap.Clamp;
    public TextureFilter Filter { get; set; } = TextureFilter.Bilinear;
}

/// <summary>A picture with readable and writable pixels.</summary>
public sealed class Texture2D : Texture
{
    public Texture2D(int width, int height, TextureFormat format = TextureFormat.Rgba32) => throw new NotImplementedException();
    public static Texture2D White => throw new NotImplementedException();
    public static Texture2D Solid(Color color) => throw new NotImplementedException();
    /// <summary>PNG, JPEG, BMP or WebP by content; null and one log line for anything else.</summary>
    public static Texture2D? Decode(ReadOnlySpan<byte> file, string name = "") => throw new NotImplementedException();

    public TextureFormat Format => throw new NotImplementedException();
    /// <summary>False when the pixels were given up after the upload.</summary>
    public bool Readable => throw new NotImplementedException();
    public Color GetPixel(int x, int y) => throw new NotImplementedException();
    /// <summary>Seen after <see cref="Apply"/>.</summary>
    public void SetPixel(int x, int y, Color color) => throw new NotImplementedException();
    /// <summary>Four bytes a pixel, bottom row first.</summary>
    public byte[] GetPixels(int x, int y, int width, int height) => throw new NotImplementedException();
    public void SetPixels(int x, int y, int width, int height, ReadOnlySpan<byte> rgba) => throw new NotImplementedException();
    /// <summary>Copies from the active render target, or the screen.</summary>
    public void ReadScreen(Rect source, int x = 0, int y = 0) => throw new NotImplementedException();
    public void Apply(bool keepReadable = true) => throw new NotImplementedException();
    public byte[] EncodePng() => throw new NotImplementedException();
    public byte[] EncodeJpeg(int quality = 75) => throw new NotImplementedException();
}

/// <summary>A texture that cameras draw into. Sizes are logical pixels; the pixels behind follow the screen's scale.</summary>
public sealed class RenderTexture : Texture
{
    public RenderTexture(int width, int height, int depth = 24, int antialias = 1) => throw new NotImplementedException();
    /// <summary>From the pool of targets; give it back with <see cref="Release"/>.</summary>
    public static RenderTexture GetTemporary(int width, int height, int depth = 0, int antialias = 1) => throw new NotImplementedException();
    public static void Release(RenderTexture? target) => throw new NotImplementedException();
    /// <summary>Where reading and drawing by hand go; null is the screen.</summary>
    public static RenderTexture? Active { get; set; }
}

/// <summary>A part of a texture with all that is needed to place it.</summary>
public sealed class Sprite : EngineObject
{
    public Sprite(Texture texture, Rect rect, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default) => throw new NotImplementedException();
    public Texture Texture => throw new NotImplementedException();
    public Texture? AlphaTexture { get; init; }
    /// <summary>Untrimmed size in pixels.</summary>
    public Vector2 Size => throw new NotImplementedException();
    /// <summary>The packed rectangle in the texture.</summary>
    public Rect TextureRect => throw new NotImplementedException();
    /// <summary>Place of the packed rectangle in the untrimmed picture.</summary>
    public Vector2 TextureOffset { get; init; }
    /// <summary>Left, bottom, right, top in pixels.</summary>
    public Vector4 Border => throw new NotImplementedException();
    /// <summary>0 to 1 of the untrimmed picture.</summary>
    public Vector2 Pivot => throw new NotImplementedException();
    public float PixelsPerUnit => throw new NotImplementedException();
    /// <summary>u0, v0, u1, v1 of the packed rectangle.</summary>
    public Vector4 OuterUv => throw new NotImplementedException();
}
