/*
 * Feeds a small hand-drawn map to the water and fog generators and looks straight down on the
 * result. Build turns the drawing into ground numbers, initialises both managers with the same
 * root and block size, and shows the same four blocks in each. Viewers are added to the fog last,
 * followed by one update.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class WaterAndFog : GalleryScene
{
    /// <summary>
    /// The drawing must stay 12 by 12, two blocks each way, to match the four blocks shown in
    /// Build.
    /// </summary>
    const int Block = 6;
    static readonly string[] land =
    [
        "............",
        "..~~........",
        ".~~~~...~...",
        "..~~~.......",
        "....~~......",
        ".....~..~~..",
        "......~~~~~.",
        ".~......~~..",
        ".~~.........",
        "......~.....",
        "............",
        "............",
    ];

    public override string Name => "water";
    public override string Shows => "the hexagonal map's generators: lakes with their shores, and fog around three viewers";

    public override void Build()
    {
        var camera = new GameObject("Main Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = 1220;
        camera.Background = Color.FromBytes(0x9D, 0xB3, 0x6A);
        camera.Transform.Position = SLGUtil.gridToReal(6, 5) + new Vector3(-160, 500, -96);
        camera.Transform.Rotation = Rotations.Euler(90, 0, 0);

        var root = new GameObject("Map").Transform;
        // The rows are joined into one array, so column x of row y is at y * 12 + x: the first ~
        // of the second row lands at index 14.
        ushort[] ground = [.. string.Concat(land).Select(sign => sign == '~' ? SLGUtil.WATER_ID : (ushort)1)];
        // The queues 2998, 2999 and 3000 fix the drawing order of the see-through layers: water,
        // then shore, then fog over both.
        var surface = Flat(Color.FromBytes(0x4E, 0x8C, 0x78), queue: 2998);
        var shore = Flat(Color.FromBytes(0xE2, 0xCD, 0xA0), queue: 2999);
        var water = new WaterManager();
        water.Init(root, ground, land.Length, Block, Block, SLGUtil.WATER_ID, SLGUtil.WATER_PREFIX, surface, shore);
        var fog = new MapMaskManager();
        fog.Init(root, land.Length, Block, Block, Flat(new Color(0.17f, 0.14f, 0.19f, 0.6f), queue: 3000));
        // Counts through the blocks (0, 0), (0, 1), (1, 0) and (1, 1).
        for (int block = 0; block < 4; block++)
        {
            water.ShowBlock(block / 2, block % 2);
            fog.ShowBlock(block / 2, block % 2);
        }
        fog.AddUnit(3, 3, 2);
        fog.AddUnit(7, 6, 3);
        fog.AddUnit(1, 9, 1);
        // Comes after all three units, so that one update covers them together.
        fog.UpdateDirtyBlock();
    }

    static Material Flat(Color color, int queue) => new(Shader.Find("Unlit/Transparent")) { Color = color, RenderQueue = queue };
}
