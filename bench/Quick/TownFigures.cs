/*
 * Measures the home scene on a generated map: opening it, dragging a building, searching for a
 * free place, and frames with standing buildings or a moving camera. WithLargeMap writes the map
 * to a bundle, runs a measurement and deletes the bundle afterwards. InTown builds on it: it loads
 * the scene, opens the map and passes the BuildMapManager on, while Opening does these steps
 * itself because it times one of them. DragStep, Search and Standing prepare the map once and
 * leave the repetition to Repeat.
 */
using System.Diagnostics;
using System.Numerics;
using ContentBuilder;
using Engine;
using Engine.Tests;
using kq.res;

namespace Bench.Quick;

/// <summary>
/// The home scene of the sample content on a map of 60 x 60 cells and nine layers, without its scripts. Nothing is drawn.
/// </summary>
internal static class TownFigures
{
    /// <summary>
    /// The map is square, and cells are numbered row by row: cell 183 is column 3 of row 3.
    /// </summary>
    const int Side = 60;
    const int Hall = 1;
    const int WarmUp = 1500;
    const float Frame = 1 / 30f;

    public static readonly Figure[] Figures =
    [
        new("town: opening 60 x 60 cells in nine layers", 80, "ms", () => WithLargeMap(Opening)),
        new("town: a drag step, after a drag over every cell", 0.05, "ms", () => InTown(DragStep) / 1e6),
        new("town: a search for a free place that finds none", 0.17, "ms", () => InTown(Search) / 1e6),
        new("town: frame with 200 standing buildings", 0.006, "ms", () => InTown(Standing) / 1e6),
        new("town: frame of a camera move", 2, "µs", () => InTown(map => Figure.Nanoseconds(Moving(map), WarmUp)) / 1000),
        new("town:   bytes allocated in it", 0, "B", () => InTown(map => Figure.Bytes(Moving(map)))),
    ];

