/*
 * Exercises the painter directly: a probe renderer passes it to a callback, so a test can issue
 * clips, masks, quads and triangles of its own. Show registers the callback and creates the
 * camera; nothing is painted until Draw runs, and the callback runs again on later draws. Box is
 * the shared helper for coloured or textured rectangles. The tests then probe points inside and
 * just outside the expected shapes.
 */
namespace Engine.Tests;

public class PainterTests : PictureTest
{
    sealed class Probe : Renderer
    {
        public Action<Painter> Paint = _ => { };

        internal override void Collect(DrawList list, in CameraView view) => list.AddCanvas(this, 0, 0, 0);

        internal override void Draw(Painter painter, int part) => Paint(painter);
    }

    static Camera Show(Action<Painter> paint)
    {
        new GameObject("probe").AddComponent<Probe>().Paint = paint;
        return FlatCamera();
    }

    static void Box(Painter p, Color color, float x, float y, float w, float h, Texture? texture = null)
    {
        uint c = DrawVertex.Pack(color);
        // Quad hands out four vertices to be filled in place, going round from the lower left
        // corner by way of the upper left; v grows upwards with y.
        var q = p.Quad(texture);
        q[0] = new(new(x, y, 0), new(0, 0), c);
        q[1] = new(new(x, y + h, 0), new(0, 1), c);
        q[2] = new(new(x + w, y + h, 0), new(1, 1), c);
        q[3] = new(new(x + w, y, 0), new(1, 0), c);
    }

    [Fact]
    public void Rectangles_clip_and_nested_ones_meet()
    {
        var camera = Show(p =>
        {
            p.PushClip([new(-4, -2, 0), new(-4, 2, 0), new(4, 2, 0), new(4, -2, 0)]);
            Box(p, Color.Red, -9, -9, 18, 18);
            // Reaches from x = 2 to 9, but the outer clip ends at 4, so green may appear only
            // between 2 and 4. The probe at 4.3 lies inside this clip alone and must stay black.
            p.PushClip([new(2, -9, 0), new(2, 9, 0), new(9, 9, 0), new(9, -9, 0)]);
            Box(p, Green, -9, -9, 18, 18);
            p.PopClip();
            p.PopClip();
            // Lies outside the first clip, so it shows up only if both pops have restored the
            // unclipped state.
            Box(p, Blue, 5, 0, 1, 1);
        });
        var shot = Draw();
        shot.Shows(Color.Red, camera, 0, 1.8f);
        shot.Shows(Color.Black, camera, 0, 2.2f);
        shot.Shows(Green, camera, 3, 0);
        shot.Shows(Color.Black, camera, 4.3f, 0);
        shot.Shows(Blue, camera, 5.5f, 0.5f);
    }

    [Fact]
    public void Shapes_clip_inside_shapes_and_leave_nothing_behind()
    {
        // The order matters: what is drawn between BeginMask and UseMask is the shape, 3 wide and
        // 4 high, and what follows up to PopMask is confined to it. The shape itself leaves no
        // colour.
        void Masked(Painter p, float x, Action inside)
        {
            p.BeginMask();
            Box(p, Color.White, x, -2, 3, 4);
            p.UseMask();
            inside();
            p.PopMask();
        }
        var camera = Show(p =>
        {
            Masked(
                p,
                -5,
                () =>
                {
                    // The outer shape covers x = -5 to -2 and this one -4 to -1, so red may appear
                    // from -4 to -2.
                    Masked(p, -4, () => Box(p, Color.Red, -9, 0, 18, 1));
                    Masked(p, -7, () => Box(p, Green, -9, -1, 18, 1)); // beside the first mask, whose shape must be forgotten
                    // Drawn after both inner masks are popped, so it must fill the outer shape's
                    // whole width again.
                    Box(p, Blue, -9, 1, 18, 1);
                }
            );
            Masked(p, 3, () => Box(p, Color.White, -9, 0, 18, 1));
            Box(p, Blue, 0, -4, 1, 1);
        });
        var shot = Draw();
        shot.Shows(Color.Red, camera, -3, 0.5f);
        shot.Shows(Color.Black, camera, -4.5f, 0.5f);
        shot.Shows(Color.Black, camera, -1.5f, 0.5f); // in the inner shape, outside of the outer one
        shot.Shows(Green, camera, -4.5f, -0.5f);
        shot.Shows(Color.Black, camera, -3, -0.5f);
        shot.Shows(Blue, camera, -3, 1.5f);
        shot.Shows(Color.White, camera, 4, 0.5f);
        shot.Shows(Color.Black, camera, 1, 0.5f);
        shot.Shows(Blue, camera, 0.5f, -3.5f);
    }

