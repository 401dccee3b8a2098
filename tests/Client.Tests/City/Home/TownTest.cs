/*
 * Assembles a small city for the tests of its derived classes: generated bundles, a scene with map
 * and camera wired by hand, and script globals that observe and steer it. The constructor works in
 * a fixed order, assets first, then the scene, then the script, which looks up the finished map by
 * name. A derived test calls Open before it needs cells, places buildings with Build, lets time
 * run with Pass, and reads the outcome from the scene, from Occupancy or from Reports.
 */
using System.Numerics;
using Engine;
using kq.city;
using kq.res;
using Xunit;

namespace Client.Tests.City;

/// <summary>
/// A city of 16 x 14 cells with camera and background; scripts know it as <c>map</c> and <c>camera</c>, and <c>log(name)</c> makes a
/// function whose calls <see cref="Reports"/> returns. Level 1 opens the cells from (1, 1) to (10, 10), level 2 one more row and column,
/// and the next ones are the rim. The kind of a building is the side of its footprint.
/// </summary>
public abstract class TownTest : MapTest
{
    /// <summary>
    /// InstallContent sizes the layers with Width and Height, while Mark has its bounds written in:
    /// 12 is the last marked column and row, so both sizes must be at least 14 to leave a closed
    /// rim at the far ends.
    /// </summary>
    protected const int Width = 16;
    protected const int Height = 14;
    protected const int New = BuildMapManager.NewBuildingGid;

    /// <summary>
    /// The two "@:" references are met by "walls" and "orders", which InstallContent adds to the
    /// same bundle. The attack point "7" is an offset from the model, so a building at (1, 0) has
    /// it at (2, 2).
    /// </summary>
    const string Building = """
        <template><object name="house">
          <F2BindPoint orderConfig="@:orders"/>
          <object name="head"/>
          <object name="main"><SpriteRenderer sharedMaterial="@:walls"/></object>
          <object name="create"/><object name="under"/>
          <object name="points"><object name="attack"><object name="7" pos="1,2,0"/></object></object>
        </object></template>
        """;

    /// <summary>
    /// The order of the children counts: TownTitleTests joins the visible parts in this order, so
    /// moving one changes the expected strings.
    /// </summary>
    const string Title = """
        <template><object name="buildingtitle2">
          <object name="FillSprite"><SpriteRenderer sprite="@:bar"/></object>
          <object name="FillText"><WorldText/></object><object name="freetime"><WorldText/></object>
          <object name="FillIcon"><SpriteRenderer/></object><object name="itemIcon"><SpriteRenderer/></object>
          <object name="otherIcon"><SpriteRenderer/></object>
        </object></template>
        """;

    protected readonly BuildMapManager map;
    protected readonly BuildCameraCtrl control;
    protected readonly Camera camera;

    protected TownTest()
    {
        InstallContent();
        new GameObject("timers").AddComponent<Timer2Runner>();
        new GameObject("EventSystem").AddComponent<EventSystem>();
        var scene = new GameObject("Home").Transform;
        scene.GameObject.AddComponent<BuildingRecallManager>();
        camera = Child(scene, "camera").GameObject.AddComponent<Camera>();
        camera.Orthographic = true;
        camera.GameObject.AddComponent<ColliderRaycaster>();
        control = camera.GameObject.AddComponent<BuildCameraCtrl>();
        control.posY = -5;
        control.posZ = -20;
        control.MapBGCorners = [Child(scene, "leftTop", -30, 20), Child(scene, "rightBottom", 30, -30)];
        map = CreateMap(scene);
        // Find relies on the object name that CreateMap gives. A logged call is the name followed
        // at once by its arguments: log "a" called with (1, false) adds "a1,false", because ipairs
        // stops at nil but not at false. The two rule functions are replaced before the table is
        // handed to the manager.
        Do(
            """
            map = GameObject.Find("BuildMapContent(Clone)"):GetComponent(BuildMapManager)
            camera = map.sCamera:GetComponent(BuildCameraCtrl)
            reports = {}
            function log(name) return function(...)
              local values = { ... }
              for i, value in ipairs(values) do values[i] = tostring(value) end
              table.insert(reports, name .. table.concat(values, ","))
            end end
            rules = BuildManager_LuaScript.New()
            rules.buildingGridSearchNum = function(kind) return kind end
            rules.buildingDragSearchNum = function() return 3 end
            BuildManager.Instance:SetLuaScript(rules)
            """
        );
    }

    protected static BuildManager Occupancy => BuildManager.Instance;

    /// <summary>Returns the calls of the scripts' log functions since the last call.</summary>
    protected string Reports() => Do("local all = table.concat(reports, ' ') reports = {} return all");

    protected void Open(int level = 1)
    {
        // Loads the bundle "buildmap/town", so it can run only after InstallContent; the short
        // wait lets frames pass before a test acts.
        map.Init("town", level);
        Pass(0.1f);
    }

    /// <summary>
    /// Adds a building with the model "house" and waits for the model. "barn" is another model, and the bundle "empty" holds none.
    /// </summary>
    protected void Build(int gid, int kind, int x, int y)
    {
        // The cells are registered before the view is requested, so the position dictionary and
        // the view get the same id, kind and corner. The view's position is the centre of the
        // footprint, not the corner cell.
        map.addGidPosDic(x, y, gid, kind);
        BuildBuildingUtil.AddBuilding(gid, kind, new Cell(x, y).ObjectKey, map.GetBuildingCenterPos(x, y, kind), "house", 0, null);
        AwaitModels();
    }

