/*
 * Plays whole battles from a seed and compares every hero with its model. The test musters both
 * sides, then gives orders and lets frames pass in turn. CheckFrame judges each frame against the
 * one before, which is kept in `lastFrame`. At the end all holds are lifted, the field comes to
 * rest, and CheckEnd compares each hero with where its model says it should be. Lua helpers from
 * the constructor count blows, returns and end calls for these last checks. After the battle is
 * quit, no copies, effects, bars or timers may be left.
 */
using System.Numerics;
using Engine;
using kq;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>
/// Random battles: heroes and troops get any order that scripts and servers have, at any time. After each frame and after the battle, what
/// is seen is compared with the <see cref="HeroModel"/> of each. BATTLES=500 plays more of them, and BATTLES=279-279 that one.
/// </summary>
public sealed partial class RandomBattleTests : HeroActionTest
{
    /// <summary>
    /// Counts rounds. Each gives one to three orders, so a battle has between 80 and 240.
    /// </summary>
    const int OrdersInBattle = 80;
    const float Frame = 0.05f;

    /// <summary>How long a blow may go on before its hero falls.</summary>
    const float BlowSeconds = 1.5f;

    /// <summary>
    /// Skill 3 shoots the dart, whose effect row has a lifetime of 0. The test asks at the end that
    /// no dart is left.
    /// </summary>
    const string Tables =
        "drop table SoldierbaseConfig; drop table SoldierlvlConfig;"
        + FormationTests.Troops
        + """
            alter table SkillShowConfig add fly text; insert into SkillShowConfig(id, fly) values (3, 'dart');
            insert into SkillConfig(id) values (3); insert into EffectConfig(id, lifetime, bind) values ('dart', 0, 'H_weapon_R');
            """;

    readonly List<string> told = [];
    readonly List<HeroModel> heroes = [];
    /// <summary>
    /// Holds no entry for a hero without a visible body, so its next visible frame is compared with
    /// itself.
    /// </summary>
    readonly Dictionary<uint, Seen> lastFrame = [];

    /// <summary>
    /// CheckEnd reads the tables that these helpers fill: `away` is set by a strike and cleared on
    /// the way back, `struck` counts the hits of each blow by its number, and `ends` the calls of
    /// end functions for each hero.
    /// </summary>
    public RandomBattleTests()
        : base(Tables, AddBundles) =>
        Do(
            FormationTests.Helpers
                + """
                ends, away, outs = {}, {}, 0
                function fighter(id, fields)
                  local made = unit(id, fields)
                  made.backToPos = function() away[id] = nil end
                  return made
                end
                function strike(id, skill, action)
                  away[id] = true
                  FightUtil.GetRole(id):ReleaseSkill(0, skill, Vector3.New(0, 0, 0), 0, 1, action)
                end
                struck = {}
                LuaMessenger.AddListener("to.skill.data", function(action) struck[action] = (struck[action] or 0) + 1 end)
                function move(id, kind, x, y, seconds, turns)
                  FightUtil.MoveRoleHasCallBack(id, kind, x, y, seconds, turns, 0, function() ends[id] = (ends[id] or 0) + 1 end)
                end
                """
        );

    public static TheoryData<int> Battles => Seeds.Wanted("BATTLES", 8);

