/*
 * Gives tests one shared offscreen window, a few scene builders and a way to check what a frame
 * shows. The constructor opens the window if none is open and resets screen and world, so a test
 * starts by building its scene with FlatCamera and Square. Draw then steps the world, captures the
 * screen and hands back a Shot, which turns world positions into pixels through the camera and
 * compares colours with AssertNear.
 */
namespace Engine.Tests;

/// <summary>A base for tests that draw into a window that needs no display. All tests of a run share the window.</summary>
public abstract class PictureTest : WorldTest
{
    protected const int Width = 320;
    protected const int Height = 180;
    protected static readonly Color Green = new(0, 1, 0);
    protected static readonly Color Blue = new(0, 0, 1);

    protected PictureTest()
    {
        // Open answers null when it succeeds, so anything else fails the test. A test may have
        // closed the window, so each one asks again.
        if (!GameWindow.IsOpen)
            Assert.Null(
                GameWindow.Open(
                    new GameOptions
                    {
                        Width = Width,
                        Height = Height,
                        Offscreen = true,
                    }
                )
            );
        Screen.Start(Width, Height);
        World.Reset();
    }

    /// <summary>
    /// With a half height of 5 and a window of 320 by 180, the view reaches from -5 to 5 in y and
    /// from about -8.9 to 8.9 in x.
    /// </summary>
    protected static Camera FlatCamera(float halfHeight = 5)
    {
        var camera = new GameObject("camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = halfHeight;
        camera.Background = Color.Black;
        camera.Transform.Position = new(0, 0, -20);
        return camera;
    }

    protected static SpriteRenderer Square(Color color, float x = 0, float y = 0, float size = 2, int order = 0)
    {
        var r = new GameObject("square").AddComponent<SpriteRenderer>();
        // One texel at one texel per unit makes a sprite one unit wide, so the scale below is the
        // side in world units.
        r.Sprite = new Sprite(Texture2D.White, new(0, 0, 1, 1), new(0.5f, 0.5f), 1);
        r.Color = color;
        r.SortingOrder = order;
        r.Transform.Position = new(x, y, 0);
        r.Transform.LocalScale = new(size, size, 1);
        return r;
    }

    /// <summary>Draws a frame and returns what the screen shows.</summary>
    protected static Shot Draw()
    {
        World.Step(0.1f);
        var shot = new Shot(ScreenEffects.CaptureScreen());
        // A test that draws several times writes to the same name, so the folder keeps its last
        // frame.
        if (Environment.GetEnvironmentVariable("SHOTS") is { } folder)
            File.WriteAllBytes(
                Path.Combine(folder, $"{TestContext.Current.Test!.TestDisplayName["Engine.Tests.".Length..].Replace('/', '_')}.png"),
                shot.Texture.EncodePng()
            );
        return shot;
    }

    protected sealed record Shot(Texture2D Texture)
    {
        /// <summary>Returns the colour at a screen position, given from 0 to 1 from the bottom left.</summary>
        public Color At(float x, float y) => Texture.GetPixel((int)(x * Texture.Width), (int)(y * Texture.Height));

        /// <summary>Returns the colour at a world position.</summary>
        public Color At(Camera camera, Vector3 world) => camera.WorldToViewport(world) is var p ? At(p.X, p.Y) : default;

        public void Shows(Color expected, Camera camera, float x, float y, float z = 0) =>
            AssertNear(expected, At(camera, new(x, y, z)), $"at {x},{y},{z}");
    }

    /// <summary>
    /// Opacity is not compared; a test that cares about it has to read A itself.
    /// </summary>
    protected static void AssertNear(Color expected, Color actual, string where = "", float by = 0.03f) =>
        Assert.True(
            Math.Abs(expected.R - actual.R) < by && Math.Abs(expected.G - actual.G) < by && Math.Abs(expected.B - actual.B) < by,
            $"{actual} instead of {expected} {where}"
        );
}
