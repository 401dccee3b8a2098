/*
 * Checks what scripts get back from the battle functions, from action records and from skill rows,
 * including failed calls and interrupted showcases. xUnit makes a new instance for each case, so
 * the inherited constructor gives each one a fresh battle without units, plus the rows and the
 * model added here. Script tests pass their code to Do, which returns the results as one text
 * joined by spaces, and compare that text.
 */
using Engine;
using kq.BattleScene;
using kq.cfgutil;
using kq.config;
using Xunit;

namespace Client.Tests.Battle;

public sealed class BattleFacadeTests()
    : BattleTest(Rows, (res, _) => AddModel(res, "effect/E_skillshow", """<SkillShowSceneMono finishTime="1"/>"""))
{
    /// <summary>
    /// Runs after the shared tables, so HeroConfig exists already and only takes rows, while the
    /// other two tables must be created here.
    /// </summary>
    const string Rows = """
        insert into HeroConfig(id, weapon, avater) values (21, 'A|B', 'C'), (22, 'A|B|C', '');
        create table SkillShowConfig(id int);
        create table SkillConfig(id int, casttype text, starttm int, synctime int, "range" text, dist int);
        insert into SkillConfig values (1, '2|300|4', 500, 200, '3', 3000), (2, '4|300|4', 500, 200, '5', 3000), (3, '2|300', 0, 0, '2', 0);
        """;

    const string Showcase = """
        told = ''
        function show(model, parent)
          FightUtil.OnSkillShowScene(model, 1, Vector3.New(0, 0, 0), parent,
            function() told = told .. 'loaded ' end, function() told = told .. 'ended ' end)
        end
        """;

    [Fact]
    public void A_failure_is_logged_under_its_label_and_never_reaches_the_script()
    {
        // No unit 0x109 was sent and no hero row 99 exists. The calls named here log an error
        // under their label and the script goes on, while the lookups answer nil or a zero vector.
        ExpectError("LookAtDir error:", "SetUnitMpEffect error:", "PlayEffect error:", "WeaponNames error:");
        string answers = Do(
            """
            FightUtil.LookAtDir(0x109, Vector3.New(1, 0, 0)) FightUtil.SetUnitMpEffect(0x109, 1) FightUtil.PlayEffect('spark', 0x109, 0, 0, 0, 0, 0)
            return FightUtil.WeaponNames(99) == '', FightUtil.GetRole(0x109), FightUtil.StopWalk(0x109).x, FightUtil.GetRolePos(0x109).y
            """
        );
        Assert.Equal("true nil 0 0", answers);

        // With no battle at all, such calls log nothing. Errors is emptied first so that the check
        // sees only these calls.
        QuitBattle();
        Errors.Clear();
        Do(
            "FightUtil.LookAtDir(0x101, Vector3.New(1, 0, 0)) FightUtil.OnBattlePause(true) FightUtil.QuitScene(true) FightUtil.ResetDir(0x101)"
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Hero 21 has weapon 'A|B' and avater 'C': the id alone gives both weapons, and godskillLv 1
    /// gives the avater under weapon2 instead. The three parts of hero 22 give an empty text.
    /// </summary>
    [Fact]
    public void Weapon_names_get_their_paths() =>
        Assert.Equal(
            "weapon/A|weapon/B weapon2/C true",
            Do(
                """
                local hero = t_Hero.New()
                hero.godskillLv = 1
                return FightUtil.WeaponNames(21), FightUtil.WeaponNames(21, hero), FightUtil.WeaponNames(22) == ''
                """
            )
        );

    /// <summary>
    /// A model without a bundle ("lost") or a panel destroyed during loading skips "loaded", but
    /// "ended" still comes exactly once.
    /// </summary>
    [Theory]
    [InlineData("knight", "", "loaded ended ")]
    [InlineData("lost", "", "ended ")]
    [InlineData("knight", "while loading", "ended ")]
    [InlineData("knight", "while playing", "loaded ended ")]
    public void A_showcase_ends_and_frees_the_pointer_whatever_happens(string model, string panelCloses, string told)
    {
        var events = new GameObject("EventSystem");
        var panel = new GameObject("panel");
        // The second show is called while the first one runs. It must add nothing, or its words
        // would follow in told.
        Do(Showcase + $" show('{model}', GameObject.Find('panel').Transform) show('archer')");
        Assert.False(events.ActiveSelf);
        if (panelCloses == "while playing")
            StepUntil(() => Do("return told") != "");
        if (panelCloses != "")
            EngineObject.Destroy(panel);
        StepUntil(() => !FightUtil.createModel);
        Pass(0.1f);
        Assert.Equal((told, true), (Do("return told"), events.ActiveSelf));
        Assert.Empty(CopiesInUse());

        Do("told = '' show('archer')");
        StepUntil(() => Do("return told") == "loaded ended ");
    }

    /// <summary>
    /// The record keeps 5 after the table changes to 6, because unitid was read before. The clone
    /// reads the table anew and gives 6, even after the record is reset to an empty table.
    /// Fractions are cut towards zero (-2.9 gives -2), and realTargets[1] is 7 because the list
    /// counts from 0.
    /// </summary>
    [Fact]
    public void An_action_record_reads_each_value_once_and_its_clone_outlives_it() =>
        Assert.Equal(
            "0 nil 5 2 -2 3 7 | 6 0",
            Do(
                """
                local action, record = { unitid = 5, destPosX = 2.9, destPosY = -2.9, realTargets = { 5, 7, 9 } }, SkillActionData.New()
                local empty, none = record.unitid, record.realTargets
                record:Reset(action)
                local first = record.unitid
                action.unitid = 6
                local values = { record.unitid, record.destPosX, record.destPosY, record.size, record.realTargets[1] }
                local clone = record:clone()
                record:Reset({})
                return empty, none, table.concat(values, ' '), '|', clone.unitid, record.size
                """
            )
        );

    /// <summary>
    /// For row 1, 500 + 4 × 300 ms gives the 1.7 s of the pose, and synctime 200 brings the effect
    /// to 1.9 s. Row 3 has only two parts in casttype, so it logs an error and both times are 0.
    /// </summary>
    [Theory]
    [InlineData(1, 1.9f, 1.7f, true, false)]
    [InlineData(2, 1.9f, 0, false, false)]
    [InlineData(3, 0, 0, true, true)]
    public void Times_and_reach_come_from_the_skill_row(int id, float effectSeconds, float poseSeconds, bool reachesNear, bool reachesFar)
    {
        if (id == 3)
            ExpectError("skill casettype error, skill id：3");
        var row = ConfigAsset.Instance.GetById<SkillConfig>(id)!;
        Assert.Equal(effectSeconds, SkillConfigUtil.GetSkillEffectLiveTime(id), 3);
        Assert.Equal(poseSeconds, SkillConfigUtil.GetSkillAnimaLiveTime(id), 3);
        Assert.Equal((reachesNear, reachesFar), (SkillConfigUtil.CanAttack(row, 1.5f, 0), SkillConfigUtil.CanAttack(row, 1.6f, 0)));
    }
}
