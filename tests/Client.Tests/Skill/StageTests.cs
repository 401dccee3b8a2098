/*
 * Follows skills through their stages, from PREPARE and START to ACTION, SHRINK or an interrupt,
 * and checks where effects stand, how long they live and what ends them. It also covers the scene
 * around the skills: pausing during main skills, side centres, wave changes, the winners' bonus
 * and the target search. Most tests send actions with Act and let time run with Pass before they
 * look at poses, scales or ended effects. The skills added here get their show rows by id range,
 * so a new id falls under those inserts as well.
 */
using System.Numerics;
using Engine;
using kq.skill;
using Xunit;
using static kq.skill.SkillActionCode;

namespace Client.Tests.Skill;

public sealed class StageTests() : SkillTest(Tables)
{
    /// <summary>Skill 1xy covers an area with range type x and cast type y; skill 2x has a start effect with position type x.</summary>
    const string Tables = """
        insert into SkillConfig(id, casttype, range2, starttm, synctime, skillmid) values
          (152, '2|300|4', '5', 500, 200, 1), (154, '4|300|4', '5', 500, 200, 0), (135, '5|300|4', '3', 500, 200, 0),
          (131, '1', '3', 0, 0, 0), (112, '2|300|4', '1', 0, 0, 0), (159, '9', '5', 0, 0, 0),
          (22, '1', '5', 0, 0, 0), (23, '1', '1', 0, 0, 0), (24, '1', '1', 0, 0, 0), (26, '1', '1', 0, 0, 0), (27, '1', '1', 0, 0, 0),
          (30, '1', '1', 0, 0, 0);
        insert into SkillShowConfig(id, effect) select id, 'unknown|endless' from SkillConfig where id > 100;
        insert into SkillShowConfig(id, start, startTarget) select id, 'spark', id - 20 from SkillConfig where id between 20 and 29;
        insert into SkillShowConfig(id, skilltype, actidx, start, startTarget) values (30, 1, 1, 'blades|unknown|spark|spark', '3|3|3');
        """;

    [Theory]
    [InlineData(152, 0, 0.5f, 1.9f, "interrupt")] // the effect stands midway between the targets that exist
    [InlineData(154, 3, 0, 1.9f, "target's end")]
    [InlineData(135, -3, 0, 1.9f, "")]
    [InlineData(131, -3, 0, 0, "")]
    [InlineData(112, 3, 0, 0, "")]
    public void An_area_effect_has_the_place_life_and_end_of_its_range_and_cast_type(int skill, float x, float z, float life, string endsAt)
    {
        // 0x2ff does not exist and is left out of the middle: 0x102 at (-3, 0, 1) and 0x201 at (3,
        // 0, 0) give (0, 0, 0.5). The list also names an unknown effect, which must not stop
        // 'endless'.
        Act(Own, skill, START, "realTargets = { 0x102, 0x201, 0x2ff }");
        var effect = Assert.Single(Live("endless"));
        AssertAt(new(x, 0, z), effect.m_obj.Transform.Position);
        // The 1.9 equals 0.5 s of starttm, 0.2 s of synctime and 4 times 0.3 s from the cast type.
        // Skill 112 has the same cast type but range type 1, and its end time stays 0.
        Assert.Equal(life, effect.m_fEndTm, 3);
        Assert.Equal(skill == 131, effect.m_obj.Transform.Parent != null);

        // The two possible ends are tried in turn: first the caster's interrupt, then the removal
        // at the target. An effect with neither end must outlast both.
        Hero(Own).OnSkillStageInterrupt();
        Pass(0.05f);
        Assert.Equal(endsAt == "interrupt", Live("endless").Count == 0);
        Hero(Enemy).RemoveTagEffect();
        Pass(0.05f);
        Assert.Equal(endsAt != "", Live("endless").Count == 0);
        // The caster's list must lose the effect when it ends, and keep it while it lives.
        Assert.Equal(endsAt != "", Stages.mapSkillEffect[Own].Count == 0);
    }

    [Theory]
    [InlineData(Sweep, 3, 1.5f, 0)]
    [InlineData(22, 5.04f, 0, -1.5f)]
    [InlineData(23, -3, 1.5f, 0)]
    [InlineData(24, -3.17f, 0, -1.5f)]
    [InlineData(26, 3, 1.5f, 0)]
    [InlineData(27, 3, 0, 0)]
    public void A_start_effect_stands_where_its_position_type_says(int skill, float x, float y, float z)
    {
        // The stage matters for the side centres: for side 2 and range type 5, as in skill 22,
        // stage 1 gives x = 5.04 but stage 0 gives 3.17.
        Scene.OnBattleStageChange(1, 0);
        Act(Own, skill, PREPARE);
        AssertAt(new(x, y, z), Assert.Single(Live("spark")).m_obj.Transform.Position);
    }

