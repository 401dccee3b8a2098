/*
 * Calls the helpers of LuaUtil from script chunks: conversions, preferences, files, server texts
 * and the search for modules. The constructor makes the folders that these helpers read and write.
 * The module test adds an asset loader and an empty version table, which Pack then fills with
 * entries and their files.
 */
using System.IO.Compression;
using Engine;
using kq.res;
using Scripting;
using Xunit;

namespace Client.Tests.Script;

public class LuaUtilTests : ScriptTest
{
    public LuaUtilTests()
    {
        Directory.CreateDirectory(Folders.Streaming + "/lua");
        Directory.CreateDirectory(Folders.Data + "/Resources");
        Directory.CreateDirectory(LuaUtil.GetPersisitPath());
    }

    /// <summary>
    /// Float rounds to two decimals, halves to even: 0.125 becomes 0.12, shown with the error of a
    /// 32-bit float. Uid takes what follows the underscore, or the whole text if there is none.
    /// Random on whole numbers leaves out its upper bound, so (3, 4) gives 3, and GetTime counts
    /// milliseconds.
    /// </summary>
    [Theory]
    // halves round to even; texts, booleans and nil are numbers too
    [InlineData(
        "LuaUtil.Int(2.5), LuaUtil.Int(3.5), LuaUtil.Int(-2.5), LuaUtil.Int(' 42 '), LuaUtil.Int(true), LuaUtil.Int(nil)",
        "2 4 -2 42 1 0"
    )]
    [InlineData(
        "LuaUtil.Float(1.005), LuaUtil.Float(0.125), tostring(LuaUtil.Long('9223372036854775807'))",
        "1 0.11999999731779099 9223372036854775807"
    )]
    [InlineData("LuaUtil.Uid('s12_98765'), LuaUtil.Uid('abc'), LuaUtil.Uid('abc_')", "98765 abc ")]
    [InlineData("LuaUtil.IsNumber(''), LuaUtil.IsNumber('12a'), LuaUtil.IsNumeric(''), LuaUtil.IsNumeric('٣٤')", "true false false true")]
    [InlineData(
        "LuaUtil.Decode(LuaUtil.Encode('雁回关')), LuaUtil.md5('a'), LuaUtil.HashToMD5Hex('a') == LuaUtil.Md5Sum('a')",
        "雁回关 0cc175b9c0f1b6a831c399e269772661 true"
    )]
    [InlineData("LuaUtil.SetFlag('f', 3), LuaUtil.SetFlag('', 3), LuaUtil.TryGetFlag('f')", "nil nil true 3")]
    [InlineData("LuaUtil.RemoveFlag(nil), LuaUtil.RemoveFlag('f'), LuaUtil.TryGetFlag('f')", "false true false 0")]
    [InlineData(
        "os.date('!%F %T', LuaUtil.GetTime() / 1000) == '2024-01-01 12:00:00', LuaUtil.Random(3, 4), LuaUtil.Random(0.5, 0.5)",
        "true 3 0.5"
    )]
    public void Values(string code, string expected) => Assert.Equal(expected, Do("return " + code));

    [Fact]
    public void PreferencesCarryTheirPrefix()
    {
        Do("LuaUtil.SetString('k', 'v') LuaUtil.SetInt('n', 5)");
        // The prefix test_ is added on the way to the store; scripts use the bare key and get 0
        // for a number that is gone.
        Assert.Equal(("v", 5), (Prefs.GetString("test_k"), Prefs.GetInt("test_n")));
        Assert.Equal(
            "v 5 false 0",
            Do(
                "local a, b = LuaUtil.GetString('k'), LuaUtil.GetInt('n') LuaUtil.RemoveData('k') LuaUtil.RemoveData('n') return a, b, LuaUtil.HasKey('k'), LuaUtil.GetInt('n')"
            )
        );
    }

    /// <summary>
    /// os.exit has to return to the script: ending the process here would take the test run with
    /// it.
    /// </summary>
    [Fact]
    public void AScriptEndsTheGameInOrder() => Assert.Equal("still here", Do("os.exit(1) return 'still here'"));

