using System.Numerics;
using Engine;
using kq;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>
/// Random battles: heroes get any order that scripts and servers have, at any time. After each frame and after the battle, what is seen is
/// compared with the <see cref="HeroModel"/> of each. BATTLES=500 plays more of them.
/// </summary>
public sealed class RandomBattleTests : HeroActionTest
{
    const int OrdersInBattle = 60;
    const float Frame = 0.05f;

    /// <summary>A walk at a speed ends up to a frame past its target.</summary>
    const float Overshoot = 5 * Frame * 4;

    static readonly string[] States = ["die", "fightidle", "walk", "run_skill", "hurt", "attack1", "skill1", "stun"];
    readonly List<string> told = [];
    readonly List<HeroModel> heroes = [];
    readonly Dictionary<uint, (Vector3 Position, int Glides)> lastFrame = [];
    Random random = new(0);
    bool isPaused;
    bool inCinematic;
    uint caster;
    int battleSpeed;
    int walkOuts;

    public RandomBattleTests() =>
        Do(
            """
            function move(id, kind, x, y, seconds, turns)
              FightUtil.MoveRoleHasCallBack(id, kind, x, y, seconds, turns, 0, function() ends[id] = (ends[id] or 0) + 1 end)
            end
            """
        );

    public static TheoryData<int> Battles => [.. Enumerable.Range(1, int.Parse(Environment.GetEnvironmentVariable("BATTLES") ?? "8"))];

    [Theory, MemberData(nameof(Battles))]
    public void Whatever_is_ordered_every_hero_ends_where_the_last_order_says(int seed)
    {
        random = new Random(seed);
        Begin();
        for (int i = 0; i < OrdersInBattle; i++)
        {
            for (int together = random.Next(3); together >= 0; together--)
                GiveOrder(heroes[random.Next(heroes.Count)]);
            PassAndWatch(random.Next(4) == 0 ? 1.5f : random.NextSingle() * 0.4f);
        }
        LetAllGoOn();
        PassAndWatch(10);
        heroes.ForEach(CheckEnd);
    }

    void Begin()
    {
        Warm("role/w_yang_skin", "role/knight", "role/archer");
        Muster("unit(0x101), unit(0x102), unit(0x201), unit(0x202, { hero = { id = 2 } })");
        Do("ends = {}");
        foreach (uint id in (uint[])[Own, Own2, Enemy, Enemy2])
            heroes.Add(new HeroModel(id, Hero(id).Position));
    }

    // orders

    void GiveOrder(HeroModel hero)
    {
        switch (random.Next(24))
        {
            case < 10:
                Move(hero);
                break;
            case < 13:
                Strike(hero);
                break;
            case < 17:
                Change(hero);
                break;
            case < 19:
                LiveOrDie(hero);
                break;
            default:
                Hold(hero);
                break;
        }
    }

