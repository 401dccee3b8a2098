/*
 * Checks when Destroy takes effect, in which order components hear of it, and what can still be
 * done with a dead object. Destroy marks an object and World.Step carries it out late in the
 * frame, while DestroyImmediate acts at once. Recorder logs its events into a shared text, and its
 * Did callback lets a test act in the middle of an event. Take returns and empties that log, so it
 * is called before the part under test.
 */
namespace Engine.Tests;

public class DestroyTests : WorldTest
{
    [Fact]
    public void An_object_lives_until_the_frame_destroys_it_and_equals_null_afterwards()
    {
        var parent = new GameObject("parent");
        var a = Make("a", parent);
        World.Step(0.1f);
        Recorder.Take();
        EngineObject.Destroy(a.GameObject);
        Assert.True(a != null && a.GameObject != null);
        Assert.Equal(1, parent.Transform.ChildCount);
        Assert.Same(a, a!.GameObject!.GetComponent<Recorder>());
        // Did runs after each entry of the Recorder, so the log alternates between the event and
        // the state seen during it. Even while destroyed is reported, the object does not yet
        // equal null.
        a.Did = what => Recorder.Log.Add(a == null ? "dead" : "alive");
        World.Step(0.1f);
        Assert.Equal("disabled, alive, destroyed, alive", Recorder.Take());
        Assert.True(a == null && a!.Transform == null && a.GameObject == null);
        Assert.False(EngineObject.Alive(a));
        Assert.Equal(0, parent.Transform.ChildCount);
    }

    [Fact]
    public void A_dead_object_is_cut_off_and_harmless()
    {
        var a = Make("a");
        var child = Make("child", a.GameObject);
        EngineObject.DestroyImmediate(a.GameObject);
        Recorder.Take();

        // The name stays readable, so a dead object can still be named in a message.
        Assert.Equal("a", a.Name);
        Assert.Null(a.GameObject.GetComponent<Recorder>());
        Assert.Null(child.Transform.Parent);
        Assert.False(a.GameObject.ActiveInHierarchy || a.IsActive);
        // From here to the step, all calls go to dead objects, and they must neither log an event
        // nor raise an error.
        a.Enabled = false;
        a.GameObject.SetActive(false);
        a.GameObject.SetActive(true);
        a.GameObject.AddComponent<Recorder>();
        a.Transform.Position = new(1, 2, 3);
        a.Transform.SetParent(new GameObject("b").Transform, true);
        EngineObject.Destroy(a);
        EngineObject.DestroyImmediate(a.GameObject);
        World.Step(0.1f);
        Assert.Equal("", Recorder.Take());
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_component_destroyed_by_itself_is_not_found_and_does_not_tick_again()
    {
        var old = Make("a");
        World.Step(0.1f);
        EngineObject.Destroy(old);
        var fresh = old.GameObject.AddComponent<Recorder>();
        fresh.tag = "fresh";
        // The old component still exists until the frame ends, but lookups already pass over it.
        Assert.Same(fresh, old.GameObject.GetComponent<Recorder>());
        Recorder.Take();
        World.Step(0.1f);
        // The old Recorder has no update in this frame; its own entries are the two at the end,
        // after the fresh one has run.
        Assert.Equal("fresh start, fresh update, fresh late, disabled, destroyed", Recorder.Take());
        Assert.True(old == null && fresh.GameObject != null);
    }

    [Fact]
    public void A_child_that_leaves_a_tree_before_its_destruction_lives_on()
    {
        var parent = Make("parent");
        var pooled = Make("pooled", parent.GameObject);
        pooled.tag = "pooled";
        World.Step(0.1f);
        parent.Did = what =>
        {
            // The child leaves while its parent is being destroyed, after it was disabled along
            // with the tree. Being out of the tree saves it, and it is enabled again.
            if (what == "destroyed")
                pooled.Transform.SetParent(null, false);
        };
        Recorder.Take();
        EngineObject.Destroy(parent.GameObject);
        World.Step(0.1f);
        Assert.Equal("disabled, pooled disabled, destroyed, pooled enabled", Recorder.Take());
        World.Step(0.1f);
        // No start appears, because pooled had started in the first frame.
        Assert.Equal("pooled update, pooled late", Recorder.Take());
    }

    [Fact]
    public void What_leaves_a_tree_before_its_destruction_and_its_start_starts_later()
    {
        var parent = new GameObject("parent");
        var child = Make("child", parent);
        child.tag = "child";
        EngineObject.Destroy(parent);
        // The mover is made after the child, so by the time its update takes the child out, the
        // child's turn to start has come and was passed over.
        Make("mover").Did = what =>
        {
            if (what == "update")
                child.Transform.SetParent(null, false);
        };
        World.Step(0.1f);
        Assert.DoesNotContain("child start", Recorder.Take());
        World.Step(0.1f);
        // The start that was held back is made up for in the next frame, before anything else of
        // the child.
        Assert.StartsWith("child start, ", Recorder.Take());
    }

    [Fact]
    public void Destruction_goes_on_until_nothing_is_left_and_delays_follow_scaled_time()
    {
        var first = Make("first");
        var second = Make("second");
        first.Did = what =>
        {
            // This request comes while the frame is destroying things, and it must still be met in
            // the same step.
            if (what == "destroyed")
                EngineObject.Destroy(second.GameObject);
        };
        EngineObject.Destroy(first.GameObject, 0.25f);
        World.Step(0.1f);
        World.Step(0.1f);
        // After two steps 0.2 s have passed, less than the 0.25 s of delay. The third step makes
        // it 0.3 s.
        Assert.True(first != null);
        World.Step(0.1f);
        Assert.True(first == null && second == null);
    }
}
