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
        Assert.Equal(600, Ctrl(Enemy).hp);
        Pass(8);
        Assert.Equal((-200, -200, 1000), (Ctrl(Enemy).hp, Ctrl(Enemy2).hp, Ctrl(Own).hp));
        Assert.Equal("513 514 ", Do("return fallen"));
        Assert.False(Ctrl(Enemy).GameObject.ActiveSelf);
    }

    [Fact]
    public void Without_a_path_finder_fighters_stand_still_and_one_line_says_so()
    {
        ExpectError("has no MyAStar");
        Enlist((Own, -3, 1), (Enemy, 3, 1));
        Pass(5);
        Assert.Single(ErrorTexts);
        Assert.Equal(-3, Hero(Own).Position.X);
    }

    [Fact]
    public void A_fighter_walks_the_grid_face_first_to_its_target_and_a_dead_one_stays_down()
    {
        _ = new GameObject("Plane");
        var marker = new GameObject("marker");
        new GameObject("cell").AddComponent<Reference>().Transform.SetParent(marker.Transform, false);
        new GameObject("grid").AddComponent<MyAStar>().reference = marker;
        Enlist((Own, 3, 101), (Enemy, -3, 1));
        Do("FightUtil.OnUnitStateChange(0x201, 1)");
        Pass(1.5f);
        Assert.True(Plays(Own, "walk") && Hero(Own).GetBody()!.Forward.X < -0.7f);
        Pass(2);
        Assert.True(Ctrl(Enemy).hp < 1000 && Ctrl(Own).checkAttackDis(Hero(Enemy).Position));
        Assert.Equal(-3, Hero(Enemy).Position.X);
    }

    /// <summary>Musters heroes with an AI, 1000 hit points and a defence of 1, on one line. A hero's first stop starts its AI.</summary>
    void Enlist(params (uint Id, int X, int Damage)[] fighters)
    {
        Do("function todie(self) fallen = (fallen or '') .. self.unitID .. ' ' end");
        Muster(
            string.Join(
                ", ",
                fighters.Select(fighter =>
                    $"unit({fighter.Id}, {{ hero = {{ id = 9 }}, posx = {fighter.X * 1000}, posy = 0, hp = 0, def = 1, damage = {fighter.Damage}, todie = todie }})"
                )
            )
        );
        foreach (var hero in Scene.allRoles.Values)
        {
            hero.unitInfo.isSoldier = true;
            hero.ctrl!.StopMove();
        }
    }
}
