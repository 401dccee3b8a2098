/*
 * Pins down the geometry that the rest of the engine builds on: the signs of rotations, the change
 * between local and world values, the order and lookup of children, and the layout of rectangles
 * by anchors, offsets and pivot. The tests change one small tree step by step, so later expected
 * values depend on the earlier changes. Close compares positions by distance, because the results
 * carry rounding errors.
 */
namespace Engine.Tests;

public class TransformTests : WorldTest
{
    [Fact]
    public void Rotations_follow_the_conventions()
    {
        // a positive pitch turns +z down, a positive yaw turns +z towards +x, a positive roll turns +x up
        Close(new(0, -1, 0), Vector3.Transform(Vector3.UnitZ, Rotations.Euler(90, 0, 0)));
        Close(new(1, 0, 0), Vector3.Transform(Vector3.UnitZ, Rotations.Euler(0, 90, 0)));
        Close(new(0, 1, 0), Vector3.Transform(Vector3.UnitX, Rotations.Euler(0, 0, 90)));
        float h = MathF.Sqrt(0.5f);
        // A pitch of -45 lifts +z: the length 2 along z splits into 2 * sqrt(0.5), about 1.414, in
        // both y and z, while x is on the axis and stays 3.
        Close(new(3, 2 * h, 2 * h), Vector3.Transform(new(3, 0, 2), Rotations.Euler(-45, 0, 0)));
        // Angles must come back in the range they were given in, so 350 may not return as -10.
        foreach (var e in new Vector3[] { new(42.9f, 334.8f, 0), new(10, 20, 30), new(350, 180, 275) })
            Close(e, Rotations.ToEuler(Rotations.Euler(e)), 0.01f);
        Assert.Equal(Quaternion.Identity, Rotations.Look(Vector3.Zero));
        // Straight up is the awkward direction to look in, since it is parallel to the usual up
        // vector.
        Close(new(0, 1, 0), Vector3.Transform(Vector3.UnitZ, Rotations.Look(Vector3.UnitY)));
    }

    [Fact]
    public void World_and_local_values_agree_in_a_turned_and_scaled_tree()
    {
        var a = new GameObject("a").Transform;
        var b = new GameObject("b").Transform;
        a.Position = new(1, 2, 3);
        a.EulerAngles = new(0, 90, 0);
        a.LocalScale = new(2);
        b.Position = new(5, 5, 5);
        b.SetParent(a, true);
        Close(new(5, 5, 5), b.Position);
        Close(new(1), b.LossyScale);
        // Keeping the world values under a parent of scale 2 forces the local scale to 1 / 2.
        Close(new(0.5f), b.LocalScale);
        Close(new(0, 0, 0), b.EulerAngles);
        a.Position += new Vector3(10, 0, 0);
        Close(new(15, 5, 5), b.Position);
        Close(new(7, 8, 9), a.InverseTransformPoint(a.TransformPoint(new(7, 8, 9))));
        Close(new(7, 8, 9), Vector3.Transform(Vector3.Transform(new(7, 8, 9), b.LocalToWorld), b.WorldToLocal));
        // Without keeping world values the local scale of 0.5 stays and now counts as the world
        // scale.
        b.SetParent(null, false);
        Close(new(0.5f), b.LossyScale);
        // A scale of 0 has no inverse; going back to local space must still not yield NaN.
        a.LocalScale = new(0, 1, -1);
        b.SetParent(a, false);
        Assert.False(float.IsNaN(b.InverseTransformPoint(Vector3.One).X));
    }

