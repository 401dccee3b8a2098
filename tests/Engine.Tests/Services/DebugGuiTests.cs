/*
 * Drives a debug window and a debug area with pushed mouse and keyboard input and checks who
 * receives it. Tool draws both in OnGUI and counts clicks per control, while its OnUpdate counts
 * the presses that the game still sees. The test pushes input, steps the world so that the
 * controls can react, and then reads Tool's fields.
 */
namespace Engine.Tests;

public class DebugGuiTests : WorldTest
{
    sealed class Tool : Component
    {
        public int Clicks;
        public int GameClicks;
        public string Text = "";
        public Rect Place = new(100, 100, 300, 200);

        protected override void OnUpdate() => GameClicks += Input.MouseDown(0) ? 1 : 0;

        protected override void OnGUI()
        {
            using (DebugGui.Area(new(500, 300, 300, 200)))
                if (DebugGui.Button("B", 100, 40))
                    Clicks += 100;
            // The returned rectangle goes in again at the next call, which is how a dragged window
            // keeps its new place.
            Place = DebugGui.Window(7, Place, "工具", Body);
        }

        void Body()
        {
            if (DebugGui.Button("A", 200, 40))
                Clicks++;
            if (DebugGui.Button("A", 200, 40))
                Clicks += 10; // a second button with the same text is a button of its own
            Text = DebugGui.TextField(Text, 200);
            // Thrown after the controls have run, so their clicks and text must count although the
            // body fails.
            throw new InvalidOperationException("a body that fails");
        }
    }

    readonly Tool tool;

    public DebugGuiTests() => tool = new GameObject("tool").AddComponent<Tool>();

    /// <summary>Clicks at a position counted from the top left.</summary>
    static void Click(float x, float y)
    {
        // Pushed positions count y from the bottom, hence the flip.
        PushedInput.Click(new(x, Screen.Height - y));
        for (int i = 0; i < 4; i++)
            World.Step(0.03f);
    }

    [Fact]
    public void Windows_take_clicks_and_text_and_keep_them_from_the_game()
    {
        ExpectError("a body that fails");
        if (!DebugGui.Available)
            Assert.Skip("the library is missing");
        for (int i = 0; i < 3; i++)
            World.Step(0.03f);
        Click(150, 150);
        Click(150, 195);
        Assert.Equal((11, 0), (tool.Clicks, tool.GameClicks));
        Click(150, 232);
        PushedInput.Type("雁 gate");
        World.Step(0.03f);
        Assert.Equal("雁 gate", tool.Text);
        Click(550, 330);
        Click(700, 400); // in the area, beside its button
        Assert.Equal((111, 1), (tool.Clicks, tool.GameClicks));

        // Pressed on the title bar and moved by 30 to the right and 40 down, which takes the
        // corner from (100, 100) to (130, 140).
        PushedInput.Button(new(250, Screen.Height - 110), true);
        World.Step(0.03f);
        PushedInput.Move(new(280, Screen.Height - 150));
        World.Step(0.03f);
        World.Step(0.03f);
        Assert.Equal(new Rect(130, 140, 300, 200), tool.Place);
    }
}