    [Theory, MemberData(nameof(Battles))]
    public void Whatever_is_ordered_every_hero_ends_where_the_last_order_says(int seed)
    {
        random = new Random(seed);
        Begin();
        for (int i = 0; i < OrdersInBattle; i++)
        {
            // Orders of one round come without a frame between them, so later ones meet heroes
            // that have not yet begun the earlier ones.
            for (int together = random.Next(3); together >= 0; together--)
                GiveOrder();
            // One wait in four gives most moves time to end. The others are shorter than 0.4
            // seconds, so that orders cut into each other.
            PassAndWatch(random.Next(4) == 0 ? 1.5f : random.NextSingle() * 0.4f);
        }
        LetAllGoOn();
        // From x = -8 to x = 15.4 at speed 2, for example, a walk-out takes 23.4 / 2 = 11.7
        // seconds, and both waits together give 12.
        PassAndWatch(7); // with the five seconds below enough for the longest way out
        FinishLoads(); // on a busy machine the last missiles may still be loading
        PassAndWatch(5);
        // The last walk-out has no successor that would count it, so this is done before the
        // numbers are compared.
        CountWalkOut();
        heroes.ForEach(CheckEnd);
        CheckTroops();
        Assert.Empty(Live("dart"));
        Assert.Equal(walkOuts, TimesHeard("battle.move.users.end"));

        QuitBattle();
        FinishLoads();
        Pass(0.1f);
        Assert.Empty(CopiesInUse());
        Assert.Equal((0, 0, 0), (effects.Count, BloodRoot.ChildCount, TimerManager.Count));
    }

    static void AddBundles(BundleFolder res, BundleFolder ui)
    {
        AddModel(res, "effect/dart", "");
        FormationTests.AddBundles(res, ui);
    }

    void Begin()
    {
        Warm("role/w_yang_skin", "role/knight", "role/archer", "effect/dart");
        Muster("fighter(0x101), fighter(0x102), fighter(0x201), fighter(0x202, { hero = { id = 2 } }), troop(0x103, 3), troop(0x203, 2)");
        foreach (uint id in (uint[])[Own, Own2, Enemy, Enemy2])
            heroes.Add(new HeroModel(id, Hero(id).Position));
        // Events from the muster must not count among those of the battle.
        Heard.Clear();
    }

    void PassAndWatch(float seconds)
    {
        // What an order itself moves at once is no movement within a frame. The still frames start
        // again because an order may bring a new pose.
        foreach (var hero in heroes.Where(hero => lastFrame.ContainsKey(hero.Id)))
            lastFrame[hero.Id] = lastFrame[hero.Id] with { Position = Hero(hero.Id).Position, StillFrames = 0 }; // as the orders left it
        // Passes whole frames until the time is reached: 0.12 seconds take three frames, and 0
        // takes none.
        for (float passed = 0; passed < seconds; passed += Frame)
        {
            Pass(Frame);
            heroes.ForEach(CheckFrame);
        }
    }

    // checks

    void CheckFrame(HeroModel hero)
    {
        var role = Hero(hero.Id);
        // A hidden hero is not checked. Its entry goes, so that its place before and after the gap
        // are not compared.
        if (role.GetBody() is not { GameObject.ActiveSelf: true } body)
        {
            lastFrame.Remove(hero.Id);
            return;
        }
        var animator = body.GameObject.GetComponent<Animator>()!;
        var before = lastFrame.GetValueOrDefault(hero.Id, new Seen(role.Position));
        // A throw is stopped by a pause alone, while other movement stops for any hold.
        bool isHeld = hero.By == Carried.Throw ? isPaused : IsHeldBy(Held.All, hero);
        // The cinematic hold stops the hero in its place but not its animator, so it is left out
        // here.
        bool isStill = IsHeldBy(Held.All & ~Held.Cinematic, hero) || (hero.IsOffField && !hero.Lies) || hero.IsInIce || hero.IsStopped;
        bool hasMoved = !Ground.SamePoint(before.Position, role.Position);
        // Movement in the idle pose is a glide, unless a throw carries the hero or it is dead.
        bool glides = hasMoved && !isStill && !hero.IsDead && hero.By != Carried.Throw && Plays(hero.Id, "fightidle");
        // Each count falls back to 0 as soon as its condition fails, except that the frames since
        // an order are also reset by PassAndWatch.
        var now = new Seen(role.Position)
        {
            StillFrames = isStill ? before.StillFrames + 1 : 0,
            Pose = animator.CurrentState(),
            Glides = glides ? before.Glides + 1 : 0,
            SecondsDead = hero.Lies && !isPaused ? before.SecondsDead + Frame : 0,
        };
        lastFrame[hero.Id] = now;

        Check(!hasMoved || !isHeld || hero.IsOffField, hero, $"moved while it was held, from {before.Position}");
        Check(role.Position.Y < 0.001f || hero.By == Carried.Throw || hero.IsOffField, hero, "hangs in the air");
        // Four frames in a row, or 0.2 seconds, are allowed while the pose changes.
        Check(now.Glides < 5, hero, "glides");
        // From the fifth still frame on, the pose must be that of the frame before.
        Check(now.StillFrames < 5 || before.Pose == now.Pose, hero, "stirred");
        Check(animator.Speed == (isStill ? 0 : 1), hero, isStill ? "does not stand still" : "is not animated");
        Check(now.SecondsDead < BlowSeconds || Plays(hero.Id, "die"), hero, "does not lie");
    }

