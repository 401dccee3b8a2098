/*
 * Writes bundles with a plain green picture into a temporary folder, opens them and looks for that
 * green on the screen. Page makes the PNG, Write packs it under the name icon, and Show puts the
 * sprite on a new object. Load gives a sprite whose picture can be drawn at once, whereas after
 * LoadSpriteSoon the picture may still be on its way. Tests of the latter therefore either draw
 * repeatedly with DrawUntil, or draw a single time to prove that something waited for the picture.
 */
namespace Engine.Tests;

/// <summary>Large pictures of bundles: when they are decoded, and how long their pixels stay in main memory.</summary>
public class PageTests : PictureTest
{
    const int Side = 512;

    /// <summary>
    /// The test runner makes a new instance for each test case, so bundles of the same name from
    /// different tests do not meet.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("engine-tests").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(folder, true);
    }

    [Fact]
    public void A_drawn_picture_gives_up_its_pixels_and_gets_them_again_from_its_closed_bundle()
    {
        var bundle = Bundle.Open(Write("page.vaskel", Page()))!;
        var icon = bundle.Load<Sprite>("icon")!;
        var page = (Texture2D)icon.Texture;
        Show(icon);
        var camera = FlatCamera();
        Draw().Shows(Green, camera, 0, 0);
        // The draw has taken the pixels to the graphics card, so the copy in main memory is gone
        // from here on.
        Assert.False(page.HoldsPixels);

        // With the bundle closed, the next GetPixel has to bring the pixels back from its file.
        bundle.Unload();
        Assert.Equal(Green, page.GetPixel(3, 3));
        // A changed picture no longer equals its file. If the next draw dropped these pixels and
        // they were read again, (3, 3) would turn green; (4, 3) shows that the rest was kept.
        page.SetPixel(3, 3, Blue);
        Draw();
        Assert.Equal((Blue, Green), (page.GetPixel(3, 3), page.GetPixel(4, 3)));
    }

    /// <summary>
    /// With read set, GetPixel asks for the picture right after the bundle closes; without it,
    /// drawing alone has to bring the picture.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_sprite_does_not_wait_for_its_picture_which_comes_even_when_the_bundle_closes(bool read)
    {
        var bundle = Bundle.Open(Write("page.vaskel", Page()))!;
        var icon = bundle.LoadSpriteSoon("icon")!;
        // Size and width are asked for before anything is drawn, so they have to be known without
        // the decoded pixels.
        Assert.Equal((new Vector2(Side), Side), (icon.Size, icon.Texture.Width));
        bundle.Unload();
        if (read)
            Assert.Equal(Green, ((Texture2D)icon.Texture).GetPixel(3, 3));
        Show(icon);
        var camera = FlatCamera();
        DrawUntil(camera, Green);
    }

    [Fact]
    public void A_request_does_not_hold_up_the_frame_for_a_picture_that_is_on_its_way()
    {
        var bundle = Bundle.Open(Write("page.vaskel", Page()))!;
        var page = (Texture2D)bundle.LoadSpriteSoon("icon")!.Texture;
        var request = bundle.LoadAsync<Sprite>("icon");
        // The picture is still on its way after LoadAsync, so the request has not finished it on
        // the spot. It must later yield the same texture, not a second one.
        Assert.NotNull(page.Arrival);
        StepUntil(() => request.Done);
        Assert.Same(page, request.Result!.Texture);
        Assert.Equal(Green, page.GetPixel(3, 3));
    }

    [Fact]
    public void Pictures_of_closed_bundles_leave_the_graphics_card()
    {
        var device = GraphicsDevice.Current!;
        FlatCamera();
        string file = Write("page.vaskel", Page(2048));
        // Counted after the camera and the file are made, so what those put on the card does not
        // count as a leftover.
        int before = device.TextureCount;
        // each closing brings about a collection, which may still find the pictures of the latest frames in use
        for (int round = 0; round < 4; round++)
        {
            ShowAndClose();
            Wait(20);
        }
        // Four rounds bring 16 pictures and at most 8 may stay. Collections come at no fixed time,
        // so this goes on for up to 100 rounds of 20 frames before the count is judged.
        for (int i = 0; i < 100 && device.TextureCount > before + 8; i++)
            Wait(20);
        Assert.InRange(device.TextureCount, 0, before + 8);

        static void Wait(int frames)
        {
            for (int i = 0; i < frames; i++)
            {
                World.Step(0.1f);
                // Frames alone pass in no time; the pause gives other threads real time to work.
                Thread.Sleep(5);
            }
        }

        // Being a method of its own, it leaves no local variable behind that could keep bundles,
        // sprites or textures alive while the caller waits for a collection.
        void ShowAndClose()
        {
            Bundle[] bundles = [.. Enumerable.Range(0, 4).Select(_ => Bundle.Open(file)!)];
            SpriteRenderer[] icons = [.. bundles.Select(b => Show(b.Load<Sprite>("icon")!))];
            World.Step(0.1f);
            Array.ForEach(icons, icon => EngineObject.DestroyImmediate(icon.GameObject));
            Array.ForEach(bundles, bundle => bundle.Unload());
        }
    }

    [Fact]
    public void A_frame_that_is_captured_waits_for_its_pictures()
    {
        Show(Bundle.Open(Write("page.vaskel", Page()))!.LoadSpriteSoon("icon")!);
        var camera = FlatCamera();
        Shot? captured = null;
        camera.AfterRender(() => captured = new(ScreenEffects.CaptureScreen()));
        // There is a single frame and no second try, so the picture has to be there when
        // AfterRender captures the screen.
        World.Step(0.1f);
        captured!.Shows(Green, camera, 0, 0);
    }

    [Fact]
    public void A_template_is_whole_when_it_is_loaded()
    {
        Bundle.Open(Write("a.vaskel", Page()));
        // This picture is already on its way when the panel is loaded, while those of a and c have
        // not been asked for. Loading the panel has to complete both kinds.
        var late = Bundle.Open(Write("b.vaskel", Page()))!.LoadSpriteSoon("icon")!;
        Bundle.Open(Write("c.vaskel", Page()));
        var panel = Bundle
            .Open(
                new BundleMaker("panel.vaskel", "a.vaskel", "b.vaskel", "c.vaskel")
                    .Add(
                        "Panel",
                        "template",
                        """
                        <template><object name="Panel"><SpriteRenderer sprite="@a:icon"/>
                        <object name="B" pos="4,0,0"><SpriteRenderer sprite="@b:icon"/></object>
                        <object name="C" pos="-4,0,0"><SpriteRenderer sprite="@c:icon"/></object></object></template>
                        """
                    )
                    .Write(folder)
            )!
            .Load<GameObject>("Panel")!;
        var copy = GameObject.Instantiate(panel);
        // Index 0 is the panel's own renderer and index 1 that of B. B must use the texture that
        // was already requested instead of loading another.
        Assert.Same(late.Texture, copy.GetComponentsInChildren<SpriteRenderer>()[1].Sprite!.Texture);
        var camera = FlatCamera();
        var shot = Draw();
        foreach (int x in new[] { -4, 0, 4 })
            shot.Shows(Green, camera, x, 0);
    }

    [Fact]
    public void A_damaged_picture_that_comes_late_gives_one_line_and_the_substitute_or_a_placeholder()
    {
        ExpectError("0.png is damaged");
        string file = Write("page.vaskel", Page());
        string substitute = Write("other.vaskel", Page());
        byte[] bytes = File.ReadAllBytes(file);
        // The name IDAT takes 4 bytes, so this flips the lowest bit of the byte at offset 16 in
        // the compressed data. The chunk's checksum no longer fits, while the file keeps its
        // length.
        bytes[bytes.AsSpan().IndexOf("IDAT"u8) + 20] ^= 1;
        File.WriteAllBytes(file, bytes);

        var camera = FlatCamera();
        var renderer = Show(Bundle.Open(file)!.LoadSpriteSoon("icon")!);
        // Either colour of the placeholder will do, as the middle of the screen may fall on one or
        // the other.
        DrawUntil(camera, new(0.85f, 0.2f, 0.55f), new(0.2f, 0.2f, 0.22f));
        Assert.Single(Errors);

        var mended = Bundle.Open(file)!;
        // The file is still damaged, so opening it again costs a second line in the log, but now
        // the picture comes from the other bundle.
        mended.FindSubstitute = _ => substitute;
        renderer.Sprite = mended.LoadSpriteSoon("icon");
        DrawUntil(camera, Green);
        Assert.Equal(2, Errors.Count);
    }

    static SpriteRenderer Show(Sprite sprite)
    {
        var shown = new GameObject("icon").AddComponent<SpriteRenderer>();
        shown.Sprite = sprite;
        return shown;
    }

    /// <summary>
    /// Draws until the middle of the screen has one of the colours, and fails after 500 tries with
    /// pauses of 5 ms, at least 2.5 seconds. The differences of red, green and blue are added up
    /// and must stay below 0.05; alpha is ignored.
    /// </summary>
    static void DrawUntil(Camera camera, params Color[] colors)
    {
        for (int i = 0; i < 500; i++)
        {
            var seen = Draw().At(camera, default);
            if (colors.Any(c => Math.Abs(c.R - seen.R) + Math.Abs(c.G - seen.G) + Math.Abs(c.B - seen.B) < 0.05f))
                return;
            Thread.Sleep(5);
        }
        Assert.Fail("the picture never came");
    }

    static byte[] Page(int side = Side)
    {
        var page = new Texture2D(side, side);
        for (int i = 0; i < side * side; i++)
            page.SetPixel(i % side, i / side, Green);
        return page.EncodePng();
    }

    /// <summary>
    /// The file name 0.png inside the bundle is what the test of a damaged picture expects in the
    /// error.
    /// </summary>
    string Write(string name, byte[] page) => new BundleMaker(name).Add("icon", "texture", "0.png", page).Write(folder);
}
