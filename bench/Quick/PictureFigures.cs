/*
 * Measures how long sprites from large PNG pages take to show, and what they hold in memory. The
 * entries of All that use Longest or Memory go through InWindow, which empties the world, opens an
 * offscreen window if none is open and hands over a fresh canvas. Longest takes the slowest frame
 * of each round, Memory compares the managed heap before and after, and HeldAtlases counts what
 * the sprite pool still keeps after a simulated minute. Their bundles are zip files that Write
 * makes once in a temporary folder, which lasts until the process exits.
 */
using System.Diagnostics;
using System.IO.Compression;
using System.Text;
using Engine;
using SpriteAsset = SpritePool.SpriteAsset;

namespace Bench.Quick;

/// <summary>
/// Pictures of real size: pages of 2,048 a side, as a panel, a bag of icons and a long list show them. Beside each figure stands what the
/// same pictures cost when the main thread decodes them one by one, or when their pixels stay.
/// </summary>
internal static class PictureFigures
{
    private const int Side = 2048;
    private const int IconSide = 128;
    private const float Frame = 1 / 30f;
    private const string Process = "pictures";

    private static readonly Lazy<byte[]> page = new(MakePage);
    private static readonly Lazy<string> folder = new(MakeFolder);

    public static readonly Figure[] All =
    [
        New("open a panel with sprites on 3 new pages, and draw it", 100, "ms", () => Longest(3, OpenPanel)),
        New("  with its pages decoded one by one", null, "ms", () => Longest(3, OpenPages)),
        New("longest frame while a bag shows icons from 12 new pages", 10, "ms", () => Longest(12, ShowIcons)),
        New("  with its pages decoded one by one", null, "ms", () => Longest(12, OpenPages)),
        New("main memory of 12 drawn pages", 10, "MB", () => Memory(keepPixels: false)),
        New("  with their pixels", null, "MB", () => Memory(keepPixels: true)),
        New("atlases held a minute after a row has shown 100", 1, "", () => HeldAtlases(rows: 1)),
        New("  after 100 rows have shown one each", null, "", () => HeldAtlases(rows: 100)),
    ];

    private static Figure New(string name, double? demand, string unit, Func<Reading> measure) =>
        new(name, demand, unit, measure) { Process = Process };

    private static string MakeFolder()
    {
        string made = Directory.CreateTempSubdirectory("bench-pictures").FullName;
        // The folder goes at process exit and not after a figure, because Write hands the same
        // files to later rounds and figures.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(made, true);
        return made;
    }

    /// <summary>A page of flat areas with some noise, as painted icons have it.</summary>
    private static byte[] MakePage()
    {
        var random = new Random(1);
        byte[] pixels = new byte[Side * Side * 4];
        for (int i = 0; i < pixels.Length; i += 4)
        {
            // Adds the tile column and the tile row, 0 to 15 both, so that neighbouring tiles
            // differ by 7. For the pixel at x 300, y 130 the sum is 2 + 1 = 3 and the shade 21:
            // red 21 to 28, green 21, blue 179.
            int shade = (i / 4 % Side / IconSide + i / 4 / Side / IconSide) * 7;
            (pixels[i], pixels[i + 1], pixels[i + 2]) = ((byte)(shade + random.Next(8)), (byte)shade, (byte)(200 - shade));
            pixels[i + 3] = 255;
        }
        var picture = new Texture2D(Side, Side);
        picture.SetPixels(0, 0, Side, Side, pixels);
        return picture.EncodePng();
    }

    /// <summary>Measures the longest frame from the call until all pages are drawn. Each round reads its pages anew.</summary>
    private static Reading Longest(int pages, Action<Bundle[], Bundle, Transform> show)
    {
        const int Rounds = 7;
        var longest = new double[Rounds];
        for (int round = -1; round < Rounds; round++) // the first round warms up
        {
            double slowest = InWindow(canvas =>
            {
                var bundles = Open(pages);
                var panel = Bundle.Open(WritePanel(pages))!;
                // Clears the garbage of the set-up, which might otherwise be collected during a
                // timed frame.
                GC.Collect();
                // The first sample covers the call and the frame after it; the loop then adds
                // plain frames until no image is left undrawn. Samples of 4, 9 and 6 ms make the
                // round yield 9.
                double most = Milliseconds(() => show(bundles, panel, canvas));
                while (canvas.GameObject.GetComponentsInChildren<Image>().Any(i => !IsDrawn(i)))
                    most = Math.Max(most, Milliseconds(() => { }));
                return most;
            });
            if (round >= 0)
                longest[round] = slowest;
        }
        return Reading.Of(longest);
    }

    /// <summary>
    /// A page counts as drawn once nothing is still arriving for its texture and its pixels are no
    /// longer held. The loop in Longest ends by this test.
    /// </summary>
    private static bool IsDrawn(Image image) => image.Sprite!.Texture is Texture2D { Arrival: null, HoldsPixels: false };

    /// <summary>Measures a frame without the graphics driver, which takes long for a page when it draws in software.</summary>
    private static double Milliseconds(Action first)
    {
        long driver = GraphicsDevice.Current!.DriverTicks;
        long start = Stopwatch.GetTimestamp();
        first();
        World.Step(Frame);
        // Driver ticks are subtracted from stopwatch ticks, so both must count in the same unit.
        // At 10,000,000 ticks a second, 300,000 elapsed with 100,000 in the driver leave 200,000,
        // which is 20 ms.
        long took = Stopwatch.GetTimestamp() - start - (GraphicsDevice.Current.DriverTicks - driver);
        return took * 1000.0 / Stopwatch.Frequency;
    }

