/*
 * Builds the siege that the derived tests share: small models and map files in memory, a database,
 * a camera, the map with its battle, and Lua scripts. The constructor runs anew for each test, in
 * an order that matters: content before assets, assets before warming, fields before Init, and the
 * scripts last. The script functions soldier and building make tables of fields with defaults, and
 * listener makes functions that note their arguments. These go into a table with weak keys, so
 * after a collection HeldByHost counts what the C# side still refers to.
 */
using System.Numerics;
using Client.Tests.City;
using Engine;
using kq.config;
using kq.res;

namespace Client.Tests.Siege;

/// <summary>
/// A siege map of 24 x 24 cells with the marks 1, 3 and 7 in rings, a few small models, and scripts whose units note what they hear.
/// All models but "role/slow", "weapon2/slow_r" and "siege/slow" wait in the pool, so they come at once.
/// </summary>
public abstract class SiegeTest : MapTest
{
    /// <summary>
    /// Cells in a row and rows in the "fort" map. Indices count row by row, index = y * Side + x,
    /// with x and y from 0.
    /// </summary>
    protected const int Side = 24;

    /// <summary>
    /// A soldier model with points for weapons and for what floats above him, at height 2. Its
    /// names with "@:" match assets that Add puts in the same bundle.
    /// </summary>
    const string Man = """
        <BindPoint weapon_left="#left" weapon_right="#right" point_top="#top"><field name="BilletPos"><item v="#left"/></field></BindPoint>
        <Animator controller="@:moves"/><MeshRenderer/>
        <object name="top" id="top" pos="0,2,0"/><object name="left" id="left" pos="0,1,0"/><object name="right" id="right"/>
        """;

    /// <summary>
    /// The trigger "tattack" leads from idle to strike. The clip has its onAttack event at 0.2 of a
    /// length of 0.4, before the way back to idle at 0.9.
    /// </summary>
    const string Graph = """
        <animator>
          <parameter name="skill" kind="int"/> <parameter name="attack" kind="int"/> <parameter name="break" kind="bool"/>
          <parameter name="walk" kind="bool"/> <parameter name="win" kind="bool"/> <parameter name="die" kind="bool"/>
          <parameter name="tattack" kind="trigger"/> <parameter name="tskill" kind="trigger"/>
          <layer>
            <state name="idle"> <way to="strike" when="tattack" blend="0"/> </state>
            <state name="strike"> <way to="idle" exit="0.9" blend="0"/> </state>
          </layer>
        </animator>
        """;

    /// <summary>
    /// A building has an attack point for direction 7 alone, at (1, 2), and one point to be hit at
    /// (0, 1). Tests of shots derive their start and end from these numbers.
    /// </summary>
    const string House = """
        <F2BindPoint/>
        <object name="main"><SpriteRenderer/><F2Animation/></object>
        <object name="points">
          <object name="top" pos="0,3,0"/><object name="hit"><object name="1" pos="0,1,0"/></object>
          <object name="attack"><object name="7" pos="1,2,0"/></object>
        </object>
        """;

    /// <summary>
    /// The bar is filled through the _Fill value of its material, which FillOf reads.
    /// </summary>
    const string Bar = """<object name="FillSprite"><SpriteRenderer sprite="@:fill" sharedMaterial="@:paint"/></object>""";

    /// <summary>
    /// The test scripts. "held" has the tables and functions that were given to the host, for as long as somebody holds them.
    /// </summary>
    const string Scripts = """
        heard, held = {}, setmetatable({}, { __mode = "k" })
        function note(name, ...)
          local parts = { name }
          for _, value in ipairs { ... } do
            if type(value) == "table" then value = ("%.2f/%.2f"):format(value.x, value.y) end
            if type(value) == "number" then value = math.floor(value * 100 + 0.5) / 100 end
            table.insert(parts, type(value) == "userdata" and value.Name or tostring(value))
          end
          table.insert(heard, table.concat(parts, ":"))
        end
        function listener(name)
          local f = function(...) note(name, ...) end
          held[f] = true
          return f
        end
        local function unit(fields, defaults)
          for key, value in pairs(defaults) do if fields[key] == nil then fields[key] = value end end
          for name in (fields.hears or ""):gmatch("%S+") do fields[name] = function(_, ...) note(name, ...) end end
          fields.ctrl, held[fields] = fields, true
          return fields
        end
        function soldier(fields)
          return unit(fields or {}, { id = 3, res = "man", posx = 16, posy = 11, isSoldier = 1, attackType = 1, attackSpacing = 1 })
        end
        function building(fields)
          return unit(fields or {}, { id = 1, posx = 10, posy = 10, isBuilding = 3, smallLength = 5, offsetStr = "0,0", initActive = true })
        end
        """;

