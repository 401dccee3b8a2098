/*
 * Drives an Animator and a ClipPlayer by hand with World.Step and checks what they call and what
 * they move. The constructor builds a model whose hand hangs below a spine and gives it the
 * controller from Fighter. Listener and Teller write to one static log when an event or a
 * behaviour is called. Take reads and empties that log, so a comparison sees only what was logged
 * since the last Take. Where the log can't tell, the tests look at the hand, the light or the
 * current state.
 */
namespace Engine.Tests;

public class AnimatorTests : WorldTest
{
    /// <summary>
    /// Static, because the Tellers are made from text and get no reference to the test; the
    /// constructor empties it so that nothing stays from the test before.
    /// </summary>
    static readonly List<string> log = [];
    readonly Transform joint;
    readonly Animator animator;

    public AnimatorTests()
    {
        log.Clear();
        var model = new GameObject("model");
        var spine = new GameObject("spine");
        spine.Transform.SetParent(model.Transform, false);
        joint = new GameObject("hand").Transform;
        joint.SetParent(spine.Transform, false);
        model.AddComponent<Listener>();
        animator = model.AddComponent<Animator>();
        animator.Controller = Fighter();
    }

    /// <summary>Makes a controller that walks while "walk" is set, attacks once for each "tattack", and lies down for good.</summary>
    static AnimatorController Fighter()
    {
        var attack = new AnimationClip { Name = "attack", Length = 1 };
        // The hand is a grandchild of the model, so this bare name must be found deeper down,
        // while the walk gives the full path. X is ten times the clip's time.
        attack.Tracks.Add(new("hand", TrackKind.Position, [0, 1], [new(0, 0, 0, 0), new(10, 0, 0, 0)]));
        attack.Events.Add(new(0.45f, "onAttack", 1));
        // Listener has no method of this name, and the event leaves no trace in the log.
        attack.Events.Add(new(0.5f, "noReceiver"));
        var walk = new AnimationClip
        {
            Name = "walk",
            Length = 0.5f,
            Loop = true,
        };
        // An event at 0 is called when the clip starts there and again when it wraps.
        walk.Events.Add(new(0, "step"));
        walk.Tracks.Add(
            new(
                "spine/hand",
                TrackKind.Rotation,
                [0, 0.5f],
                [new(0, 0, 0, 1), Quaternion.CreateFromAxisAngle(Vector3.UnitY, 1).AsVector4()]
            )
        );

        var layer = new AnimatorLayer { Start = "idle" };
        layer.States.Add(
            new()
            {
                Name = "idle",
                Behaviours = { "Teller.name=idle" },
                Transitions = { Way("walk", 0, "walk", ConditionKind.IsTrue) },
            }
        );
        layer.States.Add(
            new()
            {
                Name = "walk",
                Clip = walk,
                Behaviours = { "Teller.name=walk" },
                Transitions = { Way("idle", 0.2f, "walk", ConditionKind.IsFalse) },
            }
        );
        // Nothing called "Missing" adds to the log, so the Tellers of idle, walk and attack make
        // the three quits that the tests expect.
        layer.States.Add(
            new()
            {
                Name = "attack",
                Clip = attack,
                Behaviours = { "Teller.name=attack", "Missing" },
                Transitions =
                {
                    new()
                    {
                        To = "idle",
                        ExitTime = 1,
                        Duration = 0,
                    },
                },
            }
        );
        // Without a clip the hand returns to rest, and without behaviours nothing is logged, so
        // tests must ask for the current state instead.
        layer.States.Add(new() { Name = "die" });
        layer.FromAny.Add(Way("attack", 0, "tattack", ConditionKind.IsTrue));
        // Holds at 1 but not at the value the parameter starts with.
        layer.FromAny.Add(Way("die", 0, "die", ConditionKind.Greater));
        return new()
        {
            Parameters = { new("walk", ParameterKind.Bool), new("tattack", ParameterKind.Trigger), new("die", ParameterKind.Int) },
            Layers = { layer },
            Clips = { attack, walk },
        };
    }

    static AnimatorTransition Way(string to, float seconds, string parameter, ConditionKind kind) =>
        new()
        {
            To = to,
            Duration = seconds,
            Conditions = { new(parameter, kind) },
        };

    static string Take()
    {
        string all = string.Join(", ", log);
        log.Clear();
        return all;
    }

    [Fact]
    public void A_trigger_plays_a_state_once_with_its_events_and_behaviours()
    {
        World.Step(0.1f);
        Assert.Equal("enter idle", Take());
        Assert.True(animator.CurrentState().IsName("idle"));
        animator.SetTrigger("tattack");
        animator.SetInt("unknown", 3);
        World.Step(0.1f);
        Assert.Equal("enter attack, leave idle", Take());
        Assert.Equal(Animator.StringToHash("Base Layer.attack"), animator.CurrentState().FullPathHash);
        // The step that entered attack left it at time 0, so five more reach 0.5: past the event
        // at 0.45, with X at 10 * 0.5 = 5.
        for (int i = 0; i < 5; i++)
            World.Step(0.1f);
        Assert.Equal("hit 1", Take());
        Assert.Equal(5, joint.LocalPosition.X, 0.001);
        // These steps pass the exit time at 1, and idle has no clip to hold the hand away from 0.
        for (int i = 0; i < 6; i++)
            World.Step(0.1f);
        Assert.Equal("enter idle, leave attack", Take());
        Assert.Equal(0, joint.LocalPosition.X);
    }

