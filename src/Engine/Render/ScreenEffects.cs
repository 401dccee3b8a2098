using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Drawing outside the cameras' lists: blits, blurs and screen captures. Without a window nothing is drawn, and targets stay empty.
/// </summary>
public static class ScreenEffects
{
    static readonly Material copy = new(Shader.Copy);

    /// <summary>Draws a texture over the whole target with one pass of a material. A null target is the screen.</summary>
    public static void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0)
    {
        if (CameraFrame.Device is { } device)
            Cover(device, source, target, material, pass);
    }

    /// <summary>
    /// Captures the camera's picture, blurred by the material's passes 0 to 4. Each step of a shift halves the width or height. The
    /// callback gets the texture when the camera has drawn, and must release it.
    /// </summary>
    public static void CaptureBlurred(Camera camera, Material material, int shiftX, int shiftY, Action<RenderTexture> ready) =>
        camera.AfterRender(() =>
        {
            int w = Math.Max(1, Screen.Width >> shiftX);
            int h = Math.Max(1, Screen.Height >> shiftY);
            RenderTexture result = RenderTexture.GetTemporary(w, h);
            RenderTexture other = RenderTexture.GetTemporary(w, h);
            if (GraphicsDevice.Current is { } device)
            {
                var full = CopyOf(device, camera);
                full.Wrap = result.Wrap = other.Wrap = TextureWrap.Clamp; // else each edge bleeds into the opposite one
                Cover(device, full, result, material, 0);
                for (int pass = 1; pass < 5; pass++)
                {
                    Cover(device, result, other, material, pass);
                    (result, other) = (other, result);
                }
                RenderTexture.Release(full);
            }
            RenderTexture.Release(other);
            ready(result);
        });

    /// <summary>Captures the whole screen; call it at the end of a frame.</summary>
    public static Texture2D CaptureScreen()
    {
        var picture = new Texture2D(Screen.Width, Screen.Height, TextureFormat.Rgb24) { Name = "screen" };
        var active = RenderTexture.Active;
        RenderTexture.Active = null;
        picture.ReadScreen(new(0, 0, Screen.Width, Screen.Height));
        RenderTexture.Active = active;
        picture.Apply();
        return picture;
    }

    /// <summary>Captures the whole screen as the bytes of a JPEG file; call it at the end of a frame.</summary>
    public static byte[] CaptureJpeg()
    {
        var screen = CaptureScreen();
        byte[] file = screen.EncodeJpeg();
        EngineObject.Destroy(screen);
        return file;
    }

    /// <summary>Captures the game's part of the window in real pixels, for judging sharpness; call it at the end of a frame.</summary>
    public static unsafe Texture2D CaptureWindow()
    {
        var area = Screen.Area;
        var picture = new Texture2D(area.Width, area.Height, TextureFormat.Rgb24) { Name = "window" };
        if (GraphicsDevice.Current is not { } device)
            return picture;
        var pixels = new byte[area.Width * area.Height * 4];
        device.BindForReading(null);
        fixed (byte* p = pixels)
            device.Gl.ReadPixels(area.X, area.Y, (uint)area.Width, (uint)area.Height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        device.RestoreTarget();
        for (int i = 3; i < pixels.Length; i += 4)
            pixels[i] = 255;
        picture.SetPixels(0, 0, area.Width, area.Height, pixels);
        return picture;
    }

    internal static void Cover(GraphicsDevice device, Texture? source, RenderTexture? target, Material? material, int pass)
    {
        var area = device.SetTarget(target);
        device.Painter.Begin(null, Matrix4x4.Identity, area, false);
        device.Painter.Cover(source, material ?? copy, pass);
        device.Painter.End();
        target?.Finish(device);
    }

    /// <summary>Returns a temporary copy of what a camera's target, or the screen, holds now.</summary>
    internal static RenderTexture CopyOf(GraphicsDevice device, Camera camera)
    {
        var size = camera.PixelSize;
        var result = RenderTexture.GetTemporary((int)size.X, (int)size.Y);
        var to = result.Take(device);
        var area = device.BindForReading(camera.Target);
        to.BindForWriting();
        device.Gl.BlitFramebuffer(
            area.X,
            area.Y,
            area.X + area.Width,
            area.Y + area.Height,
            0,
            0,
            to.Width,
            to.Height,
            ClearBufferMask.ColorBufferBit,
            BlitFramebufferFilter.Linear
        );
        device.RestoreTarget();
        return result;
    }
}

/// <summary>Reads pixels back from the active target, or the screen.</summary>
internal static unsafe class ScreenReader
{
    /// <summary>
    /// Returns four bytes for each logical pixel of an area, bottom row first; black without a window and outside the target.
    /// </summary>
    public static byte[] Read(Rect source, bool solid)
    {
        int width = (int)source.Width;
        int height = (int)source.Height;
        var result = new byte[width * height * 4];
        if (GraphicsDevice.Current is { } device)
            Read(device, source, result, width, height);
        if (solid)
            for (int i = 3; i < result.Length; i += 4)
                result[i] = 255;
        return result;
    }

    static void Read(GraphicsDevice device, Rect source, byte[] result, int width, int height)
    {
        var target = RenderTexture.Active;
        var all = device.BindForReading(target);
        float scaleX = all.Width / (float)(target?.Width ?? Screen.Width);
        float scaleY = all.Height / (float)(target?.Height ?? Screen.Height);
        var pixels = new uint[all.Width * all.Height];
        fixed (uint* p = pixels)
            device.Gl.ReadPixels(all.X, all.Y, (uint)all.Width, (uint)all.Height, PixelFormat.Rgba, PixelType.UnsignedByte, p);
        device.RestoreTarget();

        fixed (byte* bytes = result)
        {
            var to = (uint*)bytes;
            for (int y = 0; y < height; y++)
            {
                int fromY = (int)((source.Y + y + 0.5f) * scaleY);
                if (fromY < 0 || fromY >= all.Height)
                    continue;
                for (int x = 0; x < width; x++)
                {
                    int fromX = (int)((source.X + x + 0.5f) * scaleX);
                    if (fromX < 0 || fromX >= all.Width)
                        continue;
                    uint c = pixels[fromY * all.Width + fromX];
                    to[y * width + x] = target == null ? c | 0xFF000000 : Straight(c);
                }
            }
        }
    }

    /// <summary>Undoes the premultiplied alpha of a target's pixel, since readable textures hold plain colours.</summary>
    static uint Straight(uint c)
    {
        uint a = c >> 24;
        if (a is 0 or 255)
            return c;
        uint r = Math.Min(255, (c & 255) * 255 / a);
        uint g = Math.Min(255, (c >> 8 & 255) * 255 / a);
        uint b = Math.Min(255, (c >> 16 & 255) * 255 / a);
        return r | g << 8 | b << 16 | a << 24;
    }
}
