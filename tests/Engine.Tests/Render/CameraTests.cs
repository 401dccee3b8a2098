/*
 * Checks how cameras map the world to the screen and back, in which order they are listed and told
 * after drawing, and how a window is fitted to the logical screen. The helper Camera makes a
 * camera from position, angles and field of view, and the mapping tests compare its results with
 * points worked out by hand. Screen and the list of cameras are shared state, which is why the
 * window test puts the screen back.
 */
namespace Engine.Tests;

public class CameraTests : WorldTest
{
    static Camera Camera(Vector3 position, Vector3 rotation, float fieldOfView)
    {
        var camera = new GameObject("camera").AddComponent<Camera>();
        camera.Transform.Position = position;
        camera.Transform.EulerAngles = rotation;
        camera.FieldOfView = fieldOfView;
        return camera;
    }

    /// <summary>
    /// Solves origin.Y + t * direction.Y = 0 for t, so the ray must not be level.
    /// </summary>
    static Vector3 GroundBelow(Ray ray) => ray.At(-ray.Origin.Y / ray.Direction.Y);

    static void Near(Vector3 expected, Vector3 actual, float by = 0.01f) =>
        Assert.True(Vector3.Distance(expected, actual) < by, $"{actual} instead of {expected}");

    [Theory]
    [InlineData(24.13f, 50.2f, -26.3f, 42.9f, 334.8f, 40, 1.13f, 22.58f)] // main city
    [InlineData(-22.68f, 9.3f, -10.1f, 41.46f, 0, 60, -22.68f, 0.43f)] // hero battle
    public void Presets_look_at_their_places(
        float x,
        float y,
        float z,
        float pitch,
        float yaw,
        float fieldOfView,
        float groundX,
        float groundZ
    )
    {
        var camera = Camera(new(x, y, z), new(pitch, yaw, 0), fieldOfView);
        // The ray through the middle depends only on position and angles. For the second case, 9.3
        // / tan(41.46 degrees) is about 10.53, and -10.1 + 10.53 = 0.43.
        Near(new(groundX, 0, groundZ), GroundBelow(camera.ViewportToRay(new(0.5f, 0.5f))), 0.02f);
    }

    [Fact]
    public void The_fortress_preset_has_the_origin_in_view_and_the_own_side_on_the_left()
    {
        var camera = Camera(new(9.82f, 29.8f, -50.67f), new(41.1f, 0, 0), 40);
        var origin = camera.WorldToViewport(Vector3.Zero);
        Assert.True(origin is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 });
        Assert.True(camera.WorldToScreen(new(-3, 0, 0)).X < camera.WorldToScreen(new(3, 0, 0)).X);
        // Screen rows count upwards, so the higher point has the larger y.
        Assert.True(camera.WorldToScreen(new(0, 1, 0)).Y > camera.WorldToScreen(Vector3.Zero).Y);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Points_go_to_the_screen_and_back(bool orthographic, bool mirrored)
    {
        var camera = Camera(new(3, 4, -20), new(20, -30, 10), 50);
        camera.Orthographic = orthographic;
        // A projection set by hand must be used in both directions, or points would come back
        // mirrored.
        if (mirrored)
            camera.Projection *= Matrix4x4.CreateScale(-1, 1, 1);
        var point = new Vector3(1, 2, 5);
        var screen = camera.WorldToScreen(point);
        Near(point, camera.ScreenToWorld(screen), 0.001f);
        var ray = camera.ScreenToRay(new(screen.X, screen.Y));
        // The dot product is the distance along the ray only if the direction has length 1, so
        // this checks that too.
        float along = Vector3.Dot(point - ray.Origin, ray.Direction);
        Near(point, ray.At(along), 0.001f);
        // Rays start on the near plane and not at the camera itself.
        Assert.Equal(camera.Near, Vector3.Dot(ray.Origin - camera.Transform.Position, camera.Transform.Forward), 0.001f);
    }