    void CheckEnd(HeroModel hero)
    {
        var role = Hero(hero.Id);
        // Cleared first, so that the model does not take the hero for one that still hangs when it
        // settles its last way.
        hero.Hangs = false;
        hero.Go(hero.Goal, Carried.Nothing, role.Position); // whatever was under way has arrived
        Check(role.isDead == hero.IsDead, hero, "is dead or alive");
        Check(hero.IsLeaving || Do($"return tostring(away[{hero.Name}])") == "nil", hero, "has not returned from its blow");
        // Exactly one hit: a blow that is lost or that strikes twice fails.
        Check(hero.Blow == 0 || Do($"return struck[{hero.Blow}]") == "1", hero, $"has not struck once with blow {hero.Blow}");
        string ends = Do($"return ends[{hero.Name}] or 0");
        Check(ends == $"{hero.Ends}", hero, $"had {ends} of {hero.Ends} calls");
        // Read as (body is null) == IsLeaving: a hero has no body if, and only if, it is leaving.
        Check(role.GetBody() == null == hero.IsLeaving, hero, "has a body or has none");
        if (role.GetBody() is not { } body)
            return;
        bool isShown = !hero.IsHidden;
        Check(body.GameObject.ActiveSelf == isShown, hero, "is shown or hidden");
        Check(role.ctrl!.bloodTransform!.GameObject.ActiveSelf == (isShown && hero.HasBar && !hero.IsDead), hero, "has a bar or has none");
        // Off the field, neither place nor pose is foreseen.
        if (hero.IsOffField)
            return;
        Check(Vector3.Distance(role.Position, hero.Goal) < 0.001f, hero, $"should stand at {hero.Goal}");
        Check(!isShown || Plays(hero.Id, hero.Lies ? "die" : "fightidle"), hero, hero.Lies ? "does not lie" : "does not stand");
    }

    void Check(bool isRight, HeroModel hero, string what)
    {
        if (isRight)
            return;
        // Keeps the orders that name this hero and those that name no hero, such as pauses and
        // troop orders, whose ids are decimal.
        var orders = told.Where(order => !order.Contains("0x") || order.Contains(hero.Name)).TakeLast(80);
        Assert.Fail($"hero {hero.Id:x} at {Hero(hero.Id).Position} ({hero.By}): {what}\n{string.Join('\n', orders)}");
    }

    /// <summary>What a hero showed in the last frame.</summary>
    readonly record struct Seen(Vector3 Position)
    {
        /// <summary>For how many frames the animator had to stand since the last order. It takes the ways that are open in the first ones.</summary>
        public int StillFrames { get; init; }
        public AnimatorStateInfo Pose { get; init; }

        /// <summary>The number of frames for which the hero has moved in its idle pose.</summary>
        public int Glides { get; init; }
        /// <summary>
        /// Time for which the hero has lain without a pause. After BlowSeconds it must play its
        /// death.
        /// </summary>
        public float SecondsDead { get; init; }
    }
}
