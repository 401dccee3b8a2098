/*
 * Prepares what scene tests need besides the script state: model bundles, optional ui bundles, the
 * asset service and a small database. StartServices does this in a fixed order, with bundles
 * finished before the service starts. Tests then order models, call FinishLoads until none is
 * pending and read ModelsInUse to see which pooled copies are still held.
 */
using Client.Tests.Script;
using Engine;
using kq.config;
using kq.res;

namespace Client.Tests.Scene;

/// <summary>
/// Scripts, the asset service and tables, with bare models and effects for the court, the trail and the create-role scene.
/// </summary>
public abstract class SceneTest : ScriptTest
{
    const string Graph = """
        <animator>
          <parameter name="walk" kind="bool"/> <parameter name="qima" kind="bool"/> <parameter name="sanbu" kind="bool"/>
          <layer><state name="idle"/></layer>
        </animator>
        """;
    const string Person = """<BindPoint/><Animator controller="@:moves"/><MeshRenderer/>""";
    /// <summary>
    /// The role_point refers to the seat object by its id, so a mounted rider ends up as a child of
    /// "seat", which tests check by name.
    /// </summary>
    const string Mount = """<BindPoint_horse role_point="#seat"/><Animator controller="@:moves"/><object name="seat" id="seat"/>""";
    /// <summary>
    /// Id 1 means 'lord' in HeroConfig but 'archer' in NPCDataConfig, so the model that appears
    /// tells which table was read.
    /// </summary>
    const string Tables = """
        create table HeroConfig(id int, model text, weapon text, proportion real);
        insert into HeroConfig values (1, 'lord', '', 2), (2, 'archer', '', 1);
        create table NPCDataConfig(id int, model text, weapon text); insert into NPCDataConfig values (1, 'archer', '');
        create table HeroMovePosConfig(id int, path text); insert into HeroMovePosConfig values (1, '1_0_1,1_0_3,3.5_0_3');
        """;
    static readonly string[] effects = ["gate", "e_neicheng_weijiesuowu", "e_ui_aixin", "e_ui_aixin_bao", "e_ui_zhadan", "e_ui_zhadan_bao"];

    protected void StartServices(Action<BundleFolder>? fillUi = null)
    {
        AssetLoader2.debugRes = true;
        var res = new BundleFolder("res", loose: true);
        AddModel(res, "role/lord", Person);
        AddModel(res, "role/archer", Person);
        AddModel(res, "horse/pony", Mount);
        AddModel(res, "horse/mule", Mount);
        foreach (string effect in effects)
            AddModel(res, "effect/" + effect, "");
        res.Finish();
        var ui = new BundleFolder("ui", loose: true);
        // A caller adds its own ui bundles here, before the folder is finished. Without a callback
        // the folder is still finished, only empty.
        fillUi?.Invoke(ui);
        ui.Finish();
        StartAssets();
        MakeDatabase(Tables);
        ConfigAsset.Instance.Open(Folder + "/made.db");
    }

    /// <summary>
    /// Works only for orders that have already been placed: with nothing pending, the condition
    /// holds at once. A unit that asks for its model in a later frame needs a Pass first.
    /// </summary>
    protected static void FinishLoads() => StepUntil(() => ModelManager.GetInst().PendingCount == 0, "a model was not answered");

    /// <summary>Returns the paths of the pooled models that somebody holds.</summary>
    protected static string ModelsInUse() =>
        string.Join(
            ' ',
            Scenes
                .Roots.SelectMany(root => root.GetComponentsInChildren<PoolGameObject>(true))
                .Where(copy => !copy.disposed)
                .Select(copy => copy.Name.Replace("prefab_", "").Replace("(Clone)", ""))
                .Order()
        );

    protected static GameObject Child(GameObject parent, string name)
    {
        var child = new GameObject(name);
        // With false the child keeps its local values, so a new object sits at its parent's
        // origin.
        child.Transform.SetParent(parent.Transform, false);
        return child;
    }

    /// <summary>
    /// The part after the slash names the template: "role/lord" gives the bundle role/lord.vaskel
    /// with the template "lord", and a path without a slash would fail. Each bundle carries its own
    /// "moves", to which "@:moves" in the templates refers.
    /// </summary>
    static void AddModel(BundleFolder res, string path, string inside)
    {
        string name = path.Split('/')[1];
        string template = $"""<template><object name="{name}">{inside}</object></template>""";
        res.Add(
            path + ".vaskel",
            [],
            m => m.Add(name, "template", template).Add("moves", "animator", Graph).Add("moves", "motion", "clip idle 1 loop")
        );
    }
}
