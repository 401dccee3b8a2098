using System.IO.Compression;
using kq.res;

/// <summary>Finds script modules: packaged or downloaded ones, and in developer builds loose files before them.</summary>
public class LuaLoader
{
    const int LargestScript = 64 << 20;
    const int EmptyStreamLength = 8;

    /// <summary>Where developers keep loose scripts; ends with "/".</summary>
    internal static string LooseFolder => FileUtilNew.GetPersisitPath() + "/lua/";

    /// <summary>The bytes of a module named with "/"; null when there is none.</summary>
    public byte[]? ReadFile(string fileName)
    {
        if (LuaUtil.DEBUG_LUA && ReadLoose(fileName) is { } loose)
            return loose;
        return ReadListed(LuaUtil.LogicalLuaPath(fileName)) is { } bytes ? Inflate(bytes, fileName) : null;
    }

    /// <summary>
    /// Gives up a downloaded script that does not compile, unless it is known to be what the server sent: then the fault is the author's.
    /// Returns whether another copy serves now.
    /// </summary>
    internal bool DiscardStored(string fileName)
    {
        string id = CommonUtil.Md5Sum(LuaUtil.LogicalLuaPath(fileName));
        if (FindFile(fileName) == LoosePath(fileName) || RowOf(id) is { IsStoredScript: true, fingerprint.Proven: true })
            return false;
        return StoredFiles.Discard(id);
    }

    /// <summary>
    /// Reads a file of the version lists; returns null when there is none. A damaged download is discarded, and the packaged copy serves.
    /// </summary>
    internal static byte[]? ReadListed(string logicalPath)
    {
        string id = CommonUtil.Md5Sum(logicalPath);
        byte[]? bytes = ReadPath(LuaUtil.GetRealPath(logicalPath));
        if (bytes != null && !IsDamaged(bytes, RowOf(id)))
            return bytes;
        if (StoredFiles.Discard(id))
            return ReadListed(logicalPath);
        if (bytes != null)
            LoggerHelper.Error(logicalPath + " is damaged");
        return null;
    }

    /// <summary>Where <see cref="ReadFile"/> finds a module.</summary>
    public string FindFile(string fileName) =>
        LuaUtil.DEBUG_LUA && File.Exists(LoosePath(fileName)) ? LoosePath(fileName) : LuaUtil.LuaPath(fileName);

    /// <summary>A file inside the package ("jar://name") or on the disk; null when there is none.</summary>
    static byte[]? ReadPath(string path)
    {
        if (path.StartsWith("jar://"))
            return AndroidUtil.ReadAssetFile(path[6..]);
        return File.Exists(path) ? FileUtilNew.ReadOrEmpty(path) : null;
    }

    static VerData? RowOf(string id) => AssetLoader2.dbVer?.GetValueOrDefault(id);

    /// <summary>
    /// Returns whether a script's bytes are damaged. Compiling cannot tell: a script that is cut short may compile, and an emptied one
    /// always does.
    /// </summary>
    static bool IsDamaged(byte[] bytes, VerData? row)
    {
        if (row is { IsStoredScript: true, fingerprint: { } print })
            return !print.Matches(bytes);
        return bytes.Length == 0 && row?.len > EmptyStreamLength;
    }

    static string LoosePath(string fileName) => LooseFolder + fileName + ".lua";

    static byte[]? ReadLoose(string fileName)
    {
        string path = LoosePath(fileName);
        if (!File.Exists(path))
            return null;
        LoggerHelper.Debug($"use local lua:{path}");
        return File.ReadAllBytes(path);
    }

    /// <summary>
    /// Inflates a script that is packed as a zlib stream. Plain text can begin like such a stream ("x = 1"), so only a whole stream counts.
    /// </summary>
    static byte[] Inflate(byte[] bytes, string fileName)
    {
        if (bytes.Length < 2 || (bytes[0] & 15) != 8 || (bytes[0] << 8 | bytes[1]) % 31 != 0)
            return bytes;
        try
        {
            var script = new MemoryStream();
            using var zlib = new ZLibStream(new MemoryStream(bytes), CompressionMode.Decompress);
            byte[] chunk = new byte[16384];
            for (int count; (count = zlib.Read(chunk)) > 0; script.Write(chunk, 0, count))
                if (script.Length + count > LargestScript)
                    throw new NotSupportedException($"the script {fileName} inflates to more than {LargestScript} bytes");
            return script.ToArray();
        }
        catch (Exception e) when (e is InvalidDataException or IOException)
        {
            return bytes;
        }
    }
}
