using System.Numerics;
using Client.Tests.Models;
using Engine;
using kq;
using kq.anim;
using kq.BattleScene;
using kq.battlescene;
using kq.config;
using kq.skill;

namespace Client.Tests.Battle;

/// <summary>
/// A battle that has started, on an empty map and without units, with the game's cameras and roots. Scripts have <c>unit(id, fields)</c>
/// for a unit's table. A test class brings the rows and bundles that only it needs.
/// </summary>
public abstract class BattleTest : ModelTest
{
    // unit ids
    protected const uint Own = 0x101;
    protected const uint Own2 = 0x102;
    protected const uint Enemy = 0x201;
    protected const uint Enemy2 = 0x202;

    /// <summary>The template of a figure with the points of a rig. Attacks and skills take a second, and strike halfway.</summary>
    protected const string Figure = """
        <BindPoint weapon_right="#hand" point_top="#top" point_botom="#bottom" point_hit="#hit"/>
        <Animator controller="@:moves"/>
        <object name="body">
          <MeshRenderer sharedMaterial="@:skin"/>
          <object name="top" id="top" pos="0,2,0"/>
          <object name="bottom" id="bottom"/>
          <object name="hit" id="hit" pos="0,1,0"><object name="QuGan"/></object>
          <object name="H_weapon_R" id="hand" pos="0.5,1,0"/>
        </object>
        """;

    const string Graph = """
        <animator>
          <parameter name="skill" kind="int"/> <parameter name="attack" kind="int"/>
          <parameter name="walk" kind="bool"/> <parameter name="die" kind="bool"/> <parameter name="stun" kind="bool"/>
          <parameter name="win" kind="bool"/> <parameter name="tattack" kind="trigger"/> <parameter name="tskill" kind="trigger"/>
          <parameter name="thurt" kind="trigger"/> <parameter name="interrupt" kind="trigger"/>
          <layer start="fightidle">
            <any to="attack1" when="tattack, attack > 0" blend="0.06"/> <any to="skill1" when="tskill" blend="0.06"/>
            <any to="hurt" when="thurt" blend="0"/>
            <state name="fightidle" clip="loop" behaviours="IdleBehaviour">
              <way to="die" when="die" blend="0"/> <way to="stun" when="stun" blend="0"/>
              <way to="run_skill" when="walk, skill > 0" blend="0"/> <way to="walk" when="walk" blend="0"/>
            </state>
            <state name="walk" clip="loop" behaviours="WalkBehaviour"> <way to="fightidle" when="!walk" blend="0"/> </state>
            <state name="run_skill" clip="loop" behaviours="RunSkillBehaviour"> <way to="fightidle" when="!walk" blend="0"/> </state>
            <state name="attack1" behaviours="SkillBehaviour1"> <way to="fightidle" when="interrupt" blend="0"/> <way to="fightidle" exit="1" blend="0"/> </state>
            <state name="skill1" behaviours="SkillBehaviour3"> <way to="fightidle" when="interrupt" blend="0"/> <way to="fightidle" exit="1" blend="0"/> </state>
            <state name="hurt" behaviours="HurtBehaviour"> <way to="fightidle" exit="1" blend="0"/> </state>
            <state name="stun" clip="loop" behaviours="StunBehaviour"> <way to="fightidle" when="!stun" blend="0"/> </state>
            <state name="die" clip="loop"> <way to="fightidle" when="!die" blend="0"/> </state>
          </layer>
        </animator>
        """;

    const string Clips = "clip loop 1 loop\nclip hurt 0.3\nclip attack1 1\nevent 0.5 onAttack 1\nclip skill1 1\nevent 0.5 onSkill 2";

