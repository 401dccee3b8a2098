/*
 * Sets up the world that the model and effect tests run in: bundles made in memory for two asset
 * roots, a small config database, and the services that read both. A derived class may pass its
 * own tables and bundles to the second constructor and inherits the helpers for loading, pooling
 * and counting copies. Loads run through the shared ModelManager, and effects advance only while
 * frames are stepped, because a component on the asset root updates the EffectManager.
 */
using System.Collections.Concurrent;
using Client.Tests.Script;
using Engine;
using kq.config;
using kq.res;

namespace Client.Tests.Models;

/// <summary>A world with scripts, the asset service, and a few small models and effects with their table rows.</summary>
public abstract class ModelTest : ScriptTest
{
    /// <summary>
    /// The "#" references in BindPoint match the id attributes further down, so the two change
    /// together. The object names matter as well, because RigTests looks up H_weapon_O1, H_wuqi_O1
    /// and back by name. "@:skin" and "@:moves" match assets that Add puts into every bundle it
    /// makes.
    /// </summary>
    protected const string HeroParts = """
        <BindPoint weapon_left="#left" weapon_right="#right" point_top="#top"/>
        <Animator controller="@:moves"/>
        <object name="body">
          <MeshRenderer sharedMaterial="@:skin"/>
          <object name="top" id="top" pos="0,2,0"/>
          <object name="H_weapon_L" id="left"/>
          <object name="H_weapon_R" id="right"/>
          <object name="H_weapon_O1"><object name="H_wuqi_O1"/></object>
          <object name="back" layer="Ignore Raycast"><object name="H_weapon_O2"/></object>
        </object>
        """;

    /// <summary>
    /// No way leads to relax, so a test enters that state with Play. No way listens to the triggers
    /// either, so a trigger that was fired stays readable in the parameters. The ways between idle
    /// and walk have a blend of 0 and depend on the walk flag alone.
    /// </summary>
    const string Graph = """
        <animator>
          <parameter name="skill" kind="int"/> <parameter name="attack" kind="int"/> <parameter name="walk" kind="bool"/>
          <parameter name="stand" kind="bool"/> <parameter name="pose" kind="bool"/> <parameter name="qima" kind="bool"/>
          <parameter name="win" kind="bool"/> <parameter name="fail" kind="bool"/> <parameter name="die" kind="bool"/>
          <parameter name="tattack" kind="trigger"/> <parameter name="tskill" kind="trigger"/> <parameter name="thurt" kind="trigger"/>
          <parameter name="relax" kind="trigger"/> <parameter name="show" kind="trigger"/>
          <layer>
            <state name="idle" behaviours="IdleBehaviour"> <way to="walk" when="walk" blend="0"/> </state>
            <state name="walk" clip="idle" behaviours="WalkBehaviour"> <way to="idle" when="!walk" blend="0"/> </state>
            <state name="relax"/>
          </layer>
        </animator>
        """;

    /// <summary>
    /// The length of 2 for relax is a number that RigTests counts on: a rig is still busy after 1.9
    /// seconds and free after 2.1. The argument 0,0,1 of showHit is the push that moves the model
    /// to z = 1.
    /// </summary>
    const string Clips = "clip idle 1 loop\nclip relax 2\nevent 0.1 showHit 0,0,1";
    const string Sparks = """<object name="sparks"><ParticleSystem/><Animator/></object>""";

    const string LaterRing = """
        <EffectDelay><field name="objs"><item v="#ring"/></field><field name="tm"><item v="1"/></field></EffectDelay>
        <object name="ring" id="ring" active="false"><SpriteRenderer/></object>
        """;

    /// <summary>
    /// The rows are tuned to the tests. Skill 1 names an effect "unknown" that has no EffectConfig
    /// row, and its startDelay of 500 comes out as 0.5 seconds. Skill 2 has two start effects but
    /// one startTarget, so it fails at the second. HeroConfig and NPCDataConfig share the id 1, so
    /// only the unit type can tell hero from bandit.
    /// </summary>
    const string Tables = """
        create table EffectConfig(id text, lifetime real, bind text, off text, rot text, scale real, move int);
        insert into EffectConfig values
          ('spark', 1500, '3', '', '', 0, 0), ('endless', 0, '8', '', '', 0, 0), ('lost', 1000, '5', '', '', 0, 0),
          ('ground', 0, 'DiMian', '1|0|0', '0|30|0', 2, 1), ('ghost', 0, '5', '', '', 0, 0), ('Buff_zhuangtai', 0, '5', '', '', 0, 0);
        create table SkillShowConfig(id int, skillvoice text, start text, startTarget text, startDelay text);
        insert into SkillShowConfig values (1, 'shout', 'spark|unknown|endless', '1|1|1', '500'), (2, 'shout', 'spark|spark', '1', '');
        create table BuffConfig(id int, mec1 text, mec2 text); insert into BuffConfig values (1, '2|4', '1|5');
        create table AttributeConfig(id int, buffid int, debuffid int); insert into AttributeConfig values (4, 1, 2), (5, 7, 8);
        create table HeroConfig(id int, name text, mainskill int); insert into HeroConfig values (1, 'hero', 9);
        create table NPCDataConfig(id int, name text); insert into NPCDataConfig values (1, 'bandit');
        """;