    protected readonly Fight2MapManager map;
    protected readonly F2BattleManager battle;
    protected readonly Fight2CameraCtrl view;

    protected SiegeTest()
    {
        // The bundles must be complete before the assets are started, and the database file has to
        // be made before it is opened.
        InstallContent();
        var root = StartAssets().GameObject;
        root.AddComponent<Timer1Runner>();
        root.AddComponent<Timer2Runner>();
        root.AddComponent<EventSystem>();
        // Id 1001 has the weapon "axe" and 10001 has none. The building with id 1 has a length of
        // 2 cells, which goes with the smallLength of 5 in the script defaults.
        MakeDatabase(
            """
            create table HeroConfig(id int, model text, weapon text); insert into HeroConfig values (1001, 'hero', 'axe'), (10001, 'hero', '');
            create table BuildingDefinitionConfig(id int, length int); insert into BuildingDefinitionConfig values (1, 2);
            """
        );
        ConfigAsset.Instance.Open(Folder + "/made.db");
        // "weapon2/slow_l" is warmed but "weapon2/slow_r" is not, so a soldier with the weapon
        // "slow" gets his two hands at different times.
        Warm("role/man", "role/hero", "weapon2/axe_l", "weapon2/axe_r", "weapon2/slow_l", "siege/arrow", "siege/trail");
        Warm("fight2/house", "fight2/ram");

        var scene = new GameObject("Fort");
        scene.AddComponent<BuildingRecallManager>();
        var camera = Child(scene, "camera").GameObject.AddComponent<Camera>();
        camera.Orthographic = true;
        camera.GameObject.AddComponent<ColliderRaycaster>();
        view = camera.GameObject.AddComponent<Fight2CameraCtrl>();
        view.posY = -8;
        view.posZ = -20;
        view.orSize = 6;
        // The pointer counts as free over objects with these names. The name of the map object
        // below must stay the same as this one, or drag and wheel stop working.
        view.clickUI2MapName = ["FortMap"];
        // The corners bound the background from -30 to 30 across and from 10 down to -30; camera
        // flights must stay inside.
        view.MapBGCorners = [Child(scene, "topLeft", new(-30, 10, 0)), Child(scene, "bottomRight", new(30, -30, 0))];

        var ground = Child(scene, "FortMap").GameObject;
        ground.Layer = Layers.SlgMap;
        ground.AddComponent<BoxCollider>().Size = new(100, 100, 0.01f);
        ground.AddComponent<BuildMapDragger>();
        battle = ground.AddComponent<F2BattleManager>();
        battle.SoldierRoot = Child(ground, "soldiers");
        battle.BuildingRoot = battle.PlayerSkillRoot = Child(ground, "buildings");
        battle.OtherRoot = Child(ground, "shots");
        // The map manager is static and outlives a test, so each constructor replaces it. F2Util
        // works on whichever map is set here.
        F2BattleManager.mapManager = map = ground.AddComponent<Fight2MapManager>();
        map.root = ground.Transform;
        map.sCamera = camera;
        map.layerParent = Child(ground, "layers");
        map.tilePool = Child(ground, "pool");
        // The pool is inactive, so tiles parked beneath it are not active in the scene.
        map.tilePool.GameObject.SetActive(false);
        map.markLayerName = "mark";
        map.gridsLayerName = "grids";
        map.Init("fort", 1);
        // Runs last because the global "map" takes the manager that was set above; scripts of the
        // tests use that name.
        Do(Scripts + " map = F2Util.mapManager");
    }

