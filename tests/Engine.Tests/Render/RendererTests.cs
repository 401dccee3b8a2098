/*
 * Checks what sprite, line, trail and text renderers put on the screen, and which squares a draw
 * list takes in. A test builds its scene before a flat camera, then compares a few world positions
 * of a drawn frame with colours worked out by hand; some then change the scene and draw again.
 * Quarters gives a texture whose four colours tell which part of a sprite lies where, and Show
 * puts a sprite into the world.
 */
namespace Engine.Tests;

public class RendererTests : PictureTest
{
    /// <summary>Returns a texture of four quarters: red below left, green below right, blue above left, white above right.</summary>
    static Texture2D Quarters()
    {
        // Point filtering keeps the border between two quarters hard, so a check near it does not
        // read a mixed colour.
        var t = new Texture2D(4, 4) { Filter = TextureFilter.Point };
        // Column is i % 4 and row is i / 4, counted from the bottom: i = 6 is column 2 of row 1,
        // below right, and so green.
        for (int i = 0; i < 16; i++)
            t.SetPixel(
                i % 4,
                i / 4,
                (i % 4 < 2, i / 4 < 2) switch
                {
                    (true, true) => Color.Red,
                    (false, true) => Green,
                    (true, false) => Blue,
                    _ => Color.White,
                }
            );
        return t;
    }

    static SpriteRenderer Show(Sprite sprite)
    {
        var r = new GameObject("sprite").AddComponent<SpriteRenderer>();
        r.Sprite = sprite;
        return r;
    }

    [Fact]
    public void Sprites_stand_on_their_pivot_turn_and_flip()
    {
        var camera = FlatCamera();
        // With its pivot at the lower left the sprite covers 0 to 4 both ways. The flip mirrors it
        // about the pivot, so green moves from x = 3 to -3; a turn by 90 degrees takes (x, y) to
        // (-y, x), so green goes from (3, 1) to (-1, 3).
        var r = Show(new Sprite(Quarters(), new(0, 0, 4, 4), Vector2.Zero, 1));
        var shot = Draw();
        shot.Shows(Color.Red, camera, 1, 1);
        shot.Shows(Green, camera, 3, 1);
        shot.Shows(Blue, camera, 1, 3);
        shot.Shows(Color.Black, camera, -1, 1);
        r.FlipX = true;
        Draw().Shows(Green, camera, -3, 1);
        r.FlipX = false;
        r.Transform.EulerAngles = new(0, 0, 90);
        Draw().Shows(Green, camera, -1, 3);
    }

    [Fact]
    public void Trimmed_sprites_keep_the_place_they_had_in_their_picture()
    {
        var camera = FlatCamera();
        // The untrimmed picture is 8 by 8 around its middle and so spans -4 to 4. The offset of 6
        // from its left edge puts the two red texels at x from 2 to 4 and y from -4 to -2, with
        // nothing drawn elsewhere.
        Show(new Sprite(Quarters(), new(0, 0, 2, 2), new(0.5f, 0.5f), 1) { Size = new(8, 8), TextureOffset = new(6, 0) });
        var shot = Draw();
        shot.Shows(Color.Red, camera, 3, -3);
        shot.Shows(Color.Black, camera, 1, -3);
        shot.Shows(Color.Black, camera, 0, 0);
    }

    [Fact]
    public void Pictures_drawn_small_show_the_mean_of_what_can_be_seen()
    {
        var camera = FlatCamera();
        var stripes = new Texture2D(128, 128);
        // Columns alternate between opaque red and wholly transparent green. Averaging must weigh
        // colours by their opacity: half red over black gives 0.5 red, while a plain mean of the
        // colours would let green show.
        for (int i = 0; i < 128 * 128; i++)
            stripes.SetPixel(i % 128, i / 128, i % 2 == 0 ? Color.Red : Green.WithAlpha(0));
        Show(new Sprite(stripes, new(0, 0, 128, 128), new(0.5f, 0.5f), 64)); // drawn at a quarter of the texture's size
        var shot = Draw();
        for (float x = -0.7f; x < 0.7f; x += 0.07f)
            shot.Shows(new(0.5f, 0, 0), camera, x, 0);
    }

