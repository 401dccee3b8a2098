/*
 * Writes bundles with BundleMaker, or byte by byte where a file must be wrong in a way it can't
 * produce, and opens them with Bundle.Open or OpenAsync. The tests then load assets by name and
 * type and compare them, the objects that stand in for damaged ones, and the errors in Errors.
 * Where an error is wanted, ExpectError is called first with part of its text. Requests finish
 * only as the world steps, so those tests wait with StepUntil before they look at a result.
 */
using System.Text;

namespace Engine.Tests;

/// <summary>An asset class of the game.</summary>
[Authored]
public sealed class Recipe : EngineObject
{
    /// <summary>
    /// Both fields are set from XML attributes of the same name; the picture takes a reference such
    /// as "@:jade", which means an asset of the same bundle.
    /// </summary>
    public float heat;
    public Sprite? picture;
}

public class BundleTests : FolderTest
{
    [Fact]
    public void Wherever_a_bit_flips_the_bundle_does_not_open_or_reads_right_or_takes_its_substitute()
    {
        ExpectError("Bundle ");
        string file = new BundleMaker("notes.vaskel").Add("note", "text", "the first copy").Write(Folder);
        string substitute = new BundleMaker("other.vaskel").Add("note", "text", "the substitute").Write(Folder);
        byte[] whole = File.ReadAllBytes(file);
        // A set, because only the kinds of outcome matter and not how often they occur. Ordinal
        // order makes the comparison at the end independent of the culture, and each of the three
        // must occur at least once.
        var outcomes = new SortedSet<string>(StringComparer.Ordinal);
        for (int bit = 0; bit < whole.Length * 8; bit++)
        {
            byte[] flipped = [.. whole];
            // Bit 13, for example, is bit 5 of byte 1. Each round starts from the whole file, so
            // just one bit is wrong at a time.
            flipped[bit / 8] ^= (byte)(1 << bit % 8);
            File.WriteAllBytes(file, flipped);
            var bundle = Bundle.Open(file);
            // Can be set only once the bundle is open, so damage found while opening gives null
            // and damage found while loading gives the substitute.
            bundle?.FindSubstitute = damaged => damaged == file ? substitute : null;
            outcomes.Add(bundle == null ? "does not open" : bundle.LoadAll<TextAsset>().Single().Text);
            bundle?.Unload();
        }
        Assert.Equal(["does not open", "the first copy", "the substitute"], outcomes);
    }

    [Fact]
    public void Assets_are_found_by_name_and_kind()
    {
        var bundle = Bundle.Open(
            new BundleMaker("atlas/common.vaskel")
                .AddSprites("Red", "Jade")
                .Add("Red", "text", "Red.txt", "round and warm"u8.ToArray())
                .Add("Rise", "curve", "Rise.txt", "0 0\n1 4"u8.ToArray())
                .Add("whole", "texture", "whole.png", BundleMaker.Picture())
                .Add("soup", "Recipe", "<Recipe heat=\"80\" picture=\"@:jade\"/>")
                .Write(Folder)
        )!;
        // The list keeps the order of adding, the case of the names and both assets called "Red",
        // which only their kinds tell apart.
        Assert.Equal(["Red", "Jade", "Red", "Rise", "whole", "soup"], bundle.AssetNames);

        var jade = bundle.Load<Sprite>("JADE")!;
        Assert.Equal(
            (new Rect(5, 0, 4, 4), new Vector2(1, 2), new Vector2(8, 9), 200f),
            (jade.TextureRect, jade.TextureOffset, jade.Size, jade.PixelsPerUnit)
        );
        // Jade is the second square, so its first column is 5; column 4 is the clear gap.
        Assert.Equal(new Color(0, 1, 0), ((Texture2D)jade.Texture).GetPixel(5, 0));
        Assert.Same(jade.Texture, bundle.Load<Sprite>("red")!.Texture);
        Assert.Same(jade, bundle.Load("jade", typeof(EngineObject)));
        Assert.Equal("round and warm", bundle.Load<TextAsset>("red")!.Text);
        Assert.Equal(2, bundle.Load<CurveData>("rise")!.cure.Evaluate(0.5f), 3);
        // A texture can also be asked for as a sprite, which then spans its full width of 9, but
        // LoadAll below counts only the two listed as sprites.
        Assert.Equal(9, bundle.Load<Sprite>("whole")!.Size.X);
        Assert.Equal(80, bundle.Load<Recipe>("soup")!.heat);
        Assert.Same(jade, bundle.Load<Recipe>("soup")!.picture);
        Assert.Equal(2, bundle.LoadAll<Sprite>().Length);
        Assert.Empty(Errors);
        Assert.Null(bundle.Load<Sprite>("soup"));

        bundle.Unload();
        // The variable still refers to an object, as the next call shows; the comparison with null
        // is true because the bundle is unloaded. Assets loaded from it before stay usable.
        Assert.True(bundle == null && jade != null);
        Assert.Null(bundle!.Load<Sprite>("red"));
    }

