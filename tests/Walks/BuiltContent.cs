using System.Text;
using ContentBuilder;
using Engine;

namespace Walks;

/// <summary>
/// The sample content as walks need it. The first walk after a change builds it while the others wait; then it is only read.
/// </summary>
static class BuiltContent
{
    public const string Loose = "artifacts/content/sub_full";
    public const string Packaged = "artifacts/content/packages";
    const string Sources = "content";

    /// <summary>What version 2 changes and adds, as sources.</summary>
    const string Changes = "tests/Walks/Version2";

    public static void EnsureLoose() => BuildOnce(Loose, () => new Builder(Sources).BuildLoose(Loose));

    /// <summary>Copies only what the builder has made: "./play" keeps chats, caches and settings in the same folder.</summary>
    public static void CopyLoose(string target)
    {
        foreach (string part in new[] { "ui", "res", "lua" })
            Files.Copy(Path.Combine(Loose, part), Path.Combine(target, part));
        File.Copy(Path.Combine(Loose, "data.db"), Path.Combine(target, "data.db"));
    }

    public static void EnsurePackaged()
    {
        EnsureLoose();
        BuildOnce(Packaged, BuildPackages);
    }

    /// <summary>
    /// Packs the content as version 1, the same with the changes of an update as version 2, and version 3, which takes them back.
    /// </summary>
    static void BuildPackages()
    {
        // start from the loose build, so that only the bundles that differ are built again
        foreach (string part in new[] { "ui", "res", "stamps" })
            Files.Copy(Path.Combine(Loose, part), Path.Combine(Packaged, "loose", part));
        new Packages(Sources, Packaged).Build(1);

        string changed = Path.Combine(Packaged, "sources2");
        if (Directory.Exists(changed))
            Directory.Delete(changed, true);
        Files.Copy(Sources, changed);
        Files.Copy(Changes, changed);
        new Packages(changed, Packaged).Build(2);
        new Packages(Sources, Packaged).Build(3);
    }

    static void BuildOnce(string folder, Action build)
    {
        const int MostSeconds = 600;
        string stampFile = folder + ".stamp";
        Directory.CreateDirectory(Path.GetDirectoryName(folder)!);
        using var folderLock =
            Disk.WaitForLock(folder + ".lock", MostSeconds)
            ?? throw new WalkFailure($"another walk has been building {folder} for too long");
        string stamp = Stamp();
        if (Directory.Exists(folder) && File.Exists(stampFile) && File.ReadAllText(stampFile) == stamp)
            return;
        Console.WriteLine("Building " + folder);
        File.Delete(stampFile);
        build();
        File.WriteAllText(stampFile, stamp);
    }

    /// <summary>Returns a hash that changes with the builder and with every source but the walks.</summary>
    static string Stamp()
    {
        var text = new StringBuilder().Append(typeof(Builder).Module.ModuleVersionId);
        foreach (string file in Files.Below(Sources).Concat(Files.Below(Changes)).Where(file => !file.EndsWith(".walk")))
            text.Append(file).Append(File.GetLastWriteTimeUtc(file).Ticks);
        return CommonUtil.Md5Sum(text.ToString());
    }
}
