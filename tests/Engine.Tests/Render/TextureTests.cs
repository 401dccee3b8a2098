/*
 * Checks textures, picture files and materials without drawing a frame. Pictures are made in
 * memory, encoded, in some tests damaged or altered byte by byte, and then read back through
 * Texture2D.Decode or PictureFile, so no picture files are needed on disk. The last two tests
 * check which values a material holds and when a renderer gets a material of its own. Texture rows
 * count from the bottom, while the Skia bitmaps used for large pictures count from the top.
 */
using SkiaSharp;

namespace Engine.Tests;

public class TextureTests : WorldTest
{
    [Fact]
    public void Colours_come_through_png_unchanged_even_where_nothing_is_seen()
    {
        // The last colour has no opacity at all. Multiplying colours by opacity on the way would
        // turn it into black, so the values must be stored as they are.
        Color[] colors =
        [
            Color.FromBytes(255, 0, 0, 10),
            Color.FromBytes(0, 255, 0),
            Color.FromBytes(0x56, 0x34, 0x12, 0x80),
            Color.FromBytes(0xEF, 0xCD, 0xAB, 0),
        ];
        var picture = new Texture2D(2, 2);
        for (int i = 0; i < 4; i++)
            picture.SetPixel(i % 2, i / 2, colors[i]);
        var read = Texture2D.Decode(picture.EncodePng())!;
        for (int i = 0; i < 4; i++)
            Assert.Equal(colors[i], read.GetPixel(i % 2, i / 2));
    }

    [Fact]
    public void A_png_of_nothing_but_palette_opacity_and_pixels_keeps_all_three()
    {
        byte[] png = Convert.FromBase64String(
            "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAMAAAAoyzS7AAAAA1BMVEUQIDAIAYqkAAAAAXRSTlOArV5bRgAAAApJREFUeJxjYAAAAAIAAUivpHEAAAAASUVORK5CYII="
        );
        Assert.Equal(Color.FromBytes(0x10, 0x20, 0x30, 0x80), Texture2D.Decode(png)!.GetPixel(0, 0));
    }

    [Fact]
    public void Pictures_are_known_by_content_and_damaged_ones_give_one_line()
    {
        ExpectError("Picture 'head' cannot be read");
        var picture = new Texture2D(64, 64);
        for (int i = 0; i < 64 * 64; i++)
            picture.SetPixel(i % 64, i / 64, new(i % 64 / 63f, i / 64 / 63f, i * 7 % 256 / 255f));
        byte[] png = picture.EncodePng();
        byte[] jpeg = picture.EncodeJpeg(90);
        // Neither call says which format it passes, so the decoder has to tell PNG from JPEG by
        // the bytes.
        Assert.Equal((64, 64), (Texture2D.Decode(png)!.Width, Texture2D.Decode(jpeg)!.Height));
        // Cut in the middle, cut within the header, no picture at all, and empty: each must give
        // null rather than throw.
        foreach (var damaged in new[] { png[..(png.Length / 2)], jpeg[..20], "no picture"u8.ToArray(), [] })
        {
            // Clearing the list in every round lets Single prove that one damaged picture reports
            // exactly one line.
            Errors.Clear();
            Assert.Null(Texture2D.Decode(damaged, "head"));
            Assert.StartsWith("Picture 'head' cannot be read: ", Assert.Single(Errors));
        }
    }

