/*
 * Gives random orders to heroes and troops, each sent to the game as a line of Lua, and writes
 * what should follow from it into the HeroModel of the hero. GiveOrder draws a hero and a kind of
 * order and leaves the rest to a method for that kind, such as Move, Strike or Hold. They share
 * one random source, so one draw more or less changes the rest of a battle. Positions are read
 * before an order is told, because the order may move the hero at once. What holds all heroes is
 * kept in shared fields, from which IsHeldBy answers for a single hero.
 */
using System.Numerics;
using Engine;
using kq;
using Xunit;

namespace Client.Tests.Battle;

// The orders, and what each of them promises.
public sealed partial class RandomBattleTests
{
    const int HighestSpeed = 5;

    /// <summary>Completes the id of the skill whose move carries its caster along.</summary>
    const string Dash = "+1700005";

    /// <summary>
    /// The test replaces it with one made from its seed, so that a seed plays the same battle
    /// again.
    /// </summary>
    Random random = new(0);
    bool isPaused;
    Held held;
    /// <summary>
    /// The hero that the main skill does not hold, or 0 when no main skill runs.
    /// </summary>
    uint caster;
    bool barsShown;
    /// <summary>
    /// The heroes of the latest walk-out. They stay here until the next one, so that CountWalkOut
    /// can still judge them.
    /// </summary>
    List<HeroModel> walkers = [];
    int walkOuts;
    /// <summary>
    /// The number of the latest blow. It goes along with the blow as its action, and CheckEnd looks
    /// it up in the Lua table of blows that have struck.
    /// </summary>
    int blows;
    /// <summary>
    /// Once a troop has been told to stop, its soldiers need not be at home, and CheckTroops is
    /// skipped for the rest of the battle.
    /// </summary>
    bool hasStoppedTroop;

    void GiveOrder()
    {
        // The model can't foresee when a knock-up or a throw ends, so this is read from the
        // running motion of every hero before each order.
        heroes.ForEach(hero => hero.Hangs = Hero(hero.Id).motion is var motion && (motion.Is<KnockUp>() || motion.Is<Throw>()));
        var hero = heroes[random.Next(heroes.Count)];
        // Of 32 draws, 5 go to troops, 7 to holds, 9 to moves, 4 to strikes, 3 to changes and 4 to
        // life and death. A hero that is leaving gets Enter in place of the last four kinds.
        int kind = random.Next(32);
        if (kind < 5)
            CommandTroop(random.Next(2) == 0 ? 0x103u : 0x203);
        else if (kind < 12)
            Hold(hero);
        else if (hero.IsLeaving)
            Enter(hero);
        else if (kind < 21)
            Move(hero);
        else if (kind < 25)
            Strike(hero);
        else if (kind < 28)
            Change(hero);
        else
            LiveOrDie(hero);
    }

