using Silk.NET.OpenGL;

namespace Engine;

// The drawing state: the view, clip rectangles, stencil masks and the use of the depth buffer.
internal sealed unsafe partial class Painter
{
    /// <summary>What drawing does to the stencil buffer.</summary>
    enum MaskStep
    {
        /// <summary>Pictures are drawn, clipped by the open masks.</summary>
        None,

        /// <summary>The shape of a new mask raises the stencil level.</summary>
        Opening,

        /// <summary>The stencil level of a finished mask is lowered again.</summary>
        Closing,
    }

    const uint MaskBits = 0x7F;

    Matrix4x4 view = Matrix4x4.Identity;
    PixelArea area;
    bool testsDepth;
    bool flat;
    MaskStep maskStep;
    int maskLevel;

    /// <summary>The open clips. A turned one has a mask of its shape, besides the box around it.</summary>
    readonly Stack<(PixelArea Box, bool Turned)> clips = new();

    /// <summary>The shader pass that materials draw with.</summary>
    int Pass { get; set; }

    bool WritesMask => maskStep != MaskStep.None;
    public Matrix4x4 View => view;

    /// <summary>Returns the real pixels that one world unit covers at a position, measured vertically.</summary>
    public float PixelsPerUnit(Vector3 at)
    {
        float w = Math.Max(Vector4.Transform(at, view).W, 1e-4f);
        return new Vector3(view.M12, view.M22, view.M32).Length() / w * area.Height / 2;
    }

    /// <param name="area">The area that <see cref="GraphicsDevice.SetTarget"/> returned.</param>
    /// <param name="sharedDepth">Whether solid things hide the pictures behind them.</param>
    public void Begin(Camera? camera, in Matrix4x4 viewProjection, PixelArea area, bool sharedDepth)
    {
        Camera = camera;
        view = viewProjection;
        this.area = area;
        testsDepth = sharedDepth;
        flat = false;
        maskStep = MaskStep.None;
        maskLevel = 0;
        slice = 0;
        Pass = 0;
        clips.Clear();
        unflushedTriangles = 0;
    }

    public void End()
    {
        Flush();
        Camera = null;
        gl.Disable(EnableCap.ScissorTest);
        gl.Disable(EnableCap.StencilTest);
        gl.BindVertexArray(0);
    }

    /// <summary>Switches the depth test off for canvases, which solid things never hide.</summary>
    public void SetFlat(bool on)
    {
        if (flat == on)
            return;
        if (testsDepth)
            Flush();
        flat = on;
    }

    /// <summary>Draws only inside this rectangle, as seen by the camera, until <see cref="PopClip"/>. Nested clips intersect.</summary>
    /// <param name="corners">Four corners in the world.</param>
    public void PushClip(ReadOnlySpan<Vector3> corners)
    {
        Flush();
        Span<Vector2> shown = stackalloc Vector2[4];
        for (int i = 0; i < 4; i++)
        {
            var p = Vector4.Transform(corners[i], view);
            shown[i] = new Vector2(p.X, p.Y) / Math.Max(p.W, 1e-6f) * 0.5f + new Vector2(0.5f);
        }
        var min = Vector2.Min(Vector2.Min(shown[0], shown[1]), Vector2.Min(shown[2], shown[3]));
        var max = Vector2.Max(Vector2.Max(shown[0], shown[1]), Vector2.Max(shown[2], shown[3]));
        var around = clips.Count > 0 ? clips.Peek().Box : area;
        int left = Math.Max(around.X, area.X + Pixel(min.X, area.Width));
        int right = Math.Min(around.X + around.Width, area.X + Pixel(max.X, area.Width));
        int bottom = Math.Max(around.Y, area.Y + Pixel(min.Y, area.Height));
        int top = Math.Min(around.Y + around.Height, area.Y + Pixel(max.Y, area.Height));
        bool turned = !FillsBox(shown, min, max);
        clips.Push((new(left, bottom, Math.Max(0, right - left), Math.Max(0, top - bottom)), turned));
        if (!turned)
            return;
        BeginMask();
        var shape = Quad(null);
        for (int i = 0; i < 4; i++)
            shape[i] = new(corners[i], default, ~0u);
        UseMask();
    }

    public void PopClip()
    {
        Flush();
        if (clips.Peek().Turned)
            PopMask();
        clips.Pop();
    }

