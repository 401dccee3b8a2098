using System.Text;
using Common;
using CommonLib.zlib;

namespace ContentBuilder;

/// <summary>
/// Content as players get it: files named by the hash of their path, and the three version lists. A version is all of the content as it is
/// when it is packed, so it brings every player up to date, from whichever version. The update server holds all files, and an installer all but
/// the deferred packs, which the game fetches during play.
/// </summary>
public sealed class Packages(string content, string target)
{
    /// <summary>Clients compare versions as texts of four digits.</summary>
    const int LastVersion = 9999;

    const int Data = 1;
    const int Script = 2;
    const int Ui = 3;
    const int Model = 4;
    const int Deferred = 5;
    const int TablePatch = 6;

    static readonly string[] lists = ["ver_res", "ver_data", "ver_db"];

    /// <summary>The folder of the loose files that a version is packed from.</summary>
    public string Loose => Path.Combine(target, "loose");

    public static int ParseVersion(string? text) =>
        int.TryParse(text, out int version) && version is > 0 and <= LastVersion
            ? version
            : throw new SourceException(
                "package",
                $"say which version to pack: a number from 1 to {LastVersion}, higher than all that players have"
            );

    /// <summary>Packs a version. Returns the folder, and whether other content was packed under the same number before.</summary>
    public (string Folder, bool ReplacesOther) Build(int version)
    {
        string package = Path.Combine(target, "v" + version);
        new Builder(content).BuildLoose(Loose);
        string[] earlier = [.. lists.Select(list => ReadStamp(package, list))];
        if (Directory.Exists(package))
            Directory.Delete(package, true);

        var lines = lists.ToDictionary(list => list, _ => new List<string>());
        void Add(string list, string name, byte[] bytes, int kind)
        {
            if (kind is Data or Script or TablePatch)
                bytes = ZlibUtil.Compress(bytes)!;
            string id = CommonUtil.Md5Sum(name);
            Files.Write(Path.Combine(package, id[..1], id), bytes);
            lines[list].Add($"{id},{CommonUtil.Md5Sum(bytes)},{bytes.Length},{kind},{name}");
        }

        foreach (string file in Files.Below(Loose))
        {
            string name = Path.GetRelativePath(Loose, file).Replace('\\', '/');
            byte[] bytes = File.ReadAllBytes(file);
            if (name.StartsWith("res/"))
                Add("ver_res", name, bytes, name.StartsWith("res/later/") ? Deferred : Model);
            else if (name.StartsWith("ui/"))
                Add("ver_data", name, bytes, Ui);
            else if (name.StartsWith("lua/"))
                Add("ver_data", name, bytes, Script);
        }
        // Clients take the table database only from their package. What the update server sends is a patch, which replaces whole tables: with
        // all tables in it, it suits every package.
        byte[] tables = File.ReadAllBytes(Path.Combine(Loose, "data.db"));
        Add("ver_db", "data/data.db", tables, Data);
        Add("ver_db", "data/tables.db", tables, TablePatch);

        foreach (string list in lists)
        {
            byte[] bytes = ZlibUtil.Compress(Encoding.UTF8.GetBytes(string.Join('|', lines[list])))!;
            Files.Write(Path.Combine(package, list + ".dat"), bytes);
            Files.Write(Path.Combine(package, list + ".info"), Encoding.UTF8.GetBytes($"{CommonUtil.Md5Sum(bytes)},{version:0000}"));
        }
        bool replacesOther = lists.Where((list, i) => earlier[i] != "" && earlier[i] != ReadStamp(package, list)).Any();
        return (package, replacesOther);
    }

    /// <summary>
    /// Copies a packed version into the folder that the program reads it from, in the place of the package that lies there. Refuses a folder
    /// with anything else in it, such as that of the program itself.
    /// </summary>
    public void CopyForInstaller(int version, string folder)
    {
        string package = Path.Combine(target, "v" + version);
        if (!Directory.Exists(package))
            throw new SourceException("installer", $"{package} is missing: pack version {version} first");
        if (Directory.Exists(folder))
        {
            bool isPackage = File.Exists(Path.Combine(folder, lists[0] + ".info"));
            if (!isPackage && Directory.EnumerateFileSystemEntries(folder).Any())
                throw new SourceException("installer", $"{folder} holds other files than a package: empty it, or name another folder");
            Directory.Delete(folder, true);
        }
        var deferred = FindDeferred(package);
        foreach (string file in Files.Below(package).Where(file => !deferred.Contains(Path.GetFileName(file))))
            Files.Write(Path.Combine(folder, Path.GetRelativePath(package, file)), File.ReadAllBytes(file));
    }

    static HashSet<string> FindDeferred(string package) =>
        [
            .. from list in lists
            from record in Encoding.UTF8.GetString(ZlibUtil.Decompress(File.ReadAllBytes(Path.Combine(package, list + ".dat")))!).Split('|')
            let fields = record.Split(',')
            where fields.Length > 3 && fields[3] == Deferred.ToString()
            select fields[0],
        ];

    static string ReadStamp(string package, string list)
    {
        string file = Path.Combine(package, list + ".info");
        return File.Exists(file) ? File.ReadAllText(file) : "";
    }
}
