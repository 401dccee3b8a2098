using System.Buffers.Binary;
using System.Runtime.InteropServices;
using kq.res;
using ztmap;

namespace kq.city;

/// <summary>
/// Reads tile-map files, for every kind of map. A file is checked here once: a map that comes out has a usable size, and a cell array
/// that comes out has exactly one entry for each cell. Main thread.
/// </summary>
public static class MapFile
{
    /// <summary>Loads a map from the bundle folder "buildmap/" or "slgmap/". Returns null and logs one error when that fails.</summary>
    public static Map? Load(string folder, string mapName, MapLimits limits)
    {
        try
        {
            if (AssetLoader2.Instance?.loadUIObject(folder + mapName + ".vaskel", mapName, typeof(TextAsset)) is TextAsset file)
                return Decode(file.Bytes, limits);
            LoggerHelper.Error("读取失败！错误原因：可能不存在此文件");
        }
        catch (Exception e)
        {
            LoggerHelper.Error("文件打开失败！" + e);
        }
        return null;
    }

    /// <summary>Decodes a map. Returns null and logs one error when the bytes are no map, or the map exceeds the limits.</summary>
    public static Map? Decode(ReadOnlySpan<byte> bytes, MapLimits limits)
    {
        try
        {
            var map = new Map();
            map.Read(bytes);
            limits.Check(map);
            return map;
        }
        catch (InvalidDataException e)
        {
            LoggerHelper.Error("反序列化失败: " + e);
            return null;
        }
    }

    /// <summary>
    /// Returns one-byte cells, row by row; missing ones are 0. Returns null and logs one error when the layer does not inflate.
    /// </summary>
    public static byte[]? Cells(Map map, Layer layer) => Inflate(layer, map.width * map.height);

    /// <summary>Like <see cref="Cells"/>, for cells of two bytes. Half a cell at the end of short data counts as missing.</summary>
    public static short[]? WideCells(Map map, Layer layer)
    {
        if (ZlibUtil.DecompressAtMost(layer.data, 2 * map.width * map.height) is not { } bytes)
            return null;
        short[] cells = new short[map.width * map.height];
        MemoryMarshal.Cast<byte, short>(bytes.AsSpan()).CopyTo(cells);
        if (!BitConverter.IsLittleEndian)
            BinaryPrimitives.ReverseEndianness(cells, cells);
        return cells;
    }

    /// <summary>Returns an image's bare name: "tiles/grass.png" gives "grass".</summary>
    public static string ImageName(string path) => Path.GetFileNameWithoutExtension(path[(path.LastIndexOfAny(['/', '\\']) + 1)..]);

    static byte[]? Inflate(Layer layer, int length)
    {
        byte[]? cells = ZlibUtil.DecompressAtMost(layer.data, length);
        if (cells != null)
            Array.Resize(ref cells, length);
        return cells;
    }
}