    [Fact]
    public void Quads_triangles_and_many_textures_share_a_batch_in_order()
    {
        var colors = Enumerable.Range(0, 12).Select(i => new Color(i / 12f, 1 - i / 12f, i % 2)).ToArray();
        var textures = colors.Select(Texture2D.Solid).ToArray();
        var camera = Show(p =>
        {
            // Alternates quads and triangles and changes the texture on each round, so neither
            // kind can be collected apart from the other without mixing up textures.
            for (int i = 0; i < 12; i++)
            {
                Box(p, Color.White, i - 6, 0, 1, 1, textures[i]);
                uint white = DrawVertex.Pack(Color.White);
                DrawVertex[] corners =
                [
                    new(new(i - 6, -2, 0), default, white),
                    new(new(i - 6, 0, 0), default, white),
                    new(new(i - 4, -2, 0), default, white),
                ];
                p.Triangles(corners, [0, 1, 2], textures[i]);
            }
        });
        var shot = Draw();
        for (int i = 0; i < 12; i++)
        {
            shot.Shows(colors[i], camera, i - 5.5f, 0.5f);
            // The point is in its own triangle, as 0.1 / 2 + 1.6 / 2 = 0.85 is below 1, but
            // outside the previous one, where the sum is 1.35.
            shot.Shows(colors[i], camera, i - 5.9f, -0.4f);
        }
    }

    [Fact]
    public void Glyph_pages_take_pieces_at_any_time()
    {
        var page = new GlyphPage(16, 16);
        var camera = Show(p => Box(p, Color.Red, -4, -4, 8, 8, page));
        // Fills the lower left quarter of the page, which the box of 8 units maps to x and y from
        // -4 to 0.
        page.Write(0, 0, 8, 8, Enumerable.Repeat((byte)255, 64).ToArray(), 8);
        var shot = Draw();
        shot.Shows(Color.Red, camera, -2, -2); // the first row has v = 0
        shot.Shows(Color.Black, camera, 2, 2);
        // Rows in the source are 16 bytes apart though only 4 are used. The piece lands at x = 0
        // to 2 and y = 0 to 4, and arrives after the page has been drawn once, so the change must
        // still reach the picture.
        page.Write(8, 8, 4, 8, Enumerable.Repeat((byte)128, 128).ToArray(), 16);
        shot = Draw();
        shot.Shows(new(0.5f, 0, 0), camera, 1, 2);
        shot.Shows(Color.Black, camera, 3, 2);
        shot.Shows(Color.Red, camera, -2, -2);
    }

    [Fact]
    public void More_quads_than_a_buffer_holds_all_arrive()
    {
        var many = new DrawVertex[4 * 40_000];
        for (int i = 0; i < many.Length; i += 4)
        {
            // Integer division comes first: quad 39,999 is column 199 of row 199, which starts at
            // 199 * 0.05 - 5 = 4.95. The 200 x 200 grid thus fills -5 to 5.
            float x = i / 4 % 200 * 0.05f - 5;
            float y = i / 4 / 200 * 0.05f - 5;
            uint c = DrawVertex.Pack(Green);
            many[i] = new(new(x, y, 0), default, c);
            many[i + 1] = new(new(x, y + 0.05f, 0), default, c);
            many[i + 2] = new(new(x + 0.05f, y + 0.05f, 0), default, c);
            many[i + 3] = new(new(x + 0.05f, y, 0), default, c);
        }
        var camera = Show(p =>
        {
            Box(p, Green, 0, 0, 1, 1); // so that the quads do not begin at the buffer's start
            p.Quads(many, null);
        });
        var shot = Draw();
        foreach (float at in new[] { -4.9f, -1, 0, 2, 4.9f })
            shot.Shows(Green, camera, at, at);
        shot.Shows(Green, camera, 4.97f, 4.97f); // the last quad
    }
}
