/*
 * Gives random orders to two troops in frames of uneven length and checks the soldiers whenever
 * the field has come to rest. Each round tells one to six orders with short waits, ends any pause
 * and lets five seconds pass before CheckRest. An Army listens to the blows of its soldiers and
 * notes what its last order promises. CheckRest compares the two and then sets the counts to zero
 * for the next round.
 */
using System.Numerics;
using Engine;
using kq;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>
/// Random battles of lancers and archers, who get any order at any time, in frames of any length. Whenever the field has come to rest, each
/// soldier has struck as it was told, and stands where the last order says. TROOPS=500 plays more battles, and TROOPS=279-279 that one.
/// </summary>
public sealed class RandomTroopTests() : BattleTest(FormationTests.Troops + Tables, FormationTests.AddBundles)
{
    const string Tables = "create table SkillShowConfig(id int);";
    const int Rounds = 12;

    /// <summary>
    /// From smooth to very slow. A blow must be neither lost nor struck twice when a long frame
    /// jumps over its moment.
    /// </summary>
    static readonly float[] frames = [0.016f, 0.033f, 0.1f, 0.3f];

    readonly List<string> told = [];
    readonly List<Army> armies = [];
    Random random = new();
    bool isPaused;
    /// <summary>
    /// The time that has passed so far, used for the log.
    /// </summary>
    float seconds;

    public static TheoryData<int> Battles => Seeds.Wanted("TROOPS", 12);

    [Theory, MemberData(nameof(Battles))]
    public void Each_soldier_strikes_once_an_order_and_ends_in_its_slot(int seed)
    {
        random = new Random(seed);
        Do(FormationTests.Helpers);
        Muster("troop(0x101, 3), troop(0x201, 2)");
        // Must follow the muster, because an Army looks up its troop and soldiers when it is made.
        armies.AddRange([new Army(Own), new Army(Enemy)]);
        for (int round = 0; round < Rounds; round++)
        {
            for (int order = random.Next(1, 7); order > 0; order--)
            {
                GiveOrder(armies[random.Next(armies.Count)]);
                // From 0 to just under 1.2 seconds. One draw in four gives no wait at all, so that
                // orders meet within a frame.
                float wait = random.Next(4) * 0.4f * random.NextSingle();
                PassTime(wait, frames[random.Next(frames.Length)]);
            }
            // A pause that is still on would keep the field from coming to rest.
            Pause(false);
            PassTime(5, 0.05f);
            armies.ForEach(CheckRest);
        }
    }

    void GiveOrder(Army army)
    {
        string unit = $"troops[{army.Id}].unit";
        // Up to 3 units to the sides, 2 in depth, and 0 to 0.8 seconds, so a move may also take no
        // time.
        string where = $"{random.Next(-3, 4)}, {random.Next(-2, 3)}, {random.Next(9) / 10f}";
        int inWave = random.Next(2);
        switch (random.Next(14))
        {
            case < 3:
                Tell($"FightUtil.Skill_MoveRole_Soldier({army.Id}, 1, {where}, true, 0, true, {inWave})");
                army.Order(strikes: true, hasSlots: army.Id == Own); // archers stay where they have shot
                break;
            case < 6:
                Tell($"{unit}:ShowAttack()");
                // An attack on the spot does not change whether the soldiers belong in their
                // slots.
                army.Order(strikes: true, army.HasSlots);
                break;
            case < 8:
                Tell($"FightUtil.MoveRole_Soldier({army.Id}, 0, {where}, true, 0, {inWave})");
                army.Order(strikes: false, hasSlots: true);
                break;
            case 8:
                Tell($"FightUtil.StopWalk({army.Id})");
                // Stopped soldiers stay where they are, so their places are not checked until an
                // order brings the slots back.
                army.Order(strikes: false, hasSlots: false);
                break;
            case 9:
                Tell($"FightUtil.OnUnitReset({army.Id})");
                army.Order(strikes: false, hasSlots: true);
                break;
            case 10:
                // Losses and hits change nothing that is expected: those who are left must still
                // strike and come home.
                Tell($"{unit}:OnHpChange({random.Next(200, 600)}, {random.Next(20, 60)})");
                break;
            case 11:
                Pause(!isPaused);
                break;
            default:
                Tell($"{unit}:ShowHit(1)");
                break;
        }
    }

