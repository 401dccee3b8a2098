using kq.city;
using ztmap;

namespace BUILD;

/// <summary>Loads the maps of city and siege, and finds the sprites that their tiles name. Main thread.</summary>
[LuaVisible]
public static class BuildMapTool
{
    const string Category = "buildmap";

    /// <summary>The step between the base sorting orders of two layers.</summary>
    const int LayerStep = 10;

    /// <summary>Reads a map file's message. Returns null and logs one error when the file cannot be read.</summary>
    public static Map? Parsing(string mapName) => MapFile.Load("buildmap/", mapName, MapLimits.CityAndSiege);

    [LuaHidden]
    public static Map? DeSerialize(byte[] bytes) => MapFile.Decode(bytes, MapLimits.CityAndSiege);

    public static BuildMapInfo? LoadMap(string mapName) => Parsing(mapName) is { } file ? CityMapOf(file) : null;

    [LuaHidden]
    public static BuildMapInfo CityMapOf(Map file)
    {
        var map = new BuildMapInfo();
        map.CopyFrom(file);
        map.layerInfo = [.. file.layers.Select((_, position) => Fill(new LayerInfo { parentMap = map }, file, position))];
        return map;
    }

    public static Fight2MapInfo? LoadMapForFight2(string mapName)
    {
        if (Parsing(mapName) is not { } file)
            return null;
        var map = new Fight2MapInfo();
        map.CopyFrom(file);
        map.layerInfo = [.. file.layers.Select((_, position) => Fill(new Fight2LayerInfo { parentMap = map }, file, position))];
        return map;
    }

    /// <summary>The depth of a layer: later ones lie nearer to the camera.</summary>
    public static float GetRealLayerIndex(int index) => -index / 1000f;

    /// <summary>Shows a tile's image. The path alone chooses the image: the layer and the tile's number play no part.</summary>
    public static void LoadSprite(string fileName, LayerInfo? layerInfo, int tileIndex, SpriteRenderer renderer) =>
        ShowTile(fileName, renderer);

    public static void LoadSprite(string fileName, Fight2LayerInfo? layerInfo, int tileIndex, SpriteRenderer renderer) =>
        ShowTile(fileName, renderer);

    /// <summary>Shows a tree, a marker or another object of the map.</summary>
    public static void LoadCity(string fileName, SpriteRenderer renderer) =>
        SpritePool.instance.SetSprite(Category + "/city", fileName, renderer);

    public static void LoadTitleIcon(string fileName, SpriteRenderer renderer) =>
        SpritePool.instance.SetSprite(Category + "/buildicon", fileName, renderer);

    /// <summary>Takes the map editor's own folder off the front of a path.</summary>
    [LuaHidden]
    public static string formatName(string fileName) => fileName.Contains("mapeditor") ? fileName[(fileName.IndexOf('/') + 1)..] : fileName;

    /// <summary>Shows a tile's image from the atlas that the folders of its path name.</summary>
    internal static void ShowTile(string fileName, SpriteRenderer renderer)
    {
        string path = formatName(fileName);
        int slash = path.LastIndexOf('/');
        SpritePool.instance.SetSprite(slash < 0 ? Category : Category + "/" + path[..slash], path[(slash + 1)..], renderer);
    }

    static T Fill<T>(T record, Map file, int position)
        where T : ByteLayerRecord
    {
        var layer = file.layers[position];
        record.CopyFrom(layer);
        record.layerIndex = position * LayerStep;
        record.tiles = MapFile.Cells(file, layer);
        record.tilesetInfo = TilesetOf(layer, withPositions: record is LayerInfo);
        return record;
    }

    static TilesetInfo TilesetOf(Layer layer, bool withPositions)
    {
        var tileset = layer.tileset ?? new Tileset();
        var record = new TilesetInfo();
        record.CopyFrom(tileset, layer.type);
        if (layer.type == LayerRecord.ImageType)
            return record;
        record.tileIDMap = [];
        record.tileIDByIndex = withPositions ? [] : null;
        foreach (var (position, tile) in tileset.tiles.Index())
        {
            if (tile.imagepath.LastIndexOf('.') is >= 0 and var dot)
                record.tileIDMap[tile.id] = tile.imagepath[..dot];
            record.tileIDByIndex?[tile.id] = position;
        }
        return record;
    }
}
