using System.Collections;
using System.Numerics;
using ContentBuilder;
using Engine;
using SkiaSharp;

namespace Walks;

/// <summary>The commands that look at the picture. On the driven clock only the frames that they wait for are drawn.</summary>
/// <param name="folder">Where pictures go. Without one a shot is still drawn, since drawing may fail too; a strip only waits.</param>
sealed class Eyes(string? folder)
{
    /// <summary>Seconds between two looks of a command that waits: a look costs as much as hundreds of frames.</summary>
    const float Blink = 0.25f;

    readonly Palette palette = Palette.Read("content/palette.txt");

    /// <summary>colour PLACE NAME [SECONDS]: the average of 9 x 9 pixels is the palette's colour.</summary>
    public IEnumerator Colour(Command c)
    {
        const int Side = 9;
        const int Tolerance = 12;
        var named = palette[c[1]];
        float end = Time.UnscaledNow + c.Number(2, Patience.Usual);
        while (true)
        {
            Vector2 place = default;
            yield return Places.Await(c[0], found => place = found);
            yield return Wait.EndOfFrame;
            Vector3 seen = Average(Read(place, Side));
            Vector3 off = Vector3.Abs(seen - new Vector3(named.Red, named.Green, named.Blue));
            if (Math.Max(off.X, Math.Max(off.Y, off.Z)) <= Tolerance)
                yield break;
            if (Time.UnscaledNow >= end)
                throw new WalkFailure($"the colour there is {seen.X:0},{seen.Y:0},{seen.Z:0}");
            yield return Patience.Pause(Blink);
        }
    }

    /// <summary>moves PLACE [SECONDS]</summary>
    public static IEnumerator Moves(Command c) => Watch(c[0], c.Number(1, Patience.Usual), shouldMove: true);

    /// <summary>still PLACE [SECONDS]</summary>
    public static IEnumerator Still(Command c) => Watch(c[0], c.Number(1, 0.5f), shouldMove: false);

    public IEnumerator Shoot(string name)
    {
        yield return Wait.EndOfFrame;
        if (folder == null)
            yield break;
        using var picture = Capture();
        Save(picture, name);
    }

    /// <summary>strip NAME SECONDS [COUNT] [PLACE]: one sheet of pictures taken over that time, of the screen or of what is near a place.</summary>
    public IEnumerator Strip(Command c)
    {
        int count = Math.Max(2, (int)c.Number(2, 8));
        Vector2? place = null;
        bool hasCount = float.TryParse(c.Optional(2), out _);
        if (c.Optional(hasCount ? 3 : 2) is { } near)
            yield return Places.Await(near, found => place = found);
        using var sheet = folder == null ? null : new StripSheet(count, place);
        float start = Time.UnscaledNow;
        for (int i = 0; i < count; i++)
        {
            yield return Patience.Pause(start + c.Number(1) * i / (count - 1) - Time.UnscaledNow);
            if (sheet == null)
                continue;
            yield return Wait.EndOfFrame;
            using var picture = Capture();
            sheet.Add(picture, $"{Time.UnscaledNow - start:0.00} s");
        }
        if (sheet != null)
            Save(sheet.Picture, c[0]);
    }

    static IEnumerator Watch(string path, float seconds, bool shouldMove)
    {
        const int Side = 120;
        Vector2 place = default;
        yield return Places.Await(path, found => place = found);
        yield return Wait.EndOfFrame;
        byte[] first = Read(place, Side);
        bool moved = false;
        for (float end = Time.UnscaledNow + seconds; !moved && Time.UnscaledNow < end; )
        {
            yield return Patience.Pause(Math.Min(Blink, seconds));
            yield return Wait.EndOfFrame;
            moved = Differ(first, Read(place, Side));
        }
        if (moved != shouldMove)
            throw new WalkFailure(moved ? "it moved" : "nothing moved");
    }

    /// <summary>More than a few pixels differ clearly.</summary>
    static bool Differ(byte[] a, byte[] b) => a.Zip(b).Count(pair => Math.Abs(pair.First - pair.Second) > 24) > 60;

    static Vector3 Average(byte[] pixels) =>
        pixels.Chunk(4).Aggregate(Vector3.Zero, (sum, pixel) => sum + new Vector3(pixel[0], pixel[1], pixel[2])) / (pixels.Length / 4);

    static byte[] Read(Vector2 center, int side)
    {
        int x = Math.Clamp((int)center.X - side / 2, 0, Screen.Width - side);
        int y = Math.Clamp((int)center.Y - side / 2, 0, Screen.Height - side);
        return ScreenReader.Read(new Rect(x, y, side, side), solid: true);
    }

    static SKBitmap Capture()
    {
        var window = ScreenEffects.CaptureWindow();
        var picture = new SKBitmap(window.Width, window.Height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        for (int row = 0; row < window.Height; row++)
            window.GetPixels(0, window.Height - 1 - row, window.Width, 1).CopyTo(picture.GetPixelSpan()[(row * picture.RowBytes)..]);
        EngineObject.Destroy(window);
        return picture;
    }

    /// <summary>Packed lightly: the usual way takes longer than the rest of a walk.</summary>
    void Save(SKBitmap picture, string name)
    {
        using var pixels = picture.PeekPixels();
        using var png = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 1))!;
        Files.Write(Path.Combine(folder!, name + ".png"), png.ToArray());
    }
}
