/*
 * Checks what Instantiate carries over to a copy, what it redirects into the copy, and how wired
 * calls and messages find their methods. Recorder components write their life events and calls
 * into one shared log, and Recorder.Take returns that log and empties it. Tests therefore call
 * Take before the step they examine, to be rid of earlier entries. The wiring test also gives the
 * copied Recorder a tag, which then stands before its entries.
 */
namespace Engine.Tests;

public class CopyTests : WorldTest
{
    [Fact]
    public void A_copy_refers_to_itself_and_keeps_authored_values()
    {
        var root = Make("unit");
        var child = Make("child", root.GameObject);
        var outside = Make("outside");
        root.friend = child;
        // One friend lies outside the copied tree and one inside. The copy must keep the first and
        // replace the second with its own child.
        root.friends = [outside, child];
        child.note = new Note { text = "hello", about = root.GameObject };
        root.Enabled = false;
        Material[] paints = [new(null), new(null)];
        root.GameObject.AddComponent<MeshRenderer>().SharedMaterials = paints;
        World.Step(0.1f);
        Recorder.Take();

        var copy = GameObject.Instantiate(root.GameObject).GetComponent<Recorder>()!;
        // Two Recorders are created but one is enabled, because the root's was switched off before
        // the copy.
        Assert.Equal("created, created, enabled", Recorder.Take());
        var copiedChild = copy.Transform.GetChild(0).GetComponent();
        Assert.Equal("unit(Clone)", copy.Name);
        Assert.Same(copiedChild, copy.friend);
        Assert.Equal([outside, copiedChild], copy.friends);
        Assert.Equal("hello", copiedChild.note!.text);
        Assert.Same(copy.GameObject, copiedChild.note.about);
        Assert.NotSame(child.note, copiedChild.note);
        Assert.NotEqual(root.InstanceId, copy.InstanceId);
        // Materials are no part of the tree, so the copy shares them.
        Assert.Equal(paints, copy.GetComponent<MeshRenderer>()!.SharedMaterials);
    }

    [Fact]
    public void Templates_run_nothing_and_are_not_found_until_copied()
    {
        var template = GameObject.NewTemplate("template");
        template.AddComponent<Recorder>();
        World.Step(0.1f);
        // Even a frame does not wake a component of a template; its events come when a copy is
        // made.
        Assert.Equal("", Recorder.Take());
        Assert.Null(GameObject.Find("template"));
        var parent = new GameObject("parent");
        var ear = parent.AddComponent<ChildEar>();
        parent.Transform.Position = new(1, 0, 0);
        var copy = GameObject.Instantiate(template, new(5, 0, 0), Quaternion.Identity, parent.Transform);
        Assert.Equal("created, enabled", Recorder.Take());
        // The position given to Instantiate is in the world: 5 less the parent's 1 leaves 4.
        Assert.Equal(new Vector3(4, 0, 0), copy.Transform.LocalPosition);
        Assert.Same(copy, GameObject.Find("/parent/template(Clone)"));
        Assert.Equal(1, ear.Heard);
    }

    public class ChildEar : Component
    {
        public int Heard;

        protected override void OnChildrenChanged() => Heard++;
    }

    [Fact]
    public void Wired_calls_lead_into_the_copy_and_may_want_the_reported_value_too()
    {
        var toggle = new GameObject("toggle").AddComponent<Switch>();
        var ear = Make("ear", toggle.GameObject);
        toggle.Changed.Wire(ear, "Hear");
        // A fixed argument does not have to replace the raised value: Call gets both, music and 3.
        toggle.Changed.Wire(ear, "Call", isFixed: true, "music");
        // Add is not callable, so this wiring leaves no trace in the log.
        toggle.Changed.Wire(ear, "Add", isFixed: true, "not callable");
        // Listeners added in code stay with the original; wired calls alone go over to the copy.
        toggle.Changed.AddListener(_ => Recorder.Log.Add("only the original"));
        var copy = GameObject.Instantiate(toggle.GameObject).GetComponent<Switch>()!;
        copy.Transform.GetChild(0).GetComponent().tag = "copy";
        Recorder.Take();
        copy.Changed.Raise(3);
        Assert.Equal("copy heard 3, copy music 3", Recorder.Take());
    }

    public class Switch : Component
    {
        [Authored]
        public Signal<int> Changed { get; } = new();
    }

    [Fact]
    public void Messages_reach_callable_methods_of_hidden_objects_too()
    {
        ExpectError("on purpose");
        var root = Make("root");
        var hidden = Make("hidden", root.GameObject);
        hidden.tag = "hidden";
        hidden.GameObject.SetActive(false);
        Recorder.Take();
        root.GameObject.BroadcastMessage("Hear", 7);
        // SendMessage stops at the object itself, so hidden does not hear this one. The number 2.0
        // is logged as 2.
        root.GameObject.SendMessage("Hear", 2.0);
        root.GameObject.SendMessage("Add", "not callable");
        root.GameObject.BroadcastMessage("Fail");
        Assert.Equal("heard 7, hidden heard 7, heard 2", Recorder.Take());
        // Fail throws in both Recorders: the first exception must not keep the message from the
        // second.
        Assert.Equal(2, Errors.Count);
    }
}

/// <summary>
/// Spares the tests the detour over the GameObject. Without a type argument it looks for a
/// Recorder.
/// </summary>
static class Shortcuts
{
    public static Recorder GetComponent(this Transform t) => t.GameObject.GetComponent<Recorder>()!;
}
