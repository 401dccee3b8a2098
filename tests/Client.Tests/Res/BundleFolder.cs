using System.Collections.Concurrent;
using System.Text.Json;
using Engine.Tests;

/// <summary>A root of bundles with the list of all: packaged as they ship, under their ids, or loose as developers have them.</summary>
public sealed class BundleFolder(string root, bool loose = false)
{
    readonly Dictionary<string, object> bundles = [];

    public BundleFolder Add(string name, string[] deps, Action<BundleMaker>? fill = null)
    {
        var maker = new BundleMaker(name, deps);
        (fill ?? (m => m.Add("Thing", "text", "Thing.txt", "text of "u8.ToArray())))(maker);
        Directory.CreateDirectory(Path.GetDirectoryName(FileOf(name))!);
        string made = TestRun.NewFolder();
        File.Move(maker.Write(made), FileOf(name), true);
        TestRun.Delete(made); // thousands of empty folders would keep the run's end longer than the runner allows
        bundles[name] = new { hash = CommonUtil.Md5File(FileOf(name)), deps };
        return this;
    }

    /// <summary>Writes the list of bundles and enters every bundle into the version map.</summary>
    public void Finish(ConcurrentDictionary<string, VerData>? versions = null)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(FileOf(root))!);
        File.WriteAllBytes(FileOf(root), JsonSerializer.SerializeToUtf8Bytes(new { bundles }));
        if (versions == null)
            return;
        foreach (string name in bundles.Keys.Append(root))
            versions[IdOf(name)] = new VerData
            {
                id = IdOf(name),
                pos = (int)VerData.ResPos.ORIG,
                name = name,
            };
    }

    public string IdOf(string name) => CommonUtil.Md5Sum(root + "/" + name);

    public string FileOf(string name) =>
        loose ? FileUtilNew.GetPersisitPath() + "/" + root + "/" + name : Engine.Folders.Streaming + "/" + IdOf(name)[0] + "/" + IdOf(name);
}
