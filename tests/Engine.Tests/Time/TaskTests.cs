/*
 * Checks when the steps of tasks, delayed calls and asynchronous answers run, frame by frame.
 * Steps writes a mark to the log after each wait, the world is stepped by a chosen time, and Take
 * returns the marks since its last call. Tasks belong to host, so its state decides which of them
 * live on. Take also serves to drop marks that a test does not care about.
 */
namespace Engine.Tests;

public class TaskTests : WorldTest
{
    readonly List<string> log = [];
    readonly Recorder host;

    public TaskTests() => host = Make("host");

    /// <summary>Yielded to wait for the next frame.</summary>
    static readonly object? Next = null;

    string Take()
    {
        string all = string.Join(' ', log);
        log.Clear();
        return all;
    }

    /// <summary>
    /// Logs name0 at the start, a higher number after each wait, and the name with a dot at the
    /// end, also when the task is stopped early. A lone null must be passed as Next, since a bare
    /// null would become the array itself.
    /// </summary>
    IEnumerator Steps(string name, params object?[] waits)
    {
        try
        {
            log.Add(name + 0);
            for (int i = 0; i < waits.Length; i++)
            {
                yield return waits[i];
                log.Add(name + (i + 1));
            }
        }
        finally
        {
            log.Add(name + ".");
        }
    }

    [Fact]
    public void One_step_a_frame_the_first_at_once_in_start_order()
    {
        host.StartTask(Steps("a", null, null));
        host.StartTask(Steps("b", Next));
        Assert.Equal("a0 b0", Take());
        World.Step(0.1f);
        Assert.Equal("a1 b1 b.", Take());
        World.Step(0.1f);
        Assert.Equal("a2 a.", Take());
    }

    /// <summary>Steps frames of 0.1 s at half speed, and checks the frame in which each wait is over.</summary>
    [Fact]
    public void Waits_end_when_they_should()
    {
        // A frame of 0.1 s counts 0.05 s of scaled time: the scaled wait of 0.1 s ends in the
        // second frame, the real one of 0.3 s in the third. Even the shortest wait lasts until the
        // next frame.
        Time.Scale = 0.5f;
        bool ready = false;
        host.StartTask(Steps("scaled", Wait.Seconds(0.1f)));
        host.StartTask(Steps("real", Wait.RealSeconds(0.3f)));
        host.StartTask(Steps("short", Wait.Seconds(0.001f)));
        host.StartTask(Steps("until", Wait.Until(() => ready)));
        var op = new AsyncOp();
        host.StartTask(Steps("op", op));
        Take();
        World.Step(0.1f);
        Assert.Equal("short1 short.", Take());
        World.Step(0.1f);
        Assert.Equal("scaled1 scaled.", Take());
        ready = true;
        op.Finish();
        World.Step(0.1f);
        Assert.Equal("real1 real. until1 until. op1 op.", Take());
    }

    [Fact]
    public void Fixed_steps_and_the_end_of_the_frame_have_their_own_places()
    {
        host.Did = what =>
        {
            if (what is "update" or "late")
                log.Add(what);
        };
        host.StartTask(Steps("fixed", Wait.FixedStep, Wait.FixedStep));
        host.StartTask(Steps("end", Wait.EndOfFrame));
        Take();
        // Long enough for two fixed steps, which both come before the update. The end of the frame
        // comes after the late update.
        World.Step(0.04f);
        Assert.Equal("fixed1 fixed2 fixed. update late end1 end.", Take());
    }

    [Fact]
    public void Nested_tasks_and_iterators_cost_no_extra_frames()
    {
        var inner = host.StartTask(Steps("inner", null, null));
        // When inner ends, outer goes on in the same frame and enters x and y at once. Likewise y,
        // x and the empty iterator all end in the third frame, up to outer's last null.
        host.StartTask(Steps("outer", inner, Steps("x", Steps("y", Next)), Steps("empty"), null));
        Take();
        World.Step(0.1f);
        World.Step(0.1f);
        Assert.Equal("inner1 inner2 inner. outer1 x0 y0", Take());
        World.Step(0.1f);
        Assert.Equal("y1 y. x1 x. outer2 empty0 empty. outer3", Take());
    }

    [Fact]
    public void A_failure_ends_one_task_and_its_parent_goes_on()
    {
        ExpectError("on purpose");
        IEnumerator Fails()
        {
            yield return null;
            throw new InvalidOperationException("on purpose");
        }
        var child = host.StartTask(Fails());
        // The child fails in the first frame, and the parent then goes on to its own Fails. That
        // one fails a frame later, within the parent, and so is noted as the parent's Error
        // although the parent runs to its end.
        var parent = host.StartTask(Steps("parent", child, Fails()));
        World.Step(0.1f);
        Assert.Equal("parent0 parent1", Take());
        Assert.NotNull(child.Error);
        World.Step(0.1f);
        Assert.Equal("parent2 parent.", Take());
        Assert.NotNull(parent.Error);
        Assert.Equal(2, Errors.Count);
    }