    /// <summary>Returns what the scripts have noted since the last call, separated by spaces.</summary>
    protected string Heard() => Do("local all = table.concat(heard, ' ') heard = {} return all");

    /// <summary>Returns how many tables and functions of the scripts the host still holds.</summary>
    protected int HeldByHost() =>
        int.Parse(Do("jit.flush() collectgarbage() collectgarbage() local n = 0 for _ in pairs(held) do n = n + 1 end return n"));

    /// <summary>
    /// The fields are Lua source for a table, as in "posx = 14, posy = 8". A test must expect the
    /// soldier to exist, since the result is not checked for null.
    /// </summary>
    protected F2Soldier AddSoldier(int gid, string fields = "")
    {
        Do($"F2Util.AddSoldier({gid}, soldier {{ {fields} }})");
        return battle.getSoldier(gid)!;
    }

    /// <summary>Adds a building. Unless the fields say otherwise, its middle is the map point (0, -7.36).</summary>
    protected F2Building AddBuilding(int gid, string fields = "")
    {
        Do($"F2Util.AddBuilding({gid}, building {{ {fields} }}, 'house', 150)");
        return battle.getBuilding(gid)!;
    }

    /// <summary>
    /// Steps until no model request is pending, so that late answers have taken effect before a
    /// test counts copies.
    /// </summary>
    protected static void FinishLoads() => StepUntil(() => ModelManager.GetInst().PendingCount == 0, "a model was not answered");

    /// <summary>
    /// Loads each model once and disposes of the copy straight away. The copy then waits in the
    /// pool, and the next request for that model is answered at once.
    /// </summary>
    protected static void Warm(params string[] paths)
    {
        foreach (string path in paths)
            ModelManager.GetInst().LoadModelNew(path, -1, 0, (copy, _) => GameObjectUtil.DisposeGameObject(copy as GameObject));
    }

    /// <summary>Returns the names of the pooled copies that somebody holds.</summary>
    protected static string[] CopiesInUse() =>
        [.. Everything<PoolGameObject>().Where(copy => !copy.disposed).Select(copy => copy.Name).Order()];

    /// <summary>
    /// Searches inactive objects too, which is needed to see pooled copies and parts left behind on
    /// hidden objects.
    /// </summary>
    protected static T[] Everything<T>()
        where T : class => [.. Scenes.Roots.SelectMany(root => root.GetComponentsInChildren<T>(true))];

    /// <summary>Returns how full a bar is, from 0 to 1.</summary>
    protected static float FillOf(Transform? bar)
    {
        var fill = bar!.GameObject.GetComponentInChildren<SpriteRenderer>()!;
        var uv = fill.Sprite!.OuterUv;
        // _Fill is a texture coordinate, so it is scaled to the part of the texture that the
        // sprite covers. If the sprite spans 0.2 to 0.6, a value of 0.3 means (0.3 - 0.2) / 0.4 =
        // 0.25. Rounding allows comparison without a tolerance.
        return MathF.Round((fill.Material!.GetFloat("_Fill") - uv.X) / (uv.Z - uv.X), 3);
    }

    protected static Transform Child(GameObject parent, string name, Vector3 position = default)
    {
        var child = new GameObject(name).Transform;
        // The parent is set before the position, because SetParent with false keeps the local
        // values and could otherwise shift the child.
        child.SetParent(parent.Transform, false);
        child.Position = position;
        return child;
    }

    /// <summary>
    /// Leaves out the depth, so a wrong z does not fail a test.
    /// </summary>
    protected static void AssertNear(Vector2 expected, Vector3 actual) =>
        Xunit.Assert.True(Vector2.Distance(expected, actual.AsVector2()) < 0.005f, $"{actual} instead of {expected}");

