using Client.Tests.Script;
using CommonLib.zlib;
using ContentBuilder;
using kq.res;
using ztmap;

namespace Client.Tests.City;

/// <summary>A script host, and an asset service with the map files that a test brings.</summary>
public abstract class MapTest : ScriptTest
{
    /// <summary>Starts the asset service with each map file under its name, and the sprites "di", "grass" and "tiles/a/pine".</summary>
    protected static void Install(params (string Name, byte[] File)[] maps)
    {
        AssetLoader2.debugRes = true;
        var ui = new BundleFolder("ui", loose: true)
            .Add("atlasnew/buildmap.vaskel", [], m => m.AddSprites("di", "grass"))
            .Add("atlasnew/buildmap/tiles/a.vaskel", [], m => m.AddSprites("pine"));
        foreach (var (name, file) in maps)
            ui.Add($"buildmap/{name}.vaskel", [], m => m.Add(name, "text", "map.bytes", file));
        ui.Finish();
        new BundleFolder("res", loose: true).Finish();
        StartAssets();
    }

    protected static byte[] FileOf(int width, int height, params Layer[] layers)
    {
        var map = new Map
        {
            version = -7,
            width = width,
            height = height,
            tilewidth = 128,
            tileheight = 64,
        };
        map.layers.AddRange(layers);
        return MapSource.Bytes(map);
    }

    /// <summary>Makes a map layer of images, without a tileset.</summary>
    protected static Layer ImageLayer(string name, params byte[] cells) =>
        new()
        {
            name = name,
            type = 1,
            data = ZlibUtil.Compress(cells),
        };

    protected static Layer TileLayerOf(byte[] cells, params (int Id, string Path)[] tiles)
    {
        var layer = ImageLayer("tiles", cells);
        layer.type = 2;
        layer.tileset = new Tileset();
        layer.tileset.tiles.AddRange(tiles.Select(tile => new Tiles { id = tile.Id, imagepath = tile.Path }));
        return layer;
    }
}