    [Fact]
    public void Templates_take_assets_from_other_bundles_and_never_run_in_circles()
    {
        ExpectError("in a circle", "there is no GameObject @:loop");
        Bundle.Open(new BundleMaker("atlas/common.vaskel").AddSprites("red").Write(Folder));
        var panel = Bundle.Open(
            new BundleMaker("ui/login.vaskel", "atlas/common.vaskel")
                .Add(
                    "Login",
                    "template",
                    "<template><object name=\"Login\"><SpriteRenderer sprite=\"@atlas/common:red\"/></object></template>"
                )
                .Add("Loop", "template", "<template><object name=\"Loop\"><Sample target=\"@:loop\" count=\"1\"/></object></template>")
                .Write(Folder)
        )!;
        Assert.Equal("red", panel.Load<GameObject>("login")!.GetComponent<SpriteRenderer>()!.Sprite!.Name);
        // No error yet, although "Loop" is in the same bundle: a template is not built until it is
        // asked for.
        Assert.Empty(Errors);
        // Only the reference that closes the circle is dropped; the rest of the object is still
        // built.
        Assert.Equal(1, panel.Load<GameObject>("loop")!.GetComponent<Sample>()!.count);
        Assert.Contains("in a circle", Errors[0]);
    }

    [Fact]
    public void What_is_damaged_gives_an_error_and_something_in_its_place()
    {
        ExpectError("Bundle x.vaskel, ");
        var bundle = Bundle.Open(
            new BundleMaker("x.vaskel")
                .Add("p", "texture", "p.png", BundleMaker.Picture()[..80])
                .Add("t", "template", "<template><obj")
                .Add("s", "sound", "s.wav", "RIFF?"u8.ToArray())
                .Add("a", "animator", "<animator><layer start=\"nowhere\"/></animator>")
                .Add("m", "manifest", "m.json", "{}"u8.ToArray())
                .Add("g", "model", "g.glb", "glTF?"u8.ToArray())
                .Add("f", "font", "f.ttf", new byte[40])
                .Write(Folder)
        )!;
        // Most kinds give a usable object in place of the damaged one, so callers need no check
        // for null, but the manifest gives null and the font gives the default font.
        Assert.NotNull(bundle.Load<Sprite>("p"));
        Assert.Equal("t", bundle.Load<GameObject>("t")!.Name);
        Assert.NotNull(bundle.Load<AnimatorController>("a"));
        Assert.Equal("g", bundle.Load<GameObject>("g")!.Name);
        Assert.Null(bundle.Load<BundleManifest>("m"));
        Assert.Same(Font.Default, bundle.Load<Font>("f"));
        var sound = bundle.Load<AudioClip>("s")!;
        // The sound is returned before it is decoded, so its error arrives some steps later and
        // must be awaited before the errors are counted.
        StepUntil(() => sound.State == ClipState.Failed);
        string[] parts = ["p.png", "g.glb", "t.template.xml(1)", "a.animator.xml", "m.json", "f.ttf", "s.wav"];
        // One error for each damaged file, and by the count below no others. The "(1)" after the
        // template is the line of the XML where reading failed.
        Assert.All(parts, part => Assert.Single(Errors, e => e.Contains(part)));
        Assert.Equal(parts.Length, Errors.Count);
    }