    void Move(HeroModel hero)
    {
        bool isThrownOff = hero.IsOffField && hero.By == Carried.Nothing; // the model is off the screen, and the hero sets out from its place
        var seen = isThrownOff ? hero.Goal : Hero(hero.Id).Position;
        var to = new Vector3(random.Next(-8, 9), 0, random.Next(-5, 6));
        // From 0.12 to 1.52 seconds. With frames of 0.05, a move of 0.12 ends within the third
        // frame.
        float seconds = random.Next(1, 16) / 10f + 0.02f; // never a whole number of frames
        int speed = random.Next(2, HighestSpeed + 1);
        bool turns = random.Next(2) == 0;
        var other = heroes[random.Next(heroes.Count)];
        string at = $"{to.X}, {to.Z}";
        // Compared on the ground, since the hero may be in the air. Orders that need a way are
        // left out without one.
        bool hasWay = !Ground.SamePoint(Ground.Below(seen), to);
        // OnUnitMove takes thousandths: the point (-4, 2) at speed 3 becomes "-4000, 2000, 3000,
        // 300, 0".
        string thousandths = $"{to.X * 1000}, {to.Z * 1000}, {speed * 1000}, 300, 0";
        // When the guard of a case fails, nothing is told and the model stays as it is, so some
        // calls of Move give no order.
        switch (random.Next(15))
        {
            case 0:
                Tell($"FightUtil.WalkRoleToPos({hero.Name}, {at}, {seconds})");
                // A hero that lies is told to walk too, but is expected to stay where it lies.
                if (!hero.Lies)
                    GoTo(Carried.TimedWalk);
                break;
            case 1 or 2:
                Tell($"move({hero.Name}, {random.Next(2)}, {at}, {seconds}, {Lua(turns)})");
                // The Lua helper move counts the calls of its end function. One more is expected
                // only if the hero has a way to go.
                GoTo(turns ? Carried.TimedWalk : Carried.TimedPush, hasEndFunction: !Ground.SamePoint(seen, to));
                break;
            case 3:
                string row = random.Next(2) == 0 ? "" : ", 1";
                Tell(
                    $"FightUtil.{(row == "" ? "MoveRole4" : "SkillMoveRole")}({hero.Name}, 0, {at}, {seconds}, {Lua(turns)}, 0, true{row})"
                );
                GoTo(turns ? Carried.TimedWalk : Carried.TimedPush);
                break;
            case 4 when !hero.IsOffField && other != hero:
                Tell($"FightUtil.MoveRole3({hero.Name}, {other.Name}, 0, 2, {seconds}, false, 0)");
                // Two units straight away from the other hero: at (0, 0) with the other at (3, 0),
                // the goal is (-2, 0). The guard keeps out a hero paired with itself, which would
                // have no direction.
                to = Ground.Below(seen + 2 * Ground.Normalized(seen - Hero(other.Id).Position)); // one of the two may be in the air
                GoTo(Carried.TimedPush);
                break;
            case 5 when hasWay:
                Tell($"FightUtil.OnUnitMove({hero.Name}, 0, {(turns ? "0" : "1")}, {thousandths}{(turns ? "" : Dash)})");
                if (!hero.Lies)
                    GoTo(Carried.WalkAtSpeed);
                if (!turns)
                    hero.Blow = 0; // the dash is a skill too
                hero.IsPushed = false;
                break;
            case 6 when hasWay:
                Tell($"FightUtil.OnUnitMove({hero.Name}, 1, 0, {thousandths})");
                if (!hero.Lies)
                    GoTo(Carried.WalkAtSpeed);
                break;
            case 7 or 8 when hasWay:
                Tell($"FightUtil.OnUnitMove({hero.Name}, 0, {(turns ? 2 : random.Next(7, 9))}, {thousandths})");
                GoTo(Carried.PushAtSpeed);
                hero.IsPushed = turns;
                break;
            case 9:
                Tell($"FightUtil.OnUnitMove({hero.Name}, {(turns ? "2, 0" : "3, 2")}, {thousandths})");
                // For a pushed hero that was sent last, this stop is expected to change nothing.
                if (!turns && hero is { IsPushed: true, WasSentLast: true })
                    break;
                hero.StopAt(to, seen);
                hero.IsStopped = false;
                break;
            case 10:
                Tell($"FightUtil.StopWalk({hero.Name})");
                // A throw is not cut short by StopWalk, so the model of a thrown hero is not
                // halted.
                if (hero.By != Carried.Throw)
                    hero.Halt(seen);
                else
                    hero.StopWaiting(seen);
                break;
            case 11 when !hero.HasIceBuff && !held.HasFlag(Held.Cinematic):
                Tell($"FightUtil.OnUnitMove({hero.Name}, 0, 6, {thousandths})");
                // A hero that still hangs in a throw keeps it. Any other is knocked up on the spot
                // and comes down right below where it was seen.
                if (hero.By != Carried.Throw || !hero.Hangs)
                    hero.Go(Ground.Below(seen), Carried.KnockUp, seen);
                hero.IsPushed = true;
                // A living hero is then expected with a standing animator until a later order
                // clears this.
                hero.IsStopped = !hero.IsDead;
                hero.Blow = 0;
                break;
            // Two heroes at the same point would give no direction for the throw.
            case 12 or 13 when !hero.IsHidden && Ground.Distance(seen, Hero(other.Id).Position) > 0.1f:
                Tell($"FightUtil.DoHitAnim({hero.Name}, {other.Name}, 'knock', {seconds}, 2, 3)");
                // The landing point lies two units further along the line from the other hero. A
                // hero off the field gets the order, but its model does not change.
                if (!hero.IsOffField)
                    hero.Go(Ground.Below(seen) + 2 * Ground.Direction(Hero(other.Id).Position, seen), Carried.Throw, seen);
                break;
            // A second draw makes walk-outs rare: one in three of these, or one in 45 of all
            // moves.
            case 14 when random.Next(3) == 0:
                WalkOut(speed);
                break;
        }

        // Uses the current values of `to` and `seen`, so a case that works out its own goal must
        // set `to` before it calls this.
        void GoTo(Carried by, bool hasEndFunction = false)
        {
            hero.Go(to, by, seen, hasEndFunction);
            hero.IsStopped &= by is Carried.TimedWalk or Carried.TimedPush && Ground.SamePoint(seen, to); // a move without a way is no order
        }
    }

