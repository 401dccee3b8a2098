using System.Numerics;
using Engine;
using kq.BattleScene;
using Xunit;

namespace Client.Tests.Battle;

public sealed class HeroStanceTests : HeroActionTest
{
    /// <summary>Sends a hero into a skill, and so lets it take part in the main skill that plays.</summary>
    const string Strike = "FightUtil.GetRole(%):ReleaseSkill(0, 1, Vector3.New(0, 0, 0), 0, 1, 0)";

    /// <summary>Orders that any hero may get at any time; none may end its death, its ice or a pause.</summary>
    static readonly string[] Orders =
    [
        "FightUtil.OnUnitMove(%, 0, 0, 2000, 0, 3000, 0, 0)",
        "FightUtil.WalkRoleToPos(%, -1, 1, 1)",
        "FightUtil.StopWalk(%)",
        "FightUtil.OnUnitBeAttack(0x101, %, 1, 0)",
        "FightUtil.OnShowAttack(%)",
        Strike,
        "FightUtil.GetRole(%):SetSkillAction(0)",
        "FightUtil.GetRole(%):OnTriggerAnim()",
        "FightUtil.GetRole(%):PlayAnimation(5)",
        "FightUtil.SetScale(2)",
        "FightUtil.SetScale(1)",
        "FightUtil.OnBattleStageChange(1, 0)",
    ];

    const string Flight = "FightUtil.OnUnitFly(0x101, 2, 0, 1, Vector3.New(0, 0, 0))";

    static Animator AnimatorOf(uint id) => Ctrl(id).GetComponent<Animator>()!;

    [Fact]
    public void Whatever_is_ordered_the_dead_lie_and_those_who_are_held_stand()
    {
        Warm("role/w_yang_skin");
        Muster("unit(0x101), unit(0x102), unit(0x201)");
        var random = new Random(7);
        uint[] ids = [Own, Own2, Enemy];
        HashSet<uint> dead = [];
        HashSet<uint> inIce = [];
        bool paused = false;
        uint caster = 0;
        HashSet<uint> helpers = [];
        var runningSinceDeath = ids.ToDictionary(id => id, _ => 0f);

        for (int step = 0; step < 4000; step++)
        {
            uint id = ids[random.Next(ids.Length)];
            var before = ids.ToDictionary(each => each, each => (Held: IsHeld(each), Pose: AnimatorOf(each).CurrentState()));
            bool isNewModel = false;
            switch (random.Next(24))
            {
                case 0:
                    Do($"FightUtil.OnUnitStateChange({id}, 1)");
                    inIce.Remove(id);
                    if (dead.Add(id))
                        runningSinceDeath[id] = 0;
                    break;
                case 1:
                    Do($"FightUtil.OnUnitStateChange({id}, 0)");
                    dead.Remove(id);
                    break;
                case 2:
                    Do($"buff({id}, 3, {Ice}) buff({id}, 1, {Ice}) FightUtil.GetRole({id}):OnTriggerAnim()");
                    if (!dead.Contains(id))
                        inIce.Add(id);
                    isNewModel = true; // the old ice broke for a moment
                    break;
                case 3:
                    Do($"buff({id}, 3, {Ice})");
                    inIce.Remove(id);
                    break;
                case 4:
                    paused = !paused;
                    Do($"FightUtil.OnBattlePause({(paused ? "true" : "false")})");
                    break;
                case 5:
                    caster = caster == 0 ? id : 0;
                    helpers.Clear();
                    Do($"FightUtil.OnMainSkill({(caster != 0 ? "true" : "false")}, {id})");
                    break;
                case 6:
                    Do($"FightUtil.OnUnitSetActive({id}, {(random.Next(2) == 0 ? "true" : "false")})");
                    isNewModel = true;
                    break;
                case 7:
                    Do($"buff({id}, {(random.Next(2) == 0 ? 1 : 3)}, {Sheep})");
                    isNewModel = true;
                    break;
                default:
                    string order = Orders[random.Next(Orders.Length)];
                    Do(order.Replace("%", id.ToString()));
                    if (order == Strike)
                        helpers.Add(id);
                    break;
            }
            Pass(0.1f);
            foreach (uint each in ids.Where(each => Ctrl(each).GameObject.ActiveSelf))
            {
                string hero = $"hero {each:x} in step {step}";
                if (!paused)
                    runningSinceDeath[each] += 0.1f;
                Assert.True(AnimatorOf(each).Speed == (IsHeld(each) ? 0 : 1), hero);
                if (before[each].Held && IsHeld(each) && !(isNewModel && each == id))
                    Assert.True(before[each].Pose == AnimatorOf(each).CurrentState(), hero + " stirred");
                if (dead.Contains(each) && runningSinceDeath[each] > 1.5f) // a blow under way ends first
                    Assert.True(Plays(each, "die"), hero + " got up");
            }
        }

        bool IsHeld(uint id) =>
            paused || (!dead.Contains(id) && (inIce.Contains(id) || (caster != 0 && caster != id && !helpers.Contains(id))));
    }

