/*
 * Sets up the shared world for battle tests about buffs, skills and AI: table rows, bundles with
 * minimal models and widget templates, and two script helpers. The constructor hands the tables
 * and bundles to BattleTest first and defines the helpers afterwards, so a derived test can use
 * them from its first line. The ids tie the parts together: a buff constant selects a BuffConfig
 * row, which lists BuffEffectConfig rows, whose effect names must exist as models. Derived classes
 * add their own SQL and bundles through the constructor parameters.
 */
using Engine;
using kq;

namespace Client.Tests.Battle;

/// <summary>
/// A battle whose heroes have head widgets and buffs. Scripts have <c>buff(unit, tp, id, count)</c>, and <c>troop(id, fields)</c> for the table
/// of a formation of one soldier.
/// </summary>
public abstract class HeroActionTest : BattleTest
{
    // buff ids
    protected const int Strong = 1;
    /// <summary>
    /// Ice and MoreIce share effect row 3 and mechanic 14 but are separate buffs, so a test can
    /// remove one and see whether the other still holds the freeze.
    /// </summary>
    protected const int Ice = 2;
    protected const int MoreIce = 3;
    /// <summary>
    /// Uses the same effect row as the ice, so it has an icon too; what sets it apart is mechanic
    /// 19, which swaps the body for the model with the "wool" node.
    /// </summary>
    protected const int Sheep = 4;
    /// <summary>
    /// Its effect row 4 names no icon, so this buff adds nothing to the icon row. It shows on the
    /// hero as the shader Custom/TextureAlpha.
    /// </summary>
    protected const int Hidden = 5;

    /// <summary>Skill 1 strikes and 2 heals; mechanism 9 shows no hit. Hero 8 earns rage by a kill, 9 has a reach of 1.8.</summary>
    const string Tables = """
        create table BuffConfig(id int, buffeffect text);
        insert into BuffConfig values (1, '1,2,77,x'), (2, '3'), (3, '3'), (4, '3'), (5, '4');
        create table BuffEffectConfig(id int, uibuffid text, effbuff text, effbuffdisappear text, fightwordid int, trigger int);
        insert into BuffEffectConfig values (1, 'up', 'endless', '', 1, 0), (2, '', '', '', 2, 1), (3, 'up', '', '', 0, 0), (4, '', '', 'spark', 0, 0);
        create table FightFloatingFontConfig(id int, fontType int); insert into FightFloatingFontConfig values (1, 1), (2, 2);
        create table ColorTableConfig(id int); insert into ColorTableConfig values (10), (23);
        create table SkillShowConfig(id int, skilltype int, actidx int, hit text, hitSound text);
        insert into SkillShowConfig values (1, 1, 1, 'spark', 'thud'), (2, 2, 1, 'spark', 'thud'), (1700005, 2, 1, '', '');
        create table SkillConfig(id int, mec1 text, beforetm int); insert into SkillConfig values (1, '1', 250), (2, '2.5|1', 0);
        create table SkillMecConfig(id int, isNotHit int); insert into SkillMecConfig values (9, 1);
        create table DupConfig(id int, map int); insert into DupConfig values (11000, 1);
        create table SoldierbaseConfig(id int, lvlID int, ModelCnt text, style1 text, proportion real);
        insert into SoldierbaseConfig values (7, 7, '1', '1&0,0|2&0,0', 1);
        create table SoldierlvlConfig(id int, lvl int, model text, weapon text); insert into SoldierlvlConfig values (7, 1, 'archer', '');
        insert into EffectConfig values ('kq_bingkuai_posui', 900, 'hit', '', '', 0, 0), ('ui_boss_guangquan', 0, '5', '', '', 0, 0),
          ('kq_baihu_tiaoyue', 900, '5', '', '', 0, 0);
        alter table HeroConfig add angerkill int; alter table HeroConfig add attackdistance int;
        insert into HeroConfig(id, model, weapon, angerkill, attackdistance) values (8, 'archer', '', 30, 0), (9, 'archer', '', 0, 2);
        """;

