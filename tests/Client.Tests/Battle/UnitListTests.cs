/*
 * Checks how lists of units from the scripts become heroes with models, and that each list reports
 * the end of its loading. Muster sends a list and sees it through, whereas a bare Do leaves models
 * on their way until FinishLoads, which lets tests step in between. LoadingEnds counts the
 * reports, CopiesInUse shows which model copies are out, and Lua tables with weak keys reveal what
 * the host still holds. Beyond plain lists the tests cover faulty elements, repeated units, late
 * births, changed models and release after the battle.
 */
using System.Numerics;
using Engine;
using kq.model;
using Xunit;

namespace Client.Tests.Battle;

public sealed class UnitListTests() : BattleTest(Formations)
{
    /// <summary>
    /// The base row 7 points to level 70, but the level table has no rows. A soldier with id 7 thus
    /// fails at the second lookup, and one with another id at the first.
    /// </summary>
    const string Formations = """
        create table SoldierbaseConfig(id int, lvlID int); insert into SoldierbaseConfig values (7, 70);
        create table SoldierlvlConfig(id int, lvl int, model text);
        """;

    int LoadingEnds => TimesHeard("battle.role.load.end");

    /// <summary>
    /// The high byte of the id decides the side. Units of 0x3xx belong to the own side, yet look
    /// the other way.
    /// </summary>
    [Theory]
    [InlineData(0x102, battleSide.SELF, 1)]
    [InlineData(0x201, battleSide.ENEMY, -1)]
    [InlineData(0x305, battleSide.SELF, -1)]
    public void A_hero_stands_armed_on_its_place_and_faces_the_other_side(uint id, battleSide side, int facing)
    {
        Muster(
            $"unit({id}, {{ posx = 3170, posy = -999, hp = 10.5, anger = 11.5, isBoss = 2, modelScale = 2, hero = {{ id = 1, skill = {{ 4, 5 }} }} }})"
        );
        var hero = Hero(id);
        var record = hero.unitInfo;
        // Halves go to the even neighbour, so 10.5 becomes 10 and 11.5 becomes 12. An isBoss of 2
        // does not make a boss.
        Assert.Equal((10u, 10u, 12u, false, ""), (record.hp, record.hpInit, record.angerInit, record.isBoss, record.ColorName));
        Assert.Equal([4u, 5u], record.hero.skill);
        // Places are cut to whole units towards zero: 3170 gives 3, and -999 gives 0, where
        // rounding would give -1.
        Assert.Equal((side, new Vector3(3, 0, 0)), (hero.roleType, hero.Position));
        Assert.Equal(facing, hero.GetBody()!.Forward.X, 3);
        // The modelScale of 2 multiplies the 1.5 that this model has on its own.
        Assert.Equal(3, hero.GetBody()!.LossyScale.Y, 3);
        Assert.Equal(
            ["Custom/role_battle", "Custom/role_battle"],
            hero.GetBody()!.GameObject.GetComponentsInChildren<MeshRenderer>().Select(renderer => renderer.SharedMaterial!.Shader!.Name)
        );
        // The list is the host's own and counts from zero even in Lua, so index 1 is the second
        // skill, 5.
        Assert.Equal($"{id} 5", Do($"local info = FightUtil.GetRole({id}).unitInfo return info.ctrl.unitID, info.hero.skill[1]"));
    }

    [Theory]
    [InlineData("7", "it is not a table")]
    [InlineData("{ unitID = 0x102 }", "unit 258 has no table 'hero'")]
    [InlineData("unit(0x102, { hp = {} })", "unitID 258: hp: a table is no number")]
    [InlineData("unit(0x102, { hp = 'abc' })", "unitID 258: hp: 'abc' is no number")]
    public void A_faulty_element_costs_its_own_unit_only(string faulty, string error)
    {
        // The same element is sent twice, as the second of three and later alone, so its position
        // in the message changes from 2 to 1.
        ExpectError("OnUnitList error: element 2: " + error, "OnUnitList error: element 1: " + error);
        Muster($"unit(0x101), {faulty}, unit(0x201, {{ anger = -1 }})");
        Assert.Equal([0x101u, 0x201u], Scene.allRoles.Keys.Order());
        Assert.Equal(1, LoadingEnds);
        Do($"FightUtil.OnUnitList {{ {faulty} }}"); // the scripts wait for the end of this list too
        Assert.Equal(2, LoadingEnds);
    }

