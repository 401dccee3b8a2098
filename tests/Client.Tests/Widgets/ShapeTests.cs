/*
 * Checks the triangles that shaped images produce, mostly by their number and their summed area,
 * which can be worked out by hand from the geometry. Each test puts an element under the root,
 * changes it from Lua or C#, and reads its mesh through TrianglesOf, three vertices to a triangle.
 * Clicks on a polygon and the pieces of a drawn line are checked through what scripts and the
 * object tree show afterwards.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ShapeTests : ElementTest
{
    /// <summary>
    /// The disc has 20 segments and a radius of 50, so its area is 20 * 50 * 50 / 2 * sin 18° =
    /// 7725. Half a fill draws 9 segments, not 10: 3476. A ring 10 thick takes two triangles a
    /// segment and leaves out the radius of 40: 2781. A thickness of 500 in a width of 50 is held
    /// to the radius of 25: 1931. The last case is a 40 by 20 rectangle around x = 40, cut off at
    /// the image's edge at 50: 30 * 20 = 600.
    /// </summary>
    [Theory]
    [InlineData("", 20, 7725)]
    [InlineData("it.FillPercent = 0", 0, 0)]
    [InlineData("it.FillPercent = 0.5", 9, 3476)]
    [InlineData("it.Segements = 0", 0, 0)]
    [InlineData("it.Fill = false it.Thickness = 10", 40, 2781)]
    [InlineData("it.Fill = false it.Thickness = 10 it.FillPercent = 0.5", 18, 1252)]
    [InlineData("it.Fill = false it.Thickness = 500 it.Rect.SizeDelta = Vector2.New(50, 100)", 40, 1931)]
    [InlineData("it.masktype = 2 it.wide = 40 it.high = 20 it.centerpos = Vector2.New(40, 0)", 4, 600)]
    public void A_round_image_covers_its_shape(string script, int triangles, int area)
    {
        var image = Element<UICircleImage>("<UICircleImage/>");
        Do(script);
        var mesh = TrianglesOf(image);
        Assert.Equal((triangles, area), (mesh.Count / 3, (int)MathF.Round(Area(mesh))));
        // Without a sprite the texture coordinates are all zero.
        Assert.All(mesh, vertex => Assert.Equal(Vector2.Zero, vertex.Uv));
    }

    [Fact]
    public void A_trimmed_sprite_keeps_its_place_in_a_disc_and_is_stretched_by_a_pack_image()
    {
        // the atlas holds only the upper right quarter of a picture of 100 x 100
        var sprite = new Sprite(new Texture2D(200, 200), new(100, 20, 50, 50), default)
        {
            Size = new(100, 100),
            TextureOffset = new(50, 50),
        };
        var disc = Element<UICircleImage>("<UICircleImage/>");
        disc.Sprite = sprite;
        var mesh = TrianglesOf(disc);
        // Only the quarter of the disc that the trimmed sprite covers is drawn; the transparent
        // rest makes no triangles.
        Assert.Equal(7725 / 4f, Area(mesh), 1f);
        // The centre of the disc falls on the lower left corner of the sprite's rectangle, texel
        // 100, 20. Multiplying by the texture size of 200 turns the coordinates back into texels,
        // which must follow the position one to one.
        Assert.All(mesh, vertex => AssertNear(vertex.Position.AsVector2() + new Vector2(100, 20), vertex.Uv * 200));

        var packed = Element<Image>("<Image/><PackImage/>");
        packed.Sprite = sprite;
        // With PackImage the trimmed part fills the whole 100 by 100 instead of a quarter of it.
        // The first vertex has 100 / 200 and 20 / 200.
        Assert.Equal((100 * 100, new Vector2(0.5f, 0.1f)), (Area(TrianglesOf(packed)), TrianglesOf(packed)[0].Uv));
    }

    [Fact]
    public void A_polygon_takes_clicks_inside_its_corners_only()
    {
        var image = Element<CustomImage>("<CustomImage/>");
        Do("clicks = '' it:AddClickByLua(function(a, b) clicks = clicks .. a .. b.name end, { 7, { name = 'x' } })");
        Do("it:LoadPoints { Vector2.New(100, 0), Vector2.New(0, 120), Vector2.New(-130, 0), Vector2.New(0, -100) }");
        // The size is twice the farthest reach from the centre on each axis, 2 * 130 by 2 * 120,
        // so the centre stays in place. The area is that of the diamond, 230 * 220 / 2 = 25300.
        Assert.Equal((new Vector2(260, 240), 25300), (image.Rect.Size, Area(TrianglesOf(image))));
        // The first and third points are inside the diamond. The other two are outside it but
        // within the 260 by 240 rectangle, so only the corner test can turn them away.
        foreach (var point in (Vector2[])[new(10, 10), new(80, 80), new(10, -10), new(-90, -90)])
            Click(point);
        Assert.Equal("7x7x", Do("return clicks"));

        // A single point draws nothing, yet a click away from that point is still taken.
        Do("it:LoadPoints { Vector2.New(50, 50) }");
        Click(new(-40, 40));
        Assert.Equal(("7x7x7x", 0), (Do("return clicks"), TrianglesOf(image).Count));
    }

    [Fact]
    public void The_corners_of_a_hexagon_follow_their_handles()
    {
        var figure = Element<HexagonsImage>("""<HexagonsImage centerpos="#centre"/><object name="centre" id="centre" rect="c 0,0 0x0"/>""");
        figure.Transform.LocalPosition = new(200, 0, 0);
        figure.Targetpos = [.. Enumerable.Range(0, 6).Select(_ => GameObject.NewElement("marker", figure.Transform))];
        figure.pos = [.. Enumerable.Range(0, 6).Select(_ => GameObject.NewElement("handle", root))];
        // Fetched before the handles move and read after the frame, so the test relies on the same
        // list being filled anew.
        var drawn = TrianglesOf(figure);
        // The handles are children of the root while the figure stands at x = 200, so they are
        // placed around 200. A hexagon of radius 10 has the area 1.5 * √3 * 100 = 259.8.
        for (int i = 0; i < 6; i++)
            figure.pos[i].Transform.LocalPosition = new(200 + 10 * MathF.Cos(i * MathF.PI / 3), 10 * MathF.Sin(i * MathF.PI / 3), 0);
        Frames();
        Assert.Equal(259.8f, Area(drawn), 0.1f);
    }

    [Fact]
    public void Lines_bend_halfway_and_keep_their_pieces_by_index()
    {
        var line = Show<UITouchLine>(
            """
            <object name="tree" rect="c 0,0 0x0">
              <object name="piece" id="piece" rect="c 0,0 1x1" active="false"><Image/></object>
              <object name="lines" id="lines" rect="c 0,0 0x0"/>
              <object name="from" rect="c 0,0 0x0"><UITouchLine lineItem="#piece" lineParent="#lines" touchTarget="true"/></object>
              <object name="aside" rect="c 80,100 0x0"/>
              <object name="above" rect="c 0,100 0x0"/>
            </object>
            """
        );
        // The lists are matched by position: "above" gets index 0 and the status true, "aside"
        // gets index 3 and no status.
        Do(
            "tree = it.Transform.Parent function draw() it:DrawWithDiffrentStatus({ tree:Find 'above', tree:Find 'aside' }, { true }, { 0, 3 }) end"
        );
        // Names hold the line's index and the piece's number. The line to 80,100 goes up 50,
        // across 80 and up 50 again, and each piece is 5 longer than its stretch. The line
        // straight up needs one piece, 100 + 5 long, and is grey.
        string[] expected = ["line_3_0 0,0 10x55", "line_3_1 40,50 85x10", "line_3_2 80,50 10x55", "line_0_0 0,0 10x105 grey"];
        Do("draw() draw()");
        Assert.Equal(expected, Shown());
        // Drawing twice leaves five children, of which four are shown, so the second draw took up
        // the pieces of the first.
        Assert.Equal(5, line.lineParent!.Transform.ChildCount);

        Do("it:RemoveAll() draw()");
        Frames();
        // After RemoveAll the pieces may stand in another order under their parent, so both sides
        // are sorted.
        Assert.Equal(expected.Order(), Shown().Order());

        IEnumerable<string> Shown() =>
            line.lineParent!.GetComponentsInChildren<CanvasGroup>()
                .Select(piece => (Place: piece.GameObject.Rect!, Look: piece.Alpha < 1 ? " grey" : ""))
                .Select(p =>
                    $"{p.Place.Name} {p.Place.LocalPosition.X:0},{p.Place.LocalPosition.Y:0} {p.Place.Size.X:0}x{p.Place.Size.Y:0}{p.Look}"
                );
    }

    /// <summary>
    /// Adds up half the length of the cross product of two edges. The sign is lost, so winding does
    /// not matter, but triangles that overlap count twice.
    /// </summary>
    static float Area(List<UiVertex> triangles) =>
        triangles.Chunk(3).Sum(t => Vector3.Cross(t[1].Position - t[0].Position, t[2].Position - t[0].Position).Length() / 2);
}
