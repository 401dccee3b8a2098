/*
 * Runs 500 seeded worlds in which probes are made, copied, moved, hidden and destroyed, both
 * between frames and from inside their own callbacks. Act picks one random action, and callbacks
 * reach it through MayAct. Each Probe keeps flags of what it was told and checks every new
 * callback against them, while the test compares the flags with the engine's state after each
 * frame. The list of probes, the dice, the depth and the count of tasks are static and must be set
 * anew for each seed.
 */
namespace Engine.Tests;

/// <summary>Callbacks create, move, copy, hide and destroy at random. Whatever they do, each component sees a proper life.</summary>
public class RandomLifeTests : WorldTest
{
    static readonly List<Probe> all = [];
    static Random dice = new();
    static int depth;
    static int tasks;

    public RandomLifeTests() => Log.Filter = LogFilter.ErrorsOnly; // much of what happens here deserves a warning

    public override void Dispose()
    {
        base.Dispose();
        // The filter is static and would otherwise stay in force for the tests that run next.
        Log.Filter = LogFilter.Everything;
    }

    [Fact]
    public void Each_component_sees_a_proper_life()
    {
        for (int seed = 0; seed < 500; seed++)
        {
            World.Reset();
            all.Clear();
            dice = new Random(seed);
            depth = 0;
            tasks = 0;
            for (int frame = 0; frame < 12; frame++)
            {
                for (int i = 0; i < 4; i++)
                    Act();
                World.Step(0.02f);
                // A destroyed probe compares equal to null, though its fields can still be read. A
                // living one must be on exactly when it is created and active. A dead one must
                // have heard OnDestroyed if it was ever created, and must not have heard it
                // otherwise.
                foreach (var p in all)
                    if (p != null)
                        p.Expect(p.On == (p.Created && p.IsActive) && !p.Gone, "what it was told");
                    else
                        p!.Expect(p.Gone == p.Created, "its OnDestroyed");
                Assert.True(Errors.Count == 0, $"seed {seed}: {Errors.FirstOrDefault()}");
            }
            World.Reset();
            // The seed stands on both sides so that a failure shows which run to repeat. The count
            // is 0 only if each task that began has also run its finally block.
            Assert.Equal((seed, 0), (seed, tasks));
        }
    }

    /// <summary>Takes a random action now and then. The depth of nested actions is limited.</summary>
    static void MayAct()
    {
        // Acts one time in three, and at most four calls deep.
        if (depth > 3 || dice.Next(3) > 0)
            return;
        depth++;
        Act();
        depth--;
    }

    static void Act()
    {
        var living = all.FindAll(p => p != null);
        if (living.Count == 0)
        {
            all.Add(new GameObject("first").AddComponent<Probe>());
            return;
        }
        Probe one = living[dice.Next(living.Count)];
        Probe other = living[dice.Next(living.Count)];
        bool coin = dice.Next(2) == 0;
        bool room = living.Count < 40;
        // There is no default, so a case whose condition fails does nothing: with 40 living probes
        // none are added, and destruction happens on half of its throws.
        switch (dice.Next(12))
        {
            case 0 or 1 when room:
                var made = new GameObject("o" + all.Count);
                if (coin)
                    made.Transform.SetParent(one.Transform, false);
                // Callbacks may run inside AddComponent, before the new probe is in the list, so
                // actions nested there cannot pick it.
                all.Add(made.AddComponent<Probe>());
                break;
            case 2 when room:
                // A copy brings the probes of its whole subtree. One that took over Created as
                // true would fail at its first OnCreated.
                all.AddRange(GameObject.Instantiate(one.GameObject, coin ? other.Transform : null).GetComponentsInChildren<Probe>(true));
                break;
            case 3:
                one.GameObject.SetActive(coin);
                break;
            case 4:
                one.Enabled = coin;
                break;
            case 5 or 6:
                // The new parent may be the object itself or one below it. That must not log an
                // error, since the test allows none.
                one.Transform.SetParent(coin ? other.Transform : null, false);
                break;
            case 7 when coin:
                EngineObject.Destroy(dice.Next(2) == 0 ? one : one.GameObject);
                break;
            case 8 when coin:
                EngineObject.DestroyImmediate(dice.Next(2) == 0 ? one : one.GameObject);
                break;
            case 9:
                one.StartTask(one.Steps(coin), coin ? TaskLife.UntilDestroyed : TaskLife.WhileActive);
                break;
            case 10:
                one.Invoke("Later", dice.Next(3) * 0.02f);
                break;
            case 11:
                Tween
                    .MoveLocalX(one.Transform, 5, 0.05f)
                    .OnStep(MayAct)
                    .OnComplete(() => one.Expect(one.GameObject != null, "a tween's end"));
                break;
        }
    }

    public sealed class Probe : Component
    {
        public bool Created;
        public bool On;
        public bool Started;
        public bool Gone;

        public void Expect(bool good, string what) =>
            Assert.True(good, $"{what}: {Name} created {Created}, on {On}, started {Started}, gone {Gone}");

        void Told(bool inTime, ref bool state, bool value)
        {
            // a failed assertion in a callback arrives as an error of the log
            Expect(inTime && !Gone && state != value, "told");
            // The flag must change before MayAct, because a nested action can bring the opposite
            // callback at once. If OnEnabled hides its own object, OnDisabled needs to find On
            // already true.
            state = value;
            MayAct();
        }

        protected override void OnCreated() => Told(true, ref Created, true);

        protected override void OnEnabled() => Told(Created, ref On, true);

        protected override void OnDisabled() => Told(true, ref On, false);

        protected override void OnStart() => Told(On, ref Started, true);

        /// <summary>
        /// Demands that OnDisabled came first for a component that was on.
        /// </summary>
        protected override void OnDestroyed() => Told(Created && !On, ref Gone, true);

        protected override void OnUpdate()
        {
            Expect(Started && On && IsActive, "update");
            MayAct();
        }

        [Callable]
        void Later() => Expect(this != null, "a delayed call");

        public IEnumerator Steps(bool lasting)
        {
            tasks++;
            try
            {
                for (int i = 0; i < 5; i++)
                {
                    Expect(this != null && (lasting || GameObject.ActiveInHierarchy), "a task's step");
                    MayAct();
                    yield return dice.Next(3) switch
                    {
                        0 => Wait.Seconds(0.03f),
                        1 => Wait.EndOfFrame,
                        _ => null,
                    };
                }
            }
            finally
            {
                // An iterator dropped halfway gets here only when it is disposed, so the count
                // shows whether the engine disposes the tasks it stops.
                tasks--;
            }
        }
    }
}