    /// <summary>Hero 1 has an axe, 2 another model, 3 a model without a bundle. The effects "spark" (1.5 s) and "endless" exist.</summary>
    const string Tables = """
        create table MapConfig(id int, file text, RotateX real, pos1 real, pos2 real, pos3 real);
        insert into MapConfig values (1, 'field', 30, 1000, 2000, 3000);
        create table HeroConfig(id int, name text, model text, weapon text, avater text, tp int, tpchange int, mainskill int);
        insert into HeroConfig(id, name, model, weapon) values (1, 'knight', 'knight', 'axe'), (2, 'archer', 'archer', ''), (3, 'ghost', 'lost', '');
        create table EffectConfig(id text, lifetime real, bind text, off text, rot text, scale real, move int);
        insert into EffectConfig values ('spark', 1500, 'hit', '', '', 0, 0), ('endless', 0, '5', '', '', 0, 0);
        """;

    const string Helpers = """
        function unit(id, fields)
          local made = { unitID = id, unitSide = math.floor(id / 256), posx = id < 512 and -3000 or 3000, posy = id % 256 * 1000 - 1000,
            hp = 100, hpMax = 100, anger = 0, angerMax = 100, modelScale = 1, hero = { id = 1, level = 1 } }
          for key, value in pairs(fields or {}) do made[key] = value end
          made.ctrl = made.ctrl or made
          return made
        end
        """;

    /// <summary>The names of the events that were broadcast since the battle was set up.</summary>
    protected readonly List<string> Heard = [];
    protected readonly TextRecorder Texts = new();
    protected readonly BattleController Controller;

    /// <param name="moreTables">Statements that run after those of the shared tables.</param>
    /// <param name="moreBundles">Gets the roots "res" and "ui"; see <see cref="AddModel"/> and <see cref="AddTemplate"/>.</param>
    protected BattleTest(string moreTables = "", Action<BundleFolder, BundleFolder>? moreBundles = null)
        : base(
            Tables + moreTables,
            (res, ui) =>
            {
                AddSharedBundles(res);
                moreBundles?.Invoke(res, ui);
            }
        )
    {
        AllowMissingBundles();
        MakeRoots();
        Do(Helpers);
        Controller = new BattleController { popTextPlayer = Texts };
        StartBattle();
        Messenger.luaCallback = (name, args) =>
        {
            Heard.Add(name);
            return LuaMessenger.onLuaCallback(name, args);
        };
    }

    protected static PVEScene Scene => (PVEScene)FightUtil.curScene!;

    protected static Role Hero(uint id) => Scene.RequireRole(id);

    /// <summary>Adds a model or effect to the root "res", with the material "@:skin" and the animator "@:moves".</summary>
    protected static void AddModel(BundleFolder res, string path, string inside) => Add(res, path, inside, Graph, Clips);

    /// <summary>Adds a template to the root "ui", such as "prefab/Blood/BuffItem".</summary>
    protected static void AddTemplate(BundleFolder ui, string path, string inside)
    {
        string name = path.Split('/')[^1];
        string template = $"""<template><object name="{name}" rect="c 0,0 100x20">{inside}</object></template>""";
        ui.Add(path.ToLowerInvariant() + ".vaskel", [], bundle => bundle.Add(name, "template", template));
    }

    /// <summary>Starts a battle as the scripts do, and waits for its map.</summary>
    protected void StartBattle(int battleId = 1)
    {
        Do($"FightUtil.StartScene(1, 1, 1, 1, 1, {battleId}) CombatTime.Start() CombatTime.OnBattling(true)");
        StepUntil(() => FightUtil.curScene != null && GameObject.Find("grass") != null, "no map");
        World.Step(0);
    }

    /// <summary>Sends a unit list, such as "unit(0x101), unit(0x201, { hp = 5 })", and waits until all stand with their weapons.</summary>
    protected void Muster(string units = "unit(0x101), unit(0x201)")
    {
        Do($"FightUtil.OnUnitList {{ {units} }}");
        FinishLoads();
        Pass(0.05f);
    }

    /// <summary>Quits, and waits until the scene is gone.</summary>
    protected void QuitBattle()
    {
        Do("FightUtil.QuitScene(true)");
        StepUntil(() => FightUtil.curScene == null, "the scene stays");
        Pass(0.1f);
    }