    [Fact]
    public void Loading_ends_exactly_once_whatever_becomes_of_the_models()
    {
        AllowError("hero not found:", "load role error");
        string[] kinds =
        [
            "hero = { id = 1 }",
            "hero = { id = 2 }",
            "hero = { id = 3 }",
            "hero = { id = 99 }",
            "isSoldier = 1",
            "isSoldier = 1, hero = { id = 7 }",
        ];
        // A fixed seed repeats the same 80 rounds. They mix models that load, heroes and soldiers
        // without a configuration, and pooled models that are there at once.
        var random = new Random(21);
        for (int round = 0; round < 80; round++)
        {
            Scene.DestroyAllRoles();
            Assert.Empty(CopiesInUse());
            models.ClearPoolModel();
            Warm([.. new[] { "role/knight", "role/archer", "weapon2/axe_r" }.Where(_ => random.Next(2) == 0)]);
            Heard.Clear();

            // One to six ids are drawn from six values, so a list may name a unit twice. The array
            // is filled at once, because a lazy query would draw new ids each time it is read.
            uint[] ids = [.. Enumerable.Range(0, random.Next(1, 7)).Select(_ => (uint)random.Next(0x101, 0x107))];
            Do($"FightUtil.OnUnitList {{ {string.Join(',', ids.Select(id => $"unit({id}, {{ {kinds[random.Next(kinds.Length)]} }})"))} }}");
            // About a quarter of the units go while their models may still be loading. Their share
            // of the wait must be settled, or the list would never report its end.
            foreach (uint id in ids.Where(_ => random.Next(4) == 0))
            {
                if (random.Next(2) == 0)
                    Scene.DestoryRole(id);
                else
                    Scene.GetRoleById(id)?.Dispose();
            }
            // The report may already have come when nothing had to be loaded, but not while a
            // remaining role still waits for its model.
            Assert.True(LoadingEnds == 0 || !Scene.allRoles.Values.Any(role => role.IsModelOnItsWay), $"round {round} ended early");
            FinishLoads();
            Assert.Equal((round, 1, 1), (round, TimesHeard("scene.init.end"), LoadingEnds));
        }
    }

    [Fact]
    public void A_hero_that_is_sent_again_gets_a_model_only_when_it_has_none()
    {
        // The first list is overtaken by the second. The two together yield one copy and one
        // report, and the later place counts.
        Do("FightUtil.OnUnitList { unit(0x101, { hero = { id = 2 } }) }");
        Muster("unit(0x101, { posx = -5000 })"); // while the first model is on its way
        var hero = Hero(Own);
        Assert.Equal((1, 1, -5f), (CopiesInUse().Count, LoadingEnds, hero.Position.X));

        Muster("unit(0x101, { posx = -4000 })");
        // A hero that has its model stays at -5; the new place is just noted in originalPos.
        Assert.Equal((1, 2, -5f, -4f), (CopiesInUse().Count, LoadingEnds, hero.Position.X, hero.originalPos.X));

        // Without a body and marked dead, the hero needs a new model. The list then also puts it
        // on its new place and brings it back to life.
        hero.ctrl!.SetRoleState(RoleState.DIE);
        hero.Dispose();
        Muster("unit(0x101, { posx = -2000 })");
        Assert.Equal((3, -2f, false), (LoadingEnds, hero.GetBody()!.Position.X, hero.isDead));
    }

    [Theory]
    [InlineData("")]
    [InlineData("FightUtil.OnMainSkill(true, 0x101)")] // the skill summons the hero
    public void An_added_hero_appears_after_its_delay_and_announces_the_end_of_loading_again(string during)
    {
        Muster();
        Do(during);
        // The report and the birth effect come at once, the model after a second. It is still
        // hidden at 0.9 s and visible at 1.1 s, with or without a main skill running.
        Do("FightUtil.OnUnitAdd(unit(0x102, { bornFx = 'spark', bornDelay = 1 }))");
        Assert.Equal((2, 1), (LoadingEnds, effects.Count));
        var model = Hero(Own2).GetBody()!.GameObject;
        Pass(0.9f);
        Assert.False(model.ActiveSelf);
        Pass(0.2f);
        Assert.True(model.ActiveSelf);
    }

