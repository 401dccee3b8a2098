/*
 * Checks the window itself: drawing while it is hidden, sorting out clicks that are told twice,
 * and closing. The hidden window is the one shared with the other drawing tests and has to be
 * shown again afterwards. The closing test runs a whole second game through GameWindow.Run, in
 * which Closer asks to quit in every frame and agrees at the third request.
 */
using SDL;

namespace Engine.Tests;

public class WindowTests : PictureTest
{
    /// <summary>Asks the window to close in every frame.</summary>
    sealed class Closer : Component
    {
        public int Asked;
        public bool Ended;
        public Color Seen;

        protected override unsafe void OnUpdate()
        {
            var e = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
            SDL3.SDL_PushEvent(&e);
        }

        protected override bool OnQuitRequest()
        {
            // The picture is captured while the window still exists. Each request overwrites the
            // last one, so the test sees the frame from the third.
            Seen = ScreenEffects.CaptureScreen().GetPixel(Screen.Width / 2, Screen.Height / 2);
            // The first two requests are refused and the third lets the window close, so Asked
            // also shows that the game went on after a refusal.
            return ++Asked == 3;
        }

        protected override void OnQuit() => Ended = true;
    }

    [Fact]
    public unsafe void A_hidden_window_draws_only_for_captures_and_its_world_goes_on()
    {
        var camera = FlatCamera();
        var square = Square(Color.Red);
        var device = GraphicsDevice.Current!;
        SDL3.SDL_HideWindow(GameWindow.Window);
        try
        {
            // Unchanged driver ticks show that the hidden window drew nothing, while the tween of
            // 0.1 seconds still finished within the step of 0.2.
            long driver = device.DriverTicks;
            Tween.MoveLocalX(square.Transform, 4, 0.1f);
            World.Step(0.2f);
            Assert.Equal((driver, 4f), (device.DriverTicks, square.Transform.Position.X));

            Shot? captured = null;
            // The request makes the hidden window draw this one frame, with the square at the
            // place the tween gave it.
            camera.AfterRender(() => captured = new(ScreenEffects.CaptureScreen()));
            World.Step(0.1f);
            captured!.Shows(Color.Red, camera, 4, 0);
        }
        finally
        {
            SDL3.SDL_ShowWindow(GameWindow.Window);
        }
        square.Color = Green;
        Draw().Shows(Green, camera, 4, 0);
    }

    /// <summary>D and U are down and up from the device, d and u from the pointer; the number is the display server's time.</summary>
    [Theory]
    [InlineData("D1 d1 U9 u9", "D1 U9")]
    [InlineData("D1 U2 d1 u2", "D1 U2")] // the window manager delayed the pointer's events
    [InlineData("D1 U1 D5 U6 d1 u1 d5 u6", "D1 U1 D5 U6")]
    [InlineData("D1 d1 u1 d7 u8", "D1 u1 d7 u8")] // only the pointer reports the second click
    [InlineData("D4294967295 d4294967295 d3", "D4294967295 d3")]
    public void Of_each_click_that_the_display_tells_twice_one_is_kept(string told, string kept)
    {
        var echoes = new X11ClickEchoes();
        // An upper case letter means the device, and the rest is the time. IsEcho depends on the
        // events before, so the order counts; the filter runs once, inside Join. In the last case
        // the time has wrapped past the highest uint, so d3 is a new click and stays.
        var passed = told.Split(' ').Where(e => !echoes.IsEcho(e[0] is 'D' or 'd', char.IsUpper(e[0]), uint.Parse(e[1..])));
        Assert.Equal(kept, string.Join(' ', passed));
    }

    [Fact]
    public void A_window_closes_when_nobody_refuses_and_another_one_goes_on_drawing()
    {
        FlatCamera();
        Square(Color.Red, 0, 0);
        Draw(); // the white texture is now uploaded to this window's device
        Closer? closer = null;
        // The game below raises the rate to 1000 so that its frames pass quickly; the old rate is
        // put back for the other tests.
        int frames = Screen.TargetFrameRate;
        try
        {
            int code = GameWindow.Run(
                new GameOptions
                {
                    Offscreen = true,
                    Width = Width,
                    Height = Height,
                },
                () =>
                {
                    Screen.TargetFrameRate = 1000;
                    closer = new GameObject("closer").AddComponent<Closer>();
                    FlatCamera();
                    Square(Color.Red, 0, 0);
                }
            );
            // Run leaves no window open, so the constructor of the next drawing test opens a new
            // one.
            Assert.Equal((0, 3, true, false), (code, closer!.Asked, closer.Ended, GameWindow.IsOpen));
            Assert.Equal(Color.Red, closer.Seen);
        }
        finally
        {
            Screen.TargetFrameRate = frames;
        }
    }
}