    /// <summary>
    /// The first text picks the damage that A_damaged_file_is_refused_with_one_error does to the
    /// file, the second is what the error must contain.
    /// </summary>
    public static TheoryData<string, string> Spoiled =>
        new()
        {
            { "missing", "Could not find" },
            { "empty", "" },
            { "cut", "" },
            { "format", "format 7" },
            { "unlisted", "names ghost.txt, which is not there" },
            { "endless", "bundle.json has" },
        };

    [Theory, MemberData(nameof(Spoiled))]
    public void A_damaged_file_is_refused_with_one_error(string how, string message)
    {
        ExpectError("x.vaskel");
        string file = new BundleMaker("x.vaskel") { Format = how == "format" ? 7 : 1 }
            .Add("ghost", "text", "ghost.txt", how == "unlisted" ? null : new byte[500])
            .Write(Folder);
        if (how == "missing")
            File.Delete(file);
        if (how == "empty")
            File.WriteAllBytes(file, []);
        // The end record of a zip is 22 bytes long here, so cutting 30 takes all of it and some of
        // the directory before it.
        if (how == "cut")
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..^30]);
        if (how == "endless")
            File.WriteAllBytes(file, EndlessBundle());
        Assert.Null(Bundle.Open(file));
        // Opening in the background must refuse the same file with the very same error, which
        // makes two in all.
        var request = Bundle.OpenAsync(file);
        StepUntil(() => request.Done);
        Assert.Equal(2, Errors.Count);
        string error = Errors[0];
        Assert.Equal(error, Errors[1]);
        Assert.Contains("x.vaskel", error);
        Assert.Contains(message, error);
    }

    /// <summary>Returns a bundle whose "bundle.json" claims 2^63 + 5 bytes.</summary>
    static byte[] EndlessBundle()
    {
        byte[] name = "bundle.json"u8.ToArray();
        var file = new MemoryStream();
        var to = new BinaryWriter(file);
        // A local file header of 30 bytes, zero but for its signature and the length of the name.
        // No content follows, so reading must stop at the claimed length.
        to.Write("PK\x03\x04"u8);
        to.Write(new byte[22]);
        to.Write((short)name.Length);
        to.Write((short)0);
        to.Write(name);
        int directory = (int)file.Length;
        // The directory entry repeats the name. Its 12 extra bytes are a tag and a size of 2 bytes
        // each and the 8-byte length.
        to.Write("PK\x01\x02"u8);
        to.Write(new byte[20]);
        to.Write(uint.MaxValue); // the length stands in the extra field
        to.Write((short)name.Length);
        to.Write((short)12);
        to.Write(new byte[14]);
        to.Write(name);
        to.Write((short)1);
        to.Write((short)8);
        // Read as a signed number this is negative, so a check that looks only for lengths above a
        // limit would let it pass.
        to.Write((1ul << 63) + 5);
        // Taken before the end record is written, since that record must state the size of the
        // directory alone.
        int size = (int)file.Length - directory;
        to.Write("PK\x05\x06"u8);
        to.Write(new byte[4]);
        to.Write((short)1);
        to.Write((short)1);
        to.Write(size);
        to.Write(directory);
        to.Write((short)0);
        return file.ToArray();
    }

    [Fact]
    public void A_changed_byte_or_a_giant_entry_is_not_read()
    {
        ExpectError("note.png is damaged", "bomb.txt has 64 MB");
        string file = new BundleMaker("x.vaskel")
            .Add("note", "text", "note.png", Encoding.UTF8.GetBytes("the quick fox"))
            .Add("bomb", "text", "bomb.txt", new byte[BundleFile.MaxEntry + 1])
            .Write(Folder);
        var bytes = File.ReadAllBytes(file);
        // Flips one bit, after which the content no longer matches the checksum stored for it.
        bytes[bytes.AsSpan().IndexOf("quick"u8)] ^= 1;
        File.WriteAllBytes(file, bytes);
        var bundle = Bundle.Open(file)!;
        Assert.Equal("", bundle.Load<TextAsset>("note")!.Text);
        Assert.Equal("", bundle.Load<TextAsset>("bomb")!.Text);
        Assert.Contains("note.png is damaged", Errors[0]);
        Assert.Contains("64 MB", Errors[1]);
    }

    [Fact]
    public void Requests_answer_in_a_later_frame_and_late_ones_leave_nothing_open()
    {
        string file = new BundleMaker("x.vaskel")
            .AddSprites("red", "jade")
            .Add("note", "text", "note.txt", [65])
            .Add("T", "template", "<template><object name=\"T\"><SpriteRenderer sprite=\"@:red\"/></object></template>")
            .Write(Folder);
        var open = Bundle.OpenAsync(file);
        // Even a request that could be answered at once is not done before a step, so callers can
        // rely on one order of events.
        Assert.False(open.Done);
        StepUntil(() => open.Done);
        var bundle = open.Result!;

        var template = bundle.LoadAsync<GameObject>("t");
        var missing = bundle.LoadAsync<GameObject>("nothing");
        var sprite = bundle.LoadAsync<Sprite>("jade");
        Assert.False(template.Done || missing.Done || sprite.Done);
        StepUntil(() => template.Done && missing.Done && sprite.Done);
        // Red and jade are cut from the same picture, so two requests running side by side must
        // end up with one texture.
        Assert.Same(sprite.Result!.Texture, template.Result!.GetComponent<SpriteRenderer>()!.Sprite!.Texture);
        Assert.Contains("no GameObject 'nothing'", missing.Error);

        var late = bundle.LoadAsync<TextAsset>("note");
        // Unloading while the request is under way lets it finish, but without a result.
        bundle.Unload();
        StepUntil(() => late.Done);
        Assert.Null(late.Result);

        var unwanted = Bundle.OpenAsync(file);
        unwanted.Cancel();
        // Gives a worker time to open the file in spite of the cancelling; the step then lets the
        // main thread deal with it. The first bundle is already unloaded, so whatever is open now
        // would come from this request.
        Thread.Sleep(50);
        World.Step(0.1f);
        Assert.Empty(Bundle.Opened);
    }

    /// <summary>An error is logged on the thread where it happens, so damaged assets show which thread decodes them.</summary>
    [Fact]
    public void All_that_a_requested_template_needs_is_decoded_by_workers()
    {
        ExpectError("shape.mesh", "skin.png");
        // The hut needs the mesh directly and the picture only by way of its material, so
        // references of references must be followed too. Both files are a single byte and fail
        // when decoded.
        var bundle = Bundle.Open(
            new BundleMaker("x.vaskel")
                .Add("paint", "material", "<material shader=\"UI/Default\" _MainTex=\"@:skin\"/>")
                .Add("skin", "texture", "skin.png", [1])
                .Add("shape", "mesh", "shape.mesh", [1])
                .Add(
                    "hut",
                    "template",
                    "<template><object name=\"hut\"><MeshFilter mesh=\"@:shape\"/><MeshRenderer sharedMaterial=\"@:paint\"/></object></template>"
                )
                .Write(Folder)
        )!;
        var here = new List<string>();
        // Kept in a variable so that the same delegate can be removed again. The list is touched
        // on the main thread only and needs no lock.
        Action<string, string, LogType> listen = (text, _, _) =>
        {
            if (MainThread.IsCurrent)
                here.Add(text);
        };
        Log.Message += listen;
        var hut = bundle.LoadAsync<GameObject>("hut");
        StepUntil(() => hut.Done);
        Log.Message -= listen;
        // Both decoding errors were logged, and neither of them on the main thread.
        Assert.Equal((0, 2), (here.Count, Errors.Count));
        Assert.NotNull(hut.Result!.GetComponent<MeshRenderer>()!.SharedMaterial);
    }

    [Fact]
    public void Only_what_somebody_refers_to_survives_a_cleaning()
    {
        string file = new BundleMaker("x.vaskel").AddSprites("red", "jade").Write(Folder);
        var bundle = Bundle.Open(file)!;
        var red = bundle.Load<Sprite>("red");
        // Loaded in a method of its own, so that no local of this test keeps the sprite alive.
        var jade = Forget(bundle);
        // The bundle must let go of unused assets first; only then can the collection take them.
        Assets.UnloadUnused();
        GC.Collect();
        Assert.False(jade.TryGetTarget(out _));
        Assert.Same(red, bundle.Load<Sprite>("red"));
        File.WriteAllBytes(file, []); // "jade" must reuse the texture that "red" still holds, without reading the file
        var again = bundle.LoadAsync<Sprite>("jade");
        StepUntil(() => again.Done);
        Assert.Empty(Errors);
        Assert.Same(red!.Texture, bundle.Load<Sprite>("jade")!.Texture);
    }

    /// <summary>
    /// If this were inlined, the sprite could linger in the caller's frame and survive the
    /// collection.
    /// </summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    static WeakReference<Sprite> Forget(Bundle bundle) => new(bundle.Load<Sprite>("jade")!);

    [Fact]
    public void The_list_of_a_root_keeps_the_order_of_dependencies()
    {
        string file = Path.Combine(Folder, "ui");
        // A plain JSON file, not a zip, opens as a bundle too, and its list is loaded under the
        // name "".
        File.WriteAllText(
            file,
            """{"bundles":{"ui/b.vaskel":{"hash":"h1","deps":["z.vaskel","a.vaskel"]},"a.vaskel":{"hash":"h2","deps":[]}}}"""
        );
        var list = Bundle.Open(file)!.Load<BundleManifest>("")!;
        Assert.Equal(["ui/b.vaskel", "a.vaskel"], list.Bundles);
        // The dependencies come as written, "z" before "a" and not sorted, and the case of the
        // bundle's name doesn't matter.
        Assert.Equal(["z.vaskel", "a.vaskel"], list.DependenciesOf("UI/B.vaskel"));
        Assert.Equal(("h1", ""), (list.HashOf("ui/b.vaskel"), list.HashOf("unknown")));
    }

    [Fact]
    public void A_mesh_is_read_whole_or_not_at_all()
    {
        ExpectError("cut.mesh");
        var file = new MemoryStream();
        var w = new BinaryWriter(file);
        w.Write("MESH"u8);
        // Three vertices, then three triangle corners.
        w.Write(3);
        w.Write(3);
        for (int i = 0; i < 3; i++)
        {
            // Position, normal and texture coordinates; i goes into the first and the last number,
            // so each vertex differs and a wrong stride would show.
            foreach (float f in new float[] { i, 2, 3, 0, 1, 0, 0.5f, i })
                w.Write(f);
            // Written with the lowest byte first, as FF 00 00 80, which is red 255, green 0, blue
            // 0 and alpha 128.
            w.Write(0x80_00_00_FF);
        }
        foreach (int corner in new[] { 2, 1, 0 })
            w.Write(corner);
        var bundle = Bundle.Open(
            new BundleMaker("x.vaskel")
                .Add("good", "mesh", "good.mesh", file.ToArray())
                .Add("cut", "mesh", "cut.mesh", file.ToArray()[..^1])
                .Write(Folder)
        )!;
        var mesh = bundle.Load<Mesh>("good")!;
        Assert.Equal(
            (new Vector3(2, 2, 3), Vector3.UnitY, new Vector2(0.5f, 2), Color.FromBytes(255, 0, 0, 128)),
            (mesh.Vertices[2], mesh.Normals[2], mesh.Uv[2], mesh.Colors[2])
        );
        Assert.Equal([2, 1, 0], mesh.Triangles);
        Assert.Empty(Errors);
        Assert.Empty(bundle.Load<Mesh>("cut")!.Vertices);
        Assert.Contains("cut.mesh", Errors[0]);
    }

    [Fact]
    public void Animators_take_their_clips_from_the_motion_file_beside_them()
    {
        // An animator and the motion file with its clips share one name and differ only in kind,
        // both for "people" and for "quake".
        var bundle = Bundle.Open(
            new BundleMaker("motions/people.vaskel")
                .Add(
                    "people",
                    "motion",
                    "people.txt",
                    """
            clip idle 1 loop
            pos Bip001: 0 0,1,0 | 1 0,1.1,0
            clip attack1 0.9        // a sweep
            rot Bip001 R UpperArm: 0 0,0,0 | 0.3 0,90,0
            event 0.4 onAttack 1
            event 0.5 onShake @:quake
            float glow: Light.intensity: 0 0 | 0.9 1
            """u8.ToArray()
                )
                .Add("quake", "animator", "<animator motions='@:quake'/>")
                .Add("quake", "motion", "quake.txt", "clip play 1"u8.ToArray())
                .Add(
                    "people",
                    "animator",
                    """
                    <animator>
                      <parameter name="tattack" kind="trigger"/><parameter name="attack" kind="int" default="1"/>
                      <layer start="idle">
                        <any to="idle" when="!tattack" exit="1"/>
                        <state name="idle"><way to="attack1" when="tattack, attack = 1" blend="0.05"/></state>
                        <state name="attack1" speed="1.5" behaviours="SkillBehaviour1 Other"><way to="idle" exit="0.9"/></state>
                      </layer>
                    </animator>
                    """
                )
                .Write(Folder)
        )!;
        var people = bundle.Load<AnimatorController>("people")!;
        Assert.Empty(Errors);
        var layer = Assert.Single(people.Layers);
        var idle = layer.States[0];
        var attack = layer.States[1];
        Assert.Equal(("Base Layer", "idle", 0.9f, true), (layer.Name, layer.Start, attack.Clip!.Length, idle.Clip!.Loop));
        // A bare name becomes IsTrue and "attack = 1" becomes Equal with 1; the "!" before a name
        // gives the IsFalse checked below.
        Assert.Equal([new("tattack", ConditionKind.IsTrue), new("attack", ConditionKind.Equal, 1)], idle.Transitions[0].Conditions);
        Assert.Equal((0.9f, ConditionKind.IsFalse), (attack.Transitions[0].ExitTime, layer.FromAny[0].Conditions[0].Kind));
        Assert.Equal(["SkillBehaviour1", "Other"], attack.Behaviours);
        // The argument of an event may be a number or a reference, and "@:quake" has become the
        // loaded controller.
        Assert.Equal([new(0.4f, "onAttack", 1), new(0.5f, "onShake", bundle.Load<AnimatorController>("quake"))], attack.Clip.Events);
        Assert.Equal(("Bip001 R UpperArm", TrackKind.Rotation), (attack.Clip.Tracks[0].Path, attack.Clip.Tracks[0].Kind));
        // Angles are written in degrees and kept as quaternions: 90 degrees about Y gives sin(45°)
        // = 0.7071 in Y.
        Assert.Equal(0.7071f, attack.Clip.Tracks[0].Values[1].Y, 3);
        Assert.Equal("Light.intensity", attack.Clip.Tracks[1].Property);
        // A clip is also an asset of its own, named after its motion file, and is the same object
        // that the state plays.
        Assert.Same(attack.Clip, bundle.Load<AnimationClip>("people/attack1"));
    }
}