    /// <summary>
    /// The id lets a template refer to this text as "#label", as the bar does. A template may hold
    /// it once, or the reference is no longer unique.
    /// </summary>
    const string Label = """<object name="label" id="label" rect="c 0,0 9x9"><Text/></object>""";

    /// <param name="moreTables">Statements that run after those of the shared tables.</param>
    /// <param name="moreBundles">Gets the roots "res" and "ui".</param>
    protected HeroActionTest(string moreTables = "", Action<BundleFolder, BundleFolder>? moreBundles = null)
        : base(
            Tables + moreTables,
            (res, ui) =>
            {
                // The shared bundles go in first, so moreBundles can build on them.
                AddBundles(res, ui);
                moreBundles?.Invoke(res, ui);
            }
        )
    {
        // The tables name the icon "up", for which no sprite is added here, so this message is
        // expected and must not fail a test.
        AllowError("failed to load sprite buff");
        // In buff, tp 1 adds, 2 sets the stack count and 3 deletes; count may be left out. Strong
        // has no entry in mechanics, so its buffMec holds one empty table. In troop the soldier
        // fields are written after the caller's, so passing isSoldier, soliderNum, soliders or
        // hero has no effect; hero 7 matches the soldier rows of the tables.
        Do(
            """
            local mechanics = { [2] = 14, [3] = 14, [4] = 19, [5] = 7 }
            function buff(unit, tp, id, count)
              FightUtil.OnUnitBuffChange { unitID = unit, tp = tp, buffID = id, overlayCount = count, buffMec = { { mecID = mechanics[id] } } }
            end
            function troop(id, fields)
              fields = fields or {}
              fields.isSoldier, fields.soliderNum, fields.soliders, fields.hero = 1, 10, {}, { id = 7, level = 1 }
              return unit(id, fields)
            end
            """
        );
    }

    protected static Transform BloodRoot => GameObject.Find("BloodRoot")!.Transform;

    /// <summary>
    /// Looks the hero up on each call and fails if it has no controller yet, so the hero must be
    /// mustered first.
    /// </summary>
    protected static RoleCtrl Ctrl(uint id) => Hero(id).ctrl!;

    static void AddBundles(BundleFolder res, BundleFolder ui)
    {
        // The extra node is how a test tells the sheep from the usual figure.
        AddModel(res, "role/w_yang_skin", Figure + """<object name="wool"/>""");
        // These models are empty because tests look for them by name alone. The names must match
        // the EffectConfig rows.
        foreach (string effect in new[] { "kq_bingkuai_posui", "ui_boss_guangquan", "kq_baihu_tiaoyue" })
            AddModel(res, "effect/" + effect, "");
        // The "#" references wire the bar's fields to the objects below it. The rage background
        // and the tip stay unset here.
        const string Bar = """
            <BloodItem bloodValue="#hp" angerValue="#rage" label="#label"/>
            <object name="hp" id="hp" rect="c 0,0 9x9"><Image/></object>
            <object name="rage" id="rage" rect="c 0,0 9x9"><Image/></object>
            """;
        // Both hero and both soldier variants get the same content, so a test does not depend on
        // which one a unit loads.
        AddTemplate(ui, "prefab/Blood/HeroBloodItem", Bar + Label);
        AddTemplate(ui, "prefab/Blood/HeroBloodItem2", Bar + Label);
        AddTemplate(ui, "prefab/Blood/SoliderBloodItem", Bar + Label);
        AddTemplate(ui, "prefab/Blood/SoliderBloodItem2", Bar + Label);
        AddTemplate(ui, "prefab/Blood/SuperSkillProBar", "<Slider/>");
        AddTemplate(ui, "prefab/Blood/HeadBuffIcon", "");
        AddTemplate(ui, "prefab/Blood/BuffItem", "<Image/>" + Label);
        AddTemplate(ui, "prefab/Blood/ChatItemLeft", Label);
        AddTemplate(ui, "prefab/Blood/ChatItemRight", Label);
        // a throw up and straight away, by one unit each
        const string Throw = """<SkillAnimData yPos="0 0; 0.5 1; 1 0" zPos="0 0; 1 1"/>""";
        res.Add("skillanims.vaskel", [], bundle => bundle.Add("knock", "SkillAnimData", Throw));
    }
}