    [Fact]
    public void Hiding_the_object_ends_tasks_but_not_those_that_outlive_it()
    {
        host.StartTask(Steps("default", null, null));
        host.StartTask(Steps("lasting", null, null), TaskLife.UntilDestroyed);
        // Disabling the component stops nothing: both tasks take their step. Deactivating the
        // object is what ends "default".
        host.Enabled = false;
        World.Step(0.1f);
        Take();
        host.GameObject.SetActive(false);
        host.GameObject.SetActive(true);
        Assert.Equal("default.", Take());
        host.GameObject.SetActive(false);
        // On a hidden object a task with the default life is not begun, so "late0" is missing from
        // the log.
        Assert.False(host.StartTask(Steps("late")).Running);
        World.Step(0.1f);
        Assert.Equal("lasting2 lasting.", Take());
        host.StartTask(Steps("more", Next), TaskLife.UntilDestroyed);
        EngineObject.Destroy(host.GameObject);
        World.Step(0.1f);
        Assert.Equal("more0 more.", Take());
    }

    [Fact]
    public void A_task_that_ends_itself_runs_on_to_its_next_yield_and_cleans_up_once()
    {
        IEnumerator Own()
        {
            try
            {
                yield return null;
                // Stops this very task while it runs. The code goes on to the next yield, where
                // the finally block runs once; the task started in between is not affected.
                host.StopAllTasks();
                log.Add("still here");
                host.StartTask(Steps("next", Next));
                yield return null;
                log.Add("never");
            }
            finally
            {
                log.Add("over");
            }
        }
        host.StartTask(Own());
        World.Step(0.1f);
        Assert.Equal("still here next0 over", Take());
        World.Step(0.1f);
        Assert.Equal("next1 next.", Take());
    }

    [Fact]
    public void Delayed_calls_go_on_while_hidden_and_catch_up()
    {
        var x = new GameObject("x").AddComponent<Caller>();
        x.Invoke("Once", 0.2f);
        x.Invoke("Once", 0.1f);
        x.InvokeRepeating("Often", 0.1f, 0.1f); // replaced by the next call
        x.InvokeRepeating("Often", 0.1f, 0.05f);
        x.Invoke("Unknown", 0);
        x.GameObject.SetActive(false);
        World.Step(0.1f);
        // Calls of "Once" add up, but a second InvokeRepeating of the same name replaces the
        // first. "Often" is due at 0.1, 0.15 and 0.2 s, so the second frame makes two calls.
        Assert.Equal((1, 1), (x.Onces, x.Oftens));
        World.Step(0.1f);
        Assert.Equal((2, 3), (x.Onces, x.Oftens));
        x.CancelInvoke();
        x.Invoke("Once", 0);
        EngineObject.Destroy(x);
        World.Step(0.1f);
        Assert.Equal((2, 3), (x.Onces, x.Oftens));
    }

    [Fact]
    public void Answers_come_in_a_later_frame_also_to_late_subscribers_and_never_after_a_cancel()
    {
        string? released = null;
        var op = new AsyncOp<string>();
        // The function takes a result that arrives after Cancel, so that its receiver can release
        // it.
        var unwanted = new AsyncOp<string>(s => released = s);
        op.Completed += () => log.Add("done " + op.Result);
        unwanted.Completed += () => log.Add("never");
        unwanted.Cancel();
        var worker = new Thread(() =>
        {
            op.Finish("text");
            // The first result stands; the second Finish changes neither Result nor Error.
            op.Finish(null, "twice");
            unwanted.Finish("late");
        });
        worker.Start();
        worker.Join();
        // Finished on another thread, yet not done for the game until a frame has begun.
        Assert.False(op.Done);
        World.Step(0.1f);
        Assert.Equal(("done text", "late", null), (Take(), released, op.Error));
        op.Completed += () => log.Add("again");
        Assert.Equal("", Take());
        World.Step(0.1f);
        Assert.Equal("again", Take());
    }

    /// <summary>
    /// Its private methods are found by name, through the Callable attribute.
    /// </summary>
    public class Caller : Component
    {
        public int Onces;
        public int Oftens;

        [Callable]
        void Once() => Onces++;

        [Callable]
        void Often() => Oftens++;
    }
}