    [Theory]
    [InlineData(1, "RGBW")]
    [InlineData(2, "GRWB")]
    [InlineData(3, "WBGR")]
    [InlineData(4, "BWRG")]
    [InlineData(5, "RBGW")]
    [InlineData(6, "BRWG")]
    [InlineData(7, "WGBR")]
    [InlineData(8, "GWRB")]
    public void A_photo_is_turned_as_its_camera_has_noted(byte orientation, string corners)
    {
        const int Width = 64;
        const int Height = 32;
        var photo = new Texture2D(Width, Height);
        // Stored upright, the corners are red and green above, blue and white below, which reads
        // RGBW. Orientation 6 asks for a quarter turn clockwise: the lower left blue comes to the
        // upper left and red to the upper right, giving BRWG.
        for (int i = 0; i < Width * Height; i++)
            photo.SetPixel(
                i % Width,
                i / Width,
                (i % Width < Width / 2, i / Width >= Height / 2) switch
                {
                    (true, true) => Color.Red,
                    (false, true) => Color.Green,
                    (true, false) => new Color(0, 0, 1),
                    _ => Color.White,
                }
            );
        byte[] jpeg = photo.EncodeJpeg(95);
        // An Exif segment holding only the orientation. Its length of 34 counts the two length
        // bytes, the 25 bytes of the string, the orientation and the six zeros after it, so it has
        // to change with any byte added here.
        byte[] note =
        [
            0xFF,
            0xE1,
            0,
            34,
            .. "Exif\0\0MM\0*\0\0\0\b\0\u0001\u0001\u0012\0\u0003\0\0\0\u0001\0"u8,
            orientation,
            0,
            0,
            0,
            0,
            0,
            0,
        ];
        // The note goes behind the first two bytes, because a JPEG must begin with its start
        // marker.
        jpeg = [.. jpeg[..2], .. note, .. jpeg[2..]];

        using var file = new PictureFile(jpeg, Width);
        foreach (var seen in new[] { file.Decode(), new PictureFile(jpeg, Width).DecodeShrunk(Width / 2) })
        {
            // Orientations from 5 on swap the sides, so the wide 64 by 32 photo becomes a tall
            // one.
            Assert.Equal(orientation >= 5, seen.Height > seen.Width);
            int right = seen.Width - 4;
            int top = seen.Height - 4;
            // The letters go upper left, upper right, lower left, lower right. The positions keep
            // a few pixels off the edges, and Letter tests for white first, since white also
            // passes the tests for red and green.
            Assert.Equal(corners, string.Concat(Letter(3, top), Letter(right, top), Letter(3, 3), Letter(right, 3)));

            char Letter(int x, int y) =>
                seen.GetPixel(x, y) switch
                {
                    { R: > 0.8f, G: > 0.8f } => 'W',
                    { R: > 0.8f } => 'R',
                    { G: > 0.8f } => 'G',
                    _ => 'B',
                };
        }
    }

    /// <summary>Pictures that are larger than what is decoded at once.</summary>
    [Theory]
    [InlineData(SKEncodedImageFormat.Png, 5000, 4000)]
    [InlineData(SKEncodedImageFormat.Png, 4000, 5001)]
    [InlineData(SKEncodedImageFormat.Jpeg, 5000, 4000)]
    [InlineData(SKEncodedImageFormat.Webp, 5000, 4000)]
    public void Large_pictures_shrink_while_they_are_read(SKEncodedImageFormat format, int width, int height)
    {
        using var photo = new SKBitmap(width, height);
        photo.Erase(SKColors.Red);
        // Skia counts rows from the top, so the lower half begins at height / 2. In the decoded
        // texture the same corner is at (1, 1).
        photo.Erase(SKColors.Lime, new SKRectI(0, height / 2, width / 4, height)); // the lower left
        using var file = new PictureFile(photo.Encode(format, 90).ToArray(), Texture2D.MaxSide);
        var shrunk = file.DecodeShrunk(500);
        // The longer side becomes 500 and the other follows, rounded down: 5000 x 4000 gives 500 x
        // 400, and 4000 x 5001 gives 399 x 500.
        Assert.Equal((500 * width / Math.Max(width, height), 500 * height / Math.Max(width, height)), (shrunk.Width, shrunk.Height));
        var (right, top) = (shrunk.Width - 2, shrunk.Height - 2);
        var seen = new[] { (1, 1), (right, 1), (1, top), (right, top) }.Select(at => shrunk.GetPixel(at.Item1, at.Item2).G > 0.5f);
        Assert.Equal([true, false, false, false], seen);
    }

