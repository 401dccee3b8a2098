/*
 * Checks which sprite a frame animation shows and which events it sends, for clips given by frame
 * range, by sprite names, by text or by a shared asset. The constructor builds a unit whose child
 * "main" has the renderer and the animation, and events are heard by a ClipReceiver on the unit
 * above it. Tests set the sprites and events, start a clip, and move time on with World.Step or
 * Pass. They then compare the sprite's name and the receiver's count with the expected frames.
 */
using Client.Tests.Script;
using Engine;
using Xunit;

namespace Client.Tests.City;

public class FrameAnimationTests : ScriptTest
{
    const float Frame = 1 / 30f;

    readonly GameObject unit;
    readonly SpriteRenderer renderer;
    readonly F2Animation animation;

    public FrameAnimationTests()
    {
        unit = new GameObject("unit");
        renderer = new GameObject("main").AddComponent<SpriteRenderer>();
        renderer.Transform.SetParent(unit.Transform, false);
        animation = renderer.GameObject.AddComponent<F2Animation>();
        // Names equal indices here, so the name of the shown sprite tells the frame number
        // directly.
        animation.sprites = SpritesNamed([.. Enumerable.Range(0, 10).Select(i => $"{i}")]);
    }

    [Theory]
    [InlineData(true, false, false, "2 3 4 5 6")]
    [InlineData(false, false, false, "6 5 4 3 2")]
    [InlineData(true, true, false, "2 3 4 5 6 2 3 4 5 6 2 3")]
    [InlineData(false, true, false, "6 5 4 3 2 6 5 4 3 2 6 5")]
    [InlineData(true, true, true, "2 3 4 5 6 5 4 3 2 3 4 5")]
    public void Each_event_fires_once_each_time_its_frame_comes_up(bool forward, bool loop, bool yoyo, string expected)
    {
        string[] frames = expected.Split(' ');
        for (int eventFrame = 0; eventFrame < 10; eventFrame++)
        {
            var receiver = ReceiverOf(eventFrame);
            // Cleared so that the picture left by the previous round can't pass for a frame of
            // this one.
            renderer.Sprite = null;
            if (forward)
                animation.PlayForward(2, 6, loop, yoyo, 12);
            else
                animation.PlayReverse(6, 2, loop, yoyo, 12);

            var shown = new List<string>();
            while (animation.isPlaying && shown.Count < 12)
            {
                // A step of 1/30 s at 12 frames a second is 0.4 of a clip frame, so no frame is
                // skipped and each picture lasts two or three steps. Only changes of the name are
                // noted, and the limit of 12 ends the looping cases. With yoyo the frame at a turn
                // comes up once: 5 6 5, not 5 6 6 5.
                World.Step(Frame);
                if (renderer.Sprite!.Name != shown.LastOrDefault())
                    shown.Add(renderer.Sprite.Name);
            }

            Assert.Equal(frames, shown);
            Assert.Equal(frames.Count(frame => frame == $"{eventFrame}"), receiver.Hits);
        }
    }

    /// <summary>The steps are counted in frames of the clip.</summary>
    [Theory]
    [InlineData(2, true, "1.5 3", "2 3 4 5 6")]
    [InlineData(2, true, "2.5", "2 3 4")]
    [InlineData(0, true, "0.5 1", "0 1")]
    [InlineData(0, true, "0.5 2", "0 1 2")]
    [InlineData(5, true, "2.5 2 1.5", "5 5 6 6 7 8")]
    [InlineData(5, false, "1.5 9", "5 6 7 8")]
    [InlineData(5, false, "9", "5 6 7 8")]
    public void A_long_step_fires_what_it_skips_once(int start, bool loop, string steps, string expected)
    {
        var fired = new List<int>();
        for (int eventFrame = 0; eventFrame < 10; eventFrame++)
        {
            var receiver = ReceiverOf(eventFrame);
            // At 100 frames a second, a step of n hundredths covers n frames. From frame 2, the
            // steps 1.5 and 3 show frame 3 and then 6, and the events of 4 and 5 must still fire.
            animation.PlayForward(start, 8, loop, forceFrameRate: 100);
            foreach (string step in steps.Split(' '))
                World.Step(float.Parse(step) / 100);
            fired.AddRange(Enumerable.Repeat(eventFrame, receiver.Hits));
        }
        // The list is gathered by event frame, not by time: "5 5 6 6 7 8" means that 5 and 6 fired
        // twice.
        Assert.Equal(expected, string.Join(' ', fired));
    }