    [Fact]
    public void Blending_enters_at_its_begin_and_leaves_at_its_end()
    {
        animator.SetBool("walk", true);
        World.Step(0.1f);
        World.Step(0.25f);
        Assert.Equal("enter idle, enter walk, leave idle, step", Take());
        float full = Angle();
        animator.SetBool("walk", false);
        // The walk goes from 0.25 to 0.75, past the end of its 0.5 s loop, hence the second
        // "step". The blend to idle begins in this same step, and walk stays the current state
        // until the blend ends.
        World.Step(0.5f);
        Assert.Equal("step, enter idle", Take());
        Assert.True(animator.InTransition() && animator.CurrentState().IsName("walk"));
        World.Step(0.1f);
        // The walk is 0.35 s into its second round, which is 0.7 of its turn. Half the weight
        // leaves about 0.35, where the full angle was 0.5.
        Assert.InRange(Angle(), 0.01f, full * 1.5f);
        World.Step(0.1f);
        Assert.Equal("leave walk", Take());
        Assert.Equal(0, Angle(), 0.01);
        float Angle() => Rotations.Angle(Quaternion.Identity, joint.LocalRotation);
    }

    /// <summary>
    /// Breaking in ends the old blend at once: the state that was fading out is left then, and the
    /// one that was fading in becomes the one to move away from. In the second row walk is not left
    /// yet, since its way to idle takes 0.2 s.
    /// </summary>
    [Theory]
    [InlineData("walk", "tattack", "leave idle, enter attack, leave walk")] // a transition from any state
    [InlineData("walk", "", "leave idle, enter idle")] // a transition from the state being entered
    [InlineData("idle", "tattack", "enter attack, leave idle")] // a state that blends into itself has been left once already
    public void A_transition_breaks_into_a_blend(string fadeTo, string trigger, string told)
    {
        World.Step(0.1f);
        animator.CrossFade(fadeTo, 0.8f, 0.1f);
        // Walk goes back to idle as soon as this is false, so it is held true until the blend is
        // under way.
        animator.SetBool("walk", fadeTo == "walk");
        World.Step(0.1f);
        Assert.True(animator.InTransition());
        // Drops the calls from the start of the blend, so that only those caused by breaking in
        // are compared.
        Take();
        animator.SetTrigger(trigger);
        animator.SetBool("walk", false);
        World.Step(0.1f);
        Assert.Equal(told, Take());
    }

    [Fact]
    public void A_broken_blend_goes_on_from_its_pose_and_a_condition_that_stays_true_does_not_begin_it_again()
    {
        var controller = Fighter();
        // FromAny[1] is the way to "die", which Fighter makes without a blend.
        controller.Layers[0].FromAny[1].Duration = 0.4f;
        animator.Controller = controller;
        World.Step(0.1f);
        animator.CrossFade("attack", 1);
        World.Step(0.5f);
        // Attack is at 0.5, where X alone would be 5, and the blend is half done.
        Assert.Equal(2.5f, joint.LocalPosition.X, 0.001);
        animator.SetInt("die", 1);
        // The first step only begins the 0.4 s blend, so the pose holds at 2.5; after that half of
        // it is left, then nothing. If "die" staying at 1 began the blend again, X would stay at
        // 2.5.
        foreach (float expected in new[] { 2.5f, 1.25f, 0 })
        {
            World.Step(0.2f);
            Assert.Equal(expected, joint.LocalPosition.X, 0.001);
        }
        Assert.True(animator.CurrentState().IsName("die"));
    }

    [Fact]
    public void Showing_the_object_again_begins_anew_and_disabling_alone_pauses()
    {
        animator.SetInt("die", 1);
        World.Step(0.1f);
        animator.Enabled = false;
        World.Step(0.1f);
        animator.Enabled = true;
        World.Step(0.1f);
        Assert.True(animator.CurrentState().IsName("die"));
        Take();
        // Hiding the object ends the three Tellers. What is set or played while it is hidden is
        // forgotten, since the next step after showing it enters idle.
        animator.GameObject.SetActive(false);
        animator.SetInt("die", 1);
        animator.Play("walk");
        Assert.Equal("quit, quit, quit", Take());
        animator.GameObject.SetActive(true);
        World.Step(0.1f);
        Assert.Equal("enter idle", Take());

        // an animator that was paused before its object was hidden begins anew too, with what it is told meanwhile
        animator.SetInt("die", 1);
        World.Step(0.1f);
        animator.Enabled = false;
        animator.GameObject.SetActive(false);
        animator.GameObject.SetActive(true);
        // The animator is still disabled but its object is shown, so this value is kept. The older
        // "die" is gone, or it would win over walk.
        animator.SetBool("walk", true);
        animator.Enabled = true;
        World.Step(0.1f);
        Assert.True(animator.CurrentState().IsName("walk"));
    }

