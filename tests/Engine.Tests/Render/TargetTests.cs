/*
 * Checks cameras that draw into textures, the order in which cameras draw, and the work that is
 * hooked in after a camera has drawn. TargetCamera fills a texture from a layer of its own, and
 * Showing puts a texture back into the world as a sprite, so that the frame from Draw shows the
 * result. Fades, blurred captures and command lists take effect only when their camera draws, so
 * they are registered before Draw or RenderNow.
 */
namespace Engine.Tests;

public class TargetTests : PictureTest
{
    static Camera TargetCamera(RenderTexture target, int layer, Color background)
    {
        var camera = FlatCamera();
        camera.Target = target;
        camera.CullingMask = 1 << layer;
        camera.Background = background;
        // The low depth lets this camera draw before those of higher depth, so its texture is
        // ready when they show it.
        camera.Depth = -1;
        return camera;
    }

    static SpriteRenderer Showing(Texture texture, float width, float height)
    {
        var r = new GameObject("picture").AddComponent<SpriteRenderer>();
        r.Sprite = new Sprite(texture, new(0, 0, texture.Width, texture.Height), new(0.5f, 0.5f), 1);
        // The sprite has one texel per unit, so the scale is the wanted size over the texture's
        // size: 100 texels shown 6 units wide need 0.06.
        r.Transform.LocalScale = new(width / texture.Width, height / texture.Height, 1);
        return r;
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void A_camera_draws_into_a_texture_that_mixes_with_what_lies_below(int antialias)
    {
        var target = new RenderTexture(100, 100, 24, antialias);
        // The background is grey with no opacity. The grey must not leak into the half transparent
        // red, nor show where nothing is drawn.
        TargetCamera(target, 7, new(0.5f, 0.5f, 0.5f, 0));
        Square(new(1, 0, 0, 0.5f), -2.5f, 0, 5).GameObject.Layer = 7;
        Square(Green, 2.5f, 2.5f, 5).GameObject.Layer = 7;
        var camera = FlatCamera();
        camera.CullingMask = 1;
        Square(Blue, 0, 0, 9);
        // The target sees 10 by 10 units and is shown at 6 by 6, so a position here is 0.6 of the
        // one in the target: red's middle at -2.5 appears at -1.5.
        Showing(target, 6, 6);
        var shot = Draw();
        shot.Shows(new(0.5f, 0, 0.5f), camera, -1.5f, 0); // half red over blue: no dark edge, no grey
        shot.Shows(Green, camera, 1.5f, 1.5f); // upright
        shot.Shows(Blue, camera, 1.5f, -1.5f);

        RenderTexture.Active = target;
        var read = new Texture2D(100, 100);
        read.ReadScreen(new(0, 0, 100, 100));
        // One unit is 10 pixels, so pixel (25, 50) is the world position (-2.5, 0). The colour
        // comes back as full red beside its opacity of 0.5, not darkened by it.
        AssertNear(new(1, 0, 0), read.GetPixel(25, 50));
        Assert.Equal(0.5f, read.GetPixel(25, 50).A, 0.02f);
        Assert.Equal(0, read.GetPixel(75, 20).A);
    }

    [Fact]
    public void A_picture_becomes_sharp_when_the_window_has_grown()
    {
        var target = new RenderTexture(100, 100);
        var camera = TargetCamera(target, 7, Color.Black);
        Draw();
        // Take gives the texture that is really drawn into, whose size follows the window although
        // the target was asked for with 100 by 100.
        int before = target.Take(GraphicsDevice.Current!).Width;
        Screen.Resize(Width * 2, Height * 2);
        try
        {
            camera.RenderNow();
            Assert.Equal(before * 2, target.Take(GraphicsDevice.Current!).Width, 1f);
        }
        finally
        {
            // The other tests share this screen, so its size is put back even when the check
            // fails.
            Screen.Resize(Width, Height);
        }
    }

    [Fact]
    public void Cameras_draw_by_depth_over_each_other()
    {
        Camera below = FlatCamera();
        Camera above = FlatCamera();
        below.CullingMask = 1;
        below.Depth = 1;
        above.CullingMask = 2;
        above.Depth = 2;
        above.Clear = ClearMode.DepthOnly;
        // Red has the higher sorting order yet lies below green, because sorting counts within one
        // camera and the camera of greater depth draws later.
        Square(Color.Red, 0, 0, 4, order: 9);
        Square(Green, 0, 0, 2, order: 0).GameObject.Layer = 1;
        var shot = Draw();
        shot.Shows(Green, below, 0, 0);
        shot.Shows(Color.Red, below, 1.5f, 0);
        // With nothing left to draw, the upper camera must leave the lower one's picture as it is,
        // since it clears only depth.
        above.CullingMask = 0;
        Draw().Shows(Color.Red, below, 0, 0);
    }

    [Fact]
    public void Fades_cover_the_picture_by_their_amount()
    {
        var camera = FlatCamera();
        Square(Color.White, 0, 0, 20);
        var fade = new Material(Shader.Find("Camera/Fade"));
        void With(Action set, int pass, Color expected)
        {
            set();
            // The request has to be made anew for each case, before Draw, as it is used up by one
            // frame.
            camera.AfterRender(() => ScreenEffects.Blit(null, null, fade, pass));
            Draw().Shows(expected, camera, 0, 0);
        }
        With(() => fade.SetFloat("_A", 0.25f), 0, new(0.75f, 0.75f, 0.75f));
        With(() => fade.SetFloat("_A", 1), 0, Color.Black);
        // The expected colour fits white weakened by the opacity of 0.5, plus the added colour:
        // 0.5 + 0.5 red, and 0.5 for green and blue.
        With(() => fade.SetColor("_AddColor", new(0.5f, 0, 0, 0.5f)), 2, new(1, 0.5f, 0.5f));
        Draw().Shows(Color.White, camera, 0, 0); // an AfterRender request counts for one frame
    }

    [Fact]
    public void On_demand_only_frames_that_somebody_waits_for_are_drawn()
    {
        var camera = FlatCamera();
        Draw(); // else the screen still holds the picture of the test before
        var square = Square(Green);
        // From here a plain frame leaves the screen as it was, so the new square stays unseen
        // until an AfterRender request or a task waiting for the end of the frame asks for a
        // picture.
        CameraFrame.DrawsOnDemand = true;
        Draw().Shows(Color.Black, camera, 0, 0);
        camera.AfterRender(() => { });
        Draw().Shows(Green, camera, 0, 0);
        square.Color = Blue;
        camera.StartTask(new[] { Wait.EndOfFrame }.GetEnumerator());
        Draw().Shows(Blue, camera, 0, 0);
    }

    [Fact]
    public void A_blurred_capture_arrives_after_the_camera_has_drawn()
    {
        var camera = FlatCamera();
        Square(Color.White, 5, 0, 10);
        RenderTexture? blurred = null;
        var blur = new Material(Shader.Find("Camera/Blur"));
        blur.SetFloat("_BlurSize", 3);
        // The callback runs only once the camera has drawn, which is why the variable is still
        // null on the next line.
        ScreenEffects.CaptureBlurred(camera, blur, 2, 2, r => blurred = r);
        Assert.Null(blurred);
        camera.RenderNow();
        Assert.Equal((Screen.Width >> 2, 180), (blurred!.Width, blurred.Height));

        camera.CullingMask = 2;
        // The expected height of 180 is a quarter of 720, and 720 over the view's 10 units gives
        // the 72 here, so the picture fills the view. Its edge between black and white lies at x =
        // 0, where the blur has to leave a mixed value.
        Showing(blurred, Screen.Width / 72f, 10).GameObject.Layer = 1;
        var shot = Draw();
        shot.Shows(Color.Black, camera, -3, 0);
        shot.Shows(Color.White, camera, 3, 0);
        Assert.InRange(shot.At(camera, default).R, 0.2f, 0.8f);
        Assert.Equal(1, shot.At(camera, new(3, 0, 0)).A);
    }

    [Fact]
    public void Command_lists_copy_at_their_point()
    {
        var camera = FlatCamera();
        Square(Color.White, 0, 0, 2);
        var copy = new RenderTexture(Screen.Width, Screen.Height, 0);
        var commands = new CameraCommands("grab");
        // The commands run in the order they were added: the copy is taken first, then green
        // covers the screen. The other way round the copy would be green.
        commands.Blit(null, copy);
        commands.SetGlobalTexture("_GrabTex", copy);
        commands.Blit(Texture2D.Solid(Green), null);
        camera.Attach(CameraPoint.AfterEverything, commands);
        Draw().Shows(Green, camera, 0, 0);
        RenderTexture.Active = copy;
        var read = new Texture2D(1, 1);
        read.ReadScreen(new(Screen.Width / 2, Screen.Height / 2, 1, 1));
        AssertNear(Color.White, read.GetPixel(0, 0)); // the picture from before the commands
        RenderTexture.Active = null;

        camera.Detach(CameraPoint.AfterEverything, commands);
        // The square shows the whole copy squeezed into its 2 units. White, 1 unit to each side of
        // the copy's middle, shrinks to about 0.11 around x = 4; 4.8 stands for about 7.1 in the
        // copy, which is black.
        Square(Color.White, 4, 0, 2).SharedMaterial = new Material(Shader.Find("UI/Glass")); // shows the copy
        var shot = Draw();
        shot.Shows(Color.White, camera, 0, 0);
        shot.Shows(Color.White, camera, 4, 0);
        shot.Shows(Color.Black, camera, 4.8f, 0);
    }
}
