using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// A texture that cameras draw into. Sizes are logical pixels; the real resolution follows the screen's scale. The texture is empty until
/// something is drawn.
/// </summary>
public sealed class RenderTexture : Texture
{
    int width;
    int height;
    readonly int samples;
    readonly bool depth;
    GpuTarget? target;
    GraphicsDevice? device;

    /// <param name="depth">0 for no depth buffer, which suits textures that no camera draws into.</param>
    public RenderTexture(int width, int height, int depth = 24, int antialias = 1)
    {
        Resize(width, height);
        this.depth = depth != 0;
        samples = antialias;
        Wrap = TextureWrap.Repeat;
    }

    public override int Width => width;
    public override int Height => height;

    /// <summary>Returns a render texture backed by the pool of targets; give it back with <see cref="Release"/>.</summary>
    public static RenderTexture GetTemporary(int width, int height, int depth = 0, int antialias = 1) =>
        new(width, height, depth, antialias);

    public static void Release(RenderTexture? target) => DestroyImmediate(target);

    /// <summary>The render texture that <see cref="Texture2D.ReadScreen"/> reads from; null means the screen.</summary>
    public static RenderTexture? Active { get; set; }

    /// <summary>Changes the size from the next drawn picture on. Whatever shows the texture goes on showing it.</summary>
    [LuaHidden]
    public void Resize(int width, int height)
    {
        this.width = Math.Clamp(width, 1, 8192);
        this.height = Math.Clamp(height, 1, 8192);
    }

    internal GpuTarget Take(GraphicsDevice by)
    {
        if (target != null && device == by)
            return target;
        device = by;
        return target = by.TakeTarget(Pixels(width), Pixels(height), depth, samples);
    }

    /// <summary>Prepares for a new picture: the resolution follows the screen's, which may have changed since the last one.</summary>
    internal void Refit(GraphicsDevice by)
    {
        if (target == null || device != by || (target.Width, target.Height) == (Pixels(width), Pixels(height)))
            return;
        by.ReturnTarget(target);
        target = null;
    }

    /// <summary>Ends drawing into the texture, so that its picture can be used.</summary>
    internal void Finish(GraphicsDevice by)
    {
        if (target != null && device == by)
            by.Resolve(target);
    }

    internal override uint Ready(GraphicsDevice by)
    {
        var t = Take(by);
        by.Resolve(t);
        if (t.Settings == (Wrap, Filter))
            return t.Texture;
        by.BindTexture(t.Texture);
        ApplySettings(by.Gl);
        t.Settings = (Wrap, Filter);
        return t.Texture;
    }

    private protected override void Upload(GL gl, bool first) { }

    private protected override void OnDestroyDone()
    {
        if (Active is not null && ReferenceEquals(Active, this))
            Active = null;
        if (target != null && device == GraphicsDevice.Current)
            device!.ReturnTarget(target);
        target = null;
    }

    static int Pixels(int logical) => Math.Max(1, (int)MathF.Round(logical * Screen.PixelScale));
}
