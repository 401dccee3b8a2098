using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// The graphics context of one window, and the only owner of its state. A resource on the card belongs to one device and dies with it;
/// engine objects keep their data and upload it again when another device draws.
/// </summary>
internal sealed unsafe partial class GraphicsDevice : IDisposable
{
    /// <summary>The window's device. Null without a window: then nothing is drawn, and everything else works.</summary>
    public static GraphicsDevice? Current { get; private set; }

    readonly ConcurrentQueue<(GpuKind Kind, uint Name)> trash = new();

    public GraphicsDevice(GL gl)
    {
        Gl = gl;
        RendererName = gl.GetStringS(StringName.Renderer) ?? "";
        Vendor = gl.GetStringS(StringName.Vendor) ?? "";
        Version = gl.GetStringS(StringName.Version) ?? "";
        IsSoftware = NamesSoftware(RendererName);
        IndexesSamplers = RendererName.Contains("llvmpipe") && gl.IsExtensionPresent(EffectSource.SamplerIndexing);
        Current = this;
        MaxSamples = Math.Max(1, gl.GetInteger(GLEnum.MaxSamples));
        Painter = new Painter(this);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
    }

    public GL Gl { get; }
    public int MaxSamples { get; }
    public Painter Painter { get; }

    /// <summary>Whether the driver draws with the processor instead of a graphics card.</summary>
    public bool IsSoftware { get; }

    /// <summary>
    /// Whether a pixel finds its texture by an index instead of a chain of branches, all of which software runs. The index must be the
    /// same for all pixels that are shaded together. That holds for llvmpipe, which shades one triangle at a time; cards mix triangles.
    /// </summary>
    public bool IndexesSamplers { get; }

    public static bool NamesSoftware(string renderer) =>
        renderer.Contains("llvmpipe")
        || renderer.Contains("softpipe")
        || renderer.Contains("SwiftShader")
        || renderer.Contains("GDI Generic");

    /// <summary>Time spent inside the graphics driver since the start, in ticks of the stopwatch.</summary>
    public long DriverTicks { get; private set; }

    public void CountDriver(long since) => DriverTicks += System.Diagnostics.Stopwatch.GetTimestamp() - since;

    /// <summary>The number of textures on the card, including those that wait for deletion.</summary>
    public int TextureCount { get; private set; }

    // read once: log writers ask from other threads
    public string RendererName { get; }
    public string Vendor { get; }
    public string Version { get; }

    /// <summary>Deletes the resources that their owners have released. Called once a frame.</summary>
    public void EmptyTrash()
    {
        while (trash.TryDequeue(out var x))
        {
            uint name = x.Name;
            switch (x.Kind)
            {
                case GpuKind.Texture:
                    Gl.DeleteTexture(name);
                    TextureCount--;
                    break;
                case GpuKind.Buffer:
                    Gl.DeleteBuffer(name);
                    break;
                case GpuKind.VertexArray:
                    Gl.DeleteVertexArray(name);
                    break;
                case GpuKind.Framebuffer:
                    Gl.DeleteFramebuffer(name);
                    break;
                case GpuKind.Renderbuffer:
                    Gl.DeleteRenderbuffer(name);
                    break;
            }
        }
    }

    internal uint NewTexture()
    {
        TextureCount++;
        return Gl.GenTexture();
    }

    internal void Forget(GpuKind kind, uint name) => trash.Enqueue((kind, name));

    public void Dispose()
    {
        if (Current != this)
            return;
        Painter.Dispose();
        Current = null;
        Gl.Dispose();
    }
}

internal enum GpuKind
{
    Texture,
    Buffer,
    VertexArray,
    Framebuffer,
    Renderbuffer,
}

/// <summary>The handle of a resource on the graphics card. Released by its owner, or by the garbage collector from any thread.</summary>
internal sealed class GpuName(GraphicsDevice device, GpuKind kind, uint name) : IDisposable
{
    public GraphicsDevice Device => device;
    public uint Name => name;

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        device.Forget(kind, name);
    }

    ~GpuName() => device.Forget(kind, name);
}
