/*
 * Feeds the engine absurd values and spoilt files, and checks that each costs one log line and
 * bounded memory. The table of cases pairs a name with the text expected in the log and an action
 * that makes the trouble; An_absurd_number_costs_one_line runs them one by one. The remaining
 * tests cover large but harmless values and crowded glyph pages. The helpers in the lower half
 * build the material: scene objects first, then Ogg, Vorbis and WAV files changed byte by byte or
 * bit by bit. An Ogg page that was changed has to be sealed again, or its wrong checksum would be
 * found before the absurd number.
 */
using System.Buffers.Binary;
using System.Collections;
using SkiaSharp;

namespace Engine.Tests;

/// <summary>Content comes from downloads: an absurd number in it costs one line in the log, and the next frame comes.</summary>
public class ExcessTests : FolderTest
{
    /// <summary>
    /// Where the second Ogg page begins in tone.ogg: the first has 27 fixed bytes, one segment
    /// length and the format packet of 30 bytes.
    /// </summary>
    const int SecondPage = 58;

    /// <summary>The cases by name, each with the text that its log line has to contain.</summary>
    static readonly Dictionary<string, (string Named, Action<ExcessTests> Make)> cases = new()
    {
        ["animator speed"] = ("'stride'", _ => Animated(length: 1).Speed = 1e9f),
        ["endless animator speed"] = ("'stride'", _ => Animated(length: 1).Speed = float.PositiveInfinity),
        ["clip length"] = ("'stride'", _ => Animated(length: 1e-30f)),
        ["particle rate"] = ("'fire/sparks'", _ => Sparks(p => p.Rate = 1e38f)),
        ["particle burst"] = ("'fire/sparks'", _ => Sparks(p => p.MaxParticles = p.Burst = 50_000_000)),
        ["particles that pile up"] = (
            "'fire/sparks'",
            _ =>
                Sparks(p =>
                {
                    // So high a limit does not hold anything back. At this rate each frame of 1/30
                    // s adds about 6,667 particles to a system, so the trouble lies in their sum
                    // and not in one frame.
                    p.MaxParticles = 50_000_000;
                    p.Rate = 200_000;
                })
        ),
        ["time scale"] = ("time scale", _ => Time.Scale = 1e9f),
        ["time scale that is no number"] = ("time scale", _ => Time.Scale = float.NaN),
        ["place that is no number"] = ("position of 'hill'", _ => Placed(float.NaN)),
        ["endless place"] = ("position of 'hill'", _ => Placed(float.NegativeInfinity)),
        ["scale that is no number"] = ("scale of 'hill'", _ => new GameObject("hill").Transform.LocalScale = new(float.NaN)),
        ["rectangle that is no number"] = ("rectangle of 'hill'", _ => Framed()),
        ["period of a repeated call"] = (
            "'drum'",
            _ => new GameObject("drum").AddComponent<TaskTests.Caller>().InvokeRepeating("Often", 0, 1e-30f)
        ),
        ["tiles"] = ("'lawn'", _ => Tiled(new(1000, 1000))),
        ["one row of tiles"] = ("'lawn'", _ => Tiled(new(1e9f, 1e-6f))),
        ["characters that no font has"] = ("its font lacks", _ => Label(Characters(0x50000, 15_000))),
        ["huge characters"] = ("drawn coarser", _ => Label("<size=300>" + Characters(0x4E00, 12_000))),
        ["length of a text"] = ("longer than", _ => Label(new string('<', 2_000_000))),
        ["pictures of a bundle"] = ("walls.vaskel", test => test.LoadHugePictures()),
        ["samples of a sound"] = ("'horn'", _ => LoadSound(file => ClaimSamples(file, 1L << 40))),
        ["no samples in a sound"] = ("'horn'", _ => LoadSound(file => ClaimSamples(file, 0))),
        ["comments of a sound"] = ("'horn'", _ => LoadSound(ClaimComments)),
        ["entries of a code book"] = ("'horn' cannot be read: its code books claim", _ => LoadSound(ClaimEntries)),
        ["code book behind an empty packet"] = ("its format lacks the mark", _ => LoadSound(BehindEmptyPacket(Spoilt(ClaimEntries)))),
        ["code book behind damaged pages"] = ("page 1 is damaged", _ => LoadSound(BehindDamagedHeaders(Spoilt(ClaimEntries)))),
        ["code book in another stream"] = ("page 2 does not follow", _ => LoadSound([.. Tone()[..LastPage(Tone())], .. OtherStream()])),
        ["code book that many residues name"] = ("its code books claim", _ => LoadSound(WithSetup(OneBookForAllResidues()))),
        ["samples of a WAV file"] = ("'horn' cannot be read: it unpacks to", _ => LoadSound(FourBitWave(17_000_000))),
    };

