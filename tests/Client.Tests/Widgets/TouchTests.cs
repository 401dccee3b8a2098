/*
 * Checks what touches set off: the tap effect with its sound, the control path told to the soft
 * guide, and the callback for fingers that rest long enough. The constructor builds the scene and
 * subscribes its listeners before the first frame runs. The tests then push input through
 * PushedInput and step World so that it is handled. What the three listeners receive lands in the
 * shared list heard, in order of arrival.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class TouchTests : InterfaceTest
{
    readonly List<string> heard = [];

    public TouchTests()
    {
        GameObject.NewElement("UIEffect").AddComponent<Canvas>().ReferenceHeight = 640;
        new GameObject("EventSystem").AddComponent<EventSystem>();
        GameObject.Find("EventSystem")!.AddComponent<TouchPos>();
        GameObject.Find("UIRoot")!.AddComponent<GraphicRaycaster>();
        Messenger.AddListener<string, float>("audio.play.sound", (name, _) => heard.Add(name));
        Messenger.AddListener("ON_CLICK_SCENE_UP", () => heard.Add("up"));
        Messenger.AddListener<string>("SOFTGUIDE_CLICKGOCHECK", heard.Add);
        World.Step(0.01f);
    }

    /// <summary>
    /// Steps three frames after the click, so that press and release are handled before the caller
    /// looks at heard.
    /// </summary>
    static void Click(Vector2 at)
    {
        PushedInput.Click(at);
        for (int i = 0; i < 3; i++)
            World.Step(0.01f);
    }

    [Fact]
    public void A_tap_sounds_is_told_and_shows_one_effect_where_it_was()
    {
        var root = GameObject.Find("UIEffect")!.Transform;
        // Asks twice because a second request must not add a second effect: the child count is
        // still 1 below.
        for (int i = 0; i < 2; i++)
            Messenger.Broadcast("PLAY_TOUCH_SCREEN_EVENT");
        StepUntil(() => root.ChildCount > 0);
        World.Step(0.1f);
        Click(new(Screen.Width / 2 + 90, Screen.Height / 2 - 45));
        Assert.Equal(["dianji.wav", "up"], heard);
        Assert.Equal(1, root.ChildCount);
        var effect = root.GetChild(0).GameObject;
        // The canvas is 640 high on a screen of 720, so the offset shrinks by 8/9: 90 becomes 80
        // and -45 becomes -40.
        Assert.Equal(new Vector2(80, -40), effect.Rect!.AnchoredPosition);
        Assert.Equal(2000, effect.GetComponentInChildren<ParticleSystem>()!.SortingOrder);
        Messenger.Broadcast("HIDE_TOUNCH");
        Assert.False(effect.ActiveSelf);
    }

    [Fact]
    public void The_soft_guide_hears_which_control_was_meant()
    {
        var button = GameObject.NewElement("ok", GameObject.NewElement("panel", Root).Transform);
        button.AddComponent<Image>();
        button.AddComponent<Button>();
        var middle = new Vector2(Screen.Width / 2, Screen.Height / 2);
        try
        {
            GameConfig.isGuideingSoft = true;
            GameConfig.curFrameCountWhenGuidingSoftUI = Time.FrameCount;
            PushedInput.Click(middle);
            World.Step(0.01f);
            World.Step(0.01f); // the guide ignores a click in its first frames
            for (int i = 0; i < 5; i++)
                World.Step(0.01f);
            // Drops what the early click left, so that the comparison below covers the next two
            // clicks alone.
            heard.Clear();
            Click(middle);
            Click(new(5, 5));
            // The path begins below Root. The sound and "up" entries share the list and have to be
            // filtered out.
            Assert.Equal(["panel/ok", ""], heard.Where(text => text is not ("dianji.wav" or "up")));
        }
        finally
        {
            // The flag is static and would outlast this test, so it is reset even when an
            // assertion throws.
            GameConfig.isGuideingSoft = false;
        }
    }

    /// <summary>
    /// Lifting one finger restarts the count: 0.8 seconds before the gap and 0.8 after it add up to
    /// 1.6, yet neither stretch reaches ContinueTime, so called is still 0 until the last hold.
    /// </summary>
    [Fact]
    public void Resting_fingers_call_once_when_they_stayed_long_enough()
    {
        int called = 0;
        var lines = new List<string>();
        var touch = new GameObject("rest").AddComponent<TouchContinue>();
        touch.TouchCount = 3;
        touch.ContinueTime = 1;
        touch.AddCallback(() => called++);
        // Keeps the text ahead of the first colon, which lets the order of states be compared
        // without the details behind it.
        touch.AddDebugLogCallback(text => lines.Add(text.Split(':')[0]));
        touch.Begin();
        for (int i = 0; i < 3; i++)
            PushedInput.Finger(i, new(50 * i, 50), TouchPhase.Began);
        Hold(0.8f);
        PushedInput.Finger(2, new(100, 50), TouchPhase.Ended);
        Hold(0.4f);
        PushedInput.Finger(2, new(100, 50), TouchPhase.Began);
        Hold(0.8f);
        Assert.Equal(0, called);
        Hold(2);
        Assert.Equal((1, false), (called, touch.IsBegin));
        Assert.Equal(["Touch Begin", "Touch Start", "Touch Stop", "Touch Start", "Touch Callback"], lines);
        for (int i = 0; i < 3; i++)
            PushedInput.Finger(i, new(50 * i, 50), TouchPhase.Ended);
        Hold(0.2f);

        static void Hold(float seconds) => Pass(seconds, 0.1f);
    }
}