    [Theory]
    [InlineData("FightUtil.OnBattlePause(true)", "FightUtil.OnBattlePause(false)")]
    [InlineData("FightUtil.OnMainSkill(true, 0x101)", "FightUtil.OnMainSkill(false, 0x101)")]
    public void Who_joins_a_battle_that_stands_stands_too(string hold, string release)
    {
        Muster("unit(0x101)");
        Do(hold + " FightUtil.OnUnitAdd(unit(0x201, { hero = { id = 2 } })) FightUtil.WalkRoleToPos(0x201, 0, 0, 1)");
        FinishLoads();
        Pass(2);
        Assert.Equal((0, 3), (AnimatorOf(Enemy).Speed, Hero(Enemy).Position.X));
        Do(release);
        Pass(0.5f);
        Assert.InRange(Hero(Enemy).Position.X, 1, 2);
        Pass(0.6f);
        Assert.Equal((1, 0), (AnimatorOf(Enemy).Speed, Hero(Enemy).Position.X));
    }

    [Theory]
    [InlineData(Flight, "FightUtil.OnBattlePause(true)")]
    [InlineData("FightUtil.OnBattlePause(true)", Flight)]
    public void A_hero_that_grows_or_is_knocked_off_the_field_stops_in_a_pause(string first, string second)
    {
        Muster("unit(0x101)");
        Do(first);
        Ctrl(Own).OnRoleTweenScale(1, 2, false);
        Pass(0.2f);
        Do(second);
        var (position, scale) = (Hero(Own).Position, Hero(Own).GetBody()!.LocalScale.X);
        Pass(1);
        Assert.Equal((position, scale), (Hero(Own).Position, Hero(Own).GetBody()!.LocalScale.X));
        Do("FightUtil.OnBattlePause(false)");
        Pass(0.5f);
        Assert.True(Hero(Own).Position != position && Hero(Own).GetBody()!.LocalScale.X > scale);
    }

    [Fact]
    public void Nobody_appears_or_goes_in_a_pause()
    {
        Muster("unit(0x101), unit(0x201)");
        Do("FightUtil.OnUnitAdd(unit(0x102, { bornDelay = 1 })) FightUtil.OnDelayUnitRemove(0x101, 1000) FightUtil.OnUnitRemove(0x201)");
        Pass(0.5f);
        Do("FightUtil.OnBattlePause(true) FightUtil.OnUnitAdd(unit(0x202, { bornDelay = 1 }))");
        FinishLoads();
        Pass(9);
        Assert.Equal((true, false, false, true), Field());
        Do("FightUtil.OnBattlePause(false)");
        Pass(0.4f);
        Assert.Equal((true, false, false, true), Field());
        Pass(0.2f);
        Assert.Equal((false, true, false, true), Field());
        Pass(3.4f);
        Assert.Equal((false, true, true, false), Field());

        static (bool Leaver, bool Born, bool BornInPause, bool Body) Field() =>
            (Scene.GetRoleById(Own) != null, IsShown(Own2), IsShown(Enemy2), IsShown(Enemy));

        static bool IsShown(uint id) => Hero(id).GetBody()?.GameObject.ActiveSelf == true;
    }

    [Fact]
    public void Who_enters_anew_is_not_removed_for_its_former_life()
    {
        Muster("unit(0x101)");
        Do("FightUtil.OnUnitRemove(0x101) FightUtil.OnDelayUnitRemove(0x101, 3000)");
        Pass(2);
        Do("FightUtil.OnUnitAdd(unit(0x101))");
        FinishLoads();
        Pass(3);
        Assert.True(Ctrl(Own).GameObject.ActiveSelf);
    }

    [Fact]
    public void Who_is_killed_hidden_or_removed_before_its_model_comes_is_so_when_it_comes()
    {
        Do(
            """
            FightUtil.OnUnitList { unit(0x101), unit(0x102), unit(0x201) }
            FightUtil.OnUnitStateChange(0x101, 1) FightUtil.OnUnitSetActive(0x102, false) FightUtil.OnUnitRemove(0x201)
            """
        );
        FinishLoads();
        Pass(0.1f);
        Assert.True(Plays(Own, "die") && Hero(Own).isDead && !Ctrl(Own).bloodTransform!.GameObject.ActiveSelf);
        Assert.False(Ctrl(Own2).GameObject.ActiveSelf);
        Pass(4);
        Assert.Null(Hero(Enemy).GetBody());
    }

    [Theory]
    [InlineData("", 2.5f, "FightUtil.OnUnitList { unit(0x101) }")] // the body still dissolves
    [InlineData("FightUtil.OnUnitSetActive(0x101, false)", 4.1f, "FightUtil.OnUnitAdd(unit(0x101))")]
    public void Who_was_removed_can_enter_again(string first, float after, string enter)
    {
        Muster("unit(0x101)");
        Do(first + " FightUtil.OnUnitRemove(0x101)");
        Pass(after);
        Do(enter);
        FinishLoads();
        Pass(5);
        Assert.True(Ctrl(Own).GameObject.ActiveSelf && !Hero(Own).isDead && Plays(Own, "fightidle"));
    }

    [Fact]
    public void Heroes_on_one_spot_keep_their_facing()
    {
        Muster("unit(0x101), unit(0x102, { posx = -3000, posy = 0 })");
        Do("FightUtil.LookAt(0x101, 0x102) FightUtil.LookAtDir(0x102, Vector3.New(0, 0, 0))");
        Assert.All([Own, Own2], id => Assert.Equal(1, Hero(id).GetBody()!.Forward.X, 3));
    }
}