    /// <summary>
    /// Rows hold the name alone, and the test looks the action up again; so every entry added to
    /// the table becomes a test case.
    /// </summary>
    public static IEnumerable<TheoryDataRow<string>> Names => cases.Keys.Select(name => new TheoryDataRow<string>(name));

    [Theory, MemberData(nameof(Names))]
    public void An_absurd_number_costs_one_line(string name)
    {
        ExpectError(cases[name].Named);
        // Counts what all threads have allocated so far, including memory that was collected
        // since. Native memory is not in it.
        long before = GC.GetTotalAllocatedBytes();
        cases[name].Make(this);
        for (int i = 0; i < 5; i++)
            World.Step(1 / 30f);
        // Five frames have passed, so a fault that is still present must not be reported again in
        // each of them.
        Assert.Single(Errors);
        // The shift by 20 turns bytes into mebibytes.
        Assert.InRange((GC.GetTotalAllocatedBytes() - before) >> 20, 0, 400);
    }

    [Fact]
    public void Large_numbers_that_do_no_harm_are_taken_silently()
    {
        var all = Sparks(p =>
        {
            // A high limit reserves nothing by itself: what counts is the 5000 particles of the
            // burst.
            p.MaxParticles = 50_000_000;
            p.Burst = 5000;
            p.Rate = 0;
        });
        World.Step(0.1f);
        Assert.Equal(5000, all.ParticleCount);
        // Must return, though the time is a billion seconds.
        all.Simulate(1e9f);
    }

    [Fact]
    public void What_follows_the_end_of_a_sound_is_not_read()
    {
        byte[] file = [.. Tone(), .. OtherStream()];
        using var sound = new OggSource(file);
        // Leaves room for 100 samples more than the sound has, so that reading on into the second
        // stream would show in the count.
        var samples = new float[sound.Frames * sound.Channels + 100];
        Assert.Equal(sound.Frames, sound.Read(samples, samples.Length / sound.Channels));
    }

    /// <summary>
    /// The decoder unpacks such chunks into native memory, which cannot be measured here. So the chunk is put before the header, where
    /// decoding fails unless the chunk was removed.
    /// </summary>
    [Theory]
    [InlineData("zTXt")]
    [InlineData("iTXt")]
    [InlineData("iCCP")]
    public void Packed_texts_of_a_picture_do_not_reach_the_decoder(string chunk)
    {
        // A PNG file starts with a signature of 8 bytes, and its header chunk follows.
        const int FirstChunk = 8;
        byte[] png = new Texture2D(3, 2).EncodePng();
        // A whole chunk: length 1 in four bytes, the name, one byte of data and four zeros in the
        // place of the checksum.
        byte[] text = [0, 0, 0, 1, .. System.Text.Encoding.ASCII.GetBytes(chunk), 0, 0, 0, 0, 0];
        Assert.Equal(3, Texture2D.Decode([.. png[..FirstChunk], .. text, .. png[FirstChunk..]])!.Width);
    }

    [Theory]
    [InlineData(24, false)]
    [InlineData(60, true)]
    public void A_long_notice_shows_whole_on_few_pages(int size, bool hasOutline)
    {
        const int Count = 9000;
        var notice = Label($"<size={size}>" + Characters(0x4E00, Count));
        if (hasOutline)
            notice.GameObject.AddComponent<Outline>();
        for (int i = 0; i < 10; i++)
            World.Step(1 / 30f);
        // A glyph has four corners, and an outline adds another four for each.
        Assert.Equal(Count * (hasOutline ? 8 : 4), notice.Corners.Length);
        Assert.InRange(GlyphAtlas.Pages.Count, 1, 12);

        // a coarse glyph is stretched to its size
        var last = notice.Corners[^4..];
        // Corners 0 and 2 lie opposite each other, so their distance in X is the glyph's width:
        // for size 24 it has to be between 19.2 and 28.8.
        Assert.InRange(last[2].Position.X - last[0].Position.X, size * 0.8f, size * 1.2f);
    }