    [Fact]
    public void Code_may_jump_fade_and_look_behaviours_up()
    {
        Assert.Equal("idle", animator.GetBehaviour<Teller>()!.name);
        animator.Play("attack", 0, 0.5f);
        World.Step(0.25f);
        Assert.Equal(7.5f, joint.LocalPosition.X, 0.001);
        // CrossFade itself calls no behaviour: the log is emptied right after it, and the calls
        // still come with the next step. From 0.1, a step of 0.1 s at speed 2 leads to 0.3. A
        // state that moves to itself is left before it is entered.
        animator.CrossFade("attack", 0, 0.1f);
        Take();
        animator.Speed = 2;
        World.Step(0.1f);
        Assert.Equal("leave attack, enter attack", Take());
        Assert.Equal(3, joint.LocalPosition.X, 0.001);
        animator.Controller = null;
        World.Step(0.1f);
        Assert.Equal(("quit, quit, quit", 0f), (Take(), joint.LocalPosition.X));
        Assert.Null(animator.GetBehaviour<Teller>());
    }

    [Fact]
    public void A_state_that_hides_its_object_or_changes_the_controller_ends_the_walk()
    {
        World.Step(0.1f);
        Take();
        var idle = animator.GetBehaviour<Teller>()!;
        // Runs in the middle of a step, while the animator is still changing states; the quits
        // therefore follow the leave call.
        idle.OnExit = () => animator.GameObject.SetActive(false);
        animator.Play("walk");
        World.Step(0.1f);
        Assert.Equal("enter walk, leave idle, quit, quit, quit", Take());

        animator.GameObject.SetActive(true);
        // The same Teller is used again, since hiding the object did not replace it.
        idle.OnExit = () =>
            animator.Controller = new AnimatorController
            {
                Layers =
                {
                    new()
                    {
                        States =
                        {
                            new() { Name = "other", Behaviours = { "Teller.name=other" } },
                        },
                    },
                },
            };
        World.Step(0.1f);
        // From 0.4 this step would pass the event at 0.45. That no hit is logged shows that the
        // old controller's step ended when it was replaced.
        animator.Play("attack", 0, 0.4f);
        World.Step(0.1f);
        Assert.Equal("enter idle, enter attack, leave idle, quit, quit, quit", Take());
        World.Step(0.1f);
        Assert.Equal("enter other", Take());
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_clip_player_plays_by_name_and_moves_authored_floats()
    {
        var light = new GameObject("light").AddComponent<Light>();
        var grow = new AnimationClip
        {
            Name = "grow",
            Length = 1,
            Tracks = { new("", TrackKind.Float, [0, 1], [default, new(4, 0, 0, 0)], "Light.intensity") },
        };
        var player = light.GameObject.AddComponent<ClipPlayer>();
        player.Clips = [grow];
        Assert.False(player.Play("shrink"));
        Assert.True(player.Play("grow"));
        World.Step(0.25f);
        Assert.Equal(1, light.Intensity);
        player.Wrap = ClipWrap.PingPong;
        // The time goes from 0.25 to 1.25, which turns back to 0.75, and 0.75 * 4 = 3.
        World.Step(1);
        Assert.Equal(3, light.Intensity, 0.001);
        player.Wrap = ClipWrap.Once;
        World.Step(1);
        Assert.Equal((4f, false), (light.Intensity, player.IsPlaying));

        light.GameObject.AddComponent<Listener>();
        grow.Events.Add(new(1, "onAttack", 2)); // on the very end
        player.Play("grow");
        World.Step(0.5f);
        World.Step(0.5f);
        Assert.EndsWith("hit 2", Take());
    }

    public class Listener : Component
    {
        /// <summary>
        /// Events find this method by its name and hand over their argument.
        /// </summary>
        [Callable]
        void onAttack(int which) => log.Add("hit " + which);

        [Callable]
        void step() => log.Add("step");
    }

    public class Teller : StateBehaviour
    {
        /// <summary>
        /// Filled from the text in Behaviours, such as "Teller.name=idle".
        /// </summary>
        [Authored]
        public string name = "";
        /// <summary>
        /// Called inside the animator's step, after the leave call is logged, so that a test can
        /// change the animator midway.
        /// </summary>
        public Action? OnExit;

        public override void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer) => log.Add("enter " + name);

        public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer)
        {
            log.Add("leave " + name);
            OnExit?.Invoke();
        }

        public override void OnMachineExit(Animator animator) => log.Add("quit");
    }
}