    void Move(HeroModel hero)
    {
        var seen = Hero(hero.Id).Position;
        var to = new Vector3(random.Next(-8, 9), 0, random.Next(-5, 6));
        float seconds = random.Next(1, 16) / 10f + 0.02f;
        int speed = random.Next(2, 6);
        bool turns = random.Next(2) == 0;
        var other = heroes[random.Next(heroes.Count)];
        string id = $"0x{hero.Id:x}";
        string at = $"{to.X}, {to.Z}";
        string thousandths = $"{to.X * 1000}, {to.Z * 1000}, {speed * 1000}, 300, 0";
        switch (random.Next(15))
        {
            case 0:
                Tell($"FightUtil.WalkRoleToPos({id}, {at}, {seconds})");
                if (!hero.Lies)
                    GoTo(Carried.TimedWalk);
                break;
            case 1 or 2:
                Tell($"move({id}, {random.Next(2)}, {at}, {seconds}, {Lua(turns)})");
                GoTo(turns ? Carried.TimedWalk : Carried.TimedPush, hasEndFunction: !Ground.SamePoint(seen, to));
                break;
            case 3:
                Tell($"FightUtil.MoveRole4({id}, 0, {at}, {seconds}, {Lua(turns)}, 0, true)");
                GoTo(turns ? Carried.TimedWalk : Carried.TimedPush);
                break;
            case 4 when !hero.IsOffField && other != hero:
                Tell($"FightUtil.MoveRole3({id}, 0x{other.Id:x}, 0, 2, {seconds}, false, 0)");
                to = Ground.Below(seen) + 2 * Ground.Normalized(seen - Hero(other.Id).Position);
                GoTo(Carried.TimedPush);
                break;
            case 5:
                Tell($"FightUtil.OnUnitMove({id}, 0, 0, {thousandths})");
                if (!hero.Lies)
                    GoTo(Carried.WalkAtSpeed);
                break;
            case 6 when !Ground.SamePoint(Ground.Below(seen), to):
                Tell($"FightUtil.OnUnitMove({id}, 1, 0, {thousandths})");
                if (!hero.Lies)
                    GoTo(Carried.WalkAtSpeed);
                break;
            case 7 or 8:
                Tell($"FightUtil.OnUnitMove({id}, 0, {(turns ? 2 : random.Next(7, 9))}, {thousandths})");
                GoTo(Carried.PushAtSpeed);
                break;
            case 9:
                Tell($"FightUtil.OnUnitMove({id}, {(turns ? "2, 0" : "3, 2")}, {thousandths})");
                GoTo(Carried.Nothing);
                hero.IsStopped = false;
                break;
            case 10:
                Tell($"FightUtil.StopWalk({id})");
                if (hero.By != Carried.Throw)
                    hero.Halt(seen);
                break;
            case 11 when !hero.HasIceBuff && !inCinematic:
                Tell($"FightUtil.OnUnitMove({id}, 0, 6, {thousandths})");
                if (hero.By != Carried.Throw)
                    hero.Halt(seen);
                hero.IsStopped = !hero.IsDead;
                break;
            case 12 or 13 when !hero.IsOffField && !hero.IsHidden && other != hero:
                Tell($"FightUtil.DoHitAnim({id}, 0x{other.Id:x}, 'knock', {seconds}, 2, 3)");
                to = Ground.Below(seen) + 2 * Ground.Direction(Hero(other.Id).Position, seen);
                hero.Go(to, Carried.Throw, seen);
                break;
            case 14 when random.Next(3) == 0:
                WalkOut(speed);
                break;
        }

        void GoTo(Carried by, bool hasEndFunction = false)
        {
            hero.Go(to, by, seen, hasEndFunction);
            hero.IsStopped &= by == Carried.Nothing || Ground.SamePoint(seen, to);
        }
    }

    void WalkOut(int speed)
    {
        float beyond = random.Next(4) + 0.4f;
        Tell($"FightUtil.MoveRolesToPos({beyond * 1000}, {speed})");
        var walkers = heroes.Where(hero => hero.IsSide(1) && !hero.IsDead).ToList();
        foreach (var hero in walkers)
        {
            var seen = Hero(hero.Id).Position;
            hero.Go(new Vector3(12 + beyond, 0, seen.Z), Carried.WalkAtSpeed, seen);
            hero.IsWalkingOut = true;
            hero.IsStopped = false;
        }
        walkOuts += walkers.Count > 0 ? 1 : 0;
    }

    void Strike(HeroModel hero)
    {
        string id = $"0x{hero.Id:x}";
        if (random.Next(2) == 0)
        {
            Tell($"FightUtil.OnUnitBeAttack(0x{heroes[random.Next(heroes.Count)].Id:x}, {id}, 1, 0)");
            return;
        }
        Tell($"FightUtil.GetRole({id}):ReleaseSkill(0, {random.Next(1, 3)}, Vector3.New(0, 0, 0), 0, 1, 0)");
        if (hero.By is Carried.WalkAtSpeed or Carried.PushAtSpeed)
            hero.Halt(Hero(hero.Id).Position);
        hero.IsStopped &= hero.IsHidden;
        hero.IsFreeOfMainSkill = true;
    }