    protected int TimesHeard(string name) => Heard.Count(heard => heard == name);

    /// <summary>Whether a hero's animator is in this state.</summary>
    protected static bool Plays(uint id, string state) =>
        Hero(id).GetBody()!.GameObject.GetComponent<Animator>()!.CurrentState().IsName(state);

    /// <summary>Returns the live effects of a table row, oldest first.</summary>
    protected List<EffectItem> Live(string id) =>
        [
            .. Scenes
                .Roots.SelectMany(root => root.GetComponentsInChildren<EffectContainer>(true))
                .Select(container => effects.GetEffectItem(container.handle))
                .OfType<EffectItem>()
                .Where(item => item.m_effectCfg.id == id)
                .OrderBy(item => item.handle),
        ];

    static void AddSharedBundles(BundleFolder res)
    {
        AddModel(res, "role/knight", Figure);
        AddModel(res, "role/archer", Figure);
        AddModel(res, "weapon2/axe_r", """<MeshRenderer sharedMaterial="@:skin"/>""");
        AddModel(res, "effect/spark", """<object name="sparks"><ParticleSystem/></object>""");
        AddModel(res, "effect/endless", """<object name="sparks"><ParticleSystem/></object>""");
        res.Add("scene/field.vaskel", [], bundle => bundle.Add("field", "scene", """<scene><object name="grass"/></scene>"""));
    }

    static void MakeRoots()
    {
        var main = new GameObject("Main Camera");
        main.AddComponent<Camera>().IsMain = true;
        main.AddComponent<CameraCtrl>();
        main.AddComponent<CameraEffect>();
        main.Transform.Position = new(0, 8, -14);
        new GameObject("CameraUI").AddComponent<Camera>().Orthographic = true;
        GameObject.NewElement("BloodRoot").AddComponent<Canvas>();
        var services = new GameObject("services");
        services.AddComponent<BattleSceneLoader>();
        services.AddComponent<Timer1Runner>();
        services.AddComponent<Timer2Runner>();
        foreach (var root in Scenes.Roots.ToArray())
            GameObject.DontDestroyOnLoad(root);
        InitConfig.timeScaleLua = 1;
        CombatTime.Init();
        World.Step(0);
    }

    /// <summary>A floating text, with the id of its font or colour row.</summary>
    protected sealed record ShownText(uint Unit, string Text, Vector3 Position, int Row);

    /// <summary>Stands in for the player of floating texts.</summary>
    protected sealed class TextRecorder : IPopTextPlayer
    {
        /// <summary>The texts shown since the last <see cref="DisposeAllText"/>.</summary>
        public List<ShownText> Shown { get; } = [];

        /// <summary>The arguments of the calls to <see cref="OnPause"/>.</summary>
        public List<bool> Pauses { get; } = [];

        public Action<Transform> ReleaseCallback
        {
            set => throw new NotSupportedException();
        }

        public void AddPopText(string txt, Vector3 pos, ColorTableConfig? cfg) => Shown.Add(new(0, txt, pos, cfg?.id ?? 0));

        public void AddPopTextNew(uint id, uint side, string txt, Vector3 pos, FightFloatingFontConfig? cfg) =>
            Shown.Add(new(id, txt, pos, cfg?.id ?? 0));

        public void AddTotalDamagePopText(Transform? _parent, uint id, string txt, Vector3 pos, FightFloatingFontConfig? cfg) =>
            AddPopTextNew(id, 0, txt, pos, cfg);

        public void DisposeAllText() => Shown.Clear();

        public void OnPause(bool pause) => Pauses.Add(pause);

        public void AddUIPopText(string txt, Vector3 pos, bool isAdd) { }

        public void RemoveTotalDamagePopText() { }

        public void PreloadPopText() { }

        public void SetBattleType(int tp) { }
    }
}
