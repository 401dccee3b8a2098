/*
 * Builds the small object tree that RpgSceenController works on and gives derived tests short ways
 * to open a map, give orders and read what scripts heard. The constructor wires camera, layers,
 * unit base and ground collider, then defines the Lua helpers. A test calls Open, which packs a
 * drawing with MapOf, hands it to Install, starts the map with Init and steps until the script's
 * onMapready has been noted. After that, units are added by script and the results read back
 * through Notes, Hero and HeroCell.
 */
using System.Numerics;
using CommonLib.zlib;
using ContentBuilder;
using Engine;
using rpg;
using ztmap;

namespace Client.Tests.Scene;

/// <summary>
/// An exploration map with cells of one world unit, which scripts know as "map". Scripts record what they hear with "note".
/// </summary>
public abstract class ExplorationTest : SceneTest
{
    const int Blocked = 9;
    /// <summary>
    /// Four rows of six cells, with one blocked cell at 2,2. The camera position and the ground box
    /// in the constructor are centred on this size.
    /// </summary>
    protected const string Field = "...... ...... ..#... ......";

    protected readonly RpgSceenController map;

    protected ExplorationTest()
    {
        new GameObject("EventSystem").AddComponent<EventSystem>();
        var root = new GameObject("Map");
        map = root.AddComponent<RpgSceenController>();
        map.cam = map.ModelCam = Child(root, "Camera").AddComponent<Camera>();
        map.cam.Orthographic = true;
        map.cam.OrthographicSize = 4;
        map.cam.Transform.Position = new Vector3(3, -2, -100);
        map.cam.GameObject.AddComponent<ColliderRaycaster>();
        map.MapLayer = Child(root, "MapLayer").Transform;
        map.RoleLayer = Child(root, "RoleLayer").Transform;
        map.map = Child(root, "Backdrop").AddComponent<SpriteRenderer>();
        map.ChildSprite = Child(root, "Piece").AddComponent<SpriteRenderer>();
        map.unitbase = Child(root, "unit");
        Child(map.unitbase, "BaoXiang").SetActive(false);
        map.unitbase.SetActive(false);
        // The box spans x 0 to 6 and y 0 to -4, exactly the cells of Field. At z 1 it lies farther
        // from the camera than units, which stand at negative z.
        var ground = Child(root, "BgTouch").AddComponent<BoxCollider>();
        ground.Center = new Vector3(3, -2, 1);
        ground.Size = new Vector3(6, 4, 0.1f);
        // addHero gives the unit id 1, so orders in the tests name unit 1. addNpc packs the cell
        // into posid: 4,1 becomes 40001.
        Do(
            """
            map = GameObject.Find("Map"):GetComponent("RpgSceenController")
            notes = {}
            function note(name) return function(...) notes[#notes + 1] = name .. "(" .. table.concat((function(t) for i = 1, #t do t[i] = tostring(t[i]) end return t end) { ... }, ",") .. ")" end end
            function addHero(x, y, horse) hero = map:AddObjUnit(1, 1, x, y, 2, { heroid = "1", horseid = horse or "" }) end
            function addNpc(kind, x, y, ai, resid) return map:AddObjRpgNpc { npcfg = { npctype = kind }, itemcfg = { posid = x * 10000 + y }, resid = resid, step = 3, AIfun = ai } end
            """
        );
    }

    protected RpgRoleUnit Hero => map.RoleLayer.GameObject.GetComponentInChildren<RpgRoleUnit>()!;

    protected string HeroCell => map.checkInMapNode(Hero.Transform.LocalPosition.AsVector2())!.ToString();

    /// <summary>Returns what the scripts have noted since the last call.</summary>
    protected string Notes() => Do("local all = table.concat(notes, ' ') notes = {} return all");

    /// <param name="drawing">Rows with blanks between them; # is blocked, and t has the tile 5.</param>
    protected static Map MapOf(string drawing)
    {
        // The width comes from the first row alone, so all rows of a drawing need the same length.
        string[] rows = drawing.Split(' ');
        var file = new Map
        {
            width = rows[0].Length,
            height = rows.Length,
            tilewidth = 100,
            tileheight = 100,
        };
        for (int i = 0; i < 6; i++)
            file.layers.Add(
                new Layer
                {
                    width = file.width,
                    height = file.height,
                    tileset = new Tileset { firstgid = Blocked },
                }
            );
        file.layers[1].tileset!.tiles.Add(new Tiles { id = 5, imagepath = "first" });
        file.layers[3].tileset!.tiles.Add(new Tiles { id = 5, imagepath = "second" });
        file.layers[3].data = ZlibUtil.Compress([.. string.Concat(rows).Select(sign => (byte)(sign == 't' ? 5 : 0))]);
        // A free cell keeps the parity of its character: '.' (46) and 't' (116) both give 0, while
        // an odd code such as '1' (49) gives 1.
        file.layers[5].data = ZlibUtil.Compress([.. string.Concat(rows).Select(sign => (byte)(sign == '#' ? Blocked : sign % 2))]);
        return file;
    }

    /// <summary>
    /// Starts the services with these map files, named by their index. The upper right of the backdrop's 2 x 2 pieces is missing.
    /// </summary>
    protected void Install(params byte[][] files) =>
        StartServices(ui =>
        {
            ui.Add("rpgmap/ground.vaskel", [], m => m.AddSprites("ground_1_1", "ground_2_1", "ground_2_2"));
            foreach (var (i, file) in files.Index())
                ui.Add($"rpgmap/mapdata/{i}.vaskel", [], m => m.Add(i.ToString(), "text", "map.bytes", file));
        });

    /// <summary>
    /// The root argument is Lua source placed inside the table constructor, so it is a list of
    /// fields. The file number is the index under which Install named the map.
    /// </summary>
    protected void Init(string root, int file = 0, string pieces = "1,1") =>
        Do(
            $$"""
            root = { onMapready = note "ready", {{root}} }
            map:InitRpgCtrl({ resid = "ground", lengthw = "{{pieces}}", hw = "600,400", dataid = {{file}} }, root)
            """
        );

    protected void Open(string drawing = Field, string root = "CamUpdateMove = true")
    {
        Install(MapSource.Bytes(MapOf(drawing)));
        Init(root);
        // Each poll empties the record, so the test starts with no notes. The comparison is exact:
        // another note in the same poll would make the wait miss "ready()".
        StepUntil(() => Notes() == "ready()");
    }

    /// <summary>
    /// Aims at the middle of a cell. Rows run down the negative y axis, so cell 4,1 is the world
    /// point 4.5,-1.5.
    /// </summary>
    protected Vector2 OnScreen(float x, float y) => map.cam.WorldToScreen(new Vector3(x + 0.5f, -y - 0.5f, 0)).AsVector2();

    protected void Tap(float x, float y) => map.OnPointerClick(new PointerEventData { Position = OnScreen(x, y) });
}
