/*
 * Draws canvases through a camera and reads single pixels back, to pin down how sorting, masks,
 * fading, depth, ray casts and text behave. Open makes a canvas and Box puts coloured squares on
 * it; as 100 canvas units make one unit of the world, a box at x 200 is looked for at x 2. A test
 * builds its scene, calls Draw and asks the picture for colours, then often changes one property
 * and draws again to see that property's effect alone.
 */
namespace Engine.Tests;

public class CanvasPictureTests : PictureTest
{
    readonly Camera camera;

    /// <summary>
    /// Half the height of the view: 3.2 up and 3.2 down make 6.4 units, which the 640 of Open
    /// divide into 100 each. Another value here would shift the points that the tests look at.
    /// </summary>
    public CanvasPictureTests() => camera = FlatCamera(3.2f);

    /// <summary>Opens a canvas that fills the camera's view: 640 units high, 100 of them in a unit of the world.</summary>
    RectTransform Open(int order = 0)
    {
        var canvas = GameObject.NewElement("canvas").AddComponent<Canvas>();
        canvas.Camera = camera;
        canvas.ReferenceHeight = 640;
        canvas.SortingOrder = order;
        return (RectTransform)canvas.Transform;
    }

    /// <summary>
    /// The anchors stay as they are, so x and y count from the middle of the parent. A box of 100
    /// at x -200 therefore covers -2.5 to -1.5 in the world.
    /// </summary>
    static RawImage Box(Transform parent, Color color, float x = 0, float y = 0, float size = 200)
    {
        var image = GameObject.NewElement("box", parent).AddComponent<RawImage>();
        image.Color = color;
        image.Rect.AnchoredPosition = new(x, y);
        image.Rect.SizeDelta = new(size);
        return image;
    }

    [Fact]
    public void Sprites_stand_between_canvases_and_overlays_above_all()
    {
        var low = Open(1);
        // The layers shrink as their order rises, so each leaves a rim of the one below: red
        // reaches 2 units from the middle, green 1.5, blue 1 and the overlay's white 0.15. The
        // points checked below walk outwards through these rims.
        Box(low, Color.Red, size: 400);
        Square(Green, 0, 0, 3, order: 2);
        Box(Open(3), Blue, size: 200);
        // a nested canvas leaves its parent's place in the order only when it overrides the sorting
        var nested = Box(low, Color.White, -170, 0, 40).GameObject.AddComponent<Canvas>();
        // Has no effect until OverrideSorting is set: the green square of order 2 first covers
        // this canvas, which is drawn with its parent at order 1, and only afterwards does 5 beat
        // 2.
        nested.SortingOrder = 5;
        var over = GameObject.NewElement("over").AddComponent<Canvas>();
        // This canvas has no camera, so its position is in pixels of the screen and not in units
        // of the world.
        over.Transform.Position = new(Screen.Width / 2, Screen.Height / 2, 0);
        Box(over.Transform, Color.White, size: 30);

        var shot = Draw();
        shot.Shows(Color.White, camera, 0, 0);
        shot.Shows(Blue, camera, 0.7f, 0);
        shot.Shows(Green, camera, 1.3f, 0);
        shot.Shows(Color.Red, camera, 1.8f, 0);
        shot.Shows(Color.White, camera, -1.7f, 0);
        Square(Green, -1.7f, 0, 1, order: 2);
        Draw().Shows(Green, camera, -1.7f, 0);
        nested.OverrideSorting = true;
        Draw().Shows(Color.White, camera, -1.7f, 0);
    }

