/*
 * Builds numbered packages for players and compares what they list. Rows reads a package into a
 * table from file name to checksum, and Changed picks the names whose checksums differ between two
 * such tables. The other tests cover the smaller package for the installer and the limits of a
 * version number.
 */
using Common;
using CommonLib.zlib;

namespace ContentBuilder.Tests;

public sealed class PackageTests : ContentTest
{
    const string Script = "lua/Main.lua";

    /// <summary>What differs between two versions is what players download.</summary>
    [Fact]
    public void A_version_differs_from_the_last_in_what_was_edited()
    {
        Write(Script, "greeting = 1");
        Write("lua/Other.lua", "");
        Write("tables/Prices.csv", "id:int,price:int\n1,10\n2,20");
        var packages = new Packages(Content, Built);
        var first = Rows(packages.Build(1).Folder);
        // Nothing was edited, so the new version number alone must not change a checksum.
        Assert.Equal(first, Rows(packages.Build(2).Folder));

        Write(Script, "greeting = 2");
        Assert.Equal([Script], Changed(first, Rows(packages.Build(3).Folder)));
        Write("tables/Prices.csv", "id:int,price:int\n1,10\n2,25");
        // The comparison is with version 1, so the script edited for version 3 appears again. One
        // table changes two databases.
        Assert.Equal(["data/data.db", "data/tables.db", Script], Changed(first, Rows(packages.Build(40).Folder)));

        // whoever has version 40 would never see this
        Write(Script, "greeting = 3");
        // Version 40 was already built with other content. Building it once more without an edit
        // replaces nothing.
        Assert.True(packages.Build(40).ReplacesOther);
        Assert.False(packages.Build(40).ReplacesOther);
    }

    [Fact]
    public void An_installer_has_all_but_the_deferred_packs()
    {
        Write(Script, "greeting = 1");
        Write("res/later/far.vaskel/note.txt", "far away");
        var packages = new Packages(Content, Built);
        string whole = packages.Build(1).Folder;
        string installer = Path.Combine(Built, "installer");
        packages.CopyForInstaller(1, installer);
        // A packed file is named by the MD5 sum of its bundle's path, and only the pack under
        // "later" may be missing.
        Assert.Equal([CommonUtil.Md5Sum("res/later/far.vaskel")], NamesIn(whole).Except(NamesIn(installer)));
        Assert.Empty(NamesIn(installer).Except(NamesIn(whole)));

        packages.CopyForInstaller(1, installer); // over the former package, but over nothing else
        // This folder holds the built packages, so copying must refuse it and leave them in place.
        Assert.Throws<SourceException>(() => packages.CopyForInstaller(1, Built));
        Assert.True(Directory.Exists(whole));

        static IEnumerable<string> NamesIn(string folder) => Files.Below(folder).Select(file => Path.GetFileName(file));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("0")]
    [InlineData("1.2")]
    [InlineData("10000")]
    public void A_version_is_a_number_of_four_digits(string? text) => Assert.Throws<SourceException>(() => Packages.ParseVersion(text));

    static string[] Changed(Dictionary<string, string> before, Dictionary<string, string> after)
    {
        // Both versions must list the same files. An added or removed file fails here, before the
        // lookup below could throw.
        Assert.Equal(before.Keys.Order(), after.Keys.Order());
        return [.. after.Keys.Where(name => before[name] != after[name]).Order(StringComparer.Ordinal)];
    }

    /// <summary>Reads the checksum of every file that a package lists, and compares it with the file.</summary>
    static Dictionary<string, string> Rows(string package)
    {
        var rows = new Dictionary<string, string>();
        foreach (string list in Files.Below(package, "*.dat"))
        foreach (string row in System.Text.Encoding.UTF8.GetString(ZlibUtil.Decompress(File.ReadAllBytes(list))!).Split('|'))
        {
            // Pieces without exactly five fields are not file rows and are skipped.
            if (row.Split(',') is not [var id, var checksum, _, _, var name])
                continue;
            // The file lies in a folder named by the first character of its id.
            Assert.Equal(checksum, CommonUtil.Md5File(Path.Combine(package, id[..1], id)));
            // Add throws if a name is listed twice, even in different lists.
            rows.Add(name, checksum);
        }
        return rows;
    }
}