    void WalkOut(int speed)
    {
        // Gives 0.4, 1.4, 2.4 or 3.4, so the goals lie between x = 12.4 and x = 15.4, outside the
        // range of the goals that Move draws.
        float beyond = random.Next(4) + 0.4f;
        // Must come before `walkers` is replaced, or a walk-out that has ended would not be
        // counted.
        CountWalkOut();
        Tell($"FightUtil.MoveRolesToPos({beyond * 1000}, {speed})");
        // The list is fixed here, so a hero that dies on the way still belongs to this walk-out.
        walkers = heroes.Where(hero => hero is { IsOwn: true, IsDead: false }).ToList();
        foreach (var hero in walkers)
        {
            var seen = Hero(hero.Id).Position;
            hero.Go(new Vector3(12 + beyond, 0, seen.Z), Carried.WalkAtSpeed, seen);
            hero.IsWalkingOut = true;
            hero.IsStopped = false;
            hero.Blow = 0;
        }
    }

    /// <summary>Counts the last walk-out if it has ended. A newer one takes the place of one that has not.</summary>
    void CountWalkOut()
    {
        // All is true for an empty list, hence the count first. A hero whose walk was ended by
        // another order no longer holds up the rest.
        if (walkers.Count > 0 && walkers.All(hero => !hero.IsWalkingOut || hero.HasPassedGoal(Hero(hero.Id).Position)))
            walkOuts++;
    }

    void Strike(HeroModel hero)
    {
        var other = heroes[random.Next(heroes.Count)];
        switch (random.Next(5))
        {
            case < 2:
                Tell($"FightUtil.OnUnitBeAttack({other.Name}, {hero.Name}, 1, 0)");
                break;
            case 2:
                uint[] aims = [other.Id, 0x103, 0];
                string row =
                    $"unitid = {hero.Name}, flyid = {hero.Name}, skillid = 3, action = 3, target = {aims[random.Next(3)]}, flyTime = 0.7";
                Tell($"FightUtil.OnSkillAction {{ {row}, destPosX = 3, destPosY = 2 }}");
                break;
            case > 2 when !hero.IsDead:
                // Raised before use, so the first blow is number 1 and 0 is left to mean that no
                // blow is expected.
                Tell($"strike({hero.Name}, {random.Next(1, 3)}, {++blows})");
                // Whether a hidden hero strikes is not checked at the end.
                hero.Blow = hero.IsHidden ? 0 : blows;
                // A blow breaks off a walk or push at a given speed. Timed ones go on.
                if (hero.By is Carried.WalkAtSpeed or Carried.PushAtSpeed)
                    hero.Halt(Hero(hero.Id).Position);
                hero.IsStopped &= hero.IsHidden;
                // The striking hero is set free of both skill holds until Toggle begins or ends
                // one of them.
                hero.FreeOf |= Held.MainSkill | Held.SuperSkill;
                break;
        }
    }