    /// <summary>
    /// Plays clips of any length one after another, and after each step compares picture and events with the frames that must have come up.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Whatever_plays_after_what_each_clip_shows_and_reports_its_frames_from_the_first_one_on(int seed)
    {
        const int Rate = 10;
        // A fixed seed makes a failing sequence of clips repeatable.
        var random = new Random(seed);
        var receiver = unit.AddComponent<ClipReceiver>();
        for (int play = 0; play < 300; play++)
        {
            int start = random.Next(10);
            // The upper bound is exclusive, so the last frame, start + length - 1, is at most 9.
            int length = random.Next(1, 11 - start);
            bool isReversed = start > 0 && random.Next(3) == 0; // a reversed range from 0 means the last sprite
            bool loops = random.Next(2) == 0;
            int eventFrame = random.Next(10);
            animation.eventDic = new() { [eventFrame] = nameof(ClipReceiver.Hit) };
            int[] frames = [.. Enumerable.Range(start, length)];
            if (isReversed)
            {
                Array.Reverse(frames);
                animation.PlayReverse(frames[0], frames[^1], loops, false, Rate);
            }
            else
                animation.PlayForward(frames[0], frames[^1], loops, false, Rate);
            Assert.Equal($"{frames[0]}", renderer.Sprite!.Name);

            // Read after the clip has started, and the first frame's event is still expected in
            // the count: it comes with the first step, not inside the call that plays the clip.
            int before = receiver.Hits;
            int steps = random.Next(1, 25);
            for (int step = 1; step <= steps; step++)
            {
                World.Step(0.5f / Rate + (step == 1 ? 0.01f : 0)); // two steps a frame, a little after its start
                // The extra 0.01 s keeps the time clear of frame borders, so rounding can't decide
                // the result. For frames 4 5 6 at step 8, four frames have passed: a loop shows 5
                // and has reported 4 5 6 4 5, while a single run rests on 6 after three.
                int passed = step / 2;
                // A looping clip of one frame does not start over, so its event fires once.
                bool goesOn = loops && length > 1;
                int shown = goesOn ? passed % length : Math.Min(passed, length - 1);
                int seen = goesOn ? passed + 1 : shown + 1;
                Assert.Equal($"{frames[shown]}", renderer.Sprite!.Name);
                Assert.Equal(Enumerable.Range(0, seen).Count(i => frames[i % length] == eventFrame), receiver.Hits - before);
            }
        }
    }

    [Theory]
    [InlineData(5, 9, "5 6 7 8 9")]
    [InlineData(0, 3, "0 1 2 3")]
    [InlineData(8, 9, "8 9")]
    [InlineData(2, 2, "2")]
    public void A_range_and_a_time_that_a_script_sets_by_hand_have_their_events_too(int start, int end, string expected)
    {
        var fired = new List<int>();
        for (int eventFrame = 0; eventFrame < 10; eventFrame++)
        {
            var receiver = ReceiverOf(eventFrame);
            animation.PlayForward(4, 6, forceFrameRate: 10);
            Pass(1, Frame);
            int before = receiver.Hits;
            (animation.StartFrame, animation.EndFrame, animation.startTime, animation.isPlaying) = (start, end, 0, true);
            // The range was set without a Play call, after the clip 4 to 6 had run out. Check has
            // to take up the new range, including the event of its first frame, and hits from the
            // earlier clip are left out through before.
            animation.Check();
            Pass(1, Frame);
            fired.AddRange(Enumerable.Repeat(eventFrame, receiver.Hits - before));
        }
        Assert.Equal((expected, $"{end}"), (string.Join(' ', fired), renderer.Sprite!.Name));
    }

    [Fact]
    public void Only_marked_methods_get_events_and_a_receiver_may_fail_or_take_over()
    {
        var receiver = ReceiverOf(4);
        animation.eventDic[2] = nameof(ClipReceiver.Unmarked);
        animation.eventDic[3] = nameof(ClipReceiver.Fail);
        // StopAt is called from inside an event. The clip must not go on to 5 and 6 afterwards, so
        // the picture stays at 9. The failure at frame 3 must not keep the event of frame 4 from
        // arriving.
        receiver.OnHit = () => animation.StopAt(9);
        ExpectError("receiver failed");

        animation.PlayForward(1, 6, forceFrameRate: 10);
        Pass(1, Frame);

        Assert.Equal((1, "9"), (receiver.Hits, renderer.Sprite!.Name));
    }