    [Fact]
    public void Siblings_keep_their_order_and_paths_are_found()
    {
        var root = new GameObject("Root").Transform;
        var names = new[] { "a", "b", "c" };
        foreach (var n in names)
            new GameObject(n).Transform.SetParent(root, false);
        // The order goes from a b c to c a b, and the next line makes it c b a.
        root.GetChild(2).SetAsFirstSibling();
        root.Find("a")!.SetAsLastSibling();
        Assert.Equal("c b a", string.Join(' ', Enumerable.Range(0, 3).Select(i => root.GetChild(i).Name)));
        var ui = new GameObject("UIRoot");
        ui.Transform.SetParent(root.Find("b"), false);
        // A leading slash does not demand a root: UIRoot hangs below Root/b and is found all the
        // same.
        Assert.Same(ui, GameObject.Find("/UIRoot"));
        Assert.Same(ui, GameObject.Find("/Root/b/UIRoot"));
        Assert.Same(ui, GameObject.Find("Root/b/UIRoot"));
        root.Find("b")!.GameObject.SetActive(false);
        // The global search passes over what is inactive through a parent, whereas the search from
        // a transform below still finds it.
        Assert.Null(GameObject.Find("UIRoot"));
        Assert.Same(ui.Transform, root.Find("b/UIRoot"));
    }

    [Fact]
    public void Rectangles_hang_on_their_anchors()
    {
        var panel = GameObject.NewElement("panel").Rect!;
        panel.SizeDelta = new(200, 100);
        var child = GameObject.NewElement("child", panel).Rect!;
        child.Stretch();
        child.OffsetMin = new(10, 20);
        // The child fills the 200 by 100 panel less 10 on the left and 20 at the bottom, so 190 by
        // 80. Rect is measured from the child's own pivot in its middle, hence -95 and -40.
        Assert.Equal(new Rect(-95, -40, 190, 80), child.Rect);
        Close(new(5, 10, 0), child.LocalPosition);

        panel.Pivot = Vector2.Zero; // the rectangle and what it holds stay where they are
        Close(new(5, 10, 0), child.Position);
        // Only the pivot point moves, by half the size, from the middle to the lower left corner.
        Close(new(-100, -50, 0), panel.Position);

        panel.SizeDelta = new(400, 100);
        Assert.Equal(390, child.Size.X);
        // The right edge now lies 30 inside the panel and the width is 50; the height stays 80.
        child.SetInset(RectEdge.Right, 30, 50);
        Assert.Equal((50f, 80f), (child.Size.X, child.Size.Y));
        Span<Vector3> corners = stackalloc Vector3[4];
        child.GetWorldCorners(corners);
        Close(new(-100 + 400 - 30 - 50, -50 + 20, 0), corners[0]);
        Close(new(-100 + 400 - 30, -50 + 100, 0), corners[2]);
        Assert.True(child.Rect.Overlaps(new(-25, 0, 1, 1)));
        // Sharing just an edge is no overlap, and neither is a rectangle of zero width in the very
        // middle.
        Assert.False(child.Rect.Overlaps(new(child.Rect.XMax, 0, 9, 9)) || child.Rect.Overlaps(new(child.Rect.Center.X, 0, 0, 9)));
        child.LocalPosition = default;
        child.SetSize(RectAxis.Vertical, 10);
        panel.AnchoredPosition = default;
        // The child now reaches from -25 to 25 across and from -5 to 5 upwards around the origin,
        // so y = 2 is inside and y = 8 is not.
        Assert.True(child.ContainsScreenPoint(new(20, 2), null));
        Assert.False(child.ContainsScreenPoint(new(20, 8), null));
    }

    [Fact]
    public void What_hangs_on_an_object_that_becomes_an_element_still_follows_it()
    {
        var plain = new GameObject("plain");
        var child = new GameObject("child").Transform;
        child.SetParent(plain.Transform, false);
        // Reads the position before the change, so that a value remembered from here would show up
        // as a stale zero below.
        Close(default, child.Position);
        // This gives the object another kind of transform, so plain.Transform is read afresh
        // afterwards and the child must follow that one.
        plain.AddComponent("RectTransform");
        plain.Transform.LocalPosition = new(5, 0, 0);
        Close(new(5, 0, 0), child.Position);
    }

    static void Close(Vector3 expected, Vector3 actual, float tolerance = 0.001f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"expected {expected}, was {actual}");
}