    void Change(HeroModel hero)
    {
        // Place and body are taken before the order, because Land needs the old place and the last
        // step compares the bodies.
        var seen = Hero(hero.Id).Position;
        var body = Hero(hero.Id).GetBody();
        bool adds = random.Next(2) == 0;
        int kind = random.Next(6);
        if (kind != 1 && kind != 3)
            hero.Blow = 0; // ice is for heroes that are back from their blow, and a model takes its blow along
        switch (kind)
        {
            case 0:
                // The buff is removed before it is added, so it does not stack, and the trigger
                // then freezes the hero. A dead one has the buff but is not in ice.
                Tell($"buff({hero.Name}, 3, {Ice}) buff({hero.Name}, 1, {Ice}) FightUtil.GetRole({hero.Name}):OnTriggerAnim()");
                hero.IsInIce = !hero.IsDead;
                hero.HasIceBuff = true;
                hero.IsStopped = false;
                break;
            case 1:
                Tell($"buff({hero.Name}, 3, {Ice})");
                hero.IsInIce = hero.HasIceBuff = false;
                break;
            case 2:
                Tell($"buff({hero.Name}, {(adds ? 1 : 3)}, {Sheep})");
                break;
            case 3:
                Tell($"buff({hero.Name}, {(adds ? 1 : 3)}, {Hidden})");
                break;
            case 4:
                Tell($"FightUtil.OnUnitChange(fighter({hero.Name}, {{ hero = {{ id = {random.Next(1, 3)} }} }}))");
                break;
            default:
                Tell($"FightUtil.OnUnitSetActive({hero.Name}, {Lua(adds)})");
                // A walker that was already past its goal has ended its walk. One still on its way
                // stays part of the walk-out.
                hero.IsWalkingOut &= !hero.HasPassedGoal(seen);
                hero.IsHidden = !adds;
                break;
        }
        // A new model may still be loading. Only when it is there does the comparison of bodies
        // below tell whether it has changed.
        FinishLoads();
        // A throw does not outlive the body that it began with: a new body in mid-throw means that
        // the hero lands.
        if (hero.By == Carried.Throw && body != Hero(hero.Id).GetBody())
            hero.Land(seen);
    }

    void LiveOrDie(HeroModel hero)
    {
        var seen = Hero(hero.Id).Position;
        switch (random.Next(9))
        {
            case < 2:
                Tell($"FightUtil.OnUnitStateChange({hero.Name}, 1)");
                hero.Die(seen);
                break;
            case < 5:
                Tell($"FightUtil.OnUnitStateChange({hero.Name}, 0)");
                hero.Live();
                break;
            case 5:
                Tell($"FightUtil.OnUnitReset({hero.Name})");
                FinishLoads();
                // A reset brings the hero back to its start alive, without ice and with its bar,
                // and frees it of the holds that are under way.
                hero.Go(hero.Start, Carried.Nothing, seen);
                hero.Live();
                hero.IsInIce = hero.HasIceBuff = false;
                hero.HasBar = true;
                hero.FreeOf = Held.All;
                break;
            case 6 when !hero.IsOffField:
                Tell($"FightUtil.OnUnitFly({hero.Name}, 2, 0, 1, Vector3.New(0, 0, 0))");
                hero.Go(hero.Start, Carried.Nothing, seen);
                hero.Die(seen);
                // The hero is dead but does not lie. Off the field, CheckEnd asks for neither its
                // place nor its pose.
                hero.IsOffField = true;
                hero.Lies = false;
                break;
            case 7:
                Tell($"FightUtil.OnUnitRemove({hero.Name})");
                hero.Die(seen);
                // From here on GiveOrder has only Enter for this hero, apart from holds, and
                // CheckEnd expects it to have no body.
                hero.IsLeaving = true;
                break;
            case 8:
                // the list of a wave names everybody
                Tell($"FightUtil.OnUnitList {{ {string.Join(", ", heroes.Select(Record))} }}");
                break;
        }

        // Repeats what the model knows, in thousandths and with no health for the dead, so the
        // list is expected to change nothing.
        static string Record(HeroModel hero) =>
            $"fighter({hero.Name}, {{ posx = {hero.Start.X * 1000}, posy = {hero.Start.Z * 1000}, hp = {(hero.IsDead ? 0 : 100)} }})";
    }