    [Fact]
    public void Many_large_texts_leave_pages_for_a_short_one()
    {
        ExpectError("more glyph pages");
        // 20 labels with 300 different characters each ask for 6000 large glyphs, which is more
        // than the pages take.
        for (int i = 0; i < 20; i++)
            Label("<size=160>" + Characters(0x4E00 + i * 300, 300));
        // Gives the atlas time to get over the rush before the short text asks for its two glyphs.
        for (int i = 0; i < 60; i++)
            World.Step(1 / 30f);
        var title = Label("<size=160>返回");
        World.Step(1 / 30f);
        Assert.Equal(2 * 4, title.Corners.Length);
        Assert.InRange(GlyphAtlas.Pages.Count, 1, 64);
        Assert.Single(Errors);
    }

    [Fact]
    public void Tiles_of_an_image_far_from_its_pivot_come_to_an_end()
    {
        var wall = GameObject.NewElement("wall").AddComponent<Image>();
        wall.Sprite = new Sprite(Texture2D.White, new(0, 0, 1, 1), new(0.5f, 0.5f), 100);
        wall.Type = ImageType.Tiled;
        wall.Rect.SizeDelta = new(100, 1);
        // The left edge lies at -1e6 times the width of 100, so at -1e8. Neighbouring floats are 8
        // apart there, and adding a small tile width changes nothing: a loop that steps from tile
        // to tile would never reach the right edge.
        wall.Rect.Pivot = new(1e6f, 0);
        wall.Rebuild();
        Assert.InRange(wall.Corners.Length, 0, 128 * 4);
    }

    /// <summary>
    /// Characters above 0xFFFF become two chars each. The range must not touch the surrogates,
    /// 0xD800 to 0xDFFF, for which ConvertFromUtf32 throws.
    /// </summary>
    static string Characters(int first, int count) => string.Concat(Enumerable.Range(first, count).Select(char.ConvertFromUtf32));

    /// <summary>Moves an object by this in each of many steps. It keeps its place, from which it can still be moved.</summary>
    static void Placed(float step)
    {
        var hill = new GameObject("hill").Transform;
        hill.Position = Vector3.One;
        for (int i = 0; i < 5; i++)
            hill.Position += new Vector3(0, step, 0);
        // Had a NaN or an infinity been stored, no later sum could get rid of it. X moves from 1
        // to 2, and Y and Z are still 1.
        hill.Position += Vector3.UnitX;
        Assert.Equal(new(2, 1, 1), hill.Position);
    }

    /// <summary>
    /// Tries each way of setting a rectangle with a value that is no finite number. Anchor, pivot
    /// and size must keep their defaults and the position its (1, 2), all for one line in the log.
    /// </summary>
    static void Framed()
    {
        var hill = GameObject.NewElement("hill").Rect!;
        hill.AnchoredPosition = new(1, 2);
        hill.AnchorMin = new(float.NaN);
        hill.Pivot = new(float.NaN);
        hill.AnchoredPosition += new Vector2(float.NaN);
        hill.SizeDelta = new(float.PositiveInfinity);
        hill.OffsetMax = new(float.NaN);
        hill.SetInset(RectEdge.Top, float.NaN, 5);
        Assert.Equal(
            (new Vector2(0.5f), new(0.5f), new(1, 2), new Vector2(100)),
            (hill.AnchorMin, hill.Pivot, hill.AnchoredPosition, hill.Size)
        );
    }

    static Text Label(string text)
    {
        var canvas = GameObject.NewElement("canvas").AddComponent<Canvas>();
        canvas.ReferenceHeight = Screen.Height * Screen.PixelScale; // a unit is a pixel, whatever screen an earlier test has left
        var label = GameObject.NewElement("notice", canvas.Transform).AddComponent<Text>();
        label.Rect.SizeDelta = new(600, 400);
        label.text = text;
        return label;
    }

