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
            Seen = ScreenEffects.CaptureScreen().GetPixel(Screen.Width / 2, Screen.Height / 2);
            return ++Asked == 3;
        }

        protected override void OnQuit() => Ended = true;
    }

    [Fact]
    public void A_window_closes_when_nobody_refuses_and_another_one_goes_on_drawing()
    {
        FlatCamera();
        Square(Color.Red, 0, 0);
        Draw(); // the white texture is on this window's card now
        Closer? closer = null;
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
            Assert.Equal((0, 3, true, false), (code, closer!.Asked, closer.Ended, GameWindow.IsOpen));
            Assert.Equal(Color.Red, closer.Seen);
        }
        finally
        {
            Screen.TargetFrameRate = frames;
        }
    }
}