    [Fact]
    public void Masks_clip_and_groups_fade_what_lies_below()
    {
        var root = Open();
        var frame = Box(root, Color.Red, -200, 0, 100);
        frame.GameObject.AddComponent<RectMask>();
        // Covers -2 to -1 in the world, while the mask of its parent ends at -1.5: green shows at
        // -1.7 and is cut off at -1.3.
        Box(frame.Transform, Green, 50, 0, 100);
        var shape = Box(root, Color.Red, 200, 0, 100);
        // Turned by 45 degrees, the box of 100 becomes a diamond that reaches 0.707 from its
        // middle at x 2. So 2.6 lies inside, though an upright box would end at 2.5, and the point
        // 2.45, 0.45 lies outside, though an upright box would hold it.
        shape.Rect.LocalEulerAngles = new(0, 0, 45);
        shape.GameObject.AddComponent<StencilMask>();
        Box(shape.Transform, Green, 0, 0, 300);
        var group = Box(root, Color.White, 0, 200, 100).GameObject.AddComponent<CanvasGroup>();
        group.Alpha = 0.5f;
        // Alphas multiply down the tree: 0.5 for the outer group and 0.5 * 0.5 = 0.25 here, seen
        // as greys on black. The box stands clear of its parent's, so the two do not blend.
        var inner = Box(group.Transform, Color.White, 0, -100, 50).GameObject.AddComponent<CanvasGroup>();
        inner.Alpha = 0.5f;

        var shot = Draw();
        shot.Shows(Color.Red, camera, -2.2f, 0);
        shot.Shows(Green, camera, -1.7f, 0);
        shot.Shows(Color.Black, camera, -1.3f, 0);
        shot.Shows(Green, camera, 2.6f, 0);
        shot.Shows(Color.Black, camera, 2.45f, 0.45f);
        shot.Shows(new(0.5f, 0.5f, 0.5f), camera, 0, 2);
        shot.Shows(new(0.25f, 0.25f, 0.25f), camera, 0, 1);

        // turned, the rectangle still clips to itself, and so does what lies in it
        frame.Rect.LocalEulerAngles = new(0, 0, 45);
        var within = Box(frame.Transform, Color.Black, 0, 0, 40);
        within.GameObject.AddComponent<RectMask>();
        // Far larger than both masks, so only the clipping limits it. In the turned axes the point
        // -2, 0.25 is 0.18 from the middle, within the inner mask's 0.2, and -2.33, 0 is 0.23
        // away, so red shows there.
        Box(within.Transform, Blue, 0, 0, 300);
        Box(frame.Transform, Green, 0, 40, 20);
        shot = Draw();
        shot.Shows(Green, camera, -1.6f, 0.1f);
        shot.Shows(Color.Black, camera, -1.55f, 0.4f); // inside the upright box
        shot.Shows(Blue, camera, -2, 0.25f);
        shot.Shows(Color.Red, camera, -2.33f, 0);
        shot.Shows(Green, camera, -2.28f, 0.28f); // drawn after the inner mask
        shot.Shows(Green, camera, 2.6f, 0);
    }