    /// <summary>
    /// Waits on the number of pending loads instead of a fixed time, so a test does not depend on
    /// how long a load takes.
    /// </summary>
    protected static void AwaitModels() => StepUntil(() => ModelManager.GetInst().PendingCount == 0);

    protected Vector3 ScreenOf(int x, int y) => camera.WorldToScreen(new Vector3(map.Grid.CentreOf(x, y), 0));

    /// <summary>
    /// Aims at the centre of the cell through the camera as it stands now, so a tap after a camera
    /// move still hits the same cell.
    /// </summary>
    protected void Tap(int x, int y) => map.OnPointerClick(ScreenOf(x, y), null, -1, -1);

    protected static int GidAt(int x, int y) => Occupancy.gridToBuildingGID(new(x, y));

    protected static IEnumerable<Transform> ChildrenOf(Transform parent) => Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild);

    /// <summary>
    /// A null parent makes a root object. The position is set after the parent and is therefore
    /// relative to it.
    /// </summary>
    protected static Transform Child(Transform? parent, string name, float x = 0, float y = 0)
    {
        var child = new GameObject(name) { Layer = Layers.SlgMap }.Transform;
        child.SetParent(parent, false);
        child.LocalPosition = new(x, y, 0);
        return child;
    }

    /// <summary>
    /// Compares x and y only, and lets them be less than 0.01 apart; depth is ignored.
    /// </summary>
    protected static void AssertNear(Vector2 expected, Vector3 actual) =>
        Assert.True(Vector2.Distance(expected, actual.AsVector2()) < 0.01f, $"{actual} instead of {expected}");

    BuildMapManager CreateMap(Transform scene)
    {
        var content = Child(scene, "BuildMapContent(Clone)");
        content.GameObject.AddComponent<BoxCollider>().Size = new(200, 200, 1);
        content.GameObject.AddComponent<BuildMapDragger>();
        var made = content.GameObject.AddComponent<BuildMapManager>();
        made.root = content;
        made.sCamera = camera;
        made.layerParent = Child(content, "layers");
        made.tilePool = Child(content, "pool");
        made.BuildingRoot = Child(content, "buildings");
        made.selectTrans = Child(content, "select");
        made.tempTrans = Child(content, "preview");
        // These three names must equal the layer names that InstallContent writes into the file,
        // since that is how the map can tell the layers apart.
        made.markLayerName = "mark";
        made.gridsLayerName = "grids";
        made.gridsRedLayerName = "red";
        return made;
    }

    /// <summary>
    /// Puts the bundles in place before the asset services start, which is why StartAssets comes
    /// last.
    /// </summary>
    static void InstallContent()
    {
        AssetLoader2.debugRes = true;
        var file = FileOf(
            Width,
            Height,
            Layer("di", (_, _) => 1),
            Layer("mark", Mark),
            Layer("grids", (_, _) => 1),
            Layer("red", (_, _) => 1)
        );
        // Of the icon names used by the title tests, "hammer" and "grain" exist here; "none" is
        // deliberately absent from the atlas.
        new BundleFolder("ui", loose: true)
            .Add("buildmap/town.vaskel", [], m => m.Add("town", "text", "map.bytes", file))
            .Add("atlasnew/buildmap.vaskel", [], m => m.AddSprites("di"))
            .Add("atlasnew/buildmap/city.vaskel", [], m => m.AddSprites("pine"))
            .Add("atlasnew/buildmap/buildicon.vaskel", [], m => m.AddSprites("hammer", "grain"))
            .Add("under5.vaskel", [], m => m.AddSprites("land_1_1", "land_1_3"))
            .Add("prefab/building/buildingtitle2.vaskel", [], m => m.AddSprites("bar").Add("buildingtitle2", "template", Title))
            .Finish();
        var res = new BundleFolder("res", loose: true);
        // Both models share one template and differ by name alone, so a test can tell which of
        // them was loaded.
        foreach (string name in (string[])["house", "barn"])
            res.Add(
                $"fight2/{name}.vaskel",
                [],
                m =>
                    m.Add(name, "template", Building)
                        .Add("walls", "material", """<material shader="Game/Build/Sprite Flash and Translate"/>""")
                        .Add("orders", "text", "main,r,1")
            );
        res.Add("fight2/empty.vaskel", []).Finish();
        StartAssets();
    }

    /// <summary>
    /// Gives the level that opens a cell, or 0 for the rim. (10, 10) gives max(1, 1) = 1, (11, 5)
    /// gives 2, (12, 3) gives 3, and (13, 5) or (0, 5) gives 0.
    /// </summary>
    static int Mark(int x, int y) => Math.Min(x, y) == 0 || Math.Max(x, y) > 12 ? 0 : Math.Max(1, Math.Max(x, y) - 9);

    static ztmap.Layer Layer(string name, Func<int, int, int> cell)
    {
        // Cells are stored row by row: index 18 is x = 18 % 16 = 2 and y = 18 / 16 = 1. A value
        // must fit into a byte.
        var layer = ImageLayer(name, [.. Enumerable.Range(0, Width * Height).Select(i => (byte)cell(i % Width, i / Width))]);
        layer.visible = true;
        return layer;
    }
}
