/*
 * Builds the battle that the skill tests share: SQL rows for skills, effects and bullets, models
 * for the effects, and four mustered heroes. A test sends an action through Act, which calls the
 * Lua helper act and so FightUtil.OnSkillAction; Record instead makes the action data for direct
 * calls on Stages. The constants must match the ids in the tables. Subclasses can pass more SQL,
 * which runs after the tables here and may add rows to them.
 */
using System.Numerics;
using Client.Tests.Battle;
using Engine;
using kq.skill;
using Xunit;

namespace Client.Tests.Skill;

/// <summary>
/// A battle with two heroes a side, at x = ±3 and z = 0 and 1, and a skill of each kind. Scripts have
/// <c>act(unit, skill, action, fields)</c>. All effects are pooled, so they show in the next frame.
/// </summary>
public abstract class SkillTest : BattleTest
{
    // skills; Sweep is also the main skill of every hero
    protected const int Sweep = 1;
    /// <summary>
    /// Its row has only a fly effect, the dart, while Cord has only a link effect.
    /// </summary>
    protected const int Arrow = 2;
    protected const int Cord = 3;
    protected const int Rain = 4;
    /// <summary>
    /// Differs from Rain only in its cast type, 7 instead of 1; both play the same cinematic.
    /// </summary>
    protected const int RainOnAll = 5;
    /// <summary>
    /// Its row names the cinematic 'lost', for which the constructor adds no model.
    /// </summary>
    protected const int RainWithoutModel = 6;

    // bullets
    protected const int Tracing = 1;
    /// <summary>
    /// Has trace 0 and a moveparam of 1500, where Tracing has trace 1 and no moveparam.
    /// </summary>
    protected const int Untraced = 2;
    /// <summary>
    /// The one bullet with fxmove 0; it also has pos 1 and a waittime of 1500.
    /// </summary>
    protected const int Standing = 3;
    /// <summary>
    /// The same row as Tracing except for a waittime of 250.
    /// </summary>
    protected const int Late = 4;

    /// <summary>What the numbers over the heroes look like, and a troop of two soldiers.</summary>
    internal const string NumbersAndTroops = """
        create table FightFloatingFontConfig(id int, fontType int);
        insert into FightFloatingFontConfig(id) values (2), (3), (4), (5), (15), (26), (28), (32), (33), (34), (35), (36), (37), (41);
        insert into FightFloatingFontConfig values (1, 1);
        create table BuffEffectConfig(id int, fightId2 int); insert into BuffEffectConfig values (7, 41);
        create table ColorTableConfig(id int); insert into ColorTableConfig values (18);
        create table SoldierbaseConfig(id int, lvlID int, ModelCnt text, style1 text, proportion real);
        insert into SoldierbaseConfig values (9, 9, '2', '1&0,0:0,1|2&0,0:0,1', 1);
        create table SoldierlvlConfig(id int, lvl int, model text, weapon text); insert into SoldierlvlConfig values (9, 1, 'archer', '');

        """;

    /// <summary>
    /// HeroConfig and EffectConfig are only changed here, so they must exist before this runs.
    /// Columns left out of an insert stay null, which is how most skills come to have a single kind
    /// of effect.
    /// </summary>
    const string Tables = """
        update HeroConfig set mainskill = 1;
        insert into EffectConfig(id, lifetime, bind) values
          ('dart', 0, 'H_weapon_R'), ('cord', 500, 'hit'), ('dazhao_baodian', 300, 'hit'), ('blades', 1000, '8');
        create table SkillConfig(id int, name text, casttype text, range2 text, starttm int, synctime int, skillmid int);
        create table SkillShowConfig(id int, skilltype int, actidx int, sing text, start text, startTarget text, startDelay text,
          startSound text, soundDelay1 int, effect text, effectDelay text, fly text, link text, paoshow text, treatHit text,
          skillanim text, animtime int);
        insert into SkillConfig(id, name, casttype, range2, starttm) values
          (1, 'sweep', '1', '1', 700), (2, '', '1', '1', 0), (3, '', '1', '1', 0), (4, '', '1', '1', 0), (5, '', '7', '1', 0), (6, '', '1', '1', 0);
        insert into SkillShowConfig(id, skilltype, actidx, sing, start, startTarget, startSound, soundDelay1, effect, treatHit) values
          (1, 1, 1, 'spark', 'spark', '1', 'slash', 250, 'spark', 'spark');
        insert into SkillShowConfig(id, fly, link) values (2, 'dart', ''), (3, '', 'cord');
        insert into SkillShowConfig(id, skillanim, animtime) values (4, 'rain', 3000), (5, 'rain', 3000), (6, 'lost', 3000);
        create table BulletConfig(id int, fx text, fxmove int, trace int, pos int, waittime int, moveparam text);
        insert into BulletConfig values
          (1, 'dart', 1, 1, 0, 0, ''), (2, 'dart', 1, 0, 0, 0, '1500'), (3, 'spark', 0, 0, 1, 1500, ''), (4, 'dart', 1, 1, 0, 250, '');
        create table JiangZhanShengLiJiaChengConfig(idx int, fubenType int, skillid int, buffeffect text, descword int);
        insert into JiangZhanShengLiJiaChengConfig values (1, 2, 8, 'endless', 35), (1, 1, 8, 'spark', 36);
        """;

