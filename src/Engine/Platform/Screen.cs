namespace Engine;

public enum ScreenOrientation
{
    LandscapeLeft = 3,
    LandscapeRight = 4,
}

/// <summary>
/// The screen in logical pixels: 720 high, and as wide as the window's shape at the start makes it. The size stays for the whole run.
/// </summary>
public static class Screen
{
    /// <summary>The narrowest shape that panels are made for. A narrower window gets bars above and below.</summary>
    const float Narrowest = 16 / 9f;
    const float Widest = 13 / 6f;

    public static int Width { get; private set; } = 1280;
    public static int Height => 720;

    /// <summary>The number of window pixels for one logical pixel.</summary>
    public static float PixelScale { get; private set; } = 1;
    public static ScreenOrientation Orientation { get; set; } = ScreenOrientation.LandscapeLeft;
    public static int TargetFrameRate { get; set; } = 30;

    /// <summary>The part of the window that shows the game, in window pixels from the bottom left; bars fill the rest.</summary>
    internal static PixelArea Area { get; private set; } = new(0, 0, 1280, 720);

    // the window's size in pixels, and the pixels for one window unit (more than one on dense screens)
    static int windowWidth = 1280;
    static int windowHeight = 720;
    static float density = 1;

    /// <summary>Fixes the logical size by the shape of the window.</summary>
    internal static void Start(int pixelWidth, int pixelHeight, float pixelsPerUnit = 1)
    {
        float shape = Math.Clamp(pixelWidth / (float)Math.Max(1, pixelHeight), Narrowest, Widest);
        Width = (int)MathF.Round(Height * shape);
        Resize(pixelWidth, pixelHeight, pixelsPerUnit);
    }

    /// <summary>Fits the game into a window that changed.</summary>
    internal static void Resize(int pixelWidth, int pixelHeight, float pixelsPerUnit = 1)
    {
        if (pixelWidth <= 0 || pixelHeight <= 0)
            return; // minimised
        PixelScale = Math.Min(pixelWidth / (float)Width, pixelHeight / (float)Height);
        int w = Math.Min(pixelWidth, (int)MathF.Round(Width * PixelScale));
        int h = Math.Min(pixelHeight, (int)MathF.Round(Height * PixelScale));
        Area = new((pixelWidth - w) / 2, (pixelHeight - h) / 2, w, h);
        (windowWidth, windowHeight) = (pixelWidth, pixelHeight);
        density = pixelsPerUnit;
    }

    /// <summary>Converts a position in window units from the top left to logical pixels from the bottom left.</summary>
    internal static Vector2 FromWindow(float x, float y) =>
        new((x * density - Area.X) / PixelScale, (windowHeight - y * density - Area.Y) / PixelScale);

    internal static Vector2 ToWindow(Vector2 logical) =>
        new((logical.X * PixelScale + Area.X) / density, (windowHeight - Area.Y - logical.Y * PixelScale) / density);

    /// <summary>Converts a touch position, given in fractions of the window from 0 to 1, to logical pixels.</summary>
    internal static Vector2 FromWindowPart(float x, float y) => FromWindow(x * windowWidth / density, y * windowHeight / density);

    internal static Vector2 ToWindowPart(Vector2 logical) => ToWindow(logical) * density / new Vector2(windowWidth, windowHeight);
}