    protected readonly ModelManager models = ModelManager.GetInst();
    protected readonly EffectManager effects = EffectManager.GetInst();
    readonly ConcurrentDictionary<string, VerData> versions = [];

    /// <summary>
    /// The ui folder stays empty here, as AddModels fills only res.
    /// </summary>
    protected ModelTest()
        : this(Tables, (res, _) => AddModels(res)) { }

    /// <summary>Sets up the world with other tables, and other bundles in the roots "res" and "ui".</summary>
    protected ModelTest(string tables, Action<BundleFolder, BundleFolder> addBundles)
    {
        var res = new BundleFolder("res");
        var ui = new BundleFolder("ui");
        addBundles(res, ui);
        // Finish records the folder's bundles in versions, so it has to follow the last Add to
        // that folder.
        res.Finish(versions);
        ui.Finish(versions);
        MakeDatabase(tables);
        // This comes last because it hands over the filled versions and opens the database made
        // just above.
        StartServices();
    }

    protected void StartServices()
    {
        // The versions are in place before the asset service starts, so it cannot begin with a
        // table of another test.
        AssetLoader2.dbVer = versions;
        var root = StartAssets().GameObject;
        root.AddComponent<EffectPump>();
        ConfigAsset.Instance.Open(Folder + "/made.db");
    }

    /// <summary>Waits for the models that were asked for. No game time passes, however long the machine takes.</summary>
    protected void FinishLoads() => StepUntil(() => models.PendingCount == 0, "a model was not answered", frame: 0);

    /// <summary>
    /// Returns the copy that the callback receives, so the callback has to run inside LoadModelNew.
    /// An answer that came later would leave the result null despite its type.
    /// </summary>
    protected GameObject Load(string path, int layer = -1)
    {
        GameObject? model = null;
        models.LoadModelNew(path, layer, 0, (copy, _) => model = copy as GameObject);
        return model!;
    }

    protected BindPoint LoadHero() => Load("role/hero").GetComponent<BindPoint>()!;

    /// <summary>Puts these models into the pool, so that later requests for them are answered inside the call.</summary>
    protected void Warm(params string[] paths) => Array.ForEach(paths, path => GiveBack(Load(path)));

    protected static void GiveBack(GameObject? model) => GameObjectUtil.DisposeGameObject(model);

    /// <summary>Returns the pooled copies that somebody holds.</summary>
    protected static List<string> CopiesInUse() =>
        [
            .. Scenes
                .Roots.SelectMany(root => root.GetComponentsInChildren<PoolGameObject>(true))
                .Where(copy => !copy.disposed)
                .Select(copy => copy.Name),
        ];

    /// <summary>
    /// Fills the bundles shared by the test classes. The effect names match the ids in
    /// EffectConfig, except "lost", which has a row but no bundle here.
    /// </summary>
    protected static void AddModels(BundleFolder res)
    {
        Add(res, "role/Hero", HeroParts);
        Add(
            res,
            "horse/pony",
            """<BindPoint_horse role_point="#seat"/><Animator controller="@:moves"/><object name="z_horse_point" id="seat"/>"""
        );
        Add(res, "weapon2/axe_l", """<BindPoint_weapon/><MeshRenderer sharedMaterial="@:skin"/>""");
        Add(res, "weapon2/axe_r", "");
        Add(res, "effect/spark", Sparks);
        Add(res, "effect/endless", Sparks);
        Add(res, "effect/ground", LaterRing);
        Add(res, "effect/ghost", """<SkinnedMeshRenderer sharedMaterial="@:tinted"/>""");
        Add(res, "effect/Buff_zhuangtai", Sparks + """<object name="icon"><ParticleSystem sheetColumns="6" sheetRows="6"/></object>""");
    }

    /// <summary>
    /// Makes one bundle with a template and the assets that "@:" references name. The path needs
    /// exactly one folder, because the second part becomes the template's name. The bundle path is
    /// put in lower case while the template keeps its case: "role/Hero" gives the bundle
    /// role/hero.vaskel with a template called Hero, which is requested as "role/hero".
    /// </summary>
    protected static void Add(BundleFolder res, string path, string inside, string graph = Graph, string clips = Clips)
    {
        string name = path.Split('/')[1];
        res.Add(
            path.ToLowerInvariant() + ".vaskel",
            [],
            bundle =>
                bundle
                    .Add(name, "template", $"""<template><object name="{name}">{inside}</object></template>""")
                    .Add("skin", "material", """<material shader="Custom/role"/>""")
                    .Add("tinted", "material", """<material shader="Effect/Blend"/>""")
                    .Add("moves", "animator", graph)
                    .Add("moves", "motion", clips)
        );
    }

    /// <summary>
    /// Drives the effect manager once per stepped frame. Without it the delays and lifetimes of
    /// effects would stand still while a test lets time pass.
    /// </summary>
    sealed class EffectPump : Component
    {
        public override int UpdateOrder => FrameOrder.Root;

        protected override void OnUpdate() => EffectManager.GetInst().Update();
    }
}
