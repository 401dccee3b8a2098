/*
 * Keeps a picture's copy on the graphics card current, doing work only when it is asked for. Ready
 * creates the card's name on first use or for another device, and afterwards sends pixels or
 * settings only when they have changed. Subclasses supply the size, the upload and the stale
 * state, while the applied field remembers the wrap and filter last sent. Texture calls act on the
 * bound texture, so Ready binds before it uploads or sets anything.
 */
using Silk.NET.OpenGL;

namespace Engine;

public enum TextureWrap { Repeat, Clamp }
public enum TextureFilter { Point, Bilinear }
public enum TextureFormat { Rgb24, Rgba32, Alpha8 }

/// <summary>A picture on the graphics card. Pixel (0,0) is the lower left one.</summary>
public abstract unsafe class Texture : EngineObject
{
    GpuName? gpu;
    (TextureWrap, TextureFilter) applied;

    internal Texture() { }
    public abstract int Width { get; }
    public abstract int Height { get; }
    public TextureWrap Wrap { get; set; } = TextureWrap.Clamp;
    public TextureFilter Filter { get; set; } = TextureFilter.Bilinear;

    /// <summary>Colours are already multiplied by their opacity.</summary>
    internal virtual bool Premultiplied => false;

    /// <summary>Its name on the card, with all pixels and settings up to date.</summary>
    internal virtual uint Ready(GraphicsDevice device)
    {
        // A name belongs to one device, so for another device the old name is disposed and
        // everything is sent anew, with first set to true.
        if (gpu == null || gpu.Device != device)
        {
            if (gpu is { } old) old.Dispose();
            gpu = new GpuName(device, GpuKind.Texture, device.Gl.GenTexture());
            device.BindTexture(gpu.Name);
            Upload(device.Gl, true);
            // OpenGL's default minifying filter expects mipmaps, so a texture with a single level
            // stays incomplete until these settings arrive.
            ApplySettings(device.Gl);
            return gpu.Name;
        }
        if (!IsStale && applied == (Wrap, Filter)) return gpu.Name;
        device.BindTexture(gpu.Name);
        if (IsStale) Upload(device.Gl, false);
        if (applied != (Wrap, Filter)) ApplySettings(device.Gl);
        return gpu.Name;
    }

    /// <summary>Pixels were changed since the last upload.</summary>
    private protected virtual bool IsStale => false;
    private protected abstract void Upload(GL gl, bool first);

    private protected override void OnDeath()
    {
        gpu?.Dispose();
        gpu = null;
    }

    private protected void ApplySettings(GL gl)
    {
        int filter = (int)(Filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear);
        int wrap = (int)(Wrap == TextureWrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        applied = (Wrap, Filter);
    }

    /// <summary>One channel is read as the opacity of white.</summary>
    private protected static void ReadAsOpacity(GL gl, GLEnum channel)
    {
        // Red, green and blue read as constant one and alpha comes from the channel: a stored 0.5
        // is sampled as (1, 1, 1, 0.5).
        int* swizzle = stackalloc int[] { 1, 1, 1, (int)channel };
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureSwizzleRgba, swizzle);
    }
}
