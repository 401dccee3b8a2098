/*
 * Times single steps on the strategic map: moves, changes of zoom, and frames with marches. OnMap
 * does the common work: StartMap loads the scene and centres the map, an optional action adds to
 * it, and then the step is repeated with a running number. Moves and zooms use the parity of that
 * number to switch between two states, so that a call changes something instead of asking for what
 * is already there.
 */
using Engine;
using kq.res;
using SLG;

namespace Bench.Quick;

/// <summary>The strategic map of the sample content at 1280 x 720, without its scripts. Nothing is drawn.</summary>
internal static class WorldMapFigures
{
    const int WarmUp = 1500;
    /// <summary>
    /// Column and row of the starting centre; the move across a border switches between columns 90
    /// and 101.
    /// </summary>
    const int Middle = 90;

    public static readonly Figure[] Figures =
    [
        new(
            "world map: a move within a block",
            0.04,
            "µs",
            () => OnMap((map, i) => map.SenCenterWithWorldPos(i % 2 * 0.1f, -115.8f)) / 1000
        ),
        new(
            "world map: a move across a block's border",
            2,
            "ms",
            () => OnMap((map, i) => map.SetCenter(Middle + i % 2 * 11, Middle)) / 1e6
        ),
        new(
            "world map: a new zoom level, between the nearest two",
            7,
            "ms",
            () => OnMap((map, i) => map.SetMapScale(i % 2 == 0 ? -13 : -11)) / 1e6
        ),
        new("world map: a new zoom level, between the farthest two", 7, "ms", () => OnMap(ZoomFarOut) / 1e6),
        new("world map: frame with 30 marches", 0.02, "ms", () => OnMap((_, _) => World.Step(1 / 30f), AddMarches) / 1e6),
    ];

    /// <summary>Switches between the two farthest zoom levels; the first calls only zoom out to these levels.</summary>
    static void ZoomFarOut(MapManager map, int call) => map.SetMapScale(call % 2 == 0 ? -41 : -39);

    /// <summary>
    /// The 30 marches end in the same column but in rows 0 to 29, and have their army object and
    /// foot marks before the map gets them.
    /// </summary>
    static void AddMarches(MapManager map)
    {
        for (uint id = 0; id < 30; id++)
        {
            var march = new MarchLineInfo
            {
                lineId = id,
                toX = Middle,
                toY = (int)id,
                endTime = 10_000_000_000,
                marchObj = new GameObject("army"),
            };
            march.SetFootMarkObj(AssetLoader2.Instance!.LoadUI("prefab/slg/army.vaskel", "footprints", typeof(GameObject))!, 60, 30, 0);
            map.AddMarchLine(march);
        }
    }

    /// <summary>Measures the nanoseconds of one step on the map; each step is given its running number.</summary>
    static Reading OnMap(Action<MapManager, int> step, Action<MapManager>? prepare = null) =>
        ModelFigures.InGame(() =>
        {
            var map = StartMap();
            prepare?.Invoke(map);
            // Declared outside the measured delegate, so that the number runs on from batch to
            // batch. If it restarted, a batch of three would end with step 2 and the next begin
            // with step 0, both even, and that call would change nothing.
            int steps = 0;
            return Figure.Nanoseconds(
                n =>
                {
                    while (n-- > 0)
                        step(map, steps++);
                },
                WarmUp
            );
        });

    static MapManager StartMap()
    {
        // Null means that the scene is still loading; success and failure both end the wait.
        bool? isLoaded = null;
        GameObject.DontDestroyOnLoad(AssetLoader2.Instance!.GameObject);
        AssetLoader2.Instance.LoadScene("scene/world.vaskel", "world", false, (success, _) => isLoaded = success);
        while (isLoaded == null)
            World.Step(1 / 30f);
        new GameObject("CameraUI").AddComponent<Camera>();
        var map = GameObject.Find("Map")!.GetComponent<MapManager>()!;
        // The map takes nine pieces, here all of the same name, and they are added before Init.
        for (int piece = 0; piece < 9; piece++)
            map.AddMapName("tianxia");
        map.Init("tianxia");
        // Gives the figures the same starting view, before any marches are added.
        map.SetCenter(Middle, Middle);
        return map;
    }
}