    [Fact]
    public void A_start_effect_on_a_formation_stands_at_its_position_and_the_pose_is_played()
    {
        var formation = AddFormation(0x203);
        Act(Own, Sweep, PREPARE, "target = 0x203");
        Pass(0.15f);
        // The same position type puts the effect 1.5 above a hero, but right at the position of a
        // formation.
        AssertAt(formation.Position, Assert.Single(Live("spark")).m_obj.Transform.Position);
        Assert.True(Plays(Own, "attack1"));
    }

    [Fact]
    public void Missing_weapons_rows_and_list_values_cost_neither_the_other_effects_nor_the_pose()
    {
        Act(Own, 30, PREPARE);
        Pass(0.15f);
        // Blades are bound to extra weapons, which this hero lacks, so none appear. Both sparks
        // do, though the second has no value of its own in '3|3|3'.
        Assert.Equal((0, 2), (Live("blades").Count, Live("spark").Count));
        Assert.True(Plays(Own, "attack1"));

        // With two extra weapons the single 'blades' entry gives one effect on each, in the order
        // of the array.
        Hero(Own2).bp!.weapon_others = [new GameObject("first"), new GameObject("second")];
        Act(Own2, 30, PREPARE);
        Assert.Equal(["first", "second"], Live("blades").Select(effect => effect.m_obj.Transform.Parent!.Name));
    }

    [Fact]
    public void A_stage_beyond_the_start_list_has_only_its_sound_and_cast_type_9_no_area()
    {
        List<(string, float)> sounds = [];
        Messenger.AddListener<string, float>("audio.play.sound", (name, delay) => sounds.Add((name, delay)));
        Act(Own, 159, START);
        // The start list of Sweep has one entry, for stage 0, so stage 1 finds no effect and
        // leaves the idle pose, but still plays the sound with its 250 ms as 0.25 s.
        Act(Own, Sweep, PREPARE, "stage = 1");
        Pass(0.1f);
        Assert.Equal([("slash", 0.25f)], sounds);
        Assert.Equal(0, effects.Count);
        Assert.True(Plays(Own, "fightidle"));
    }

    [Fact]
    public void Heroes_go_on_when_the_last_main_skill_has_struck_though_scripts_fail_on_the_way()
    {
        ExpectError("broken listener");
        // Both listeners fail on purpose, to show that an error in a script does not keep the
        // heroes paused.
        Do(
            "for _, name in ipairs { 'battle.skill.arean.status', 'battle.skill.use.end' } do LuaMessenger.AddListener(name, function() error('broken listener') end) end"
        );
        Act(Own, Sweep, START, "skilltype = 1");
        Act(Own2, Sweep, START, "skilltype = 1");
        Hero(Enemy).OnPause(true);
        Assert.Equal([9, 9], Live("dazhao_baodian").Select(burst => burst.m_obj.Transform.GetChild(0).GameObject.Layer));
        Pass(0.5f);
        Assert.Equal(2, TimesHeard("battle.mainskill.prepare.end"));
        Assert.Equal(1.25f, Hero(Own).GetBody()!.LocalScale.X, 3);

        // Two main skills are under way, so the first strike must leave the enemy paused; only the
        // second lets all go on, and announces it once.
        Act(Own, Sweep, ACTION, "skilltype = 1");
        Assert.True(Hero(Enemy).ctrl!.m_bPauseCtrl);
        Act(Own2, Sweep, ACTION, "skilltype = 1");
        Assert.False(Hero(Enemy).ctrl!.m_bPauseCtrl);
        Assert.Equal(1, TimesHeard("BATTLE_ROLE_ALL_CONTINUE"));

        // The body was enlarged to 1.25 at the start and must be back at 1 when the shrinking is
        // over.
        Act(Own, Sweep, SHRINK, "skilltype = 1");
        Pass(0.7f);
        Assert.Equal(1, Hero(Own).GetBody()!.LocalScale.X, 3);
    }

