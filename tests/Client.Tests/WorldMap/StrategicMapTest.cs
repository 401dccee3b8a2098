/*
 * Builds what the world map tests share: loose bundles and offset tables, a scene with a collider
 * plane, and a MapManager with its camera and parents. The constructor installs the content first,
 * because the scene and the script come to rely on it, and hands the view to Lua last. Init is
 * left to the test, which first sets the fields it needs and then calls Init or StartNine. Lua
 * callbacks made by note collect their calls in the table heard, which Heard empties. ValueAt
 * fills the pieces and also serves the tests as expectation, so both follow one formula.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Client.Tests.Script;
using CommonLib.zlib;
using ContentBuilder;
using Engine;
using kq.config;
using kq.res;
using ztmap;

namespace Client.Tests.WorldMap;

/// <summary>
/// A world map view that has not been started, known to scripts as "map". The pieces "a" and "b" have 20 x 16 cells of 2 x 1 units and
/// the layers l0 to l4 and mountain2, "flat" only the first two; the camera looks straight at them.
/// </summary>
public abstract class StrategicMapTest : ScriptTest
{
    protected const int Width = 20;
    protected const int Height = 16;
    protected static readonly Vector2 Middle = new(Screen.Width / 2, Screen.Height / 2);
    static readonly string[] LayerNames = ["l0", "l1", "l2", "l3", "l4", "mountain2"];

    const string Title =
        """<template><object name="Title"><LuaBehaviour luaFile="Title" singleton="false" instantiate="false"/></object></template>""";
    const string Line = """<template><object name="lineobj"><LineRenderer sharedMaterial="@:line"/><MarchLine/></object></template>""";

    protected readonly MapManager map;

    protected StrategicMapTest()
    {
        InstallContent();
        // The test of the map picture finds this camera by its name. With a mask of 0 it draws
        // nothing.
        new GameObject("CameraUI").AddComponent<Camera>().CullingMask = 0;
        new GameObject("events").AddComponent<EventSystem>();
        var plane = new GameObject("plane") { Layer = Layers.SlgMap }.AddComponent<BoxCollider>();
        // The box reaches from z 0 to 1 and 200 units to each side, so its front face is the plane
        // z = 0. A pointer aimed 300 units to the right misses it, which a drag test relies on.
        plane.Center = new Vector3(0, 0, 0.5f);
        plane.Size = new Vector3(400, 400, 1);
        plane.GameObject.AddComponent<SlgMapDragger>();

        map = Child(plane.Transform, "map").GameObject.AddComponent<MapManager>();
        map.sCamera = new GameObject("camera").AddComponent<ColliderRaycaster>().GameObject.AddComponent<Camera>();
        map.sCamera.FieldOfView = 30;
        map.root = Child(map.Transform, "root");
        map.layerParent = Child(map.root, "layers");
        map.marchLineParent = Child(map.root, "lines");
        map.poolRoot = Child(map.Transform, "pool");
        // An inactive root hides what is pooled beneath it, so searches for pooled sprites have to
        // include inactive objects.
        map.poolRoot.GameObject.SetActive(false);
        // The level of a zoom z is the number of entries above z, less one: for -15 these are 0
        // and -12, which gives level 1.
        map.allMapLevel = [0, -12, -20, -30, -40, -50];
        map.allMapLevel2 = [-11, -16, -25, -35, -45];
        // note counts its arguments with select("#"), so nil arguments are written out as "nil"
        // instead of ending the list. Putting Title into package.loaded makes require return this
        // table, without a Lua file.
        Do(
            """
            map = GameObject.Find("map"):GetComponent(MapManager)
            heard = {}
            function note(name) return function(...)
              local words = { name }
              for i = 1, select("#", ...) do words[i + 1] = tostring((select(i, ...))) end
              heard[#heard + 1] = table.concat(words, " ")
            end end
            Title = { New = function() return { Awake = note("awake"), Start = function() end } end }
            package.loaded.Title = Title
            """
        );
    }

    /// <summary>
    /// The camera stays over the origin and the root moves beneath it, so the centre of the view is
    /// the root's position negated.
    /// </summary>
    protected Vector2 Centre => -map.root.LocalPosition.AsVector2();

    protected float CameraZ => map.sCamera.Transform.LocalPosition.Z;

    /// <summary>Returns the tile value of a cell, often 0. Tile 1 is turned by 90 degrees; 3 has no image.</summary>
    protected static short ValueAt(string piece, int layer, int x, int y) =>
        (short)((x + 3 * y + layer + piece[0]) % 7 is var value and < 4 ? value : 0);

    protected static Transform Child(Transform parent, string name)
    {
        var child = new GameObject(name).Transform;
        child.SetParent(parent, false);
        return child;
    }

    /// <summary>Returns what the script functions made by note(name) have heard since the last call.</summary>
    protected string Heard() => Do("local all = table.concat(heard, ', ') heard = {} return all");

    /// <param name="pieces">One letter for each of the nine pieces.</param>
    protected void StartNine(string pieces = "aaaaaaaaa")
    {
        // Nine names make three rows of three pieces, 60 x 48 cells in all, with piece 4 in the
        // middle. The names must be added before Init, whose own argument then selects nothing.
        foreach (char piece in pieces)
            map.AddMapName(piece.ToString());
        map.Init("unused");
    }

    static Layer LayerOf(string name, short[] cells, params string[] paths)
    {
        // Tile numbers start at 1, so that 0 can mean an empty cell. Two paths give the tiles 1
        // and 2, and a cell with 3 refers to no image.
        var tileset = new Tileset { firstgid = 1 };
        tileset.tiles.AddRange(
            paths.Select(
                (path, i) =>
                    new Tiles
                    {
                        id = i + 1,
                        imagepath = path,
                        Roteate = i == 0 ? 90 : 0,
                    }
            )
        );
        // Each cell is stored as two bytes in the machine's byte order before it is compressed. On
        // a little-endian machine 300 becomes 44, 1.
        return new Layer
        {
            name = name,
            type = 2,
            visible = true,
            tileset = tileset,
            data = ZlibUtil.Compress(MemoryMarshal.AsBytes(cells.AsSpan()).ToArray()),
        };
    }

    static byte[] FileOf(IEnumerable<Layer> layers)
    {
        var file = new Map
        {
            width = Width,
            height = Height,
            tilewidth = 200,
            tileheight = 100,
        };
        file.layers.AddRange(layers);
        return MapSource.Bytes(file);
    }

    /// <summary>
    /// Cells are stored row by row: index 43 is cell 3, 2, as 43 = 2 * 20 + 3. For "a", whose code
    /// is 97, cell 2, 0 of layer 0 gets 99 % 7 = 1, while remainders from 4 to 6 become 0.
    /// </summary>
    static byte[] Piece(string name, int layers = 6) =>
        FileOf(
            LayerNames
                .Take(layers)
                .Select(
                    (layerName, layer) =>
                        LayerOf(
                            layerName,
                            [.. Enumerable.Range(0, Width * Height).Select(i => ValueAt(name, layer, i % Width, i / Width))],
                            "terrain/1.png",
                            "terrain/2.png"
                        )
                )
        );

    /// <summary>
    /// Only two cells are given here, one above 255 and one negative, to show that both bytes and
    /// the sign survive and that a short layer is filled up. The paths differ in folder depth, in a
    /// dot within a folder name and in a missing extension.
    /// </summary>
    static byte[] OddPiece() =>
        FileOf([
            LayerOf("mountain2", [300, -2], "a/实际资源/terrain/grass01.png", "b/实际资源/lone.png", "c/实际资源/v1.2/plain"),
            LayerOf("ground", []),
            LayerOf("road", []),
            LayerOf("random3", []),
            LayerOf("top", []),
        ]);

    void InstallContent()
    {
        AssetLoader2.debugRes = true;
        new BundleFolder("ui", loose: true)
            .Add("slgmap/a.vaskel", [], m => m.Add("a", "text", "map.bytes", Piece("a")))
            .Add("slgmap/b.vaskel", [], m => m.Add("b", "text", "map.bytes", Piece("b")))
            .Add("slgmap/flat.vaskel", [], m => m.Add("flat", "text", "map.bytes", Piece("flat", layers: 2)))
            .Add("slgmap/odd.vaskel", [], m => m.Add("odd", "text", "map.bytes", OddPiece()))
            .Add("atlasnew/slg/terrain.vaskel", [], m => m.AddSprites("1", "2"))
            .Add("atlasnew/slg/cloud.vaskel", [], m => m.AddSprites("c92", "c95"))
            .Add("atlasnew/slg/city.vaskel", [], m => m.AddSprites("town", "mine"))
            .Add("prefab/title.vaskel", [], m => m.Add("Title", "template", Title))
            .Add(
                "prefab/slg/marchline/lineobj.vaskel",
                [],
                m => m.Add("lineobj", "template", Line).Add("line", "material", """<material shader="Line/March" _A="0.8"/>""")
            )
            .Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();

        // The two rows for resource 1 differ in type, so a lookup that ignored the type could be
        // told by its shift of 99. The database has to be built from the CSV files before it is
        // opened.
        File.WriteAllText(Folder + "/ResourceOffsetConfig.csv", "TypeID,resourceID,offsetX,offsetY\n7,1,10,6\n8,1,99,99\n");
        File.WriteAllText(Folder + "/SpecialResourceOffsetConfig.csv", "resourceID,offsetX,offsetY\nmine,10,6\n");
        Tables.Build(Folder, Folder + "/data.db");
        ConfigAsset.Instance.Open(Folder + "/data.db");
    }
}
