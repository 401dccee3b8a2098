using Silk.NET.OpenGL;

namespace Engine;

public enum TextureWrap
{
    Repeat,
    Clamp,
}

public enum TextureFilter
{
    Point,
    Bilinear,
}

public enum TextureFormat
{
    Rgb24,
    Rgba32,
}

/// <summary>
/// A picture on the graphics card. Pixel (0,0) is the lower left one. The card holds all colours multiplied by their opacity: only such
/// colours can be mixed, and stretched pictures keep clean rims.
/// </summary>
public abstract class Texture : EngineObject
{
    GpuName? gpu;
    (TextureWrap, TextureFilter) applied;

    internal Texture() { }

    public abstract int Width { get; }
    public abstract int Height { get; }
    public TextureWrap Wrap { get; set; } = TextureWrap.Clamp;
    public TextureFilter Filter { get; set; } = TextureFilter.Bilinear;

    /// <summary>Returns the texture's name on the graphics card, with all pixels and settings up to date.</summary>
    internal virtual uint Ready(GraphicsDevice device)
    {
        if (!IsOn(device))
        {
            gpu?.Dispose();
            gpu = new GpuName(device, GpuKind.Texture, device.NewTexture());
            device.BindTexture(gpu.Name);
            ApplySettings(device.Gl); // before the upload, so that the card makes room for the mipmaps too
            Upload(device.Gl, true);
            return gpu.Name;
        }
        if (!IsStale && applied == (Wrap, Filter))
            return gpu!.Name;
        device.BindTexture(gpu!.Name);
        if (IsStale)
            Upload(device.Gl, false);
        if (applied != (Wrap, Filter))
            ApplySettings(device.Gl);
        return gpu.Name;
    }

    /// <summary>Whether this device has the texture already.</summary>
    private protected bool IsOn(GraphicsDevice device) => gpu?.Device == device;

    /// <summary>Whether pixels were changed since the last upload.</summary>
    private protected virtual bool IsStale => false;
    private protected abstract void Upload(GL gl, bool first);

    /// <summary>The number of mipmap levels, used when the texture is drawn at less than half its size; 0 for none.</summary>
    private protected virtual int SmallerCopies => 0;

    private protected override void OnDestroyDone()
    {
        gpu?.Dispose();
        gpu = null;
    }

    private protected void ApplySettings(GL gl)
    {
        var filter = Filter == TextureFilter.Point ? GLEnum.Nearest : GLEnum.Linear;
        int wrap = (int)(Wrap == TextureWrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge);
        var smaller = SmallerCopies > 0 && Filter != TextureFilter.Point ? GLEnum.LinearMipmapNearest : filter;
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)smaller);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)filter);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, wrap);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, SmallerCopies);
        // the bias prefers the sharper of two mipmap levels that would do
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureLodBias, -0.5f);
        applied = (Wrap, Filter);
    }
}
