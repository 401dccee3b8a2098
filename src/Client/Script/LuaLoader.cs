using System.IO.Compression;

/// <summary>Finds script modules: packaged or downloaded ones, and in developer builds loose files before them.</summary>
public class LuaLoader
{
    /// <summary>The bytes of a module named with "/"; null when there is none.</summary>
    public byte[]? ReadFile(string fileName)
    {
        if (LuaUtil.DEBUG_LUA && ReadLoose(fileName) is { } loose)
            return loose;
        return ReadPath(LuaUtil.LuaPath(fileName)) is { } packaged ? Inflate(packaged) : null;
    }

    /// <summary>Where <see cref="ReadFile"/> finds a module.</summary>
    public string FindFile(string fileName) =>
        LuaUtil.DEBUG_LUA && File.Exists(LoosePath(fileName)) ? LoosePath(fileName) : LuaUtil.LuaPath(fileName);

    /// <summary>A file inside the package ("jar://name") or on the disk; null when there is none.</summary>
    internal static byte[]? ReadPath(string path)
    {
        if (path.StartsWith("jar://"))
            return AndroidUtil.ReadAssetFile(path[6..]);
        return File.Exists(path) ? File.ReadAllBytes(path) : null;
    }

    static string LoosePath(string fileName) => FileUtilNew.GetPersisitPath() + "/lua/" + fileName + ".lua";

    static byte[]? ReadLoose(string fileName)
    {
        string path = LoosePath(fileName);
        if (!File.Exists(path))
            return null;
        LoggerHelper.Debug($"use local lua:{path}");
        return File.ReadAllBytes(path);
    }

    /// <summary>Scripts may be packed as zlib streams. Plain text can begin like one ("x = 1"), so only a whole stream counts.</summary>
    static byte[] Inflate(byte[] bytes)
    {
        if (bytes.Length < 2 || (bytes[0] & 15) != 8 || (bytes[0] << 8 | bytes[1]) % 31 != 0)
            return bytes;
        try
        {
            var script = new MemoryStream();
            using var zlib = new ZLibStream(new MemoryStream(bytes), CompressionMode.Decompress);
            zlib.CopyTo(script);
            return script.ToArray();
        }
        catch (Exception e) when (e is InvalidDataException or IOException)
        {
            return bytes;
        }
    }
}