    [Fact]
    public void Sliced_sprites_keep_their_corners_and_tiled_ones_repeat()
    {
        var camera = FlatCamera();
        // The border of one texel stays one unit wide when sliced, while the inner two texels
        // stretch from 2 to 10 units. Along the top edge blue therefore meets white at x = 0.
        var r = Show(new Sprite(Quarters(), new(0, 0, 4, 4), new(0.5f, 0.5f), 1, new(1, 1, 1, 1)));
        r.DrawMode = SpriteDrawMode.Sliced;
        r.Size = new(12, 8);
        var shot = Draw();
        shot.Shows(Color.Red, camera, -5.5f, -3.5f);
        shot.Shows(Blue, camera, -0.5f, 3.5f);
        shot.Shows(Color.White, camera, 0.5f, 3.5f);
        r.DrawMode = SpriteDrawMode.Tiled;
        // Tiles start at the lower left, at (-3, -4), and repeat the whole 4 by 4 picture. The
        // first column spans x from -3 to 1 and the second starts at 1, so red is back at 2; the
        // rows start at -4 and 0, which puts red at y = -3 and 1.
        r.Size = new(6, 8);
        shot = Draw();
        foreach (float y in new[] { -3, 1 })
        {
            shot.Shows(Color.Red, camera, -2, y);
            shot.Shows(Green, camera, 0, y);
            shot.Shows(Color.Red, camera, 2, y); // the second column of tiles is cut off after its left half
        }
        Assert.Equal(new Vector3(6, 8, 0), r.Bounds.Size);
    }

    [Fact]
    public void Lines_are_seen_from_both_ways_and_trails_follow()
    {
        var camera = FlatCamera();
        var line = new GameObject("line").AddComponent<LineRenderer>();
        line.Points = [new(-4, 2, 0), new(4, 2, 0)];
        line.StartWidth = 1;
        line.EndWidth = 1;
        // The start colour stays white, so the middle of the line is the mean of white and blue.
        // Its width of 1 around y = 2 ends at 2.5, between the two heights checked below.
        line.EndColor = Blue;
        var trail = new GameObject("trail").AddComponent<TrailRenderer>();
        trail.StartWidth = 1;
        trail.EndWidth = 1;
        trail.StartColor = Green;
        trail.EndColor = Green;
        trail.Time = 0.5f;
        trail.Transform.Position = new(-4, -2, 0);
        // The trail needs a frame at its first place before it moves, else there would be no
        // stretch from -4 to 0 to see.
        World.Step(0.1f);
        trail.Transform.Position = new(0, -2, 0);
        var shot = Draw();
        shot.Shows(new(0.5f, 0.5f, 1), camera, 0, 2.3f);
        shot.Shows(Color.Black, camera, 0, 2.7f);
        shot.Shows(Green, camera, -2, -2);
        // 0.6 seconds is longer than the trail's time of 0.5, so the stretch left behind has to be
        // gone.
        World.Step(0.6f);
        Draw().Shows(Color.Black, camera, -2, -2);
        // From behind, the line's other face points to the camera. It must still be drawn, with
        // the same colour at the same world position.
        camera.Transform.Position = new(0, 0, 20);
        camera.Transform.EulerAngles = new(0, 180, 0);
        Draw().Shows(new(0.5f, 0.5f, 1), camera, 0, 2.3f);
    }

    [Fact]
    public void A_march_moves_with_its_map_repeats_its_dashes_and_fades_behind()
    {
        var camera = FlatCamera();
        var dashes = new Texture2D(2, 1) { Filter = TextureFilter.Point, Wrap = TextureWrap.Repeat };
        dashes.SetPixel(0, 0, Color.White);
        dashes.SetPixel(1, 0, Color.Black);
        var line = new GameObject("line").AddComponent<LineRenderer>();
        line.Points = [new(-4, 0, 0), new(4, 0, 0)];
        line.StartWidth = 1;
        line.EndWidth = 1;
        line.LocalSpace = true;
        line.Repeats = true;
        line.SharedMaterial = new Material(Shader.Find("Line/March")) { MainTexture = dashes };
        line.SharedMaterial.SetTextureScale("_MainTex", new(0.5f, 1)); // the dashes repeat every two units
        // The line is 8 units long, so 0.5 puts the mark at x = 0: white dashes behind it, at x
        // below 0, are dimmed to 0.35, and those ahead stay white.
        line.SharedMaterial.SetFloat("_Pos", 0.5f);
        // The points are in local space, so the line is drawn at y = 2 and nothing may be left at
        // y = 0.
        line.Transform.Position = new(0, 2, 0);
        var shot = Draw();
        foreach (int x in new[] { -4, -2, 0, 2 })
        {
            shot.Shows(x < 0 ? new(0.35f, 0.35f, 0.35f) : Color.White, camera, x + 0.5f, 2);
            shot.Shows(Color.Black, camera, x + 1.5f, 2);
        }
        shot.Shows(Color.Black, camera, 0.5f, 0);
    }

