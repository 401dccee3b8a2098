/*
 * Checks tweens, sequences and curves by stepping the world by exact times and comparing the
 * values reached. Most tests move the one transform t, whose local x is read through X. A tween
 * reads its start when it begins, and its callbacks run within the steps or within a call such as
 * Complete. Linear easing is set where a value is worked out by hand, so that expected positions
 * are plain fractions of the way.
 */
namespace Engine.Tests;

public class TweenTests : WorldTest
{
    readonly Transform t;
    float X => t.LocalPosition.X;

    public TweenTests() => t = new GameObject("t").Transform;

    [Fact]
    public void A_tween_reads_its_start_late_and_ends_exactly()
    {
        int done = 0;
        // The second OnComplete replaces the first; otherwise done would not end at 1.
        var tween = Tween.MoveLocalX(t, 10, 0.2f).Ease(Ease.Linear).Delay(0.15f).OnComplete(() => done = -1).OnComplete(() => done++);
        World.Step(0.1f);
        t.LocalPosition = new(4, 0, 0);
        World.Step(0.1f);
        // After 0.2 s the delay of 0.15 s is over and a quarter of the tween has passed: from 4,
        // set during the delay, to 10 gives 4 + 6 * 0.25.
        Assert.Equal(5.5f, X, 0.001);
        World.Step(0.2f);
        Assert.Equal((10f, 1, false), (X, done, tween.IsAlive));
        World.Step(0.1f);
        Assert.Equal(1, done);
    }

    /// <summary>
    /// The values follow the usual formulas, such as 1 - 0.5³ = 0.875 for OutCubic. Unset behaves
    /// as a quadratic ease out: 1 - 0.5² = 0.75. Back and elastic eases leave the range from 0 to
    /// 1.
    /// </summary>
    [Theory]
    [InlineData(Ease.Linear, 0.25f, 0.25f)]
    [InlineData(Ease.Unset, 0.5f, 0.75f)]
    [InlineData(Ease.InQuad, 0.5f, 0.25f)]
    [InlineData(Ease.OutCubic, 0.5f, 0.875f)]
    [InlineData(Ease.InOutCubic, 0.25f, 0.0625f)]
    [InlineData(Ease.OutSine, 0.5f, 0.70711f)]
    [InlineData(Ease.OutExpo, 0.1f, 0.5f)]
    [InlineData(Ease.OutCirc, 0.2f, 0.6f)]
    [InlineData(Ease.OutElastic, 0.15f, 1.35355f)]
    [InlineData(Ease.InBack, 0.5f, -0.0876975f)]
    [InlineData(Ease.InOutBack, 0.25f, -0.099682f)]
    [InlineData(Ease.OutBounce, 0.5f, 0.765625f)]
    [InlineData(Ease.InBounce, 0.5f, 0.234375f)]
    public void Eases_have_their_shapes(int id, float at, float value) => Assert.Equal(value, Tween.EaseValue(id, at), 0.0005);

    [Fact]
    public void Every_ease_begins_at_0_and_ends_at_1()
    {
        for (int id = 0; id < 32; id++)
            Assert.Equal((0f, 1f), (MathF.Round(Tween.EaseValue(id, 0), 5), MathF.Round(Tween.EaseValue(id, 1), 5)));
    }

    [Fact]
    public void Loops_curves_from_and_clocks()
    {
        Time.Scale = 0;
        Tween.MoveLocalX(t, 8, 1).Ease(Ease.Linear).Loops(-1, yoyo: true).Unscaled();
        World.Step(0.75f);
        Assert.Equal(6, X, 0.001);
        // At 1.5 s the second loop is half done on its way back from 8.
        World.Step(0.75f);
        Assert.Equal(4, X, 0.001);
        Tween.KillAll(t);

        Time.Scale = 1;
        var ends = new Curve();
        ends.Add(0, 0);
        ends.Add(2, 0.5f);
        t.LocalPosition = default;
        // The curve is stretched over the tween, so its last key, at time 2, belongs to the end
        // after 1 s. Its value 0.5 leaves x half way to 10.
        Tween.MoveLocalX(t, 10, 1).Ease(ends);
        World.Step(1);
        Assert.Equal(5, X, 0.001);

        // From swaps the ends: x jumps to 1 at once, before any step, and runs back to the 5 it
        // had.
        Tween.MoveLocalX(t, 1, 1).Ease(Ease.Linear).From();
        Assert.Equal(1, X);
        World.Step(0.5f);
        Assert.Equal(3, X, 0.001);
    }