    private static void OpenPanel(Bundle[] pages, Bundle panel, Transform canvas) =>
        GameObject.Instantiate(panel.Load<GameObject>("Panel")!, canvas, false);

    /// <summary>
    /// Loads one page after another within a single timed call, so their costs add up in one frame.
    /// ShowIcons differs from it by the load call alone.
    /// </summary>
    private static void OpenPages(Bundle[] pages, Bundle panel, Transform canvas)
    {
        foreach (var page in pages)
            Show(page.Load<Sprite>("icon")!, canvas);
    }

    private static void ShowIcons(Bundle[] pages, Bundle panel, Transform canvas)
    {
        foreach (var page in pages)
            Show(page.LoadSpriteSoon("icon")!, canvas);
    }

    private static void Show(Sprite icon, Transform canvas) => GameObject.NewElement("icon", canvas).AddComponent<Image>().Sprite = icon;

    private static Reading Memory(bool keepPixels) =>
        InWindow(canvas =>
        {
            var pages = Open(12);
            // Taken after the bundles are open, so that their own memory is left out. The argument
            // true collects garbage first, here and below.
            long before = GC.GetTotalMemory(true);
            OpenPages(pages, pages[0], canvas);
            World.Step(Frame);
            var shown = canvas.GameObject.GetComponentsInChildren<Image>();
            // Reading one pixel of each texture is what sets the two memory figures apart. At four
            // bytes a pixel, twelve pages come to 12 x 16.8 = 201 MB.
            if (keepPixels)
                foreach (var image in shown)
                    ((Texture2D)image.Sprite!.Texture).GetPixel(0, 0);
            long held = GC.GetTotalMemory(true) - before;
            GC.KeepAlive(shown);
            return held / 1e6;
        });

    /// <summary>Shows a hundred atlases, one after another, on elements that stay.</summary>
    private static Reading HeldAtlases(int rows)
    {
        const int Atlases = 100;
        var clock = new SiegeFigures.FrameClock();
        // Replaced by a clock that moves with the frames, so the minute below passes as fast as 60
        // x 30 = 1,800 frames can run.
        TimerClock.Source = clock;
        var shown = Enumerable.Range(0, rows).Select(i => GameObject.NewElement($"row{i}").AddComponent<Image>()).ToArray();
        new GameObject("timers").AddComponent<Timer2Runner>();
        var pool = SpritePool.instance;
        string file = WriteAtlas("small", Texture2D.White.EncodePng());
        for (int i = 0; i < Atlases; i++)
        {
            string category = $"bench{i}";
            string bundle = SpritePool.GetABName(category);
            pool.abDict[bundle] = new SpriteAsset(bundle) { ab = Bundle.Open(file) };
            // With one row the remainder is 0 throughout and each sprite replaces the one before;
            // with 100 rows each image keeps its own.
            pool.SetSprite(category, "icon", shown[i % rows]);
        }
        for (int frame = 0; frame < 60 * 30; frame++)
        {
            clock.Frames++;
            World.Step(Frame);
        }
        TimerClock.Source = TimeProvider.System;
        GC.KeepAlive(shown);
        return pool.abDict.Count;
    }

    private static T InWindow<T>(Func<Transform, T> measure)
    {
        Figure.EmptyWorld();
        var options = new GameOptions
        {
            Offscreen = true,
            Width = 320,
            Height = 180,
        };
        // Open returns a text when it fails and null when it succeeds. The window stays open, and
        // later calls use it again.
        if (!GameWindow.IsOpen && GameWindow.Open(options) is { } fault)
            throw new InvalidOperationException(fault);
        var canvas = GameObject.NewElement("canvas");
        canvas.AddComponent<Canvas>();
        World.Step(Frame);
        return measure(canvas.Transform);
    }

    private static Bundle[] Open(int pages) =>
        [.. Enumerable.Range(0, pages).Select(i => Bundle.Open(WriteAtlas($"page{i}", page.Value))!)];

    private static string WriteAtlas(string name, byte[] page)
    {
        string sprite = $$"""{"name":"icon","kind":"sprite","file":"0.png","rect":[0,0,{{IconSide}},{{IconSide}}]}""";
        return Write(name, sprite, "0.png", page);
    }

    private static string WritePanel(int pages)
    {
        var xml = new StringBuilder("<template><object name=\"Panel\" rect=\"fill 0,0,0,0\">");
        for (int i = 0; i < pages; i++)
            xml.Append($"<object name=\"Icon\" rect=\"c {i * 9},0 9x9\"><Image sprite=\"@page{i}:icon\"/></object>");
        xml.Append("</object></template>");
        string template = """{"name":"Panel","kind":"template","file":"panel.xml"}""";
        return Write($"panel{pages}", template, "panel.xml", Encoding.UTF8.GetBytes(xml.ToString()));
    }

    /// <summary>Writes a bundle of one asset, and returns the path.</summary>
    private static string Write(string name, string asset, string file, byte[] content)
    {
        string path = Path.Combine(folder.Value, name);
        // An existing file is returned without a look at its content, so a name must stand for one
        // content. That is why the panel's name includes its page count.
        if (File.Exists(path))
            return path;
        using ZipArchive zip = ZipFile.Open(path, ZipArchiveMode.Create);
        // In create mode a zip archive allows one open entry at a time, so this stream must be
        // closed before the next entry is made.
        using (Stream list = zip.CreateEntry("bundle.json").Open())
            list.Write(Encoding.UTF8.GetBytes($$"""{"format":1,"name":"{{name}}.vaskel","deps":[],"assets":[{{asset}}]}"""));
        using (Stream entry = zip.CreateEntry(file, CompressionLevel.NoCompression).Open())
            entry.Write(content);
        return path;
    }
}
