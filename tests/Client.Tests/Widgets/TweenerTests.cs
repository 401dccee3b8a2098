/*
 * Checks the tweeners: their timing, easing curves, end notices and the reuse of components by
 * Begin. Tests that need time to pass step the world, while the easing test calls Sample directly
 * and needs no frames. A tweener with a duration of zero finishes inside the call that starts it,
 * which the last two tests rely on to read results at once.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class TweenerTests : GameTest
{
    readonly GameObject go;

    public TweenerTests() => go = new("tweened");

    [Fact]
    public void A_pass_waits_runs_on_real_time_and_tells_once()
    {
        // With game time stopped, the tween can move on real time alone.
        Time.Scale = 0;
        int told = 0;
        var tween = MTweenScale.Begin(go, 1, new(3));
        tween.delay = 2;
        // The notice adds its argument, so a second call would make told 10 instead of 5.
        tween.SetFinished(by => told += (int)by!, 5);
        Pass(2);
        Assert.Equal(1, go.Transform.LocalScale.X);
        Pass(0.6f);
        // A linear pass stands at 1 + 2 * 0.6 = 2.2 here; the range leaves room for how the frames
        // fall.
        Assert.InRange(go.Transform.LocalScale.X, 2, 2.4f);
        Pass(1);
        Assert.Equal((3f, false, 5), (go.Transform.LocalScale.X, tween.Enabled, told));
    }

    [Fact]
    public void Ping_pong_turns_round_at_both_ends()
    {
        var tween = MTweener.Begin<MTweenScale>(go, 1);
        tween.style = MTweener.Style.PingPong;
        tween.to = new Vector3(2);
        // An empty step starts the tween before its factor is set by hand.
        World.Step(0);
        tween.tweenFactor = 0.9f;
        // 0.9 + 0.35 = 1.25 overshoots the end by 0.25, which is folded back to 0.75, and the
        // direction turns negative.
        World.Step(0.35f);
        Assert.Equal((0.75f, -1f), (tween.tweenFactor, tween.amountPerDelta));
        // 0.75 - 0.85 = -0.1 passes the start and is folded to 0.1, with the direction positive
        // again. Rounding removes float error.
        World.Step(0.85f);
        Assert.Equal((0.1f, 1f), (MathF.Round(tween.tweenFactor, 4), tween.amountPerDelta));
    }

    [Fact]
    public void Every_way_of_easing_leads_from_start_to_end_without_a_jump()
    {
        // Scaling from 0 to 1 makes LocalScale.X equal to the eased factor itself.
        var tween = go.AddComponent<MTweenScale>();
        (tween.from, tween.to) = (Vector3.Zero, Vector3.One);
        foreach (var method in Enum.GetValues<MTweener.Method>())
        foreach (bool steeper in (bool[])[false, true])
        {
            tween.method = method;
            tween.steeperCurves = steeper;
            float last = At(0);
            Assert.Equal(0, last, 0.001f);
            for (int i = 1; i <= 1000; i++)
            {
                float now = At(i / 1000f);
                // Steps of 0.001 that may move less than 0.01 allow a slope of up to 10, which
                // leaves room for steep curves but not for a break between two pieces of one.
                Assert.True(Math.Abs(now - last) < 0.01f, $"{method} jumps from {last} to {now} at {i / 1000f}");
                last = now;
            }
            Assert.Equal(1, last, 0.001f);
        }

        float At(float factor)
        {
            tween.Sample(factor, false);
            return go.Transform.LocalScale.X;
        }
    }

    /// <summary>
    /// The inner tween ends while the outer notice is still running and is not heard. The outer
    /// notice then throws, and "next" proves that the block on nested notices is lifted despite the
    /// exception.
    /// </summary>
    [Fact]
    public void Ends_that_fall_into_another_ones_notice_tell_nobody_and_a_failure_blocks_none()
    {
        var heard = new List<string>();
        Timeless(
            "outer",
            () =>
            {
                Timeless("inner", () => { });
                throw new InvalidOperationException();
            }
        );
        Timeless("next", () => { });
        Assert.Equal(["outer", "next"], heard);

        void Timeless(string name, Action then)
        {
            var tween = new GameObject(name).AddComponent<MTweenScale>();
            tween.duration = 0;
            tween.SetFinished(
                _ =>
                {
                    heard.Add(name);
                    then();
                },
                null
            );
            // The notice runs inside Play, so its exception can come out here and must not end the
            // test.
            try
            {
                tween.Play();
            }
            catch (InvalidOperationException) { }
        }
    }

    [Fact]
    public void Begin_takes_ungrouped_tweeners_again_and_ends_at_once_without_a_duration()
    {
        // A tweener with a group of its own must be left alone, so Begin has to add another one.
        var grouped = go.AddComponent<MTweenPosition>();
        grouped.tweenGroup = 3;
        var first = MTweenPosition.Begin(go, 1, new(5, 0, 0), MTweenPosition.Space.World);
        Assert.NotSame(grouped, first);
        // The second Begin finds the ungrouped tweener again and, with no duration, puts the
        // object at its target and disables the tweener before returning.
        Assert.Same(first, MTweenPosition.Begin(go, 0, new(7, 8, 9), MTweenPosition.Space.World));
        Assert.Equal((new Vector3(7, 8, 9), false), (go.Transform.Position, first.Enabled));

        var element = GameObject.NewElement("element");
        element.AddComponent<Image>();
        var child = GameObject.NewElement("child", element.Transform).AddComponent<Image>();
        MTweenWidth.Begin(element.Rect!, 0, 321);
        MTweenHeight.Begin(element.Rect!, 0, 123);
        MTweenAlpha.Begin(element, 0, 0.25f);
        Assert.Equal(new Vector2(321, 123), element.Rect!.Size);
        // The alpha reaches the image of the child, while the element's own image keeps 1.
        Assert.Equal((1f, 0.25f), (element.GetComponent<Image>()!.Color.A, child.Color.A));
    }
}