    [Fact]
    public void TheLogSwitchSetsAllLevels()
    {
        LuaUtil.showlog(0);
        // 56 is 8 + 16 + 32, so the three lower bits are off; 63 has all six on.
        Assert.Equal(56, (int)LoggerHelper.CurrentLogLevels);
        LuaUtil.showlog(1);
        Assert.Equal(63, (int)LoggerHelper.CurrentLogLevels);
    }

    /// <summary>Scripts write below the writable root only, however they spell the path.</summary>
    [Fact]
    public void FilesAreWrittenBelowTheWritableRootOnly()
    {
        ExpectError("lies outside of the writable folder");
        string root = LuaUtil.GetPersisitPath();
        // The last argument chooses between replacing and appending. A leading slash still means
        // the writable root, so both calls reach the same file.
        Do("LuaUtil.writeTextFile('log/a.txt', 'one', false) LuaUtil.writeTextFile('/log/a.txt', 'two', true)");
        Assert.Equal("onetwo", File.ReadAllText(root + "/log/a.txt"));
        // A missing file reads as the text 'null'; with true it is created and read as empty,
        // hence the two spaces in a row.
        Assert.Equal(
            $"onetwo null  {root}/new",
            Do(
                $"return LuaUtil.readTextInfo('{root}/log/a.txt', false), LuaUtil.readTextInfo('{root}/b.txt', false), LuaUtil.readTextInfo('{root}/b.txt', true), LuaUtil.CreateDir('new')"
            )
        );
        Assert.True(File.Exists(root + "/b.txt") && Directory.Exists(root + "/new"));

        // The folder takes the name of the temporary file, so the write fails before the old text
        // is replaced.
        Directory.CreateDirectory(root + "/log/a.txt.tmp"); // no new file can be written, as on a full disk
        Assert.Throws<LuaException>(() => Do("LuaUtil.writeTextFile('log/a.txt', 'three', false)"));
        Assert.Equal("onetwo", File.ReadAllText(root + "/log/a.txt"));

        // Going up is refused even where the path first enters a folder below the root.
        // writeTextFile raises an error, CreateDir answers with an empty text.
        foreach (string outside in new[] { "../out.txt", "log/../../out.txt", "/../out.txt" })
        {
            Assert.Throws<LuaException>(() => Do($"LuaUtil.writeTextFile('{outside}', 'x', false)"));
            Assert.Equal("", Do($"return LuaUtil.CreateDir('{outside}')"));
        }
        Assert.Throws<LuaException>(() => Do($"LuaUtil.readTextInfo('{Folder}/out.txt', true)"));
        Assert.False(Path.Exists(Folder + "/out.txt"));
    }

    [Fact]
    public void ActivityPicturesAreNotedOnce()
    {
        Do("LuaUtil.writeFileInfo('pic') LuaUtil.writeFileInfo('pic') LuaUtil.writeFileInfo('other')");
        Assert.Equal("pic,other,", File.ReadAllText(LuaUtil.GetPersisitPath() + "/Activity/ImageNams.txt"));
        Prefs.SetInt("nottips_pic", 1);
        // The noted names become preferences: other gets an entry, and pic, which was 1, reads 0
        // afterwards.
        Do("LuaUtil.readFileInfo()");
        Assert.Equal((true, 0), (Prefs.Has("nottips_other"), Prefs.GetInt("nottips_pic")));
    }

    [Fact]
    public void ServerTextsKeepTheirLineBreaks()
    {
        // The first = splits a line, so a is '1=2'; the line without one is passed over, and a
        // backslash followed by n becomes a line break.
        GameConfig.serverinfos = "a=1=2\nnothing\nb=x\\ny";
        Do("LuaUtil.ReadServerListText()");
        Assert.Equal(
            "1=2 x\ny ",
            Do("return LuaUtil.readTextForServerList('a'), LuaUtil.readTextForServerList('b'), LuaUtil.readTextForServerList('c')")
        );
        // 'lost' is written after the save, so reading the saved text back drops it.
        Do(
            "LuaUtil.writeServerText('k', 'one\\ntwo') LuaUtil.SaveServerText() LuaUtil.writeServerText('k', 'lost') LuaUtil.ReadServerText()"
        );
        Assert.Equal("one\ntwo", Do("return LuaUtil.readTextForServer('k')"));
    }

