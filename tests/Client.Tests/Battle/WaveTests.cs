/*
 * Plays battles through script calls such as FightUtil.OnUnitRemove and checks which heroes,
 * bodies and bars the scene shows afterwards. The inherited helpers do the driving: Muster hands
 * the battle a list of units, Do runs a script line, and Pass lets time go by. Two tests follow a
 * single hero through death and return, one compares the bars with a small model over random
 * steps, and one starts a second battle on top of the first.
 */
using System.Numerics;
using Engine;
using kq.model;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>Units that fall, rise and join while the waves and stages of a battle follow each other.</summary>
public sealed class WaveTests : HeroActionTest
{
    const uint Troop = 0x103;

    /// <summary>
    /// Each row gives a way to fall, the seconds until the next list arrives, and whether the body
    /// is still seen after that list. The list names the hero dead, so it must neither revive the
    /// hero nor bring back a body that has gone.
    /// </summary>
    [Theory]
    [InlineData("FightUtil.OnUnitStateChange(0x101, 1)", 5, true)] // the body lies on the field
    [InlineData("FightUtil.OnUnitRemove(0x101)", 1, false)] // the body still dissolves
    [InlineData("FightUtil.OnUnitRemove(0x101)", 5, false)]
    [InlineData("FightUtil.OnUnitStateChange(0x101, 1) FightUtil.OnDelayUnitRemove(0x101, 500)", 5, false)] // the scene has dropped the hero
    public void A_list_that_names_the_fallen_leaves_them_dead_until_it_names_them_alive(string fall, float after, bool staysOnField)
    {
        Muster();
        Do(fall);
        Pass(after);
        Heard.Clear();
        Muster("unit(0x101, { posx = -5000, state = 1, hp = 0 }), unit(0x201)");
        // The end of loading is announced once even though one of the listed units is dead. A
        // battle that waited for a dead unit to load would hang here.
        Assert.Equal(1, TimesHeard("battle.role.load.end"));
        Pass(5);
        Assert.True(Hero(Own).isDead);
        Assert.Equal(staysOnField, IsSeen(Own));

        // A body that still lies on the field is removed first, so that in every row the living
        // hero has to come back from nothing.
        if (staysOnField)
            Do("FightUtil.OnUnitRemove(0x101)");
        Pass(5);
        Muster("unit(0x101, { posx = -4000 }), unit(0x201)");
        Assert.True(IsSeen(Own) && !Hero(Own).isDead);
        // Scripts give positions in thousandths: posx = -4000 becomes x = -4. The dead entry's
        // -5000 must not stick.
        Assert.Equal(new Vector3(-4, 0, 0), Hero(Own).Position);
    }

    [Fact]
    public void A_hero_that_is_listed_dead_comes_when_it_is_revived()
    {
        Muster("unit(0x101, { state = 1, hp = 0 })");
        Assert.False(IsSeen(Own));
        Do("FightUtil.OnUnitStateChange(0x101, 0)");
        Assert.True(IsSeen(Own) && !Hero(Own).isDead);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Every_living_unit_has_the_bar_that_its_stage_shows(int seed)
    {
        Warm("role/w_yang_skin");
        Muster("unit(0x101), unit(0x102), unit(0x201), unit(0x202)");
        var random = new Random(seed);
        uint[] ids = [Own, Own2, Enemy, Enemy2];
        bool heroBars = false;
        bool troopBars = false;
        for (int step = 0; step < 300; step++)
        {
            uint id = ids[random.Next(ids.Length)];
            switch (random.Next(9))
            {
                case 0 or 1:
                    int stage = random.Next(3);
                    int change = random.Next(2);
                    Do($"FightUtil.OnBattleStageChange({stage}, {change})");
                    // Change 0 begins a stage and 1 ends it. Stage 1 with 0 turns hero bars on,
                    // and 1 with 1 turns them off; 0 with 1 matches no arm and leaves both flags
                    // as they were.
                    heroBars = (stage, change) switch
                    {
                        (0 or 1, 0) => true,
                        (1, 1) => false,
                        _ => heroBars,
                    };
                    troopBars = (stage, change) switch
                    {
                        (0 or 1, 0) or (2, 1) => false,
                        (2, 0) => true,
                        _ => troopBars,
                    };
                    break;
                case 2:
                    Do($"FightUtil.OnUnitAdd(unit({id}))");
                    break;
                case 3:
                    Muster($"unit({id}, {{ state = {random.Next(2)} }}), troop({Troop})");
                    break;
                case 4:
                    Do($"FightUtil.OnUnitRemove({id})");
                    break;
                case 5:
                    Do($"FightUtil.OnUnitStateChange({id}, 1)");
                    break;
                case 6:
                    Do($"FightUtil.OnUnitStateChange({id}, 0)");
                    break;
                case 7:
                    Do($"buff({id}, {(random.Next(2) == 0 ? 1 : 3)}, {Sheep})");
                    break;
            }
            FinishLoads();
            Pass(random.Next(1, 30) * 0.1f, 0.1f);
            // The tuples carry the unit and the step, so a failed comparison tells where the
            // random run went wrong. A dead hero must hide its bar whatever the stage says.
            foreach (var (each, hero) in Scene.allRoles)
                if (hero.ctrl is { } ctrl)
                    Assert.Equal((each, step, heroBars && !hero.isDead), (each, step, IsShown(ctrl.bloodTransform)));
            // The troop exists only after case 3 has listed it; until then the pattern does not
            // match and nothing is compared.
            if (Scene.GetUnitById(Troop) is kq.SoldierUnit troop)
                Assert.Equal((step, troopBars), (step, IsShown(troop.bloodTransform)));
        }
    }

    [Fact]
    public void A_battle_that_takes_the_place_of_another_begins_without_bars()
    {
        Muster();
        Do("FightUtil.OnBattleStageChange(1, 0)");
        StartBattle(2);
        Muster();
        Assert.False(IsShown(Ctrl(Own).bloodTransform));
    }

    static bool IsSeen(uint id) => Hero(id).GetBody()?.GameObject.ActiveInHierarchy == true;

    /// <summary>
    /// ActiveSelf reads the bar's own switch, whereas IsSeen also needs every parent of the body to
    /// be active.
    /// </summary>
    static bool IsShown(BloodItem? bar) => bar != null && bar.GameObject.ActiveSelf;
}