    void Change(HeroModel hero)
    {
        string id = $"0x{hero.Id:x}";
        var seen = Hero(hero.Id).Position;
        switch (random.Next(5))
        {
            case 0:
                Tell($"buff({id}, 3, {Ice}) buff({id}, 1, {Ice}) FightUtil.GetRole({id}):OnTriggerAnim()");
                hero.IsInIce = !hero.IsDead;
                hero.HasIceBuff = true;
                break;
            case 1:
                Tell($"buff({id}, 3, {Ice})");
                hero.IsInIce = hero.HasIceBuff = false;
                break;
            case 2:
                var body = Hero(hero.Id).GetBody();
                Tell($"buff({id}, {(random.Next(2) == 0 ? 1 : 3)}, {Sheep})");
                FinishLoads();
                if (hero.By == Carried.Throw && body != Hero(hero.Id).GetBody())
                    hero.Halt(seen);
                break;
            case 3:
                Tell($"buff({id}, {(random.Next(2) == 0 ? 1 : 3)}, {Hidden})");
                break;
            default:
                bool shown = random.Next(3) > 0;
                Tell($"FightUtil.OnUnitSetActive({id}, {Lua(shown)})");
                hero.IsWalkingOut &= !hero.HasPassedGoal(seen);
                hero.IsHidden = !shown;
                break;
        }
    }

    void LiveOrDie(HeroModel hero)
    {
        string id = $"0x{hero.Id:x}";
        var seen = Hero(hero.Id).Position;
        switch (random.Next(7))
        {
            case < 2:
                Tell($"FightUtil.OnUnitStateChange({id}, 1)");
                if (hero.By is Carried.TimedWalk or Carried.WalkAtSpeed && !hero.IsDead)
                    hero.Halt(seen);
                hero.IsDead = hero.Lies = true;
                hero.IsInIce = hero.HasIceBuff = hero.IsStopped = false;
                break;
            case < 5:
                Tell($"FightUtil.OnUnitStateChange({id}, 0)");
                hero.IsDead = hero.Lies = hero.IsOffField = hero.IsStopped = false;
                break;
            case 5:
                Tell($"FightUtil.OnUnitReset({id})");
                FinishLoads();
                hero.Go(hero.Start, Carried.Nothing, seen);
                hero.IsFreeOfMainSkill = hero.IsFreeOfCinematic = true;
                hero.IsDead = hero.Lies = hero.IsOffField = hero.IsInIce = hero.HasIceBuff = hero.IsStopped = false;
                break;
            case 6 when !hero.IsOffField:
                Tell($"FightUtil.OnUnitFly({id}, 2, 0, 1, Vector3.New(0, 0, 0))");
                hero.Go(hero.Start, Carried.Nothing, seen);
                hero.IsDead = hero.IsOffField = true;
                hero.Lies = hero.IsInIce = hero.HasIceBuff = hero.IsStopped = false;
                break;
        }
    }

    void Hold(HeroModel hero)
    {
        switch (random.Next(5))
        {
            case 0:
                isPaused = !isPaused;
                Tell($"FightUtil.OnBattlePause({Lua(isPaused)})");
                break;
            case 1:
                caster = caster == 0 ? hero.Id : 0;
                Tell($"FightUtil.OnMainSkill({Lua(caster != 0)}, 0x{hero.Id:x})");
                heroes.ForEach(each => each.IsFreeOfMainSkill = false);
                break;
            case 2:
                inCinematic = !inCinematic;
                Tell($"LuaMessenger.Broadcast('battle.release.supermainskill', {{ {Lua(inCinematic)} }})");
                heroes.ForEach(each => each.IsFreeOfCinematic = false);
                break;
            default:
                battleSpeed = random.Next(1, 3);
                Tell($"FightUtil.SetScale({battleSpeed})");
                break;
        }
    }