    [Theory]
    [InlineData("FightUtil.OnUnitStateChange(0x102, 0)")]
    [InlineData("FightUtil.OnUnitReset(0x102)")]
    [InlineData("FightUtil.OnUnitReliveEffect(0x102)")]
    [InlineData("FightUtil.OnUnitList { unit(0x102) }")]
    public void A_hero_that_falls_before_its_birth_comes_when_it_rises(string rise)
    {
        Muster();
        // The fall comes before the birth is due. When the delay runs out the hero must stay
        // hidden, and whichever event raises it must show it.
        Do("FightUtil.OnUnitAdd(unit(0x102, { bornDelay = 1 })) FightUtil.OnUnitStateChange(0x102, 1)");
        Pass(2);
        Assert.False(Hero(Own2).GetBody()!.GameObject.ActiveSelf);
        Do(rise);
        Pass(0.5f);
        Assert.True(Hero(Own2).GetBody()!.GameObject.ActiveSelf);
    }

    [Fact]
    public void A_changed_hero_keeps_its_place_and_wears_the_model_asked_for_last()
    {
        Muster("unit(0x101)");
        var hero = Hero(Own);
        hero.Position = new(7, 0, 2);
        // The second change comes before the first model has loaded, so the first must be dropped
        // whichever of them is ready sooner.
        Do("FightUtil.OnUnitChange(unit(0x101, { hero = { id = 2 } })) FightUtil.OnUnitChange(unit(0x101, { hp = 5 }))");
        FinishLoads();
        Assert.Equal(0, Vector3.Distance(new(7, 0, 2), hero.Position), 3);
        // The two copies are the body and the weapon on its bone. A third would be a leftover of
        // the model that was replaced.
        Assert.Equal((5u, 2), (hero.ctrl!.uinfo.hp, CopiesInUse().Count));
        Assert.Equal(1.5f, hero.GetBody()!.LossyScale.X, 3);
        Assert.Equal(1, hero.GetBone("H_weapon_R")!.ChildCount);
    }

    [Fact]
    public void No_script_value_is_held_longer_than_it_is_needed()
    {
        ExpectError("hero not found:99", "OnUnitList error:");
        // The keys of held are weak, so entries vanish once nobody else refers to them. Each
        // callback captures a table of its own, which makes it a separate closure that can be
        // counted.
        Do(
            """
            held = setmetatable({}, { __mode = 'k' })
            function watch(value) held[value] = true return value end
            function callback() local own = {} return watch(function() return own end) end
            function count() collectgarbage() collectgarbage() local n = 0 for _ in pairs(held) do n = n + 1 end return n end
            FightUtil.OnUnitList(watch { watch(unit(0x105, { hp = 'x' })), 7 })
            """
        );
        Muster("watch(unit(0x101)), watch(unit(0x102)), watch(unit(0x103, { hero = { id = 99 } }))");
        // The walks of 0x101 cover the ways to lose a callback: no time, replaced by the next
        // walk, and finished within the 0.5 s. Unit 0x109 does not exist, so its callback has
        // nobody to wait for. The 9 s walk of 0x102 is the one still running at the count.
        Do(
            """
            FightUtil.OnUnitList(watch { watch(unit(0x101)) })
            FightUtil.OnUnitChange(watch(unit(0x102)))
            FightUtil.OnUnitChange(watch(unit(0x109)))
            LuaMessenger.Broadcast('battle.unit.list', { watch { watch(unit(0x101)) } })
            LuaMessenger.Broadcast('battle.unit.add', { watch(unit(0x101)) })
            LuaMessenger.Broadcast('battle.unit.change', { watch(unit(0x109)) })
            FightUtil.MoveRoleHasCallBack(0x101, 0, 1, 1, 0, true, 0, callback())
            FightUtil.MoveRoleHasCallBack(0x101, 0, 2, 2, 9, true, 0, callback())
            FightUtil.MoveRoleHasCallBack(0x101, 0, 3, 3, 0.2, true, 0, callback())
            FightUtil.MoveRoleHasCallBack(0x109, 0, 3, 3, 1, true, 0, callback())
            FightUtil.MoveRoleHasCallBack(0x102, 0, 3, 3, 9, true, 0, callback())
            """
        );
        Pass(0.5f);
        Assert.Equal("3", Do("return count()")); // the host still holds two unit tables and the callback of one running walk
        QuitBattle();
        // A list that arrives with no battle open must be let go as well, so this table is also
        // among those that have to be gone.
        Do("FightUtil.OnUnitList(watch {})");
        Assert.Equal("0", Do("return count()"));
    }
}