    [Fact]
    public void Cameras_are_listed_by_depth_then_age_and_only_while_on()
    {
        Camera first = Camera(default, default, 60);
        Camera second = Camera(default, default, 60);
        Camera last = Camera(default, default, 60);
        last.Depth = -1;
        second.IsMain = true;
        // The lowest depth comes first, and equal depths go by age. The full name is needed
        // because Camera alone means the helper method here.
        Assert.Equal([last, first, second], Engine.Camera.All);
        Assert.Same(second, Engine.Camera.Main);
        second.GameObject.SetActive(false);
        // No other camera steps in for the main one while it is off.
        Assert.Null(Engine.Camera.Main);
        second.GameObject.SetActive(true);
        last.Depth = 0;
        // The second camera went off and on again but keeps its place before the last, so age
        // counts and not the time of switching on.
        Assert.Equal([first, second, last], Engine.Camera.All);
    }

    /// <summary>
    /// Removes itself in the middle of the round of calls, which shortens the list that is being
    /// walked.
    /// </summary>
    sealed class Passing : Component
    {
        protected override void OnPostRender()
        {
            Recorder.Log.Add(Name);
            DestroyImmediate(this);
        }
    }

    [Fact]
    public void Components_that_leave_when_their_camera_has_drawn_keep_no_other_from_being_told()
    {
        var first = Camera(default, default, 60).GameObject;
        first.AddComponent<Passing>();
        first.AddComponent<Passing>();
        Camera(default, default, 60).GameObject.AddComponent<Passing>();
        World.Step(0.1f);
        // All three report once: the two that share an object and the one on the next camera.
        Assert.Equal("camera, camera, camera", Recorder.Take());
    }

    [Fact]
    public void A_target_gives_the_camera_its_own_screen()
    {
        var camera = Camera(new(0, 0, -10), default, 60);
        camera.Target = new RenderTexture(200, 100);
        Assert.Equal(2, camera.Aspect);
        // The middle is given in pixels of the 200 by 100 target, and z is the distance of 10 from
        // the camera.
        Near(new(100, 50, 10), camera.WorldToScreen(Vector3.Zero));
    }

    /// <summary>
    /// The logical width stays between 1280 and 1560. A window of 1024 by 768 gets scale 1024 /
    /// 1280 = 0.8, so 720 rows take 576 pixels and the other 192 make two bars of 96. At 3000 by
    /// 1000 the width stops at 1560, about 2167 pixels, which leaves 416 on each side.
    /// </summary>
    [Theory]
    [InlineData(1280, 720, 1280, 1f, 0, 0)]
    [InlineData(1920, 1080, 1280, 1.5f, 0, 0)]
    [InlineData(1024, 768, 1280, 0.8f, 0, 96)] // narrower than panels are made for: bars above and below
    [InlineData(3000, 1000, 1560, 1000 / 720f, 416, 0)]
    public void The_screen_has_720_rows_and_bars_for_odd_windows(int width, int height, int logicalWidth, float scale, int left, int bottom)
    {
        try
        {
            Screen.Start(width, height);
            Assert.Equal((logicalWidth, 720), (Screen.Width, Screen.Height));
            Assert.Equal(scale, Screen.PixelScale, 0.001f);
            Assert.Equal((left, bottom), (Screen.Area.X, Screen.Area.Y));
            var middle = Screen.FromWindow(width / 2f, height / 2f);
            Assert.True(Vector2.Distance(middle, new(logicalWidth / 2f, 360)) < 1);
            // Window rows count down from the top, so a quarter of the height lies above the
            // middle.
            Assert.True(Screen.FromWindow(width / 2f, height / 4f).Y > 360);
        }
        finally
        {
            // Runs even when an assertion fails, since the screen is static and later tests would
            // inherit the odd size.
            Screen.Start(1280, 720);
        }
    }
}