    void LetAllGoOn()
    {
        Tell(
            """
            FightUtil.OnBattlePause(false) FightUtil.OnMainSkill(false, 0) LuaMessenger.Broadcast('battle.release.supermainskill', { false })
            FightUtil.SetScale(1)
            """
        );
        isPaused = inCinematic = false;
        caster = 0;
        foreach (var hero in heroes)
        {
            Tell($"buff(0x{hero.Id:x}, 3, {Ice})");
            hero.IsInIce = false;
        }
    }

    void Tell(string order)
    {
        told.Add(order);
        Do(order);
        told[^1] += $"  -- at {Time.Now:f2}";
    }

    static string Lua(bool value) => value ? "true" : "false";

    // checks

    void PassAndWatch(float seconds)
    {
        foreach (var hero in heroes)
            lastFrame[hero.Id] = (Hero(hero.Id).Position, lastFrame.GetValueOrDefault(hero.Id).Glides); // the orders may have placed it
        for (float passed = 0; passed < seconds; passed += Frame)
        {
            Pass(Frame);
            heroes.ForEach(CheckFrame);
        }
    }

    bool IsHeld(HeroModel hero)
    {
        bool byCinematic = inCinematic && !hero.IsFreeOfCinematic;
        bool byMainSkill = caster != 0 && caster != hero.Id && !hero.IsFreeOfMainSkill;
        return isPaused || (!hero.IsDead && (byCinematic || byMainSkill));
    }

    void CheckFrame(HeroModel hero)
    {
        var role = Hero(hero.Id);
        if (!role.GetBody()!.GameObject.ActiveSelf)
        {
            lastFrame.Remove(hero.Id);
            return;
        }
        var (position, glides) = lastFrame.GetValueOrDefault(hero.Id, (role.Position, 0));
        bool hasMoved = !Ground.SamePoint(position, role.Position);
        Check(!hasMoved || !IsHeld(hero) || hero.IsOffField, hero, $"moved while it was held, from {position}");
        Check(role.Position.Y < 0.001f || hero.By == Carried.Throw || hero.IsOffField, hero, "hangs in the air");
        bool stands =
            hasMoved && Plays(hero.Id, "fightidle") && hero.By != Carried.Throw && !hero.IsInIce && !hero.IsDead && !hero.IsStopped;
        glides = stands ? glides + 1 : 0;
        Check(glides < 3, hero, "glides");
        lastFrame[hero.Id] = (role.Position, glides);
    }

    void CheckEnd(HeroModel hero)
    {
        var role = Hero(hero.Id);
        hero.Go(hero.Goal, Carried.Nothing, role.Position); // whatever was under way has arrived
        Check(role.isDead == hero.IsDead, hero, "is dead or alive");
        if (!hero.IsOffField)
            Check(Vector3.Distance(role.Position, hero.Goal) <= Overshoot, hero, $"should stand at {hero.Goal}");
        Check(int.Parse(Do($"return ends[0x{hero.Id:x}] or 0")) == hero.Ends, hero, $"should have had {hero.Ends} calls");
        Check(role.GetBody()!.GameObject.ActiveSelf == !hero.IsHidden, hero, "is shown or hidden");
        if (!hero.IsHidden && !hero.IsStopped && !hero.IsOffField)
        {
            Check(
                Plays(hero.Id, hero.IsDead ? "die" : "fightidle"),
                hero,
                "lies or stands, " + Array.Find(States, state => Plays(hero.Id, state))
            );
        }
    }

    void Check(bool isRight, HeroModel hero, string what)
    {
        if (isRight)
            return;
        var orders = told.Where(order => !order.Contains("0x") || order.Contains($"0x{hero.Id:x}")).TakeLast(150);
        Assert.Fail($"hero {hero.Id:x} at {Hero(hero.Id).Position} ({hero.By}): {what}\n{string.Join('\n', orders)}");
    }
}
