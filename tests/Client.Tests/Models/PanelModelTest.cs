/*
 * Gives UI tests a panel to put elements on and a way to see what scripts were told. The tables
 * and bundles go through the base constructor, so the assets are ready before the effect layer and
 * the panel are made. Tests build targets with Element, hand over functions from Listener, and
 * read the recorded calls from one global Lua table through Calls. These tables take the place of
 * the base class's own, so EffectConfig and its rows do not exist here.
 */
using System.Numerics;
using Engine;
using Scripting;
using uiext;

namespace Client.Tests.Models;

/// <summary>A panel of order 10 with the effect layer beside it, and script functions that note their calls.</summary>
public abstract class PanelModelTest : ModelTest
{
    /// <summary>
    /// The empty object "stand" is the j_pos under which the hero models are hung, so tests look
    /// for them there. Both ctrl and group point at "parts", whose CanvasGroup holds the alpha of
    /// the whole banner.
    /// </summary>
    const string BannerParts = """
        <NuqiEffectCtrl j_pos="#stand" icon="#icon" text="#skill" j_name="#hero" ctrl="#parts" group="#parts"/>
        <object name="parts" id="parts" rect="c 0,0 10x10">
          <ParticleAndAnimation/><CanvasGroup/>
          <object name="icon" id="icon" rect="c 0,0 10x10"><Image/></object>
          <object name="skill" id="skill" rect="c 0,0 10x10"><Text/></object>
          <object name="hero" id="hero" rect="c 0,0 10x10"><Text/></object>
          <object name="stand" id="stand"/>
        </object>
        """;

    const string Slot = """
        <ModelRoot camera="#camera" cont="#cont"><field name="lightArr"><item v="#sun"/><item v="#soft"/></field></ModelRoot>
        <object name="camera" id="camera" pos="0,0,-11"><Camera/></object>
        <object name="cont" id="cont"/><object name="sun" id="sun"/><object name="soft" id="soft"/>
        """;

    /// <summary>
    /// The two heroes differ in each column: hero 1 uses the model role/hero with a weapon, hero 5
    /// has lordFlag 1, the model role/other and no weapon. Only "other" has a scale of its own.
    /// </summary>
    const string Tables = """
        create table HeroConfig(id int, name text, lordFlag int, model_h text, weapon_h text);
        insert into HeroConfig values (1, 'hero', 0, 'hero', 'axe'), (5, 'lord', 1, 'other', '');
        create table SkillConfig(id int, name text, icon text);
        create table GeneralModelConfig(model text, roleSca real); insert into GeneralModelConfig values ('other', 1.2);
        """;

    protected static readonly Vector3 Zero = Vector3.Zero;
    protected static readonly Vector3 One = Vector3.One;
    protected static readonly Quaternion Unturned = Quaternion.Identity;

    protected readonly UIEffectLayer layer;
    protected readonly GameObject panel;

    protected PanelModelTest()
        : base(Tables, AddBundles)
    {
        layer = new GameObject("UIEffect") { Layer = Layers.UI }.AddComponent<UIEffectLayer>();
        panel = GameObject.NewElement("panel");
        panel.Layer = Layers.UI;
        panel.AddComponent<Canvas>().SortingOrder = 10;
        // The table has to exist before a listener runs, since each one inserts into it.
        Do("calls = {}");
    }

    /// <summary>The calls of all <see cref="Listener"/>s so far, each with its name and its number and text arguments.</summary>
    protected string Calls => Do("return table.concat(calls, '; ')");

    /// <summary>
    /// Makes a Lua function that appends one entry per call: Listener("placed") called with 'a'
    /// records "placed 'a'". Objects are skipped, and ipairs stops at the first nil, so arguments
    /// behind a nil are not recorded. The name is pasted into the script text and must not contain
    /// a double quote.
    /// </summary>
    protected LuaFunctionRef Listener(string name) =>
        (LuaFunctionRef)
            lua.luaState!.Run(
                $$"""
                return function(...)
                  local call = "{{name}}"
                  for _, value in ipairs { ... } do
                    if type(value) == "number" or type(value) == "string" then call = call .. " '" .. value .. "'" end
                  end
                  table.insert(calls, call)
                end
                """
            )![0]!;

    /// <summary>
    /// The element goes below the panel unless a parent is given.
    /// </summary>
    protected GameObject Element(string name = "element", GameObject? parent = null)
    {
        var element = GameObject.NewElement(name, (parent ?? panel).Transform);
        element.Layer = Layers.UI;
        element.Rect!.SizeDelta = new(200, 100);
        return element;
    }

    /// <summary>
    /// Reads only the first renderer found, inactive ones included. An object with several
    /// renderers needs a check of its own, as for a role with weapons.
    /// </summary>
    protected static int OrderOf(GameObject? drawn) => drawn!.GetComponentInChildren<Renderer>(true)!.SortingOrder;

    /// <summary>Returns the paths of the pooled copies at and below an object.</summary>
    protected static string[] CopiesBelow(Transform? parent) =>
        [
            .. parent!
                .GameObject.GetComponentsInChildren<PoolGameObject>(true)
                .Select(copy => copy.Name["prefab_".Length..^"(Clone)".Length]),
        ];

    static void AddBundles(BundleFolder res, BundleFolder ui)
    {
        AddModels(res);
        // Hero 5 names this model in HeroConfig. It has the same parts as the hero, so only its
        // path tells the two apart.
        Add(res, "role/Other", HeroParts);
        Add(res, "effect/layered", """<ParticleSystem sortingOrder="2"/>""");
        Add(res, "effect/E_UI_nuqijineng", BannerParts);
        Add(ui, "prefab/slot", Slot);
        ui.Add("mat/ui_model.vaskel", [], bundle => bundle.Add("ui_model", "material", """<material shader="UI/Model"/>"""));
    }
}