    static Reading Opening()
    {
        var times = new List<double>();
        // The scene is loaded anew for each visit, outside the timed span, so Open works on a
        // fresh map. With 20 samples, the 95th percentile is the second slowest.
        for (int visit = 0; visit < 20; visit++)
        {
            var map = LoadScene();
            long start = Stopwatch.GetTimestamp();
            Open(map);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        return Reading.Of(times);
    }

    /// <summary>Times a step of dragging a building, in the worst case: the layers of green and red cells have all their sprites.</summary>
    static Reading DragStep(BuildMapManager map)
    {
        map.layerComponents[map.buildingBottomLayerIndex].UpdateLayer();
        map.layerComponents[map.buildingRedLayerIndex].UpdateLayer();
        map.getNewBuildingPos(Hall, 10, 10);
        map.CreateNewBuilding(Hall);
        map.stopCameraDrag = true;
        // The pointer has to move at each step. Its x runs over eight places from 300 to 860: n =
        // 9 gives 380, n = 8 gives 300 and n = 7 gives 860.
        return Repeat(n => map.OnPointerDrag(new(300 + n % 8 * 80, 360, 0)));
    }

    static Reading Search(BuildMapManager map)
    {
        // Puts a tree where column and row are both multiples of 3, which makes 400 trees. Any 3 x
        // 3 square on the map then covers one of them, so the search below has to try its places
        // in vain.
        for (int cell = 0; cell < Side * Side; cell++)
            if (cell % 3 == 0 && cell / Side % 3 == 0)
                map.addTreePosDic(cell % Side, cell / Side, 0, 1, 1);
        return Repeat(_ => BuildManager.Instance.searchForAvailableGrid(Side / 2, Side / 2, 3));
    }

    static Reading Standing(BuildMapManager map)
    {
        string[] models = ["hall", "camp", "farm", "tower"];
        // Places the buildings 3 cells apart, 15 to a row, so that they do not overlap: gid 16
        // stands at 3, 3 and gid 200 at 15, 39, well inside the 60 cells.
        for (int gid = 1; gid <= 200; gid++)
            BuildBuildingUtil.AddBuilding(
                gid,
                Hall,
                0,
                map.GetBuildingCenterPos(gid % 15 * 3, gid / 15 * 3, 3),
                models[gid % 4],
                gid,
                null
            );
        // The timing must not start before all 200 buildings hang under the root, or the first
        // frames would have less to do.
        while (map.BuildingRoot.ChildCount < 200)
            World.Step(Frame);
        return Repeat(_ => World.Step(Frame));
    }

    static Action<int> Moving(BuildMapManager map)
    {
        map.loadmap!.enterMap();
        // The move has to outlast the measured frames, hence the very large last argument.
        map.GetBuildCameraCtrl()!.MoveToMapPoint(new Vector2(5, -5), 1e6f);
        // The first frame of the move is run here, so that its one-time work is not measured.
        World.Step(Frame);
        return frames =>
        {
            while (frames-- > 0)
                World.Step(Frame);
        };
    }

    /// <summary>
    /// The step number falls within a batch: for n = 3 the steps get 2, 1 and 0. Steps may use it
    /// to vary their input, but not as a running count.
    /// </summary>
    static Reading Repeat(Action<int> step) =>
        Figure.Nanoseconds(
            n =>
            {
                while (n-- > 0)
                    step(n);
            },
            WarmUp
        );

    static Reading InTown(Func<BuildMapManager, Reading> measure) =>
        WithLargeMap(() =>
        {
            var map = LoadScene();
            Open(map);
            return measure(map);
        });

    /// <summary>
    /// The bundle has to exist before Open asks for the map "large", and must stay until the
    /// measurement is over; therefore the reading is kept in a local while the file is deleted.
    /// </summary>
    static Reading WithLargeMap(Func<Reading> measure) =>
        ModelFigures.InGame(() =>
        {
            string folder = FileUtilNew.GetPersisitPath() + "/ui/buildmap";
            string file = new BundleMaker("large.vaskel").Add("large", "text", "map.bytes", MakeFile()).Write(folder);
            var reading = measure();
            File.Delete(file);
            return reading;
        });

    static BuildMapManager LoadScene()
    {
        bool isLoaded = false;
        // The loader has to survive the change of scene that it carries out itself.
        GameObject.DontDestroyOnLoad(AssetLoader2.Instance!.GameObject);
        AssetLoader2.Instance.LoadScene("scene/home.vaskel", "home", false, (_, _) => isLoaded = true);
        // The callback comes while the world steps, so waiting without stepping would not end.
        while (!isLoaded)
            World.Step(Frame);
        return GameObject.Find("BuildMapContent(Clone)")!.GetComponent<BuildMapManager>()!;
    }

    /// <summary>
    /// Opens the large map. Four layers are full, two hold a tree on every tenth cell, and three are the marks and the green and red cells.
    /// </summary>
    static void Open(BuildMapManager map)
    {
        map.unloadLayers = [];
        map.Init("large", 1);
        // This frame belongs to the opening, so Opening times it together with Init.
        World.Step(Frame);
    }

    static byte[] MakeFile()
    {
        var map = new ztmap.Map
        {
            width = Side,
            height = Side,
            tilewidth = 128,
            tileheight = 64,
        };
        foreach (string name in (string[])["ground", "di", "road", "building", "mark", "grids", "gridsred", "deco1", "deco2"])
        {
            bool isSparse = name.StartsWith("deco", StringComparison.Ordinal);
            // In the two deco layers only cells 0, 10, 20 and so on are set, 360 of 3,600; in the
            // others all are.
            byte[] cells = [.. Enumerable.Range(0, Side * Side).Select(cell => (byte)(isSparse && cell % 10 != 0 ? 0 : 1))];
            if (name == "mark")
            {
                // The mark layer differs at its ends: the first cell is empty and the last one
                // holds 2, not 1.
                cells[0] = 0;
                cells[^1] = 2;
            }
            map.layers.Add(
                new()
                {
                    name = name,
                    type = 1,
                    visible = true,
                    data = CommonLib.zlib.ZlibUtil.Compress(cells),
                }
            );
        }
        return MapSource.Bytes(map);
    }
}