    /// <summary>
    /// The bone hit lies two levels below the model's root object MainHero, and the camera is a
    /// child too, so both are found only by a search that goes deeper than the top level.
    /// </summary>
    internal const string Cinematic = """
        <object name="MainHero"><object name="arm"><object name="hit" pos="0,5,0"/></object></object>
        <object name="pos1" pos="0,0,2"/>
        <object name="GameObject"><object name="Camera"><Camera/></object></object>
        """;

    /// <summary>
    /// Units below 512 (0x200) get 0x201 as target, the others 0x101. The fields are copied last,
    /// so they win over the defaults: { target = 0x203 } replaces the target.
    /// </summary>
    const string Helpers = """
        function act(unitid, skillid, action, fields)
          local made = { unitid = unitid, flyid = unitid, skillid = skillid, action = action, target = unitid < 512 and 0x201 or 0x101 }
          for key, value in pairs(fields or {}) do made[key] = value end
          FightUtil.OnSkillAction(made)
        end
        """;

    protected SkillTest(string moreTables = "")
        : base(
            NumbersAndTroops + Tables + moreTables,
            (res, _) =>
            {
                foreach (string effect in (string[])["dart", "dazhao_baodian", "blades"])
                    AddModel(res, "effect/" + effect, "");
                AddModel(res, "effect/cord", "<LineRenderer/>");
                // The same cinematic goes into both folders, so a skill finds it whichever of the
                // two it loads from.
                AddModel(res, "superskill/rain", Cinematic);
                AddModel(res, "captainskill/rain", Cinematic);
            }
        )
    {
        Do(Helpers);
        Warm("effect/spark", "effect/endless", "effect/dart", "effect/cord", "effect/dazhao_baodian", "effect/blades");
        // Heroes come after the helper and the warmed effects, and Heard is cleared last, so that
        // counts of messages in a test leave out those of the setup.
        Muster("unit(0x101), unit(0x102), unit(0x201), unit(0x202)");
        Heard.Clear();
    }

    protected static SkillStageHandler Stages => (SkillStageHandler)Scene.m_skillStageHandler;

    /// <summary>
    /// The fields are pasted into the call as Lua source, so they are written like "stage = 1,
    /// target = 0x203"; an empty text gives an empty table.
    /// </summary>
    protected void Act(uint unit, int skill, int action, string fields = "") => Do($"act({unit}, {skill}, {action}, {{ {fields} }})");

    /// <summary>Makes an action record by hand, for the handler's operations that no action code leads to.</summary>
    protected SkillActionData Record(string fields)
    {
        // Unlike act this adds no defaults, so the caller names unit, skill and action. The record
        // is filled before the table is disposed at the end of the method.
        using var table = (Scripting.LuaTableRef)lua.luaState!.Run($"return {{ {fields} }}", "=test")![0]!;
        var record = new SkillActionData();
        record.Reset(table);
        return record;
    }

    /// <summary>Adds a formation of two soldiers, standing at x = ±3 and at the depth of its number less one.</summary>
    protected kq.SoldierUnit AddFormation(uint id)
    {
        // The hero's id 9 and level 1 select the rows in SoldierbaseConfig and SoldierlvlConfig;
        // another id or level would need rows of its own.
        Muster($"unit({id}, {{ isSoldier = 1, soliderNum = 20, soliders = {{}}, hero = {{ id = 9, level = 1 }} }})");
        return (kq.SoldierUnit)Scene.GetUnitById(id)!;
    }

    protected static Vector3 Torso(uint id) => Hero(id).GetBone("QuGan")!.Position;

    /// <summary>
    /// Compares the straight distance, not each axis: being off by 0.006 on two axes gives 0.0085
    /// and passes, on three it gives 0.0104 and fails.
    /// </summary>
    protected static void AssertAt(Vector3 expected, Vector3 actual, float within = 0.01f) =>
        Assert.True(Vector3.Distance(expected, actual) <= within, $"expected {expected}, but it is at {actual}");
}