    [Fact]
    public void Tweens_end_with_target_or_owner_and_go_on_while_hidden()
    {
        float value = 0;
        int done = 0;
        var owner = new GameObject("owner");
        Tween.Value(() => value, v => value = v, 10, 1).Ease(Ease.Linear).Owner(owner).OnComplete(() => done++);
        owner.SetActive(false);
        World.Step(0.5f);
        Assert.Equal(5, value);
        EngineObject.Destroy(owner);
        World.Step(0.5f);
        // A tween ended by its owner stays where it was and does not report completion.
        Assert.Equal((5f, 0), (value, done));

        var tween = Tween.MoveLocalX(t, 1, 1).OnComplete(() => done++);
        Tween.Value(() => value, v => value = v, 10, 1).Owner(t.GameObject);
        // Reaches both the tween that moves t and the one that is owned by t's object.
        World.EndAllFor(t);
        World.Step(1);
        Assert.Equal((0f, 5f, 0, false), (X, value, done, tween.IsAlive));

        var gone = new GameObject("gone").Transform;
        // The sequence outlives the part whose target is gone: the call after it is still made,
        // but the part's own OnComplete is not.
        Tween.Sequence().Append(Tween.MoveX(gone, 1, 1).OnComplete(() => done++)).Call(() => value = 7);
        EngineObject.Destroy(gone.GameObject);
        World.Step(1);
        World.Step(1);
        Assert.Equal((7f, 0), (value, done));
    }

    [Fact]
    public void Control_of_a_kept_tween()
    {
        int done = 0;
        // Without Keep the tween would be over for good once completed, and could not be restarted
        // below.
        var tween = Tween.MoveLocalX(t, 10, 1).Ease(Ease.Linear).Keep().OnComplete(() => done++);
        tween.Pause();
        World.Step(1);
        Assert.Equal((0f, false), (X, tween.IsPlaying));
        tween.Play();
        World.Step(1);
        Assert.Equal((10f, 1, true), (X, done, tween.IsAlive));
        tween.Restart();
        World.Step(0.5f);
        Assert.Equal(5, X);
        // Runs from the present value to the new end: from 5 to 25 in 2 s gives 15 after one.
        tween.ChangeEnd(25f, 2);
        World.Step(1);
        Assert.Equal(15, X);
        tween.Complete(callbacks: false);
        Assert.Equal((25f, 1), (X, done));
        var endless = Tween.MoveLocalX(t, 30, 0.3f).Ease(Ease.Linear).Loops(-1);
        World.Step(0.7f);
        // An endless tween ends at its target value when completed.
        endless.Complete();
        Assert.Equal(30, X);
        t.LocalPosition = new(25, 0, 0);
        tween.Kill();
        // A killed tween cannot be revived, so x stays at 25.
        tween.Restart();
        World.Step(1);
        Assert.Equal((25f, false), (X, tween.IsAlive));
    }

    [Fact]
    public void The_last_made_tween_of_a_property_wins_and_a_failing_setter_costs_only_its_tween()
    {
        ExpectError("the setter of a tween of 't': on purpose");
        Tween.MoveLocalX(t, 100, 1).Ease(Ease.Linear);
        Tween.Value(() => 0f, _ => throw new InvalidOperationException("on purpose"), 1, 1).Owner(t);
        Tween.MoveLocalX(t, 1, 1).Ease(Ease.Linear);
        World.Step(1);
        // Both tweens run at once, and the one made later has the last word. The throwing setter
        // is reported once and does not disturb its neighbours.
        Assert.Equal(1, X);
        Assert.Single(Errors);
    }

    [Fact]
    public void Maker_and_user_of_a_tween_both_hear_of_its_end_once()
    {
        var log = new List<string>();
        void Maker()
        {
            log.Add("maker");
            EngineObject.Destroy(t.GameObject);
        }
        // Unlike OnComplete, OnEnd collects its handlers, but the same handler given twice is
        // called once. The script's callback must come although Maker has destroyed the target by
        // then.
        var tween = Tween.MoveLocalX(t, 1, 0.2f).OnEnd(Maker).OnEnd(() => log.Add("host")).OnComplete(() => log.Add("script")).OnEnd(Maker);
        tween.OnStep(() =>
        {
            if (X > 0.5f)
                tween.Complete(); // in its own step
        });
        Tween.Call(0.1f, () => log.Add("call")).OnComplete(() => log.Add("called"));
        for (int i = 0; i < 6; i++)
            World.Step(0.05f);
        // Sorted, since the order among the handlers is left open apart from the check below.
        Assert.Equal("call called host maker script", string.Join(' ', log.Order()));
        Assert.True(log.IndexOf("script") > log.IndexOf("maker"));
    }

