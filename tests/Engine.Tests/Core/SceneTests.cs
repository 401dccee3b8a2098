namespace Engine.Tests;

public class SceneTests : WorldTest
{
    [Fact]
    public void Replacing_a_scene_keeps_what_is_marked_with_its_whole_root()
    {
        var old = Make("old");
        var root = new GameObject("Root");
        var ui = Make("UIRoot", root);
        GameObject.DontDestroyOnLoad(ui.GameObject);
        Recorder.Take();
        Scenes.Offer("town", () =>
        {
            var scene = GameObject.NewTemplate("scene");
            GameObject.NewTemplate("a", parent: scene.Transform).AddComponent<Recorder>().Did = _ => Recorder.Log.Add("sees b: " + (GameObject.Find("b") != null));
            GameObject.NewTemplate("b", parent: scene.Transform);
            return scene;
        });
        string? seen = null;
        var op = Scenes.LoadAsync("town");
        op.Completed += () => seen = Scenes.Current;
        Assert.True(old != null && !op.Done);
        World.Step(0.1f);
        Assert.Equal("disabled, destroyed, created, sees b: True, enabled, sees b: True", string.Join(", ", Recorder.Log.Take(6)));
        Assert.True(old == null && ui != null && op.Error == null);
        Assert.Equal("town", seen);
        Assert.Equal("Root a b", string.Join(' ', Scenes.Roots));

        Scenes.LoadAsync("battle0", additive: true);
        World.Step(0.1f);
        Assert.Equal((3, "town"), (Scenes.Roots.Count, Scenes.Current));
        Scenes.LoadAsync("maindummy");
        World.Step(0.1f);
        Assert.Equal((1, "maindummy"), (Scenes.Roots.Count, Scenes.Current));
    }

    [Fact]
    public void A_scene_that_cannot_start_answers_with_an_error_and_changes_nothing()
    {
        Make("here");
        Scenes.Offer("broken", () => throw new InvalidDataException("line 3"));
        foreach (string name in new[] { "nowhere", "broken" })
        {
            var op = Scenes.LoadAsync(name);
            World.Step(0.1f);
            Assert.True(op.Done);
            Assert.Contains(name, op.Error);
        }
        Assert.Single(Scenes.Roots);
    }
}
