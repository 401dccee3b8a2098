/*
 * Holds framebuffers whose picture ends up in a texture. With one sample, draw and read are the
 * same framebuffer; with more, drawing goes to multisampled buffers behind draw, and Resolve
 * copies the colour into the texture behind read. Bind marks that copy as due, and Resolve or
 * BindForReading makes it. GraphicsDevice takes targets from its pool, clears them before use and
 * disposes of those idle for too long.
 */
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A render target on the graphics card: colour that can be read as a texture, and depth with stencil.</summary>
internal sealed unsafe class GpuTarget : IDisposable
{
    readonly GL gl;
    readonly List<GpuName> parts = [];
    readonly uint draw;
    readonly uint read;
    /// <summary>
    /// True from Bind until the next Resolve when there are several samples: the texture may then
    /// be older than the drawing.
    /// </summary>
    bool unresolved;

    public GpuTarget(GraphicsDevice device, int width, int height, bool depth, int samples)
    {
        gl = device.Gl;
        // Attach reads the size and the sample count from the properties, so they are set before
        // any buffer is made.
        Width = width;
        Height = height;
        HasDepth = depth;
        Samples = samples;
        Texture = Make(device, GpuKind.Texture, device.NewTexture());
        device.BindTexture(Texture);
        gl.TexImage2D(
            TextureTarget.Texture2D,
            0,
            InternalFormat.Rgba8,
            (uint)width,
            (uint)height,
            0,
            PixelFormat.Rgba,
            PixelType.UnsignedByte,
            null
        );
        draw = read = Make(device, GpuKind.Framebuffer, gl.GenFramebuffer());
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, read);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Texture, 0);
        if (samples > 1)
        {
            draw = Make(device, GpuKind.Framebuffer, gl.GenFramebuffer());
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, draw);
            Attach(device, FramebufferAttachment.ColorAttachment0, InternalFormat.Rgba8);
        }
        // Attaches to the framebuffer bound last, which is draw in both cases. Depth thus gets the
        // same sample count as the colour beside it, without which the framebuffer would be
        // incomplete.
        if (depth)
            Attach(device, FramebufferAttachment.DepthStencilAttachment, InternalFormat.Depth24Stencil8);
        var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete)
            throw new InvalidOperationException($"Render target of {width} x {height}: {status}");
    }

    public int Width { get; }
    public int Height { get; }
    public bool HasDepth { get; }
    public int Samples { get; }
    public uint Texture { get; }
    public (TextureWrap, TextureFilter)? Settings { get; set; }

    /// <summary>The frame in which the target was returned to the pool.</summary>
    public int IdleSince { get; set; }

    public void Bind()
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, draw);
        unresolved = Samples > 1;
    }

    public void BindForReading()
    {
        // Resolve may change both framebuffer bindings, so the one for reading is set after it.
        Resolve();
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, read);
    }

    /// <summary>
    /// Writes go straight into the texture, past the samples, so no copy becomes due.
    /// </summary>
    public void BindForWriting() => gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, read);

    /// <summary>Resolves the samples into the texture. Returns true when there was something to resolve.</summary>
    public bool Resolve()
    {
        if (!unresolved)
            return false;
        unresolved = false;
        // The scissor rectangle also clips blits and would leave the rest of the texture stale.
        gl.Disable(EnableCap.ScissorTest);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, draw);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, read);
        // Resolving samples requires rectangles of equal size. Only colour is copied; depth and
        // stencil stay with draw.
        gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        return true;
    }

    public void Dispose()
    {
        foreach (var part in parts)
            part.Dispose();
    }

    uint Make(GraphicsDevice device, GpuKind kind, uint name)
    {
        // Each name is registered as soon as it exists, so that Dispose reaches it.
        parts.Add(new GpuName(device, kind, name));
        return name;
    }

    void Attach(GraphicsDevice device, FramebufferAttachment to, InternalFormat format)
    {
        uint buffer = Make(device, GpuKind.Renderbuffer, gl.GenRenderbuffer());
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        if (Samples > 1)
            gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)Samples, format, (uint)Width, (uint)Height);
        else
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, format, (uint)Width, (uint)Height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, to, RenderbufferTarget.Renderbuffer, buffer);
    }
}
