using kq.city;
using ztmap;

namespace SLG;

/// <summary>Loads the pieces of the world map, and finds the sprites of its tiles and objects. Main thread.</summary>
[LuaVisible]
public static class SlgMapTool
{
    const string Category = "slg";
    const string DefaultArtFolder = "实际资源";
    const int CloudLayerType = 2;

    /// <summary>The artists' folder that tile paths are made relative to.</summary>
    public static string relativePathRoot = DefaultArtFolder;

    /// <summary>The gap between the sorting bases of two layers; negative until a load has taken it from the view.</summary>
    public static int layerCountPre = -1;

    /// <summary>Returns the decoded map file; logs an error and returns null when it cannot be read.</summary>
    public static Map? Parsing(string mapName) => MapFile.Load("slgmap/", mapName, MapLimits.WorldPiece);

    [LuaHidden]
    public static Map? DeSerialize(byte[] bytes) => MapFile.Decode(bytes, MapLimits.WorldPiece);

    public static MapInfo? LoadMap(string mapName) => Parsing(mapName) is { } file ? PieceOf(file) : null;

    public static int GetRealIndex(int layerIndex) => layerIndex * layerCountPre;

    public static void LoadTileSprite(string abName, string fileName, SpriteRenderer renderer) =>
        SpritePool.instance.SetSprite(abName, fileName, renderer);

    /// <summary>Shows the sprite of a map object. The name up to its last "/" is the category, which is otherwise "slg/city".</summary>
    public static void LoadCity(string fileName, SpriteRenderer renderer)
    {
        string path = fileName.ToLowerInvariant();
        int slash = path.LastIndexOf('/');
        SpritePool.instance.SetSprite(slash < 0 ? Category + "/city" : path[..slash], path[(slash + 1)..], renderer);
    }

    /// <summary>Does nothing: the sprite cache drops by itself what is no longer shown.</summary>
    public static void UnloadCity(string fileName) { }

    /// <inheritdoc cref="UnloadCity"/>
    public static void Release() { }

    internal static void Reset()
    {
        relativePathRoot = DefaultArtFolder;
        layerCountPre = -1;
    }

    static MapInfo PieceOf(Map file)
    {
        var view = MapManager.GetIns();
        if (layerCountPre < 0 && view != null)
            layerCountPre = view.layerCountPre;

        var piece = new MapInfo();
        piece.CopyFrom(file);
        piece.layerInfo =
        [
            .. FileLayers(file, piece),
            CloudLayer(LayerInfo.LittleCloud, view?.littleCloudSortIndex ?? MapManager.DefaultCloudOrder - 1, piece),
            CloudLayer(LayerInfo.Cloud, view?.cloudSortIndex ?? MapManager.DefaultCloudOrder, piece),
        ];
        return piece;
    }

    static IEnumerable<LayerInfo> FileLayers(Map file, MapInfo piece)
    {
        int rootLength = RootLengthOf(file);
        int ordinaryLayers = 0;
        foreach (var layer in file.layers)
        {
            var record = new LayerInfo { parentMap = piece };
            record.CopyFrom(layer);
            record.tiles = MapFile.WideCells(file, layer);
            record.tilesetInfo = TilesetOf(layer, rootLength);
            if (!record.IsFarForm)
                ordinaryLayers++;
            record.layerIndex = GetRealIndex(ordinaryLayers - 1);
            yield return record;
        }
    }

    static LayerInfo CloudLayer(string name, int sortingBase, MapInfo piece) =>
        new()
        {
            name = name,
            type = CloudLayerType,
            visible = true,
            layerIndex = sortingBase,
            parentMap = piece,
        };

    /// <summary>How many characters come off the front of every tile path. The first tile of the file decides for all.</summary>
    static int RootLengthOf(Map file)
    {
        var first = file
            .layers.Where(layer => layer.type != LayerRecord.ImageType)
            .SelectMany(layer => layer.tileset?.tiles ?? [])
            .FirstOrDefault();
        int root = first?.imagepath.IndexOf(relativePathRoot, StringComparison.Ordinal) ?? -1;
        return root < 0 ? 0 : root + relativePathRoot.Length + 1;
    }

    static TilesetInfo TilesetOf(Layer layer, int rootLength)
    {
        var tileset = layer.tileset ?? new Tileset();
        var record = new TilesetInfo();
        record.CopyFrom(tileset, layer.type);
        if (layer.type == LayerRecord.ImageType)
            return record;
        record.tileInfoMap = [];
        foreach (var tile in tileset.tiles)
            record.tileInfoMap[tile.id] = SpriteOf(tile, rootLength);
        return record;
    }

    static TilesetAssetInfo SpriteOf(Tiles tile, int rootLength)
    {
        string path = tile.imagepath[Math.Min(rootLength, tile.imagepath.Length)..];
        int slash = path.LastIndexOf('/');
        return new TilesetAssetInfo
        {
            abName = slash < 0 ? Category : Category + "/" + path[..slash],
            assetName = MapFile.ImageName(path),
            angle = tile.Roteate,
        };
    }
}