    /// <summary>A reinforcement takes the place of a hero that has left.</summary>
    void Enter(HeroModel hero)
    {
        var seen = Hero(hero.Id).Position;
        // Becomes the new start, to which later resets and stage changes bring the hero.
        hero.Start = new Vector3(random.Next(-5, 6), 0, random.Next(-3, 4));
        Tell($"away[{hero.Name}] = nil"); // whoever has left does not return
        Tell($"FightUtil.OnUnitAdd(fighter({hero.Name}, {{ posx = {hero.Start.X * 1000}, posy = {hero.Start.Z * 1000} }}))");
        FinishLoads();
        hero.Go(hero.Start, Carried.Nothing, seen);
        hero.Live();
        hero.IsInIce = hero.HasIceBuff = hero.IsHidden = hero.IsPushed = false;
        // Unlike a hero after a reset, a newcomer is bound by the holds that are already under
        // way.
        hero.FreeOf = Held.No;
        hero.HasBar = barsShown;
    }

    void Hold(HeroModel hero)
    {
        switch (random.Next(8))
        {
            case 0 or 1:
                isPaused = !isPaused;
                Tell($"FightUtil.OnBattlePause({Lua(isPaused)})");
                break;
            case 2:
                // Must be set before Toggle flips the flag: if the main skill runs now, this order
                // ends it and nobody is its caster.
                caster = held.HasFlag(Held.MainSkill) ? 0 : hero.Id;
                Tell($"FightUtil.OnMainSkill({Lua(Toggle(Held.MainSkill))}, {hero.Name})");
                break;
            case 3:
                Tell($"FightUtil.OnSuperMainSkill({Lua(Toggle(Held.SuperSkill))})");
                break;
            case 4:
                Tell($"LuaMessenger.Broadcast('battle.release.supermainskill', {{ {Lua(Toggle(Held.Cinematic))} }})");
                break;
            case 5:
                ChangeStage(random.Next(2), random.Next(2));
                break;
            default:
                Tell($"FightUtil.SetScale({random.Next(1, 3)})");
                break;
        }
    }

    /// <summary>Begins or ends what holds all heroes. Returns whether it has begun.</summary>
    bool Toggle(Held reason)
    {
        held ^= reason;
        // Exemptions from the last time end here, so a hold that begins binds all heroes again.
        heroes.ForEach(hero => hero.FreeOf &= ~reason);
        return held.HasFlag(reason);
    }

    void ChangeStage(int stage, int change)
    {
        var seen = heroes.ToDictionary(hero => hero, hero => Hero(hero.Id).Position);
        Tell($"FightUtil.OnBattleStageChange({stage}, {change})");
        // Stages (0, 0) and (1, 0) show the bars, (1, 1) hides them, and (0, 1) leaves them as
        // they are.
        if (change == 0 || stage == 1)
        {
            barsShown = change == 0;
            heroes.ForEach(hero => hero.HasBar = barsShown);
        }
        // Only (0, 0) calls the living own heroes back to their starts and shows those that were
        // hidden.
        if (stage != 0 || change != 0)
            return;
        foreach (var hero in heroes.Where(hero => hero is { IsOwn: true, IsDead: false }))
        {
            hero.StopAt(hero.Start, seen[hero]);
            hero.IsHidden = hero.IsStopped = false;
        }
    }