    [Fact]
    public void A_canvas_that_is_switched_off_hides_all_below()
    {
        var root = Open();
        Box(root, Color.Red, size: 300);
        var middle = Box(root, Green).GameObject.AddComponent<Canvas>();
        var inner = Box(middle.Transform, Blue, size: 100).GameObject.AddComponent<Canvas>();
        // Sorting on its own does not free a canvas from its parents: with the middle one off,
        // this one goes too and the red of the root appears.
        inner.OverrideSorting = true;
        inner.SortingOrder = 5;
        Draw().Shows(Blue, camera, 0, 0);
        middle.Enabled = false;
        Draw().Shows(Color.Red, camera, 0, 0);
        // Switched on again first, so that the root alone is to blame for the black picture that
        // follows.
        middle.Enabled = true;
        root.GameObject.GetComponent<Canvas>()!.Enabled = false;
        var shot = Draw();
        shot.Shows(Color.Black, camera, 0, 0);
        AssertNear(Color.Black, shot.At(0.01f, 0.01f)); // where a canvas without a camera would stand
        root.GameObject.GetComponent<Canvas>()!.Enabled = true;
        Draw().Shows(Blue, camera, 0, 0);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Elements_are_seen_at_any_depth_and_keep_their_order(bool perspective)
    {
        camera.Orthographic = !perspective;
        var root = Open();
        Assert.Equal(new Vector2(1138, 640), root.Size);
        // Moves the red box in depth only. The smaller green one comes later among the children
        // and must still cover it, as order and not distance decides within a canvas.
        Box(root, Color.Red, 0, 0, 100).Rect.AnchoredPosition3D = new(0, 0, -1500);
        Box(root, Green, 0, 0, 50);
        // Only without perspective does a box so far away keep its place at x 3 and its size; with
        // it, the box would shrink towards the middle of the view.
        if (!perspective)
            Box(root, Blue, 300, 0, 100).Rect.AnchoredPosition3D = new(300, 0, 200_000);
        Square(Color.White, 0, 0, 1).Transform.Position = new(0, 0, -19);
        var shot = Draw();
        Assert.Equal(Green, shot.At(0.5f, 0.5f));
        if (!perspective)
            shot.Shows(Blue, camera, 3, 0);
    }

    [Fact]
    public void A_canvas_in_the_world_is_seen_and_hit_where_it_stands()
    {
        camera.Orthographic = false;
        var canvas = GameObject.NewElement("sign").AddComponent<Canvas>();
        canvas.WorldSpace = true;
        canvas.Camera = camera;
        canvas.GameObject.AddComponent<GraphicRaycaster>();
        canvas.Transform.Position = new(4, 2, 0);
        canvas.Transform.LocalScale = new(0.01f);
        // Turned by 60 degrees, the 4 units of the box take up only 4 * cos 60 = 2 in x, from 3 to
        // 5. So the point at 5.8 is black, though an unturned box would reach 6.
        canvas.Transform.LocalEulerAngles = new(0, 60, 0);
        var box = Box(canvas.Transform, Green, size: 400);
        Square(Blue, 4, 2, 1).Transform.Position = new(4, 2, 5);

        var shot = Draw();
        shot.Shows(Green, camera, 4, 2);
        Assert.Equal(Green, shot.At(camera, box.Transform.TransformPoint(new(190, 190, 0))));
        Assert.Equal(Color.Black, shot.At(camera, new(5.8f, 2, 0)));
        List<HitResult> hits = [];
        var events = new GameObject("events").AddComponent<EventSystem>();
        // Goes from the world to the screen and lets the ray cast come back: the hit must lie
        // within 0.01 of the same spot near the corner, which also holds the depth of the turned
        // plane to account.
        var at = camera.WorldToScreen(box.Transform.TransformPoint(new(190, 190, 0)));
        events.RaycastAll(new() { Position = new(at.X, at.Y) }, hits);
        Assert.Same(box.GameObject, Assert.Single(hits).GameObject);
        Assert.Equal(0, Vector3.Distance(box.Transform.TransformPoint(new(190, 190, 0)), hits[0].WorldPosition), 0.01f);

        // without a camera of its own, the canvas goes by the one that shows it
        canvas.Camera = null;
        // Neither of the two new cameras shows this canvas on the screen: one draws into a target
        // of its own, the other only layer 9. The hit must therefore name the first camera.
        new GameObject("portraits").AddComponent<Camera>().Target = new(10, 10);
        new GameObject("other layers").AddComponent<Camera>().CullingMask = 1 << 9;
        hits.Clear();
        events.RaycastAll(new() { Position = new(at.X, at.Y) }, hits);
        Assert.Same(camera, Assert.Single(hits).Camera);
    }

    [Fact]
    public void Text_keeps_to_whole_pixels_wherever_its_label_stands()
    {
        var label = GameObject.NewElement("label", Open()).AddComponent<Text>();
        label.text = "三国 Three";
        label.FontSize = 60;
        label.HorizontalOverflow = HorizontalOverflow.Overflow;
        byte[] Pixels() => Draw().Texture.GetPixels(0, 0, Screen.Width, Screen.Height);
        byte[] still = Pixels();
        // Looks at the first of each pixel's four bytes. Without a fully lit one the label would
        // not have been drawn, and comparing two empty pictures would prove nothing.
        Assert.Contains((byte)255, still.Where((_, i) => i % 4 == 0));
        label.Rect.AnchoredPosition = new(0.4f, -0.3f); // less than half of a pixel
        Assert.Equal(still, Pixels());

        // a label that grows is first stretched; when the size stays, it is drawn anew with more pixels for a unit, so with a thinner rim
        float GlyphHeight() => label.Corners[1].Position.Y - label.Corners[0].Position.Y;
        float before = GlyphHeight();
        label.Transform.LocalScale = new(1.5f, 1.5f, 1);
        World.Step(0.1f);
        // The corners are in the label's own units, so a scale of 1.5 leaves them exactly equal as
        // long as the old glyphs are merely stretched.
        Assert.Equal(before, GlyphHeight());
        for (int i = 0; i < 2; i++)
            World.Step(0.1f);
        Assert.True(GlyphHeight() < before);
    }
}
