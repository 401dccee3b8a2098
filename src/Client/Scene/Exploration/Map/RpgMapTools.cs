/*
 * Turns a map file into the RpgMapInfo from which the scene builds its cells: Parsing loads the
 * asset, DeSerialize decodes its bytes, and LoadMap converts the sizes and indexes the tiles by
 * id.
 */
using kq.city;
using kq.res;
using ztmap;

namespace rpg;

/// <summary>Reads the files of exploration maps. Whatever cannot be read gives null and one error line.</summary>
[LuaVisible("rpg.RpgMapTools")]
public static class RpgMapTools
{
    /// <summary>The pixels per world unit of map files and backdrops.</summary>
    internal const float PixelsPerUnit = 100;

    public static RpgMapInfo? LoadMap(string mapName)
    {
        if (Parsing(mapName) is not { } file)
            return null;
        // Cell sizes go from pixels to world units, so 64 pixels become 0.64; width and height
        // stay counts of cells.
        var map = new RpgMapInfo
        {
            width = file.width,
            height = file.height,
            tileWidth = file.tilewidth / PixelsPerUnit,
            tileHeight = file.tileheight / PixelsPerUnit,
            layers = file.layers,
        };
        foreach (var tile in file.layers.SelectMany(layer => layer.tileset?.tiles ?? []))
            map.TilesDic.TryAdd(tile.id, tile);
        // Id 0 goes in last, with a null tile, so that RpgCells accepts empty cells; the add fails
        // only if a tileset already took that id.
        if (map.TilesDic.TryAdd(0, null))
            return map;
        LoggerHelper.Error($"exploration map {mapName}: a tile has the id 0, which stands for the empty cell");
        return null;
    }

    public static Map? Parsing(string mapName)
    {
        try
        {
            // A missing loader or an asset of another type fails this match and reaches the error
            // below, while an exception from decoding ends in the catch.
            if (AssetLoader2.Instance?.loadUIObject($"rpgmap/mapdata/{mapName}.vaskel", mapName, typeof(TextAsset)) is TextAsset file)
                return DeSerialize(file.Bytes);
            LoggerHelper.Error("读取失败！错误原因：可能不存在此文件 :" + mapName);
        }
        catch (Exception e)
        {
            LoggerHelper.Error("文件打开失败！" + e);
        }
        return null;
    }

    public static Map? DeSerialize(byte[] bytes) => MapFile.Decode(bytes, MapLimits.Exploration);
}
