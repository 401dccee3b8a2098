/*
 * Checks which callbacks a component gets and in what order, by comparing a log with an expected
 * line of text. Recorder components write their callbacks to the static Recorder.Log, World.Step
 * runs a frame, and Recorder.Take returns the log and empties it. Some tests call Take just to
 * drop the lines of their setup. The Did hook lets a test act from inside a callback, and First
 * and FixedCounter write to the same log.
 */
namespace Engine.Tests;

public class LifeCycleTests : WorldTest
{
    [Fact]
    public void Callbacks_come_in_order_and_once()
    {
        var a = Make("a");
        Assert.Equal("created, enabled", Recorder.Take());
        World.Step(0.1f);
        Assert.Equal("start, update, late", Recorder.Take());
        // Hiding the object and switching off the component give one "disabled" between them.
        // Showing the object again brings nothing while Enabled is false, and "start" does not
        // come a second time.
        a.GameObject.SetActive(false);
        a.Enabled = false;
        World.Step(0.1f);
        a.GameObject.SetActive(true);
        Assert.Equal("disabled", Recorder.Take());
        a.Enabled = true;
        World.Step(0.1f);
        Assert.Equal("enabled, update, late", Recorder.Take());
        EngineObject.Destroy(a.GameObject);
        World.Step(0.1f);
        Assert.Equal("disabled, destroyed", Recorder.Take());
    }

    [Fact]
    public void A_dying_child_may_detach_its_siblings()
    {
        var parent = new GameObject("parent").Transform;
        var dying = Make("dying");
        var sibling = new GameObject("sibling").Transform;
        dying.Transform.SetParent(parent, false);
        sibling.SetParent(parent, false);
        // The detaching runs inside the destruction of one of the children, so the removal must
        // cope with a list of children that changes meanwhile.
        dying.Did = what =>
        {
            if (what == "destroyed")
                parent.DetachChildren();
        };
        EngineObject.Destroy(dying.GameObject);
        World.Step(0.1f);
        Assert.Equal(0, parent.ChildCount);
        Assert.Null(sibling.Parent);
    }

    [Fact]
    public void A_frame_has_its_order()
    {
        ExpectError("on purpose");
        var a = Make("a");
        var clip = new AnimationClip { Length = 1, Events = { new(0, "Call", "clip event") } };
        a.GameObject.AddComponent<ClipPlayer>().Clip = clip;
        a.GetComponent<ClipPlayer>()!.Play();
        a.GameObject.AddComponent<FixedCounter>();
        // The delay is as long as one frame, so the object survives the first frame and goes in
        // the second, after "update" and before "late".
        a.Did = what =>
        {
            if (what == "update")
                EngineObject.Destroy(a.GameObject, 0.02f);
        };
        IEnumerator Task()
        {
            yield return null;
            Recorder.Log.Add("task");
            yield return Wait.EndOfFrame;
            Recorder.Log.Add("end of frame");
        }
        MainThread.Post(() => Recorder.Log.Add("posted"));
        Tween.Call(0, () => Recorder.Log.Add("tween"));
        a.Invoke("Fail", 0);
        a.StartTask(Task());
        Recorder.Take();
        World.Step(0.02f);
        Assert.Equal("posted, start, fixed, update, task, tween, clip event, late, end of frame", Recorder.Take());
        World.Step(0.02f);
        Assert.Equal("fixed, update, disabled, destroyed", Recorder.Take());
    }

    [Fact]
    public void A_hidden_object_wakes_when_its_tree_is_shown()
    {
        var parent = new GameObject("parent");
        parent.SetActive(false);
        var child = Make("child", parent);
        var grandchild = Make("grandchild", child.GameObject);
        // The grandchild hides itself while it is being created, so it gets no "enabled" and later
        // no "start". The last "created" expected below is its own.
        grandchild.Did = what =>
        {
            if (what == "created")
                grandchild.GameObject.SetActive(false);
        };
        Recorder.Take();
        parent.SetActive(true);
        Assert.Equal("created, enabled, created", Recorder.Take());
        World.Step(0.1f);
        Assert.Equal("start, update, late", Recorder.Take());
    }

    [Fact]
    public void Updates_follow_the_order_of_the_class_then_age_whoever_was_switched_on_last()
    {
        var old = Make("old");
        var young = Make("young");
        var early = new GameObject("early");
        early.SetActive(false);
        old.tag = "old";
        young.tag = "young";
        World.Step(0.1f);
        old.Enabled = false;
        World.Step(0.1f);
        // Now old was switched on later than young, yet it must still update first, as both have
        // the same UpdateOrder and old was made first.
        old.Enabled = true;
        early.AddComponent<First>();
        early.SetActive(true);
        Recorder.Take();
        World.Step(0.1f);
        Assert.Equal("first, old update, young update, old late, young late", Recorder.Take());
    }

    [Fact]
    public void A_failing_callback_costs_only_itself()
    {
        ExpectError("on purpose");
        var bad = Make("bad");
        // Recorder writes its line before it calls Did, so "start" and "update" are in the log
        // although both throw. The errors come in the same order, which makes Errors[1] the one
        // from the update.
        bad.Did = what =>
        {
            if (what is "update" or "start")
                throw new InvalidOperationException("on purpose");
        };
        Make("good").tag = "good";
        Recorder.Take();
        World.Step(0.1f);
        Assert.Equal("start, good start, update, good update, late, good late", Recorder.Take());
        Assert.Equal(2, Errors.Count);
        Assert.Contains("OnUpdate of Recorder 'bad'", Errors[1]);
    }

    [Fact]
    public void Components_may_come_and_go_while_others_update()
    {
        var a = Make("a");
        var b = Make("b");
        a.tag = "a";
        b.tag = "b";
        World.Step(0.1f);
        Recorder.Take();
        a.Did = what =>
        {
            if (what != "update")
                return;
            // b goes before its turn and so misses this update. c is created and enabled at once,
            // but must wait for the next frame to start and update.
            EngineObject.DestroyImmediate(b);
            Make("c").tag = "c";
            a.Did = null;
        };
        World.Step(0.1f);
        Assert.Equal("a update, b disabled, b destroyed, created, enabled, a late", Recorder.Take());
        World.Step(0.1f);
        Assert.Equal("c start, a update, c update, a late, c late", Recorder.Take());
    }

    [Fact]
    public void Fixed_steps_follow_scaled_time()
    {
        var fixedSteps = new GameObject("x").AddComponent<FixedCounter>();
        for (int i = 0; i < 5; i++)
            World.Step(0.033f);
        // Five frames of 0.033 make 0.165 seconds, which hold eight fixed steps of 0.02 and leave
        // 0.005 over. With the scale at 0, a whole second adds none.
        Assert.Equal(8, fixedSteps.Count);
        Time.Scale = 0;
        World.Step(1);
        Assert.Equal(8, fixedSteps.Count);
    }

    public class First : Component
    {
        public override int UpdateOrder => -10;

        protected override void OnUpdate() => Recorder.Log.Add("first");
    }

    public class FixedCounter : Component
    {
        public int Count;

        protected override void OnFixedUpdate()
        {
            Count++;
            Recorder.Log.Add("fixed");
        }
    }
}