    void CommandTroop(uint id)
    {
        string at = $"{random.Next(-8, 9)}, {random.Next(-4, 5)}, {random.Next(3, 12) / 10f}";
        switch (random.Next(10))
        {
            case < 3:
                Tell($"FightUtil.Skill_MoveRole_Soldier({id}, 1, {at}, true, 0, true, 1)");
                break;
            case 3:
                Tell($"FightUtil.MoveRole_Soldier({id}, 0, {at}, true, 0, 1)");
                break;
            case 4:
                Tell($"FightUtil.StopWalk({id})");
                hasStoppedTroop = true;
                break;
            case 5:
                Tell($"troops[{id}].unit:OnHpChange({random.Next(200, 600)}, {random.Next(20, 60)})");
                break;
            case 6:
                Tell($"troops[{id}].unit:ShowAttack()");
                break;
            default:
                HitTroop(id);
                break;
        }
    }

    /// <summary>A soldier that is far out stays there when it is hit.</summary>
    void HitTroop(uint id)
    {
        // Taken before the hit. Coming from beyond 6 to within 1 of home in a single frame of 0.05
        // seconds would need more than 100 units a second, so it can only be a jump.
        var farOut = Troop(id).Soldiers.Where(soldier => DistanceFromHome(soldier) > 6).ToList();
        Tell($"troops[{id}].unit:ShowHit(1)");
        PassAndWatch(Frame);
        foreach (var soldier in farOut.Where(soldier => DistanceFromHome(soldier) < 1))
            Assert.Fail($"a soldier of {id:x} has jumped home\n{string.Join('\n', told.Where(order => order.Contains(id.ToString())))}");
    }

    void CheckTroops()
    {
        if (hasStoppedTroop)
            return;
        // Troop orders carry the id as a decimal number, and 0x103 is 259, which picks this
        // troop's orders for the message.
        foreach (var soldier in Troop(0x103).Soldiers)
            if (DistanceFromHome(soldier) > 0.01f)
                Assert.Fail(
                    $"a soldier at {soldier.Position} has not come home\n{string.Join('\n', told.Where(order => order.Contains("259")))}"
                );
    }

    static SoldierUnit Troop(uint id) => (SoldierUnit)Scene.GetUnitById(id)!;

    static float DistanceFromHome(SoldierCtrl soldier) => Vector3.Distance(soldier.Position, soldier.curGridPos);

    void LetAllGoOn()
    {
        // Ends every hold in the game. The fields below must follow, or IsHeldBy would still
        // expect the heroes to stand still.
        Tell("FightUtil.OnBattlePause(false) FightUtil.OnMainSkill(false, 0) FightUtil.SetScale(1)");
        Tell("LuaMessenger.Broadcast('battle.release.supermainskill', { false }) FightUtil.OnSuperMainSkill(false)");
        isPaused = false;
        held = Held.No;
        foreach (var hero in heroes.Where(hero => !hero.IsLeaving))
        {
            Tell($"buff({hero.Name}, 3, {Ice})");
            hero.IsInIce = false;
        }
        PassAndWatch(2 * Frame); // blows that have waited begin
        // Comes after the frames above, so that the idle animation does not take the place of a
        // blow that was still waiting. It also ends what OnUnitMove has stopped.
        foreach (var hero in heroes.Where(hero => !hero.IsLeaving))
        {
            Tell($"FightUtil.GetRole({hero.Name}):PlayAnimation(1)");
            hero.IsStopped = false;
        }
    }

    bool IsHeldBy(Held reasons, HeroModel hero)
    {
        // Leaves the holds that are asked about, are under way and bind this hero. With the main
        // skill and the cinematic on, and the cinematic not asked about, the main skill remains,
        // except for its caster.
        var by = held & reasons & ~hero.FreeOf;
        if (caster == hero.Id)
            by &= ~Held.MainSkill;
        // A pause holds everybody, even those who lie or are off the field. The other reasons do
        // not reach these.
        return isPaused || (!hero.Lies && !hero.IsOffField && by != Held.No);
    }

    void Tell(string order)
    {
        // Stamped with the game time and logged before it runs, for the messages of failed checks.
        told.Add($"{Time.Now:f2} {order}");
        Do(order);
    }

    /// <summary>
    /// C# would write "True", which Lua reads as an unset variable and so as nil.
    /// </summary>
    static string Lua(bool value) => value ? "true" : "false";
}
