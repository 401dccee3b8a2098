using kq.res;

namespace kq.ui.view;

/// <summary>The three data files of the hexagonal map. All their numbers have 16 bits, low byte first.</summary>
sealed class HexMapFiles
{
    const string DataBundle = "slg/data.vaskel";
    const string WaterBundle = "slg/waterdata.vaskel";
    const int MostCells = SLGUtil.gridWidth * SLGUtil.gridWidth;
    const int WaterRecordHead = 6;

    ushort[] groundData = [];

    /// <summary>The map's width in cells; the map is taken to be square.</summary>
    public int Width { get; private set; }

    /// <summary>The walk levels for the path finder; null for a map without them.</summary>
    public byte[]? PathGrid { get; private set; }

    /// <summary>The ids of each zone's water objects, by <see cref="ZoneKey"/>.</summary>
    public Dictionary<int, List<ushort>> ZoneWaterIds { get; } = [];

    /// <summary>Loads the files. Returns null and logs an error when a file that is needed is missing or too large.</summary>
    public static HexMapFiles? Load()
    {
        byte[]? ground = Read(DataBundle, "data");
        if (ground == null)
            return Refuse($"the ground file \"data\" of {DataBundle} is missing");
        var files = new HexMapFiles { PathGrid = Read(DataBundle, "path") };
        if (!files.ReadGround(new ByteArray(ground)))
            return Refuse($"the ground file \"data\" of {DataBundle} has more than {MostCells} cells");
        if (Read(WaterBundle, "water") is not { } water)
            return Refuse($"the water file \"water\" of {WaterBundle} is missing");
        files.ReadWater(new ByteArray(water));
        return files;
    }

    /// <summary>Zones whose coordinates have the same sum share their key: the files are written for that.</summary>
    public static int ZoneKey(int a, int b) => (a + b) << 16;

    /// <summary>The name of the cell's sprite; 0 for a cell without a picture.</summary>
    public ushort GroundAt(int x, int y) => x + (long)y * Width < groundData.Length ? groundData[x + y * Width] : (ushort)0;

    static byte[]? Read(string bundle, string asset) =>
        (AssetLoader2.Instance?.LoadAssetSync(bundle, asset, typeof(TextAsset)) as TextAsset)?.Bytes;

    static HexMapFiles? Refuse(string why)
    {
        LoggerHelper.Error("hex map: " + why);
        return null;
    }

    /// <summary>Reads the ground; cells beyond the file's end stay empty. Returns false when there are too many cells.</summary>
    bool ReadGround(ByteArray file)
    {
        Width = file.readUnsignedShort();
        long cells = (long)Width * file.readUnsignedShort();
        if (cells > MostCells)
            return false;
        groundData = new ushort[cells];
        for (int i = 0; i < groundData.Length; i++)
            groundData[i] = file.readUnsignedShort();
        return true;
    }

    void ReadWater(ByteArray file)
    {
        while (file.size() >= WaterRecordHead)
        {
            int key = ZoneKey(file.readUnsignedShort(), file.readUnsignedShort());
            int count = file.readUnsignedShort();
            if (file.size() < count * sizeof(ushort))
                return;
            ZoneWaterIds[key] = [.. Enumerable.Range(0, count).Select(_ => file.readUnsignedShort())];
        }
    }
}