    [Fact]
    public void The_only_tween_of_its_kind_completes_the_one_before_when_it_begins()
    {
        var log = new List<string>();
        // The group name ties the tweens together; the one with "y" is not affected by those with
        // "x".
        TweenHandle Move(float to, float seconds) => Tween.MoveLocalX(t, to, seconds).Ease(Ease.Linear).Only("x");
        void Again() => Move(50, 5).OnComplete(Again);
        Move(10, 5).OnComplete(() => log.Add($"first {X}"));
        var late = Move(20, 1).Delay(1).OnComplete(() => log.Add($"late {X}"));
        World.Step(0.5f);
        Assert.Equal((1f, 0), (X, log.Count)); // the second one has not begun
        World.Step(0.75f);
        Assert.Equal(["first 10"], log);
        // The second tween began at 1 s, which put the first at its end, 10. A quarter of the way
        // from 10 to 20 is 12.5.
        Assert.Equal(12.5f, X);
        Move(30, 0.5f).OnComplete(Again);
        Tween.MoveLocalY(t, 7, 5).Only("y");
        World.Step(0.1f);
        Assert.Equal(["first 10", "late 20"], log);
        // When this begins, it completes the move to 30, whose callback makes a new tween of the
        // same kind. The one that is beginning must win, without an endless chain of completions.
        Move(40, 0.5f);
        for (int i = 0; i < 60; i++)
            World.Step(0.1f);
        Assert.Equal(new Vector3(40, 7, 0), t.LocalPosition);
    }

    [Theory]
    [InlineData(0.5f)]
    [InlineData(0.3f)]
    [InlineData(0.7f)]
    public void The_calls_at_both_ends_of_a_swinging_sequence_are_made_at_each_turn(float frame)
    {
        int top = 0;
        int middle = 0;
        int bottom = 0;
        Tween
            .Sequence()
            .Call(() => bottom++)
            .Append(Tween.MoveLocalX(t, 1, 0.4f))
            .Call(() => middle++)
            .Wait(0.6f)
            .Call(() => top++)
            .Handle.Loops(6, yoyo: true);
        // One pass lasts 1 s, and six passes swing up and down three times. The top is reached at
        // 1, 3 and 5 s, the bottom at 0, 2, 4 and 6 s, and the middle is crossed in each pass. A
        // call at a turning point is made once there, whatever the frame length.
        for (float passed = 0; passed < 7; passed += frame)
            World.Step(frame);
        Assert.Equal((3, 6, 4), (top, middle, bottom));

        int turns = 0;
        var part = Tween.Sequence().Append(Tween.MoveLocalX(t, 1, 1)).Call(() => turns++).Handle.Loops(2, yoyo: true);
        Tween.Sequence().Append(part).Handle.Loops(2, yoyo: true);
        for (float passed = 0; passed < 5; passed += frame)
            World.Step(frame);
        // The part swings within a sequence that swings too, so its top is reached once forwards
        // and once backwards.
        Assert.Equal(2, turns);
    }

    [Fact]
    public void Counts_are_whole_and_exact_beyond_what_a_float_holds()
    {
        double shown = 0;
        // A float holds each whole number only up to 2^24, about 16.8 million; the end here is
        // 2^53 - 1, the limit for a double.
        var count = Tween.Floor(() => 20_000_001, to => shown = to, 9_007_199_254_740_991, 1).Owner(t);
        World.Step(0.3f);
        Assert.True(shown is > 20_000_001 and < 9_007_199_254_740_991 && shown == Math.Floor(shown));
        World.Step(0.7f);
        Assert.Equal(9_007_199_254_740_991, shown);
        Assert.False(count.IsAlive);
    }

    [Fact]
    public void Sequences_play_their_parts_in_time_forwards_backwards_and_again()
    {
        var log = new List<string>();
        // One pass takes 3 s: x goes to 10 while y goes to 4 in the first half second, then comes
        // a wait, the call at 2 s, and x returns to 0. The second pass runs all this backwards.
        var sequence = Tween
            .Sequence()
            .Append(Tween.MoveLocalX(t, 10, 1).Ease(Ease.Linear).OnComplete(() => log.Add("x")))
            .Join(Tween.MoveLocalY(t, 4, 0.5f).Ease(Ease.Linear))
            .Wait(1)
            .Call(() => log.Add("call"))
            .Append(Tween.Sequence().Append(Tween.MoveLocalX(t, 0, 1).Ease(Ease.Linear)).Handle);
        sequence.Handle.Loops(2, yoyo: true).OnComplete(() => log.Add("end"));
        var seen = new List<(float, float)>();
        for (int i = 0; i < 12; i++)
        {
            World.Step(0.5f);
            seen.Add((MathF.Round(X, 4), MathF.Round(t.LocalPosition.Y, 4)));
        }
        Assert.Equal([(5, 4), (10, 4), (10, 4), (10, 4), (5, 4), (0, 4), (5, 4), (10, 4), (10, 4), (10, 4), (5, 4), (0, 0)], seen);
        // The call is made in both directions, but the part's OnComplete just on the way forwards.
        Assert.Equal("x call call end", string.Join(' ', log));

        t.LocalPosition = default;
        log = [];
        var part = Tween.Sequence().Append(Tween.MoveLocalX(t, 4, 1).Ease(Ease.Linear)).Call(() => log.Add("part"));
        Tween.Sequence().Append(Tween.MoveLocalX(t, 2, 1).Ease(Ease.Linear)).Append(part.Handle).Handle.Loops(2);
        // The second pass begins at 2 s and starts again from x = 0, so half a second later x is
        // half way to 2.
        World.Step(2.5f);
        Assert.Equal(1, X);
        World.Step(1);
        Assert.Equal(3, X);
        World.Step(1);
        Assert.Equal(["part", "part"], log);
    }