    /// <summary>The decoder holds the whole of a JPEG that comes in several scans: 400 MB for a file of 800 KB.</summary>
    [Fact]
    public void A_large_jpeg_is_refused_when_it_cannot_shrink_while_it_is_read()
    {
        const byte Plain = 0xC0;
        const byte Progressive = 0xC2;
        using var photo = new SKBitmap(5000, 4000);
        byte[] jpeg = photo.Encode(SKEncodedImageFormat.Jpeg, 50).ToArray();
        // Changing the second byte of the frame marker makes the header announce a progressive
        // JPEG, while the pixel data stay as they were. The picture is refused for its size, 20
        // million pixels, when DecodeShrunk is called and not when the file is opened.
        jpeg[jpeg.AsSpan().IndexOf((ReadOnlySpan<byte>)[0xFF, Plain]) + 1] = Progressive;
        using var file = new PictureFile(jpeg, Texture2D.MaxSide);
        Assert.Contains("5000 x 4000 pixels, allowed are", Assert.Throws<InvalidDataException>(() => file.DecodeShrunk(500)).Message);
    }

    [Fact]
    public void Blocks_of_pixels_count_from_the_lower_left_and_given_up_ones_are_refused()
    {
        var picture = new Texture2D(4, 4);
        // Four bytes a pixel, from left to right: (2, 1) gets red and (3, 1) gets blue.
        picture.SetPixels(2, 1, 2, 1, [255, 0, 0, 255, 0, 0, 255, 255]);
        Assert.Equal(Color.Red, picture.GetPixel(2, 1));
        Assert.Equal([0, 0, 255, 255], picture.GetPixels(3, 1, 1, 1));
        // Two pixels from column 3 on would reach column 4, past the right edge of a picture 4
        // wide.
        Assert.Throws<ArgumentException>(() => picture.GetPixels(3, 1, 2, 1));
    }

    [Fact]
    public void Materials_keep_values_over_a_change_of_shader_and_copies_are_their_own()
    {
        var role = new Material(Shader.Find("Custom/role")) { Name = "body" };
        // Nothing has been set yet, so both values come from the shader.
        Assert.Equal((1f, 2451), (role.GetFloat("_Alpha"), role.RenderQueue));
        role.SetFloat("_RimLight", 0.5f);
        // The shader has no such property, so the value is dropped without an error.
        role.SetFloat("_Unknown", 1);
        Assert.False(role.Has("_Unknown"));
        var copy = role.Clone();
        Assert.Equal("body (Instance)", copy.Name);
        // Changing the copy's shader and value must not reach the material it was cloned from,
        // which still has 0.5 below.
        copy.Shader = Shader.Find("Custom/dissolve");
        copy.SetFloat("_RimLight", 0);
        Assert.False(copy.Has("_RimLight"));
        Assert.Equal(0.5f, role.GetFloat("_RimLight"));
        Assert.Null(Shader.Find("no such thing"));
        role.SetTextureOffset("_MainTex", new(0.5f, 0));
        Assert.Equal((new Vector2(0.5f, 0), Vector2.One), (role.GetTextureOffset("_MainTex"), role.GetTextureScale("_MainTex")));
    }

    [Fact]
    public void A_renderer_makes_its_own_material_on_first_access()
    {
        var shared = new Material(Shader.Find("UI/Default")) { Name = "grey" };
        SpriteRenderer a = new GameObject().AddComponent<SpriteRenderer>();
        SpriteRenderer b = new GameObject().AddComponent<SpriteRenderer>();
        a.SharedMaterial = b.SharedMaterial = shared;
        // Reading Material clones the shared one and puts the clone in its place, so the red lands
        // on the clone. SharedMaterial on its own makes no copy, which is why b and the shared
        // material stay as they were.
        a.Material!.Color = Color.Red;
        Assert.Equal("grey (Instance)", a.SharedMaterial!.Name);
        Assert.Same(a.Material, a.Material);
        Assert.Same(shared, b.SharedMaterial);
        Assert.Equal(Color.White, shared.Color);
    }
}