    static void InstallContent()
    {
        AssetLoader2.debugRes = true;
        var res = new BundleFolder("res", loose: true);
        // The "slow" models are made here like the others but are not warmed by the constructor,
        // which is what makes them arrive late.
        foreach (string role in new[] { "man", "hero", "slow", "b_qiangbing_role01" })
            Add(res, "role/" + role, Man);
        foreach (
            string thing in new[] { "weapon2/axe_l", "weapon2/axe_r", "weapon2/slow_l", "weapon2/slow_r", "siege/arrow", "siege/slow" }
        )
            Add(res, thing, "<SpriteRenderer/>");
        Add(res, "siege/trail", "<TrailRenderer/>");
        Add(res, "fight2/house", House);
        Add(res, "fight2/ram", """<object name="wheels"><SpriteRenderer/></object>""");
        res.Finish();

        // Map files hold the cells as layers. "bare" has a single mark layer of two cells with the
        // values 1 and 0, without tiles to draw.
        var ui = new BundleFolder("ui", loose: true)
            .Add("atlasnew/buildmap.vaskel", [], bundle => bundle.AddSprites("di"))
            .Add("atlasnew/buildmap/city.vaskel", [], bundle => bundle.AddSprites("pine"))
            .Add("buildmap/fort.vaskel", [], bundle => bundle.Add("fort", "text", "map.bytes", FortFile()))
            .Add("buildmap/bare.vaskel", [], bundle => bundle.Add("bare", "text", "map.bytes", FileOf(2, 1, ImageLayer("mark", 1, 0))));
        Add(ui, "prefab/fight2/SoldierHPTitle", Bar);
        Add(ui, "prefab/fight2/BuildingHPTitle", Bar);
        Add(ui, "prefab/fight2/F2Shadow", "<SpriteRenderer/>");
        Add(ui, "prefab/fight2/SoldierBuffIcon", """<object name="rage" active="false"/>""");
        Add(ui, "prefab/building/RoleIcon5", "");
        Add(ui, "build/Sign", "");
        Add(ui, "prefab/building/BuildingTitle2", "");
        ui.Finish();
    }

    /// <summary>Returns the map file: the mark 1 from cell 6 to 17, 3 on the two rings of cells around that, 7 on the next two.</summary>
    static byte[] FortFile()
    {
        // The mark depends on the larger of the distances in x and y from the middle 11.5, which
        // makes the rings square. Cell (4, 11) is 7.5 away and gets 3, (2, 11) is 9.5 away and
        // gets 7, and (1, 11) at 10.5 gets 0.
        int Mark(int i) =>
            Math.Max(Math.Abs((i % Side) - 11.5), Math.Abs((i / Side) - 11.5)) switch
            {
                < 6 => 1,
                < 8 => 3,
                < 10 => 7,
                _ => 0,
            };
        // Makes a visible layer with one byte per cell, worked out from the cell's mark. "ground"
        // and "di" have a tile everywhere, so where "di" is seen in a test is the choice of the
        // map.
        ztmap.Layer Layer(string name, Func<int, int> valueOfMark)
        {
            var layer = ImageLayer(name, [.. Enumerable.Range(0, Side * Side).Select(i => (byte)valueOfMark(Mark(i)))]);
            layer.visible = true;
            return layer;
        }
        return FileOf(
            Side,
            Side,
            Layer("ground", _ => 1),
            Layer("di", _ => 1),
            Layer("mark", mark => mark),
            Layer("grids", mark => mark),
            Layer("random1", mark => mark == 1 ? 1 : 0),
            Layer("random3", mark => mark == 3 ? 1 : 0)
        );
    }

    static void Add(BundleFolder root, string path, string inside)
    {
        // The object keeps the spelling of the last part of the path, while the bundle path is in
        // lower case: "build/Sign" becomes "build/sign.vaskel" with an object "Sign". Every bundle
        // gets the same material, animator and sprites, so that the "@:" names in Man and Bar find
        // them.
        string name = path[(path.LastIndexOf('/') + 1)..];
        root.Add(
            path.ToLowerInvariant() + ".vaskel",
            [],
            bundle =>
                bundle
                    .Add(name, "template", $"""<template><object name="{name}">{inside}</object></template>""")
                    .Add("paint", "material", """<material shader="UI/Default"/>""")
                    .Add("moves", "animator", Graph)
                    .Add("moves", "motion", "clip idle 1 loop\nclip strike 0.4\nevent 0.2 onAttack 1")
                    .AddSprites("other", "fill")
        );
    }
}