    [Fact]
    public void Typing_counts_what_is_seen_and_closes_open_tags()
    {
        var text = GameObject.NewElement("text").AddComponent<Text>();
        // Seven characters are visible, so one appears every 0.1 s. The "<" before the 2 opens no
        // tag and counts as a character.
        Tween.Type(text, "1<2 <b>a<color=#ff0000>b</color></b>>", 0.7f);
        var seen = new List<string>();
        for (int i = 0; i < 7; i++)
        {
            World.Step(0.1f);
            seen.Add(text.Content);
        }
        Assert.Equal(
            ["1", "1<", "1<2", "1<2 ", "1<2 <b>a</b>", "1<2 <b>a<color=#ff0000>b</color></b>", "1<2 <b>a<color=#ff0000>b</color></b>>"],
            seen
        );
    }

    [Fact]
    public void Turns_take_the_shorter_way_unless_asked_for_more()
    {
        t.LocalEulerAngles = new(0, 350, 0);
        // From 350 to 10 degrees it is 20 degrees forwards, so a quarter of the time gives 355.
        Tween.RotateLocal(t, new(0, 10, 0), 1).Ease(Ease.Linear);
        World.Step(0.25f);
        Assert.Equal(355, t.LocalEulerAngles.Y, 0.01);
        World.Step(0.75f);
        // The 2000 degrees from 10 to 2010 are more than a turn and are kept in full: half of them
        // lead to 1010.
        Tween.RotateLocal(t, new(0, 2010, 0), 1).Ease(Ease.Linear);
        World.Step(0.5f);
        Assert.Equal(1010 % 360, t.LocalEulerAngles.Y, 0.01);
    }

    [Fact]
    public void Paths_run_through_their_points_at_even_speed()
    {
        var points = new Vector3[] { new(1, 0, 0), new(1, 3, 0) };
        // The way from the origin is 1 + 3 = 4 units long and takes 4 s. After 2 s, one unit of
        // the second stretch is done, and the transform faces along it, upwards.
        Tween.Path(t, points, 4, smooth: false, PathMode.TopDown2D, local: true).Ease(Ease.Linear);
        World.Step(2);
        Assert.Equal(new Vector3(1, 1, 0), t.LocalPosition);
        Assert.Equal(90, t.LocalEulerAngles.Z, 0.1);
        World.Step(2);
        Assert.Equal(new Vector3(1, 3, 0), t.LocalPosition);

        t.LocalPosition = default;
        Tween.Path(t, [new(5, 0, 0), new(10, 0, 0)], 1, smooth: true).Ease(Ease.Linear);
        World.Step(0.3f);
        Assert.Equal(3, X, 0.01);
    }

    [Fact]
    public void Curves_are_smooth_through_plain_keys_and_wrap()
    {
        var line = new Curve();
        // The keys are added out of order, and the curve has to sort them.
        foreach (float x in new[] { 2f, 0, 1, 3 })
            line.Add(x, x * 2);
        // Outside the keys the nearest end counts: 9 gives the last value, 6, and -1 the first, 0.
        Assert.Equal((1.5f, 5f, 6f, 0f), (line.Evaluate(0.75f), line.Evaluate(2.5f), line.Evaluate(9), line.Evaluate(-1)));
        line.After = CurveWrap.Loop;
        // The keys span 3, so 4 wraps to 1.
        Assert.Equal(2, line.Evaluate(4), 0.0001);
        var ease = Curve.EaseInOut(0, 0, 5, 1);
        // With u = 1/5, 3u² - 2u³ is 0.12 - 0.016 = 0.104.
        Assert.Equal((0.5f, 0.104f), (ease.Evaluate(2.5f), MathF.Round(ease.Evaluate(1), 4)));
    }
}