    /// <summary>Whether four points are the corners of the box around them, to half a pixel.</summary>
    bool FillsBox(ReadOnlySpan<Vector2> points, Vector2 min, Vector2 max)
    {
        var near = new Vector2(0.5f / Math.Max(1, area.Width), 0.5f / Math.Max(1, area.Height));
        foreach (var p in points)
        {
            var off = Vector2.Min(p - min, max - p);
            if (off.X > near.X || off.Y > near.Y)
                return false;
        }
        return true;
    }

    /// <summary>Begins a mask: what is drawn until <see cref="UseMask"/> is the mask's shape, and is not seen itself.</summary>
    public void BeginMask()
    {
        Flush();
        maskLevel++;
        maskStep = MaskStep.Opening;
    }

    /// <summary>Ends the mask's shape: what follows is drawn only inside the shape, until <see cref="PopMask"/>.</summary>
    public void UseMask()
    {
        Flush();
        maskStep = MaskStep.None;
    }

    public void PopMask()
    {
        Flush();
        maskLevel--;
        SetState(Effects.Default, false, false);
        if (maskLevel == 0)
        {
            gl.StencilMask(MaskBits);
            gl.Clear(ClearBufferMask.StencilBufferBit);
            return;
        }
        // lower the stencil to the level of the enclosing mask, wherever the shape was
        var cameraView = view;
        view = Matrix4x4.Identity;
        maskStep = MaskStep.Closing;
        WholeArea(null, Material.Picture);
        Flush();
        view = cameraView;
        maskStep = MaskStep.None;
    }

    /// <summary>Draws one quad over the whole target, with any effect.</summary>
    public void Cover(Texture? source, Material material, int pass)
    {
        Flush();
        Pass = pass;
        WholeArea(source, material);
        Flush();
        Pass = 0;
    }

    void WholeArea(Texture? source, Material material)
    {
        var q = Quad(source, material);
        q[0] = new(new(-1, -1, 0), new(0, 0), ~0u);
        q[1] = new(new(-1, 1, 0), new(0, 1), ~0u);
        q[2] = new(new(1, 1, 0), new(1, 1), ~0u);
        q[3] = new(new(1, -1, 0), new(1, 0), ~0u);
    }

    /// <summary>Sets all state of the graphics card at once, so that nothing of an earlier draw call remains.</summary>
    void SetState(Effect effect, bool testDepth, bool writeDepth)
    {
        if (device.TargetLost)
            device.RestoreTarget();
        SetBlending(effect);
        SetDepth(testDepth, writeDepth);
        gl.Disable(EnableCap.CullFace);
        bool writeColor = !WritesMask;
        gl.ColorMask(writeColor, writeColor, writeColor, writeColor);
        SetScissor();
        SetStencil();
    }

    void SetBlending(Effect effect)
    {
        if (effect.Replaces)
            gl.Disable(EnableCap.Blend);
        else
        {
            gl.Enable(EnableCap.Blend);
            gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
        }
    }

    void SetDepth(bool testDepth, bool writeDepth)
    {
        gl.Enable(EnableCap.DepthClamp);
        gl.DepthMask(writeDepth);
        if (testDepth || writeDepth)
        {
            gl.Enable(EnableCap.DepthTest);
            gl.DepthFunc(DepthFunction.Lequal);
        }
        else
            gl.Disable(EnableCap.DepthTest);
    }

    void SetScissor()
    {
        if (clips.Count > 0)
        {
            var clip = clips.Peek().Box;
            gl.Enable(EnableCap.ScissorTest);
            gl.Scissor(clip.X, clip.Y, (uint)clip.Width, (uint)clip.Height);
        }
        else
            gl.Disable(EnableCap.ScissorTest);
    }

    void SetStencil()
    {
        if (maskLevel == 0)
        {
            gl.Disable(EnableCap.StencilTest);
            return;
        }
        gl.Enable(EnableCap.StencilTest);
        gl.StencilMask(MaskBits);
        if (maskStep == MaskStep.Closing)
        {
            gl.StencilFunc(StencilFunction.Less, maskLevel, MaskBits);
            gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Replace);
        }
        else if (maskStep == MaskStep.Opening)
        {
            gl.StencilFunc(StencilFunction.Equal, maskLevel - 1, MaskBits);
            gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Incr);
        }
        else
        {
            gl.StencilFunc(StencilFunction.Equal, maskLevel, MaskBits);
            gl.StencilOp(StencilOp.Keep, StencilOp.Keep, StencilOp.Keep);
        }
    }

    static int Pixel(float part, int size) => (int)MathF.Round(Math.Clamp(part, -1, 2) * size);
}