    void CheckRest(Army army)
    {
        var troop = army.Troop;
        // Soldiers that the troop has lost meanwhile are not in this list and are not checked.
        foreach (var soldier in troop.Soldiers)
        {
            // `all` covers the round, `last` the time since the latest order.
            var (all, last) = army.Blows[soldier];
            Check(last > 0 || !army.Strikes, "has not struck");
            Check(soldier.GetComponent<Animator>()!.CurrentState().IsName("fightidle"), "does not stand still");
            // Fewer blows are allowed, since a later order may cut an attack short: three attacks
            // may give one, two or three blows, but not four.
            Check(all <= army.Attacks, $"has struck {all} times in {army.Attacks} attacks");
            Check(!army.HasSlots || IsAt(soldier.curGridPos, soldier.Position), $"should stand at {soldier.curGridPos}");

            void Check(bool isRight, string what) =>
                Assert.True(
                    isRight,
                    $"soldier {soldier.Name} of {army.Id} at {soldier.Position} {what}\n{string.Join('\n', told.TakeLast(30))}"
                );
        }
        if (army.HasSlots)
            Assert.True(
                IsAt(troop.curGridPos, troop.Position),
                $"{army.Id} is at {troop.Position}\n{string.Join('\n', told.TakeLast(30))}"
            );
        // A count that is left over would mean that the troop's last attack has not been brought
        // to its end.
        Assert.True(
            !army.HasSlots || troop.attackEndCnt == 0,
            $"{army.Id} counts {troop.attackEndCnt}\n{string.Join('\n', told.TakeLast(30))}"
        );
        // Only after all checks. Whether the soldiers have slots is kept for the next round.
        army.Rest();
    }

    static bool IsAt(Vector3 expected, Vector3 actual) => Vector3.Distance(expected, actual) < 0.002f;

    void Pause(bool on)
    {
        // The field is set along with the game, because the next draw of this order flips it.
        isPaused = on;
        string flag = on ? "true" : "false";
        Tell($"CombatTime.PauseCombat({flag}) FightUtil.OnBattlePause({flag})");
    }

    void Tell(string order)
    {
        told.Add($"{seconds:0.000}: {order}");
        Do(order);
    }

    void PassTime(float length, float frame)
    {
        seconds += length;
        Pass(length, frame);
    }

    /// <summary>A troop, and what its orders lead to.</summary>
    sealed class Army
    {
        public readonly uint Id;
        public readonly SoldierUnit Troop;

        /// <summary>The blows or arrows of each soldier: all since the field was at rest, and those since the last order.</summary>
        public readonly Dictionary<SoldierCtrl, (int All, int Last)> Blows = [];

        /// <summary>The number of attacks that were ordered since the field was at rest.</summary>
        public int Attacks;

        /// <summary>True when the last order was an attack.</summary>
        public bool Strikes;

        /// <summary>False while the soldiers stay where the last order has left them.</summary>
        public bool HasSlots = true;

        public Army(uint id)
        {
            Id = id;
            Troop = (SoldierUnit)Scene.GetUnitById(id)!;
            foreach (var soldier in Troop.Soldiers)
            {
                // Both events add to the same count, so a soldier may raise just one of them for a
                // blow, or CheckRest would see two.
                soldier.AttackPos += () => Count(soldier);
                soldier.attactBilletEnd += _ => Count(soldier);
            }
            Rest();
        }

        /// <summary>
        /// Called for orders that change what is expected. Blows from before no longer prove that
        /// the latest attack was carried out.
        /// </summary>
        public void Order(bool strikes, bool hasSlots)
        {
            // Writing to a key that exists is allowed while a Dictionary is enumerated on current
            // .NET. Adding one here would throw.
            foreach (var (soldier, blows) in Blows)
                Blows[soldier] = blows with { Last = 0 };
            Attacks += strikes ? 1 : 0;
            Strikes = strikes;
            HasSlots = hasSlots;
        }

        public void Rest()
        {
            // Removed soldiers get an entry as well, so Count finds one for a late blow of theirs.
            foreach (var soldier in Troop.Soldiers.Concat(Troop._RemoveSoldiers))
                Blows[soldier] = default;
            Attacks = 0;
            Strikes = false;
        }

        /// <summary>
        /// Throws for a soldier without an entry, which is why the constructor ends with Rest.
        /// </summary>
        void Count(SoldierCtrl soldier) => Blows[soldier] = (Blows[soldier].All + 1, Blows[soldier].Last + 1);
    }
}
