/*
 * Times the decoding of a generated map file and the frames of many sprite animations. Opening
 * builds a map in memory, turns it into file bytes once and repeats only the decoding. Animations
 * is a fill action: CoreFigures empties the world, calls it and then measures time or bytes.
 */
using BUILD;
using CommonLib.zlib;
using ContentBuilder;
using Engine;
using ztmap;

namespace Bench.Quick;

/// <summary>What all maps share: reading a map file, and sprites that play frame by frame.</summary>
internal static class MapFigures
{
    const int Side = 100;

    public static readonly Figure[] Figures =
    [
        new("open a map of 100 x 100 cells and ten layers", 1, "ms", Opening),
        new("frame with 500 running frame animations", 0.03, "ms", () => CoreFigures.Frame(Animations)),
        new("  bytes allocated a frame by them", 0, "B", () => CoreFigures.Allocated(Animations)),
    ];

    /// <summary>
    /// Times the decoding of a map file's bytes into records. Opening the bundle is measured in <see cref="AssetFigures"/>.
    /// </summary>
    static Reading Opening()
    {
        // A fixed seed keeps the file the same from run to run, so readings can be compared.
        var random = new Random(1);
        var map = new Map { width = Side, height = Side };
        for (int i = 0; i < 10; i++)
        {
            // Draws 10,000 cells with repetition from eight values. Such data shrinks to about
            // three bits a cell at best, so a layer stays near 3,750 bytes or more after
            // compression.
            byte[] cells = random.GetItems<byte>([0, 1, 2, 3, 4, 5, 6, 7], Side * Side);
            var layer = new Layer { data = ZlibUtil.Compress(cells), tileset = new Tileset() };
            layer.tileset.tiles.AddRange(Enumerable.Range(1, 20).Select(id => new Tiles { id = id, imagepath = $"tiles/a/{id}.png" }));
            map.layers.Add(layer);
        }
        byte[] file = MapSource.Bytes(map);
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    BuildMapTool.CityMapOf(BuildMapTool.DeSerialize(file)!);
            }) / 1e6;
    }

    static void Animations()
    {
        // All 500 animations share this array. Its indices 0 to 11 cover the range 2 to 9 played
        // below.
        Sprite[] sprites = [.. Enumerable.Range(0, 12).Select(_ => Sprite.Of(Texture2D.White))];
        for (int i = 0; i < 500; i++)
        {
            var main = new GameObject("main").AddComponent<SpriteRenderer>().GameObject;
            // The renderer and animation sit on the child, the event's receiver on the parent.
            main.Transform.SetParent(new GameObject("unit").AddComponent<Shooter>().Transform, false);
            var animation = main.AddComponent<F2Animation>();
            animation.sprites = sprites;
            // Frame 5 lies within the played range, so the loop keeps reaching the event. The
            // method is given by name, so nameof keeps the two in step when it is renamed.
            animation.eventDic[5] = nameof(Shooter.onAttack);
            animation.PlayForward(2, 9, loop: true, forceFrameRate: 16);
        }
    }

    public sealed class Shooter : Component
    {
        /// <summary>
        /// Empty, so the figure holds the cost of reaching the method and not of any work in it.
        /// </summary>
        [Callable]
        public void onAttack() { }
    }
}
