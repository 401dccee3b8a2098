/*
 * Lets fighters with an AI loose on each other and checks whom they strike, how they walk and what
 * holds them back. Enlist musters them on one line and starts their AI; Pass then lets the fight
 * run, and scripts interfere through FightUtil. A hit takes the damage less the defence of 1, so
 * the damage numbers end in 1 to give round losses.
 */
using Engine;
using Xunit;

namespace Client.Tests.Battle;

public sealed class HeroAiTests : HeroActionTest
{
    [Fact]
    public void A_fighter_kills_what_is_in_reach_one_after_the_other()
    {
        Enlist((Own, 0, 401), (Enemy, 1, 1), (Enemy2, -1, 1));
        Pass(1);
        // One hit of 401 - 1 = 400 has landed. The third takes the victim to 1000 - 1200 = -200,
        // as hit points do not stop at zero. The enemies' damage of 1 is cancelled by the defence,
        // so the fighter stays at 1000.
        Assert.Equal(600, Ctrl(Enemy).hp);
        Pass(8);
        Assert.Equal((-200, -200, 1000), (Ctrl(Enemy).hp, Ctrl(Enemy2).hp, Ctrl(Own).hp));
        // The ids 0x201 and 0x202 in decimal, in the order in which todie was called.
        Assert.Equal("513 514 ", Do("return fallen"));
        Assert.False(Ctrl(Enemy).GameObject.ActiveSelf);
    }

    [Fact]
    public void Without_a_path_finder_fighters_stand_still_and_one_line_says_so()
    {
        ExpectError("has no MyAStar");
        Enlist((Own, -3, 1), (Enemy, 3, 1));
        Pass(5);
        // Two fighters want to walk for 5 seconds, yet the error is logged once, not per fighter
        // or frame.
        Assert.Single(ErrorTexts);
        Assert.Equal(-3, Hero(Own).Position.X);
    }

    [Fact]
    public void A_fighter_walks_the_grid_face_first_past_the_dead_to_a_living_target()
    {
        _ = new GameObject("Plane");
        var marker = new GameObject("marker");
        new GameObject("cell").AddComponent<Reference>().Transform.SetParent(marker.Transform, false);
        // The path finder takes its cell from the marker, so the marker and its child with the
        // Reference are built first.
        new GameObject("grid").AddComponent<MyAStar>().reference = marker;
        Enlist((Own, 3, 101), (Enemy, -3, 1), (Enemy2, 2, 1));
        // The nearer enemy, 1 away, dies before any time passes. The fighter must go past it to
        // the one 6 away.
        Do("FightUtil.OnUnitStateChange(0x202, 1)");
        Pass(1.5f);
        Assert.True(Plays(Own, "walk") && Hero(Own).GetBody()!.Forward.X < -0.7f);
        Pass(2);
        Assert.True(Ctrl(Enemy).hp < 1000 && Ctrl(Own).checkAttackDis(Hero(Enemy).Position));
        Assert.Equal((2, 1000), (Hero(Enemy2).Position.X, Ctrl(Enemy2).hp));
    }

    [Theory]
    [InlineData("FightUtil.OnBattlePause(true)", "FightUtil.OnBattlePause(false)")]
    [InlineData("FightUtil.OnMainSkill(true, 0)", "FightUtil.OnMainSkill(false, 0)")]
    [InlineData("freeze(0x101)", "buff(0x101, 3, 2)")]
    [InlineData("FightUtil.OnUnitSetActive(0x101, false)", "FightUtil.OnUnitSetActive(0x101, true)")]
    public void A_fighter_rests_while_it_is_held_and_then_fights_on(string hold, string release)
    {
        // A freeze waits for the end of a skill, so OnTriggerAnim is called to make it take hold
        // at once.
        Do("function freeze(id) buff(id, 1, 2) FightUtil.GetRole(id):OnTriggerAnim() end");
        Enlist((Own, 0, 101), (Enemy, 1, 1));
        Pass(1);
        Do(hold);
        // Read after the hold, since a hit may have landed before it. Once released, one to three
        // hits of 100 fit into 2.1 seconds.
        int left = Ctrl(Enemy).hp;
        Pass(5);
        Assert.Equal(left, Ctrl(Enemy).hp);
        Do(release);
        Pass(2.1f);
        Assert.InRange(left - Ctrl(Enemy).hp, 100, 300);
    }

    [Fact]
    public void A_fallen_fighter_is_dead_for_the_scripts_too_and_fights_again_once_it_has_risen()
    {
        Enlist((Own, 0, 1001), (Enemy, 1, 101));
        Pass(0.9f);
        Assert.True(Hero(Enemy).isDead);
        // A change of stage must not bring back the bar of a dead hero.
        Do("FightUtil.OnBattleStageChange(0, 0)");
        Assert.False(Ctrl(Enemy).bloodTransform!.GameObject.ActiveSelf);
        // The killer dies as its victim rises; otherwise it would strike again and the full 1000
        // could not be seen.
        Do("FightUtil.OnUnitStateChange(0x201, 0) FightUtil.OnUnitStateChange(0x101, 1)");
        Pass(1.5f);
        Assert.True(Ctrl(Enemy) is { hp: 1000, GameObject.ActiveSelf: true });
        Do("FightUtil.OnUnitStateChange(0x101, 0)");
        Pass(1);
        Assert.True(Ctrl(Own).hp < 1000);
    }

    /// <summary>Musters heroes with an AI, 1000 hit points and a defence of 1, on one line. A hero's first stop starts its AI.</summary>
    void Enlist(params (uint Id, int X, int Damage)[] fighters)
    {
        // Must be defined before Muster, as the units refer to it. The list starts as nil, hence
        // the "or".
        Do("function todie(self) fallen = (fallen or '') .. self.unitID .. ' ' end");
        Muster(
            string.Join(
                ", ",
                fighters.Select(fighter =>
                    $"unit({fighter.Id}, {{ hero = {{ id = 9 }}, posx = {fighter.X * 1000}, posy = 0, hp = 0, def = 1, damage = {fighter.Damage}, todie = todie }})"
                )
            )
        );
        // The flag is set before StopMove because that first stop starts the AI.
        foreach (var hero in Scene.allRoles.Values)
        {
            hero.unitInfo.isSoldier = true;
            hero.ctrl!.StopMove();
        }
    }
}