    /// <summary>
    /// The clip loops and has one event, so each round passed in a frame would raise it. At speed
    /// 1e9 a frame of 1/30 s covers about 33 million rounds of a clip of one second.
    /// </summary>
    static Animator Animated(float length)
    {
        var clip = new AnimationClip
        {
            Name = "stride",
            Length = length,
            Loop = true,
            Events = { new(0, "step") },
        };
        var layer = new AnimatorLayer { States = { new() { Clip = clip } } };
        var animator = new GameObject("walker").AddComponent<Animator>();
        animator.Controller = new() { Layers = { layer } };
        return animator;
    }

    /// <summary>Makes two equal particle systems, as a pool would, and returns the second.</summary>
    static ParticleSystem Sparks(Action<ParticleSystem> set)
    {
        ParticleSystem sparks = null!;
        for (int i = 0; i < 2; i++)
        {
            sparks = new GameObject("sparks").AddComponent<ParticleSystem>();
            // The parent gives the system its path fire/sparks. Both systems have the same path
            // and the same fault, and together they may cost one line.
            sparks.Transform.SetParent(new GameObject("fire").Transform, false);
            set(sparks);
        }
        return sparks;
    }

    /// <summary>
    /// One pixel at one pixel per unit makes a tile of one unit. A size of 1000 by 1000 asks for a
    /// million tiles; 1e9 by 1e-6 has an area of just 1000 but a billion tiles in its row, so
    /// checking the area would not be enough.
    /// </summary>
    static void Tiled(Vector2 size)
    {
        var ground = new GameObject("ground").AddComponent<SpriteRenderer>();
        ground.Sprite = new Sprite(Texture2D.White, new(0, 0, 1, 1), new(0.5f, 0.5f), 1) { Name = "lawn" };
        ground.DrawMode = SpriteDrawMode.Tiled;
        ground.Size = size;
        Assert.Equal(1, ground.Bounds.Size.X / size.X, 0.001); // the ground is drawn all the same
    }