    [Fact]
    public void SearchFoldersAreTriedInOrder()
    {
        File.WriteAllText(Folder + "/x.lua", "");
        // Folders are kept with a closing slash: the first two calls name one entry, and the
        // removal without a slash matches none, so /none stays. If no folder has the file, the
        // last one tried gives the path; with no folders left the bare name comes back.
        Do($"LuaUtil.AddLuaPath('{Folder}') LuaUtil.AddLuaPath('{Folder}/') LuaUtil.AddLuaPath('/none') LuaUtil.RemoveLuaPath('/none')");
        Assert.Equal($"{Folder}/x.lua /none/y.lua", Do("return LuaUtil.SearchLuaPath('x.lua'), LuaUtil.SearchLuaPath('y.lua')"));
        Do($"LuaUtil.RemoveLuaPath('{Folder}/') LuaUtil.RemoveLuaPath('/none/')");
        Assert.Equal("x.lua", Do("return LuaUtil.SearchLuaPath('x.lua')"));
    }

    /// <summary>
    /// Modules come from loose files in developer builds, then from what the version table knows: plain or compressed, in the package or
    /// downloaded.
    /// </summary>
    [Fact]
    public void ModulesAreFoundWhereTheVersionTableSays()
    {
        new GameObject("assets").AddComponent<AssetLoader2>();
        AssetLoader2.dbVer = [];
        Pack("lua/view/Plain.lua", "x = 1 plain = (plain or 0) + 1"u8.ToArray());
        using (var packed = new MemoryStream())
        {
            using (var zlib = new ZLibStream(packed, CompressionMode.Compress, true))
                zlib.Write("small = 2"u8);
            Pack("lua/view/Small.lua", packed.ToArray());
        }
        lua.Require("view/Plain");
        lua.PrepareFile("view/Plain"); // another name: runs again
        lua.PrepareFile("view/Small");
        Assert.Equal("2 2", Do("return plain, small"));
        Assert.Contains("no script 'view/None'", Assert.Throws<LuaException>(() => lua.Require("view/None")).Message);
        // 65 << 20 bytes are 65 MiB of zeros, which pack into a small file and have to be refused
        // while inflating.
        Pack("lua/view/Huge.lua", CommonLib.zlib.ZlibUtil.Compress(new byte[65 << 20])!);
        Assert.Contains("view/Huge inflates to more than", Assert.Throws<LuaException>(() => lua.Require("view/Huge")).Message);
        Assert.Equal("9", Do("return #LuaUtil.ReadFile('lua/view/Small.lua') > 0 and 9"));

        Directory.CreateDirectory(LuaUtil.GetPersisitPath() + "/lua/view");
        File.WriteAllText(LuaUtil.GetPersisitPath() + "/lua/view/Plain.lua", "loose = 3");
        // Without clearing package.loaded, require would hand back the earlier result and the
        // loose file would not run.
        Do("LuaUtil.DEBUG_LUA = true package.loaded['view/Plain'] = nil");
        lua.Require("view/Plain");
        LuaUtil.DEBUG_LUA = false;
        Assert.Equal("2 3", Do("return plain, loose"));
    }

    /// <summary>
    /// Puts a script where the loader looks for it: the entry is keyed by the MD5 of the path, ORIG
    /// places it in the package, and GetFileName gives its place below the streaming folder. dbVer
    /// must be set before.
    /// </summary>
    void Pack(string path, byte[] bytes)
    {
        var data = new VerData
        {
            id = LuaUtil.md5(path),
            name = path,
            pos = (int)VerData.ResPos.ORIG,
        };
        AssetLoader2.dbVer![data.id] = data;
        string file = Folders.Streaming + "/" + data.GetFileName(false);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, bytes);
    }
}
