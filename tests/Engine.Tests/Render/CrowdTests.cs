/*
 * Compares results that are kept up to date piecemeal with results worked out from scratch: the
 * list of renderers, the quad of a moved sprite, the contents of canvases and the set of compiled
 * programs. The random tests use fixed seeds, so a failure comes back on the next run. They check
 * after each round or step, which shows the first change that goes wrong.
 */
namespace Engine.Tests;

/// <summary>The short cuts that make crowds fast change no picture.</summary>
public class CrowdTests : PictureTest
{
    /// <summary>
    /// Draws nothing and only notes that it was collected, so the order of the list can be read
    /// without a picture.
    /// </summary>
    sealed class Numbered : Renderer
    {
        public List<Renderer> Collected = null!;

        internal override void Collect(DrawList list, in CameraView view) => Collected.Add(this);

        internal override void Draw(Painter painter, int part) { }
    }

    [Fact]
    public void Renderers_that_come_and_go_at_random_are_collected_once_each_by_age()
    {
        var camera = FlatCamera();
        // A fixed seed makes the same renderers come and go in each run.
        var random = new Random(3);
        List<Renderer> all = [];
        List<Renderer> collected = [];
        for (int round = 0; round < 60; round++)
        {
            for (int i = 0; i < 30; i++)
            {
                var added = new GameObject("one").AddComponent<Numbered>();
                added.Collected = collected;
                all.Add(added);
            }
            // sprites change in waves: most go, so that their slots are closed, and then come back
            double shown = round / 10 % 2 == 0 ? 0.9 : 0.1;
            // Each round adds 30 and then switches 600 random picks, some of them repeatedly.
            // Rounds 0 to 9 leave about nine in ten of the picks on, rounds 10 to 19 about one in
            // ten, and so on in turn.
            for (int i = 0; i < 600; i++)
                all[random.Next(all.Count)].Enabled = random.NextDouble() < shown;
            collected.Clear();
            camera.RenderNow();
            // New renderers are appended to the list, so its order is their age; a missing,
            // doubled or misplaced one breaks the equality.
            Assert.Equal(all.Where(r => r.Enabled), collected);
        }
    }

    [Fact]
    public void A_sprite_that_moved_looks_like_one_that_was_put_there()
    {
        FlatCamera();
        var sprite = Square(Color.Red);
        sprite.Sprite = new Sprite(Texture2D.Missing, new(0, 0, 16, 8), new(0.25f, 0.75f), 8);
        sprite.FlipX = true;
        sprite.Transform.Position = new(50, 0, 0);
        // Draws once before the move, so that the sprite already has a quad to be moved.
        Draw();
        sprite.Transform.Position = new(9, 1, 0); // at the edge of the view
        sprite.Transform.LocalEulerAngles = new(0, 0, 180);
        byte[] moved = Draw().Texture.EncodePng();
        sprite.Color = sprite.Color; // builds its quad anew
        Assert.Equal(moved, Draw().Texture.EncodePng());
        sprite.Enabled = false;
        // Proves that the sprite was in view; otherwise two empty pictures would have matched
        // above.
        Assert.NotEqual(moved, Draw().Texture.EncodePng());
    }

    [Fact]
    public void Canvases_follow_random_changes_of_their_trees()
    {
        var random = new Random(4);
        var elements = Enumerable.Range(0, 24).Select(_ => GameObject.NewElement("element")).ToArray();
        for (int i = 0; i < elements.Length; i++)
        {
            elements[i].AddComponent<Image>();
            // Every fourth element gets a canvas, six in all, so canvases end up nested, as roots
            // and without parents as the tree changes.
            if (i % 4 == 0)
                elements[i].AddComponent<Canvas>();
        }
        GameObject Any() => elements[random.Next(elements.Length)];
        for (int step = 0; step < 1000; step++)
        {
            var element = Any();
            var other = Any().Transform;
            switch (random.Next(4))
            {
                case 0:
                    // An element cannot go below its own descendant, so in that case it becomes a
                    // root instead.
                    element.Transform.SetParent(other.IsChildOf(element.Transform) ? null : other, false);
                    break;
                case 1:
                    element.Transform.SiblingIndex = random.Next(3);
                    // The index may lie beyond the last sibling, which must be handled as well.
                    break;
                case 2:
                    element.SetActive(random.Next(5) > 0);
                    break;
                default:
                    // Does nothing for the elements without a canvas; such a step just checks
                    // again.
                    element.GetComponent<Canvas>()?.Enabled = random.Next(3) > 0;
                    break;
            }
            // Walks the trees anew from each root canvas. Images with no canvas above them are not
            // reached and so must not turn up in the frame either.
            var expected = Canvas.All.Where(c => c.IsRoot).SelectMany(c => ImagesBelow(c.Transform));
            Assert.Equal(expected, CanvasFrame.Trees.SelectMany(t => t.Parts).SelectMany(p => p.Items).Select(item => item.Target));
        }
    }

    [Fact]
    public void After_a_warm_up_nothing_is_seen_and_nothing_is_left_to_compile()
    {
        Gallery.Shown.Crowds.Army(figures: 2);
        var sparks = new GameObject("sparks").AddComponent<ParticleSystem>();
        sparks.SharedMaterial = new Material(Shader.Find("Effect/Add"));
        sparks.Burst = 5;
        Assert.Null(
            GameWindow.Open(
                new GameOptions
                {
                    Offscreen = true,
                    Width = Width,
                    Height = Height,
                }
            )
        ); // a new window has no shader programs yet
        // Read only now, so that it is the device of the window just opened.
        var device = GraphicsDevice.Current!;
        device.BeginFrame();
        byte[] before = ScreenEffects.CaptureWindow().EncodePng();
        Gallery.Shown.Clay.Look.WarmUp();
        Shader.Find("Effect/Add")!.WarmUp();
        // Warming up must leave no trace in the window, although it has to use the shaders.
        Assert.Equal(before, ScreenEffects.CaptureWindow().EncodePng());
        int programs = device.ProgramCount;
        long calls = device.Painter.DrawCalls;
        Draw();
        // An equal program count means that drawing compiled nothing new, and the five draw calls
        // show that something was really drawn.
        Assert.Equal((programs, 5), (device.ProgramCount, device.Painter.DrawCalls - calls));
    }

    /// <summary>
    /// Lists an element's own image and then those of its children in sibling order, which is the
    /// order of drawing. An inactive element or a disabled canvas cuts off everything below it; a
    /// missing canvas does not.
    /// </summary>
    static IEnumerable<Component> ImagesBelow(Transform t) =>
        t.GameObject.ActiveSelf && t.GameObject.GetComponent<Canvas>() is not { Enabled: false }
            ? [t.GameObject.GetComponent<Image>()!, .. Enumerable.Range(0, t.ChildCount).SelectMany(i => ImagesBelow(t.GetChild(i)))]
            : [];
}