    void LoadHugePictures()
    {
        // Black pixels pack into a small file, but unpacked there are 67,108,864 of them, which is
        // 256 MiB at four bytes each.
        using var black = new SKBitmap(8192, 8192, SKColorType.Gray8, SKAlphaType.Opaque);
        black.Erase(SKColors.Black);
        using var pixels = black.PeekPixels();
        using var file = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.NoFilters, 1))!;
        var maker = new BundleMaker("walls.vaskel");
        for (int i = 0; i < 6; i++)
            maker.Add($"wall{i}", "texture", $"{i}.png", file.ToArray());
        var pictures = Bundle.Open(maker.Write(Folder))!.LoadAll<Texture2D>();
        // One of the six pictures is taken, and the other five are replaced by the substitute
        // texture.
        Assert.Equal(5, pictures.Count(p => ReferenceEquals(p, Texture2D.Missing)));
    }

    static void LoadSound(Action<byte[]> spoil) => LoadSound(Spoilt(spoil));

    /// <summary>
    /// Returns once the clip has failed, so the error is logged before the caller counts its
    /// frames.
    /// </summary>
    static void LoadSound(byte[] file)
    {
        var clip = AudioClip.FromBytes(file, "horn");
        StepUntil(() => clip.State == ClipState.Failed);
    }

    /// <summary>Returns a sound file of three pages: the format, the other two headers, the sound.</summary>
    static byte[] Tone()
    {
        using var resource = typeof(ExcessTests).Assembly.GetManifestResourceStream("tone.ogg")!;
        var file = new byte[resource.Length];
        resource.ReadExactly(file);
        return file;
    }

    /// <summary>
    /// Finds the last place where the mark of an Ogg page stands, which is the page with the sound
    /// itself.
    /// </summary>
    static int LastPage(byte[] file) => file.AsSpan().LastIndexOf("OggS"u8);

    /// <summary>
    /// Tone reads the resource anew for each call, so spoiling one copy leaves the others whole.
    /// </summary>
    static byte[] Spoilt(Action<byte[]> spoil)
    {
        byte[] file = Tone();
        spoil(file);
        return file;
    }

    /// <summary>
    /// Puts an empty packet before the format on the first page. The count of segments goes from 1
    /// to 2, and the new first segment has length 0. The page grows by one byte, so the seal covers
    /// SecondPage + 1 bytes.
    /// </summary>
    static byte[] BehindEmptyPacket(byte[] file)
    {
        const int SegmentCountAt = 26;
        byte[] longer = [.. file[..SegmentCountAt], 2, 0, .. file[(SegmentCountAt + 1)..]];
        Seal(longer.AsSpan(0, SecondPage + 1));
        return longer;
    }

    /// <summary>Returns the file with harmless headers put first, on a damaged page that the decoder skips.</summary>
    static byte[] BehindDamagedHeaders(byte[] file)
    {
        // The two files have the same length and page limits, because ClaimEntries changes bits in
        // place; so the offset found in one holds for the other.
        byte[] harmless = Tone()[..LastPage(file)];
        // Changes the page's stored checksum and nothing else, so the page counts as damaged
        // though its content is whole.
        harmless[SecondPage + 22]++;
        return [.. harmless, .. file[SecondPage..]];
    }

    /// <summary>Returns a sound stream with a serial number of its own and an absurd code book.</summary>
    static byte[] OtherStream()
    {
        // Position of the stream's serial number in an Ogg page header. All pages of a stream
        // carry the same one, so it is raised on all three.
        const int StreamAt = 14;
        byte[] file = Spoilt(ClaimEntries);
        foreach (var page in new[] { ..SecondPage, SecondPage..LastPage(file), LastPage(file).. })
        {
            file.AsSpan(page)[StreamAt]++;
            Seal(file.AsSpan(page));
        }
        return file;
    }

    /// <summary>Returns a sound file whose residues all use one large code book. The book alone is within the limits.</summary>
    static byte[] OneBookForAllResidues()
    {
        // 262,144 entries, just as many as four classes give in nine dimensions, 4 to the power of
        // 9. A decoder that unpacks this for every residue does the work 64 times.
        const int Entries = 1 << 18;
        var bits = new List<bool>();
        // Writes each value with its lowest bit first, as Vorbis packs them: 6 in 4 bits becomes
        // 0, 1, 1, 0.
        void Put(params (int Value, int Bits)[] fields) =>
            bits.AddRange(fields.SelectMany(field => Enumerable.Range(0, field.Bits).Select(i => ((field.Value >> i) & 1) == 1)));
        // Counts are stored less one, so the leading 0 means one book. The 17 likewise stands for
        // a code length of 18 bits, which all 2^18 entries share, so they fill the code tree
        // exactly.
        Put((0, 8), (0x564342, 24), (9, 16), (Entries, 24), (1, 1), (17, 5), (Entries, 19), (0, 4)); // one book
        Put((0, 6), (0, 16), (0, 6), (1, 16), (0, 5), (0, 2), (10, 4)); // a placeholder and a floor
        // Stored less one again: 64 residues, which the loop below has to match.
        Put((63, 6));
        for (int i = 0; i < 64; i++)
            Put((1, 16), (0, 24), (256, 24), (31, 24), (3, 6), (0, 8), (0, 16)); // four classes from that book
        var setup = new byte[(bits.Count + 7) / 8];
        // CopyTo puts the first bit into the lowest place of a byte, which fits the order of Put.
        // The 7 added above rounds up to whole bytes.
        new BitArray(bits.ToArray()).CopyTo(setup, 0);
        return setup;
    }

    static byte[] WithSetup(byte[] setup)
    {
        const int SegmentCountAt = 26;
        byte[] tone = Tone();
        // A comment header with nothing in it: an encoder name of length 0, no comments, and the
        // closing bit.
        byte[] comments = [.. "\u0003vorbis"u8, .. new byte[8], 1];
        byte[] packet = [.. "\u0005vorbis"u8, .. setup];
        // A packet ends with the first segment shorter than 255. With the setup of
        // OneBookForAllResidues it has 972 bytes, so segments of 255, 255, 255 and 207. A packet
        // that is an exact multiple of 255 would need a further segment of 0, which this does not
        // add, and a page holds at most 255 segments.
        byte[] segments = [(byte)comments.Length, .. packet.Chunk(255).Select(segment => (byte)segment.Length)];
        // Keeps the first page and the start of the second, then puts in the new segment table and
        // packets. The page with the sound follows unchanged.
        byte[] file =
        [
            .. tone[..(SecondPage + SegmentCountAt)],
            (byte)segments.Length,
            .. segments,
            .. comments,
            .. packet,
            .. tone[LastPage(tone)..],
        ];
        SealHeaders(file);
        return file;
    }

    /// <summary>Returns a wave file of ADPCM in blocks of 256 bytes and 505 samples.</summary>
    static byte[] FourBitWave(int bytes)
    {
        const short Adpcm = 0x11;
        // Starts as a plain 16-bit file; the format, block size and bits per sample in its header
        // are then overwritten. A block has 4 bytes of head with one sample and 252 bytes with two
        // each, so 505. From 17,000,000 bytes come about 33.5 million samples.
        byte[] file = WaveFile.Write(new short[bytes / 2], 8000);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(20), Adpcm);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(32), 256);
        BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(34), 4);
        return file;
    }

    static void ClaimSamples(byte[] file, long samples)
    {
        var lastPage = file.AsSpan(LastPage(file));
        // Byte 6 of a page begins its position in samples; on the last page that is the length of
        // the whole sound.
        BinaryPrimitives.WriteInt64LittleEndian(lastPage[6..], samples);
        Seal(lastPage);
    }

    static void ClaimComments(byte[] file)
    {
        // Skips the packet's type byte and the word vorbis. The length of the encoder's name comes
        // next, then the name, then the number of comments, which is the value replaced here.
        var comments = file.AsSpan(file.AsSpan().IndexOf("\u0003vorbis"u8) + 7);
        int encoderName = BinaryPrimitives.ReadInt32LittleEndian(comments);
        BinaryPrimitives.WriteInt32LittleEndian(comments[(4 + encoderName)..], 180_000_000);
        SealHeaders(file);
    }

    /// <summary>
    /// Makes the last code book claim an absurd number of entries, so that the check has to find its way through all the other books.
    /// </summary>
    static void ClaimEntries(byte[] file)
    {
        // Numbers the bits of each byte from the lowest, as Vorbis does, so that fields can be
        // reached by their bit position.
        var bits = new BitArray(file);
        var mark = new BitArray("BCV"u8.ToArray());
        // Books follow one another without regard to bytes, so their mark BCV has to be looked for
        // at every bit.
        int book = Enumerable.Range(0, bits.Length - 24).Last(at => Enumerable.Range(0, 24).All(i => bits[at + i] == mark[i]));
        // After the 24 bits of the mark come 16 for the dimensions, then 24 for the entries. With
        // all of those set the book claims 16,777,215 entries.
        int entries = book + 24 + 16;
        for (int i = 0; i < 24; i++)
            bits[entries + i] = true;
        bits.CopyTo(file, 0);
        SealHeaders(file);
    }

    /// <summary>
    /// Takes everything between the first and the last page as one page, so it fits files of
    /// exactly three pages.
    /// </summary>
    static void SealHeaders(byte[] file) => Seal(file.AsSpan(SecondPage..LastPage(file)));

    /// <summary>Writes the page's checksum anew: with a wrong one the decoder would skip the page.</summary>
    static void Seal(Span<byte> page)
    {
        // The checksum is reckoned with its own four bytes at zero, so they are cleared first.
        page[22..26].Clear();
        uint sum = 0;
        foreach (byte b in page)
        {
            sum ^= (uint)b << 24;
            // Shifts out the highest bit and, if it was 1, mixes in the polynomial. The sum starts
            // at 0 and is not inverted at the end, as Ogg wants it, unlike the CRC of PNG.
            for (int bit = 0; bit < 8; bit++)
                sum = (sum << 1) ^ (sum >> 31) * 0x04C11DB7;
        }
        BinaryPrimitives.WriteUInt32LittleEndian(page[22..], sum);
    }
}