    [Fact]
    public void A_clip_without_a_forced_mirror_has_that_of_its_frames_at_once()
    {
        animation.Init();
        // "3,x,y" mirrors only the last frame both ways, and "missing" names no sprite. A forced 2
        // mirrors from the start, a forced 1 keeps x unmirrored even on frame 3, and without
        // either the frame decides.
        animation.MakeMyAnimation("attack3", "1;2;missing;3,x,y");

        animation.PlayByAniName("attack3", forceFlipX: 2);
        Assert.True(renderer.FlipX);
        animation.PlayByAniName("attack3");
        Assert.False(renderer.FlipX);
        Pass(1, Frame);
        Assert.Equal(("3", true, true), (renderer.Sprite!.Name, renderer.FlipX, renderer.FlipY));
        animation.PlayByAniName("attack3", forceFlipX: 1);
        Pass(1, Frame);
        Assert.False(renderer.FlipX);
    }

    [Fact]
    public void Scripts_play_clips_that_come_from_the_names_of_sprites()
    {
        animation.sprites = SpritesNamed(
            "idle_0001",
            "idle_0002",
            "odd",
            "attack_00001",
            "attack_00002",
            "attack_10001",
            "bow_attack20001"
        );
        Do("ani = GameObject.Find('main'):GetComponent('F2Animation')");

        // Unknown names and negative indices are refused, but 99 is past the end and gets the last
        // clip, index 3.
        Assert.Equal(
            "false false true",
            Do("return ani:PlayByAniName('walk'), ani:PlayByIndex(-1), ani:PlayByIndex(99, true, false, 0, 0, 0)")
        );
        Assert.Equal("3 attack false", Do("return ani.autoPlayIndex, ani.playingName, ani.isPlaying"));
        Assert.Equal("bow_attack20001", renderer.Sprite!.Name);
        // The last four digits number the frame and a digit before them becomes part of the clip's
        // name, unless it is 0. The second number is the distance from first to last sprite, not a
        // count: two idle sprites give 1. "odd" makes no clip.
        Assert.Equal(
            ["idle 0 1", "attack 3 1", "attack1 5 0", "attack2 6 0"],
            animation.GetNameAndLengthDic().Select(clip => $"{clip.Key} {clip.Value.start} {clip.Value.length}")
        );
    }

    [Fact]
    public void A_clip_asset_brings_its_events_and_is_not_changed_by_those_who_share_it()
    {
        var receiver = unit.AddComponent<ClipReceiver>();
        var asset = animation.anisScrObj = new F2AniInfoScriptable
        {
            aniNameList = ["attack1", "attack2"],
            aniInfoList = [Clip(0), Clip(5)],
            realSprList = [.. animation.sprites.Select(sprite => new F2SpriteInfo { sprite = sprite })],
        };
        // Chooses the second clip, which starts without a Play call: 5 plus length 4 ends at
        // sprite 9, and its event is at sprite 7, counted from the start of the whole list.
        animation.autoPlayIndex = 1;

        Pass(1, Frame);
        // Adds a clip to this animation only; the asset must still have two names and ten sprites.
        animation.MakeMyAnimation("more", "1;2");

        Assert.Equal((1, "9"), (receiver.Hits, renderer.Sprite!.Name));
        Assert.Equal((2, 10), (asset.aniNameList.Count, asset.realSprList.Count));

        static F2AniInfo Clip(int start) =>
            new()
            {
                start = start,
                length = 4,
                eventFrame = start + 2,
                eventName = nameof(ClipReceiver.Hit),
            };
    }

    /// <summary>Replaces the receiver with a new one, as a pooled model gets it, and gives the clip one event at this frame.</summary>
    ClipReceiver ReceiverOf(int eventFrame)
    {
        // The old receiver goes first, so hits are counted by the new one alone, from 0.
        EngineObject.DestroyImmediate(unit.GetComponent<ClipReceiver>());
        animation.eventDic = new() { [eventFrame] = nameof(ClipReceiver.Hit) };
        return unit.AddComponent<ClipReceiver>();
    }

    static Sprite[] SpritesNamed(params string[] names) =>
        Array.ConvertAll(names, name => new Sprite(Texture2D.White, new(0, 0, 1, 1), default) { Name = name });

    public sealed class ClipReceiver : Component
    {
        public int Hits { get; private set; }
        public Action? OnHit { get; set; }

        [Callable]
        public void Hit()
        {
            Hits++;
            OnHit?.Invoke();
        }

        [Callable]
        public void Fail() => throw new InvalidOperationException("receiver failed");

        /// <summary>
        /// Adds 100 so that a wrong call would show up in the count.
        /// </summary>
        public void Unmarked() => Hits += 100;
    }
}
