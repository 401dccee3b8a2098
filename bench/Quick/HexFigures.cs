/*
 * Times two parts of the hexagonal map: path searches on generated grids and moves of the map
 * loader over built content. Search turns a blocking rule into the byte format of AStarPathFinder,
 * repeats one corner-to-corner search and checks its outcome. NextBlock builds the content, waits
 * for the asset loader, sets up a map with a camera and then moves back and forth.
 */
using ContentBuilder;
using Engine;
using kq.game;
using kq.res;
using kq.ui.view;

namespace Bench.Quick;

/// <summary>Paths from corner to corner of the largest hexagonal map, and the streaming of the sample one.</summary>
internal static class HexFigures
{
    const int Side = SLGUtil.gridWidth;

    public static readonly Figure[] Figures =
    [
        new("hex path over open ground", 0.6, "ms", () => Search((_, _) => false, exists: true)),
        new("hex path with a quarter of the cells blocked", 20, "ms", Scattered),
        new("hex path to a walled-in target", 80, "ms", () => Search((x, y) => Math.Min(x, y) == Side - 3, exists: false)),
        new("hex map: a step into the next block", 0.3, "ms", NextBlock),
    ];

    static Reading Scattered()
    {
        // The fixed seed gives the same grid on every run. Five diagonals stay open at each end, x
        // + y from 0 to 4 and from 2 * Side - 6 to 2 * Side - 2, so neither the start nor the
        // target is blocked.
        var random = new Random(1);
        return Search((x, y) => x + y > 4 && x + y < 2 * Side - 6 && random.Next(4) == 0, exists: true);
    }

    static Reading Search(Func<int, int, bool> blocked, bool exists)
    {
        // The grid starts with width and height as two bytes each, followed by one byte per cell,
        // row by row: cell i lies at x = i % Side, y = i / Side. The cells are enumerated once, in
        // the spread below, which matters for a rule that draws random numbers.
        byte[] size = BitConverter.GetBytes((ushort)Side);
        var cells = Enumerable.Range(0, Side * Side).Select(i => (byte)(blocked(i % Side, i / Side) ? 1 : 0));
        var finder = new AStarPathFinder();
        finder.fillData(new ByteArray([.. size, .. size, .. cells]));
        var steps = new List<WalkStep>();
        var time = Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
            {
                // Leaves only the last search's path in the list, which the check after the timing
                // counts.
                steps.Clear();
                finder.find(steps, 0, 0, Side - 1, Side - 1, 1, false, null);
            }
        });
        // Guards the meaning of the figure: a blocked open route or a gap in the wall would time a
        // different kind of search.
        bool found = steps.Count > 0;
        return found == exists ? time / 1e6 : throw new InvalidOperationException("the grid is not what the figure says");
    }

    static Reading NextBlock()
    {
        Folders.Persistent = Path.GetFullPath("artifacts/content");
        new Builder("content").BuildLoose(FileUtilNew.GetPersisitPath());
        AssetLoader2.debugRes = true;
        int manifests = 0;
        // Registered before the loader exists, so no announcement is missed. The loop below steps
        // the world until two have arrived.
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, _ => manifests++);
        new GameObject("gameroot").AddComponent<AssetLoader2>();
        while (manifests < 2)
            World.Step(0.01f);

        var map = new GameObject("map").AddComponent<SLGMapLoader>();
        map.mapLayer = new GameObject("layer");
        map.mapCamera = new GameObject("camera").AddComponent<Camera>();
        map.mapCamera.Orthographic = true;
        map.mapCamera.OrthographicSize = 560;
        // As high as it is far back, so a tilt of 45 degrees aims the camera at the origin, where
        // the plane lies.
        map.mapCamera.Transform.Position = new(0, 2000, -2000);
        map.mapCamera.Transform.Rotation = Rotations.Euler(45, 0, 0);
        new GameObject("plane") { Layer = Layers.SlgMap }
            .AddComponent<BoxCollider>()
            .Size = new(9000, 1, 9000);
        World.Step(0.01f);
        int column = 29;
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                {
                    // The column flips between 29 and 30: 59 - 29 = 30, 59 - 30 = 29. Each repeat
                    // thus makes a move of one column, and the map never drifts away.
                    map.MoveTo(column = 59 - column, 32);
                    World.Step(0.01f);
                }
            }) / 1e6;
    }
}
