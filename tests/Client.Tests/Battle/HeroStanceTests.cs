/*
 * Checks how heroes hold or change their stance when orders meet a pause, a skill, a stun, a
 * removal or a model that comes late. The tests muster units, give orders as scripts through Do,
 * let Pass move the clock, and then read the heroes and their animators. Where a test calls
 * FinishLoads itself, the orders before that call are given while models may still be on their
 * way.
 */
using System.Numerics;
using Engine;
using kq;
using kq.BattleScene;
using Xunit;

namespace Client.Tests.Battle;

public sealed class HeroStanceTests : HeroActionTest
{
    const string Flight = "FightUtil.OnUnitFly(0x101, 2, 0, 1, Vector3.New(0, 0, 0))";

    static Animator AnimatorOf(uint id) => Ctrl(id).GetComponent<Animator>()!;

    [Theory]
    [InlineData("FightUtil.OnBattlePause(true)", "FightUtil.OnBattlePause(false)")]
    [InlineData("FightUtil.OnMainSkill(true, 0x101)", "FightUtil.OnMainSkill(false, 0x101)")]
    public void Who_joins_a_battle_that_stands_stands_too(string hold, string release)
    {
        Muster("unit(0x101)");
        Do(hold + " FightUtil.OnUnitAdd(unit(0x201, { hero = { id = 2 } })) FightUtil.WalkRoleToPos(0x201, 0, 0, 1)");
        FinishLoads();
        Pass(2);
        // The walk was to take one second and two have passed, so a hold that let it run would
        // show 0 here instead of the start at 3. After the release the whole second still has to
        // run: about 1.5 at half time, 0 after 1.1 s.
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
        // The growth begins between the two orders, so one row starts it before the pause and the
        // other within it. Both must stand still until the release and then go on.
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
    public void A_hit_does_not_wake_a_hero_whom_it_stuns()
    {
        Muster();
        Do($"FightUtil.OnUnitBeAttack(0x101, 0x201, 1, 0) FightUtil.GetRole(0x201):PlayAnimation({eRoleAnimaState.STUN})");
        // The hit comes before the stun in the same script. The wait of a second gives the end of
        // the hit time to replace the stun, which it must not do.
        Pass(1);
        Assert.True(Plays(Enemy, "stun"));
    }

    [Fact]
    public void A_hero_may_be_stunned_in_the_frame_in_which_it_appears()
    {
        Muster();
        Do("FightUtil.OnUnitSetActive(0x101, false)");
        Pass(0.1f);
        // Both orders stand in one script, so no time passes between the hero's return and its
        // stun.
        Do("FightUtil.OnUnitSetActive(0x101, true) FightUtil.GetRole(0x101):PlayAnimation(5)");
        Pass(0.5f);
        Assert.True(Plays(Own, "stun"));
    }

    [Theory]
    [InlineData("FightUtil.OnMainSkill(true, 0x101)", true)]
    [InlineData("FightUtil.OnSuperMainSkill(true)", true)]
    [InlineData("FightUtil.OnBattlePause(true)", false)]
    public void A_skill_throws_heroes_who_stand_still_for_it_but_a_pause_stops_them(string hold, bool flies)
    {
        Muster();
        Do(hold + " FightUtil.DoHitAnim(0x201, 0x101, 'knock', 1, 2, 1)");
        Pass(0.5f);
        // The hero that is hit, 0x201, is not the one named by the skill. Half a second into the
        // throw it must be in the air, or still on the ground if the battle is paused.
        Assert.Equal(flies, Hero(Enemy).Position.Y > 0.5f);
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
        // Half a second ran before the pause, and the nine seconds within it must not count. After
        // the release the clock stands at 0.9 s (nothing has changed), 1.1 s (the delays of one
        // second are over) and 4.5 s. Hero 0x202 was added in the pause, so its own delay starts
        // at the release and is still running at the second of these moments.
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

        // A hero without a model gives null, which is not equal to true, and so counts as not
        // shown.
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
        // The removal was due after 3 s and the hero came back after 2, so the old date falls one
        // second into the new life. Waiting three seconds passes it.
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
        // The kill, the hiding and the removal are all ordered in the script that lists the units,
        // so they have to be kept until the models arrive here.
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
        // The wait runs well past the time that the first removal needs, so a leftover of it would
        // hide the hero again.
        Pass(5);
        Assert.True(Ctrl(Own).GameObject.ActiveSelf && !Hero(Own).isDead && Plays(Own, "fightidle"));
    }

    [Fact]
    public void Heroes_on_one_spot_keep_their_facing()
    {
        Muster("unit(0x101), unit(0x102, { posx = -3000, posy = 0 })");
        // Hero 0x102 is placed on the starting point of 0x101, so the direction between them is
        // zero, as is the one given to LookAtDir. Neither has a length to turn by, and both must
        // go on facing along positive x.
        Do("FightUtil.LookAt(0x101, 0x102) FightUtil.LookAtDir(0x102, Vector3.New(0, 0, 0))");
        Assert.All([Own, Own2], id => Assert.Equal(1, Hero(id).GetBody()!.Forward.X, 3));
    }
}