    [Fact]
    public void World_text_stands_around_its_place_in_its_size()
    {
        var camera = FlatCamera();
        var text = new GameObject("title").AddComponent<WorldText>();
        text.Text = "■■";
        text.Color = Green;
        text.FontSize = 20;
        text.CharacterSize = 0.1f;
        text.Transform.Position = new(3, 1, 0);
        var shot = Draw();
        // The text is centred on x = 3. The position 4.8 lies 1.8 from there, beyond the text at
        // first and inside it once the character size has doubled.
        shot.Shows(Green, camera, 2.4f, 1);
        shot.Shows(Green, camera, 3.6f, 1);
        shot.Shows(Color.Black, camera, 4.8f, 1);
        float width = text.Bounds.Size.X;
        text.CharacterSize = 0.2f;
        Draw().Shows(Green, camera, 4.8f, 1);
        Assert.Equal(width * 2, text.Bounds.Size.X, 0.001f);
    }

    [Fact]
    public void Renderers_keep_their_age_order_through_hiding_and_death()
    {
        var camera = FlatCamera();
        // All four share one place and sorting order, so the later made lies on top. Their half
        // widths are 2, 1.5, 1 and 0.5: x = 1.4 is covered by a and the destroyed b, and must show
        // a's red. Had a lost its turn by being switched off and on, red would cover everything.
        SpriteRenderer a = Square(Color.Red, 0, 0, 4);
        SpriteRenderer b = Square(Green, 0, 0, 3);
        SpriteRenderer c = Square(Blue, 0, 0, 2);
        SpriteRenderer d = Square(Color.White, 0, 0, 1);
        a.GameObject.SetActive(false);
        a.GameObject.SetActive(true);
        EngineObject.DestroyImmediate(b.GameObject);
        var shot = Draw();
        shot.Shows(Color.White, camera, 0, 0);
        shot.Shows(Blue, camera, 0.8f, 0);
        shot.Shows(Color.Red, camera, 1.4f, 0);
        Assert.True(c.IsActive && d.IsActive);
    }

    [Fact]
    public void Of_a_destroyed_sprite_or_texture_nothing_is_seen()
    {
        var camera = FlatCamera();
        var red = Texture2D.Solid(Color.Red);
        var target = new RenderTexture(8, 8);
        SpriteRenderer a = Show(new Sprite(red, new(0, 0, 1, 1), new(0.5f, 0.5f), 1));
        SpriteRenderer b = Show(new Sprite(red, new(0, 0, 1, 1), new(0.5f, 0.5f), 1));
        SpriteRenderer c = Show(Sprite.Of(target));
        a.Transform.Position = new(3, 0, 0);
        c.Transform.Position = new(-3, 0, 0);
        c.Transform.LocalScale = new(10);
        ScreenEffects.Blit(red, target);
        var shot = Draw();
        foreach (int x in new[] { -3, 0, 3 })
            shot.Shows(Color.Red, camera, x, 0);
        // Sprite a shares its texture with b. Destroying the sprite must leave the texture alive,
        // so b stays visible until the texture itself is destroyed.
        EngineObject.DestroyImmediate(a.Sprite);
        EngineObject.DestroyImmediate(target);
        shot = Draw();
        shot.Shows(Color.Black, camera, 3, 0);
        shot.Shows(Color.Red, camera, 0, 0);
        shot.Shows(Color.Black, camera, -3, 0);
        EngineObject.DestroyImmediate(red);
        Draw().Shows(Color.Black, camera, 0, 0);
    }

    [Fact]
    public void Things_outside_of_the_view_are_not_drawn()
    {
        var camera = FlatCamera();
        Square(Color.Red, 0, 0);
        Square(Color.Red, 30, 0);
        // It spans x from 8.5 to 10.5, and the view ends at about 8.9.
        Square(Color.Red, 9.5f, 0); // only a corner is in view
        var list = new DrawList();
        list.Begin(camera);
        RendererList.Collect(list, camera);
        Assert.Equal(2, list.Count);
        camera.Orthographic = false;
        camera.FieldOfView = 60;
        // At a distance of 20 a field of 60 degrees reaches about 11.5 up and 20.5 sideways, so
        // the view spans x from about 8.5 to 49.5. The squares at 30 and 9.5 are in it, the one at
        // 0 is not.
        camera.Transform.Position = new(29, 0, -20);
        Square(Color.Red, 29, 14, size: 8); // the square's middle is above the view, its lower edge in view
        // Begin empties the list; otherwise the two entries from before would be counted again.
        list.Begin(camera);
        RendererList.Collect(list, camera);
        Assert.Equal(3, list.Count);
    }
}
