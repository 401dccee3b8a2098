/*
 * Loads scenes, some from bundles written for the test, and checks which objects outlive the
 * change, in which order components are told, and what a failed load leaves behind. Seeker and the
 * recorders write to one shared log, which shows that order. A load takes effect only as the world
 * is stepped, so the tests ask for a scene, step, and then look.
 */
namespace Engine.Tests;

/// <summary>Looks for another object when it wakes.</summary>
[Authored]
public sealed class Seeker : Component
{
    public string wanted = "";

    protected override void OnCreated() => Recorder.Log.Add($"sees {wanted}: {GameObject.Find(wanted) != null}");
}

public class SceneTests : FolderTest
{
    [Fact]
    public void Replacing_a_scene_keeps_what_is_marked_with_its_whole_root()
    {
        var old = Make("old");
        var root = new GameObject("Root");
        var ui = Make("UIRoot", root);
        GameObject.DontDestroyOnLoad(ui.GameObject);
        Recorder.Take();
        Bundle.Open(
            new BundleMaker("scene/town.vaskel")
                .Add(
                    "town",
                    "scene",
                    """
                    <scene>
                      <object name="a"><Seeker wanted="b"/><Recorder friend="#b"/></object>
                      <object name="b" id="b"><Recorder tag="b"/></object>
                    </scene>
                    """
                )
                .Write(Folder)
        );
        string? seen = null;
        var op = Scenes.LoadAsync("town");
        op.Completed += () => seen = Scenes.Current;
        Assert.True(old != null && !op.Done);
        StepUntil(() => op.Done);
        // The old object goes before anything of the new scene wakes. Seeker on a already finds b,
        // which comes later in the text, so both objects must exist before the first OnCreated
        // runs.
        Assert.Contains("disabled, destroyed, sees b: True, created, enabled, b created, b enabled", Recorder.Take());
        Assert.Equal("b", GameObject.Find("a")!.GetComponent<Recorder>()!.friend!.Name);
        Assert.True(old == null && ui != null && op.Error == null);
        Assert.Equal("town", seen);
        // Only UIRoot was marked, yet its parent Root stays with it, ahead of the new roots.
        Assert.Equal("Root a b", string.Join(' ', Scenes.Roots));

        LightMaps.Maps = [null];
        Scenes.LoadAsync("battle0", additive: true);
        World.Step(0.1f);
        // An additive load keeps the current name, the light maps and the roots Root, a and b. The
        // replacing load below empties the maps and leaves Root alone.
        Assert.Equal((3, "town", 1), (Scenes.Roots.Count, Scenes.Current, LightMaps.Maps.Length));
        Scenes.LoadAsync("maindummy");
        World.Step(0.1f);
        Assert.Equal((1, "maindummy", 0), (Scenes.Roots.Count, Scenes.Current, LightMaps.Maps.Length));
    }

    [Fact]
    public void A_scene_that_cannot_start_answers_with_an_error_and_changes_nothing()
    {
        ExpectError("'nowhere'", "broken.scene.xml", "'broken' cannot be read");
        Make("here");
        Bundle.Open(new BundleMaker("x.vaskel").Add("broken", "scene", "<sce").Write(Folder));
        foreach (string name in new[] { "nowhere", "broken" })
        {
            var op = Scenes.LoadAsync(name);
            StepUntil(() => op.Done);
            Assert.Contains(name, op.Error);
        }
        // The object made at the start is still there, so a failing load must not clear the old
        // scene first.
        Assert.Single(Scenes.Roots);
    }
}
