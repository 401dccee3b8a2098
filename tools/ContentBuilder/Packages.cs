using System.Text;
using Common;
using CommonLib.zlib;

namespace ContentBuilder;

/// <summary>
/// Content as players get it: files named by the hash of their path, and the three version lists. Version 1 is what ships; each later
/// one is the same sources with those of "content/versionN" laid over them.
/// </summary>
public sealed class Packages(string content, string target)
{
    const int Data = 1;
    const int Script = 2;
    const int Ui = 3;
    const int Model = 4;
    const int Deferred = 5;
    const int TablePatch = 6;

    public void Build(int version)
    {
        string sources = Sources(version);
        string loose = Path.Combine(target, "loose" + version);
        string package = Path.Combine(target, "v" + version);
        new Builder(sources).BuildLoose(loose);
        if (Directory.Exists(package))
            Directory.Delete(package, true);
        var lists = new Dictionary<string, List<string>>
        {
            ["ver_res"] = [],
            ["ver_data"] = [],
            ["ver_db"] = [],
        };

        void Add(string list, string name, byte[] bytes, int kind)
        {
            if (kind is Data or Script or TablePatch)
                bytes = ZlibUtil.Compress(bytes)!;
            string id = CommonUtil.Md5Sum(name);
            Files.Write(Path.Combine(package, id[..1], id), bytes);
            lists[list].Add($"{id},{CommonUtil.Md5Sum(bytes)},{bytes.Length},{kind},{name}");
        }

        foreach (string file in Files.Below(loose))
        {
            string name = Path.GetRelativePath(loose, file).Replace('\\', '/');
            byte[] bytes = File.ReadAllBytes(file);
            if (name.StartsWith("res/"))
                Add("ver_res", name, bytes, name.StartsWith("res/later/") ? Deferred : Model);
            else if (name.StartsWith("ui/"))
                Add("ver_data", name, bytes, Ui);
            else if (name.StartsWith("lua/"))
                Add("ver_data", name, bytes, Script);
        }
        // the table database ships once; later versions send the tables that differ
        string shipped = Path.Combine(target, "loose1", "data.db");
        Add("ver_db", "data/data.db", File.ReadAllBytes(File.Exists(shipped) ? shipped : Path.Combine(loose, "data.db")), Data);
        string changed = Path.Combine(content, "version" + version, "tables");
        if (Directory.Exists(changed))
        {
            string patch = Path.Combine(target, "patch.db");
            Tables.Build(changed, patch, false);
            Add("ver_db", $"data/patch{version}.db", File.ReadAllBytes(patch), TablePatch);
            File.Delete(patch);
        }
        foreach (var (list, lines) in lists)
        {
            byte[] bytes = ZlibUtil.Compress(Encoding.UTF8.GetBytes(string.Join('|', lines)))!;
            Files.Write(Path.Combine(package, list + ".dat"), bytes);
            Files.Write(Path.Combine(package, list + ".info"), Encoding.UTF8.GetBytes($"{CommonUtil.Md5Sum(bytes)},{version:0000}"));
        }
    }

    string Sources(int version)
    {
        string over = Path.Combine(content, "version" + version);
        if (version == 1)
            return content;
        if (!Directory.Exists(over))
            throw new SourceException(over, "there is no such version");
        string merged = Path.Combine(target, "sources" + version);
        if (Directory.Exists(merged))
            Directory.Delete(merged, true);
        foreach (string root in new[] { content, over })
        foreach (string file in Files.Below(root))
        {
            string name = Path.GetRelativePath(root, file);
            if (!name.StartsWith("version"))
                Files.Write(Path.Combine(merged, name), File.ReadAllBytes(file));
        }
        return merged;
    }
}
