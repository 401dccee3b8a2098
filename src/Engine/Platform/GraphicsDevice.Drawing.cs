using Silk.NET.OpenGL;

namespace Engine;

/// <summary>A rectangle of real pixels from the bottom left.</summary>
internal readonly record struct PixelArea(int X, int Y, int Width, int Height);

// Binding of textures and render targets, the cache of shader programs and the pool of targets.
internal sealed unsafe partial class GraphicsDevice
{
    const int PoolFrames = 300;

    readonly Dictionary<(Effect, ProgramKind), GpuProgram> programs = [];
    readonly List<GpuTarget> pool = [];
    int frame;
    RenderTexture? target;

    /// <summary>Binds a texture for uploads and settings, on a unit that nothing draws with.</summary>
    public void BindTexture(uint name)
    {
        Gl.ActiveTexture(TextureUnit.Texture15);
        Gl.BindTexture(TextureTarget.Texture2D, name);
    }

    /// <summary>Binds a texture to a unit for drawing. A destroyed texture draws as nothing.</summary>
    public void BindTexture(int unit, Texture texture)
    {
        uint name = (texture.IsDestroyed ? Texture2D.Nothing : texture).Ready(this);
        Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        Gl.BindTexture(TextureTarget.Texture2D, name);
    }

    /// <summary>The number of programs asked for so far; shows tests whether drawing had to compile.</summary>
    public int ProgramCount => programs.Count;

    public GpuProgram Program(Effect effect, ProgramKind kind)
    {
        if (programs.TryGetValue((effect, kind), out var program))
            return program;
        try
        {
            program = SharedProgram(effect, kind) ?? new GpuProgram(Gl, effect, kind, IndexesSamplers);
        }
        catch (InvalidOperationException e) when (effect != Effects.Default)
        {
            // some graphics cards refuse a shader that others accept: the default effect keeps the objects visible
            Log.Error(e.Message);
            program = Program(Effects.Default, kind with { Keywords = 0, Pass = 0 });
        }
        return programs[(effect, kind)] = program;
    }

    GpuProgram? SharedProgram(Effect effect, ProgramKind kind)
    {
        foreach (var ((other, otherKind), program) in programs)
            if (otherKind == kind && other.HasProgramsOf(effect))
                return program;
        return null;
    }

    /// <summary>Directs drawing into a target, or into the game's part of the window. Returns the area to fill.</summary>
    public PixelArea SetTarget(RenderTexture? to)
    {
        target = to is { IsDestroyed: false } ? to : null;
        target?.Refit(this);
        return RestoreTarget();
    }

    /// <summary>Binds the current target again after another framebuffer was used. Returns the area to fill.</summary>
    public PixelArea RestoreTarget()
    {
        long began = System.Diagnostics.Stopwatch.GetTimestamp();
        PixelArea area;
        if (target != null)
        {
            var t = target.Take(this);
            t.Bind();
            area = new(0, 0, t.Width, t.Height);
        }
        else
        {
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
            area = Screen.Area;
        }
        Gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);
        TargetLost = false;
        CountDriver(began);
        return area;
    }

    /// <summary>
    /// Binds a target, or the window, for reading and returns the area that holds the picture. Call <see cref="RestoreTarget"/> afterwards.
    /// </summary>
    public PixelArea BindForReading(RenderTexture? from)
    {
        if (from is { IsDestroyed: false })
        {
            var t = from.Take(this);
            t.BindForReading();
            return new(0, 0, t.Width, t.Height);
        }
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, 0);
        return Screen.Area;
    }

    /// <summary>Whether another framebuffer was bound since <see cref="SetTarget"/>.</summary>
    public bool TargetLost { get; private set; }

    public void Clear(PixelArea area, ClearMode mode, Vector4 color)
    {
        if (mode == ClearMode.Nothing)
            return;
        long began = System.Diagnostics.Stopwatch.GetTimestamp();
        Gl.Enable(EnableCap.ScissorTest);
        Gl.Scissor(area.X, area.Y, (uint)area.Width, (uint)area.Height);
        Gl.DepthMask(true);
        Gl.ColorMask(true, true, true, true);
        Gl.StencilMask(0xFF);
        Gl.ClearColor(color.X, color.Y, color.Z, color.W);
        Gl.Clear(
            ClearBufferMask.DepthBufferBit
                | ClearBufferMask.StencilBufferBit
                | (mode == ClearMode.Color ? ClearBufferMask.ColorBufferBit : 0)
        );
        Gl.Disable(EnableCap.ScissorTest);
        CountDriver(began);
    }

    /// <summary>Frees long unused targets and clears the window to black, the colour of the bars beside the game.</summary>
    public void BeginFrame()
    {
        frame++;
        for (int i = pool.Count - 1; i >= 0; i--)
        {
            if (frame - pool[i].IdleSince < PoolFrames)
                continue;
            pool[i].Dispose();
            pool.RemoveAt(i);
        }
        long began = System.Diagnostics.Stopwatch.GetTimestamp();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        Gl.Disable(EnableCap.ScissorTest);
        Gl.ColorMask(true, true, true, true);
        Gl.ClearColor(0, 0, 0, 1);
        Gl.Clear(ClearBufferMask.ColorBufferBit);
        CountDriver(began);
    }

    /// <summary>Returns a cleared target, from the pool if possible, since creating a target is slow.</summary>
    public GpuTarget TakeTarget(int width, int height, bool depth, int samples)
    {
        samples = Math.Clamp(samples, 1, MaxSamples);
        int i = pool.FindLastIndex(t => t.Width == width && t.Height == height && t.HasDepth == depth && t.Samples == samples);
        GpuTarget target;
        if (i < 0)
            target = new GpuTarget(this, width, height, depth, samples);
        else
        {
            target = pool[i];
            pool.RemoveAt(i);
        }
        target.Bind();
        Clear(new(0, 0, width, height), ClearMode.Color, default);
        TargetLost = true;
        return target;
    }

    public void Resolve(GpuTarget t)
    {
        long began = System.Diagnostics.Stopwatch.GetTimestamp();
        if (t.Resolve())
            TargetLost = true;
        CountDriver(began); // a software renderer draws the whole picture here
    }

    public void ReturnTarget(GpuTarget target)
    {
        target.IdleSince = frame;
        pool.Add(target);
    }
}