    [Fact]
    public void A_boss_announces_its_main_skill_without_a_burst_and_can_be_broken()
    {
        Muster("unit(0x203, { eType = 1, isBoss = 1 })");
        int singing = 0;
        Messenger.AddListener<int>("BATTLE_NPC_MAIN_SKILL_SING", milliseconds => singing = milliseconds);
        Act(0x203, Sweep, START, "skilltype = 1");
        // The announced time is the starttm of skill 1.
        Assert.Equal(700, singing);
        Assert.Empty(Live("dazhao_baodian"));
        Assert.Single(Live("spark"));

        // Calls the handler directly with a record made by hand. Row 18 of the text that follows
        // is in ColorTableConfig, not among the font rows of the test tables.
        Stages.SkillStageInterrupt(Record("unitid = 0x203, skillid = 1, skilltype = 1, action = 6"));
        Pass(0.05f);
        Assert.Equal(18, Assert.Single(Texts.Shown).Row);
        Assert.Equal(1, TimesHeard("BATTLE_MAIN_SKILL_BREAK"));
        Assert.Empty(Live("spark"));
    }

    [Theory]
    [InlineData(1, 2, 5, 0, 5.04f)]
    [InlineData(0, 2, 5, 0, 3.17f)]
    [InlineData(1, 1, 4, 0, -3.17f)]
    [InlineData(1, 1, 7, -1, -3.17f)]
    [InlineData(1, 1, 7, -2, -5.04f)]
    [InlineData(1, 1, 8, -2, -5.04f)]
    [InlineData(1, 2, 8, -2, 3.17f)]
    public void The_centre_of_a_side_is_that_of_the_row_which_the_range_type_finds(int stage, int side, int range, int ownColumn, float x)
    {
        Scene.OnBattleStageChange(stage, 1);
        // Only the grid column changes, not the hero's position. For range types 7 and 8 it
        // selects the own row: -1 gives 3.17 from the middle and -2 gives 5.04. Side 2 stays at
        // 3.17 even with -2.
        Hero(Own).unitInfo.gridPos.x = ownColumn;
        Assert.Equal(new Vector3(x, 0, -1.5f), Scene.GetSideCenterPos(side, range));
    }

    [Fact]
    public void The_opening_stage_brings_own_heroes_home_and_a_wave_clears_the_field()
    {
        Hero(Own).Position = Hero(Enemy).Position = new(0, 1, 5);
        // Stage 0 moves only the own hero back to his place; the enemy stays where the line above
        // put him.
        Scene.OnBattleStageChange(0, 0);
        AssertAt(new(-3, 0, 0), Hero(Own).Position);
        AssertAt(new(0, 1, 5), Hero(Enemy).Position);

        // Starts a main skill and never lets it strike, so that the new wave has effects and a set
        // curUseDaZhao to clear.
        Act(Own, Sweep, START, "skilltype = 1");
        Do("LuaMessenger.Broadcast('battle.wave.change', { { curWaveNum = 2, totalWaveNum = 3 } })");
        Pass(0.05f);
        Assert.Equal((2, 3, 0), (Scene._wave, Scene._totalWaveNum, effects.Count));
        Assert.False(Hero(Own).curUseDaZhao);
    }

    [Fact]
    public void The_bonus_of_the_winners_shows_on_the_formations_of_their_side()
    {
        var own = AddFormation(0x103);
        AddFormation(0x203);
        Do("LuaMessenger.Broadcast('BATTLE_SOLIDER_STATE_BUFF', { '1', '1', '8' })");
        // Two bonus rows share idx 1 and skillid 8; the one with fubenType 1 applies, giving word
        // 36 and 'spark'. The formation 0x203 gets no text.
        Assert.Equal([(0x103u, 36)], Texts.Shown.Select(text => (text.Unit, text.Row)));
        Assert.Equal(own.Soldiers.Count, Live("spark").Count);
    }

    [Fact]
    public void The_target_search_finds_the_nearest_opponent_among_the_registered_fighters()
    {
        var asker = Hero(Own).ctrl!;
        Assert.Null(Scene.findTarget(asker));
        // Until both flags are set the search finds nobody. Setting them on all four also makes
        // the own neighbour a candidate, only 1 away, whom the search must pass over.
        foreach (var hero in Scene.allRoles.Values)
            hero.unitInfo.isSoldier = hero.ctrl!.startMoveToPos = true;
        Assert.Same(Hero(Enemy).ctrl, Scene.findTarget(asker));
        Scene.DestoryRole(Enemy);
        Assert.Same(Hero(Enemy2).ctrl, Scene.findTarget(asker));
        // The remaining enemy is 6 across and 1 deep, about 6.08 away, so a search distance of 6
        // just misses him.
        asker.finddis = 6;
        Assert.Null(Scene.findTarget(asker));
    }
}
