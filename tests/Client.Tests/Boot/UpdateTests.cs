/*
 * Runs whole starts of the client, from version lists to hand-over, with real files on disk and a
 * server in the same process. A test puts one release into the package and another on the server,
 * calls Start, answers a message box through Press if one is expected, then reads the version
 * table and the stored files to see which release is in force. Files in the writable folder last
 * from one Start to the next within a test, while the client's static state is reset, so
 * successive calls play successive launches. Settings such as GameConfig.downMax are static and
 * have to be set before the Start that they are meant for.
 */
using System.Text;
using CommonLib.zlib;
using Engine;
using kq.res;
using SQLiteWrapper;
using Xunit;
using ResPos = VerData.ResPos;
using ResType = VerData.ResType;

/// <summary>Starts of the client against a server of its own. Whatever happens to one start, the next one succeeds.</summary>
public sealed class UpdateTests : UpdateTest
{
    const string Bundle = "res/role/a.vaskel";
    const string Script = "lua/Main.lua";
    const string Tables = "data/data.db";
    /// <summary>
    /// A small database whose tables replace those of the same name in Tables; its other tables
    /// stay.
    /// </summary>
    const string Patch = "data/patch1";
    /// <summary>
    /// Listed as MODEL_DOWN, which the update leaves on the server: after a complete update its
    /// place is still REMOTE_RES.
    /// </summary>
    const string Deferred = "res/role/far.vaskel";

    /// <summary>
    /// With "0" any download needs the player's consent, so a test that leaves this value must
    /// press yes. Tests that set "5" get their small downloads without that question, and a box
    /// then means a failure.
    /// </summary>
    public UpdateTests()
    {
        GameConfig.downMax = "0";
        OldRelease().Package();
    }

    /// <summary>
    /// The settings, the SDK and the host are static and would reach into the next test, so they
    /// are put back before the base class cleans up.
    /// </summary>
    public override void Dispose()
    {
        GameConfig.baseConfigUrl = GameConfig.serverUrl = null;
        SDKFactory.Reset();
        Host.Activity = null;
        base.Dispose();
    }

    /// <summary>
    /// The release that the constructor packages. The table "Other" is there to show that a patch
    /// of "Words" leaves its neighbours alone.
    /// </summary>
    Release OldRelease() =>
        new Release("1")
            .Add("ver_res", Bundle, ResType.MODEL, "old bundle")
            .Add("ver_data", Script, ResType.LUA, "old script")
            .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", "old"), ("Other", "kept")));

    /// <summary>
    /// The main database has the same tables and words as in version 1, so "new" in Words can come
    /// from the patch alone. That makes AssertNew a check of the merge too, not just of the
    /// downloads.
    /// </summary>
    Release NewRelease() =>
        new Release("2")
            .Add("ver_res", Bundle, ResType.MODEL, "new bundle")
            .Add("ver_res", Deferred, ResType.MODEL_DOWN, "deferred")
            .Add("ver_data", Script, ResType.LUA, "new script")
            .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", "old"), ("Other", "kept")))
            .Add("ver_db", Patch, ResType.DATA_UPDATE, MakeTables(("Words", "new")));

    /// <summary>
    /// Reads the version table from disk at each call, so it shows what the last start has stored.
    /// Null means that no row has this path; a missing table throws.
    /// </summary>
    static VerData? Row(string path) => VerTable.ReadMap()!.GetValueOrDefault(Release.IdOf(path));

    static ResPos? PlaceOf(string path) => (ResPos?)Row(path)?.pos;

    /// <summary>
    /// Looks in the writable folder whatever the row's place says, so it throws for a file that is
    /// served from the package. ReadServed is the one to use where either place is right.
    /// </summary>
    static string ReadLocal(string path) => File.ReadAllText(Writable + "/" + Row(path)!.GetFileName(false));

    /// <summary>
    /// Returns the msg of a table in the writable copy of the main database, into which patches are
    /// merged.
    /// </summary>
    static string ReadWord(string table) => ReadText(Writable + "/" + Row(Tables)!.GetFileName(false), "select msg from " + table);

    /// <summary>
    /// Bundle and script are read from the package itself, but the tables lie in the writable
    /// folder even when nothing was downloaded. Begin sets handedOver to zero, so 1 means exactly
    /// one hand-over in the last start.
    /// </summary>
    void AssertOld()
    {
        Assert.Equal(1, handedOver);
        Assert.Equal([ResPos.ORIG, ResPos.ORIG, ResPos.LOCAL], new[] { Bundle, Script, Tables }.Select(path => PlaceOf(path)!.Value));
        Assert.Equal("old", ReadWord("Words"));
    }

    /// <summary>
    /// Expects a complete version 2: "new" comes from the patch and "kept" from the base tables.
    /// The patch counts as LOCAL once it is merged, although its file may be gone by then.
    /// </summary>
    void AssertNew()
    {
        Assert.Equal(1, handedOver);
        Assert.Equal("new bundle", ReadLocal(Bundle));
        Assert.Equal("new script", ReadLocal(Script));
        Assert.Equal(("new", "kept"), (ReadWord("Words"), ReadWord("Other")));
        Assert.Equal(ResPos.REMOTE_RES, PlaceOf(Deferred));
        Assert.Equal(ResPos.LOCAL, PlaceOf(Patch));
    }

    [Fact]
    public void Without_a_server_the_packaged_files_are_enough()
    {
        Start();
        AssertOld();
        // The tables already lie in the writable folder, so the second start has to manage with
        // what the first has stored.
        File.Delete(Folders.Streaming + "/ver_db.dat"); // only the first start needs this list
        Start();
        AssertOld();
    }

    [Fact]
    public void An_update_asks_once_and_the_next_start_finds_nothing_new()
    {
        OldRelease().Serve(server);
        Start();
        AssertOld();
        // Equal stamps end the check: three small requests, in this order, and no list or file is
        // fetched.
        Assert.Equal(["ver_res.info", "ver_data.info", "ver_db.info"], server.Asked);

        NewRelease().Serve(server);
        Start();
        // The question comes because downMax is "0", however small the download is.
        Assert.Contains("KB，是否确认下载?", Box!.contentText.text);
        Press(true);
        AssertNew();

        // Forgets the requests of the update, so that the count below covers the last start alone:
        // again just the three stamps.
        server.Asked.Clear();
        Start();
        AssertNew();
        Assert.Equal(3, server.Asked.Count);
    }

    [Theory]
    [InlineData(Bundle, false)]
    [InlineData(Script, false)]
    [InlineData(Patch, false)]
    [InlineData(Script, true)]
    public void A_damaged_or_cut_download_is_mended_by_the_next_start(string spoilt, bool cut)
    {
        // The log has to name the damaged file, and for a broken transfer the download error as
        // well.
        ExpectError(spoilt);
        if (cut)
            ExpectError("download file :");
        GameConfig.downMax = "5";
        NewRelease().Serve(server);
        string name = Release.NameOf(spoilt);
        byte[] right = server.Files[name];
        // A cut shows as a failed transfer. The other case keeps the length and alters the last
        // byte, so that only the checksum can tell; the cast lets 255 wrap to 0.
        if (cut)
            server.Cut = name;
        else
            server.Files[name] = [.. right.Take(right.Length - 1), (byte)(right[^1] + 1)];
        Start();
        Assert.Contains("是否重新更新", Box!.contentText.text);
        // A file that failed its check must not be entered as present, or later starts would not
        // fetch it again. Nor may its temporary file stay behind.
        Assert.NotEqual(ResPos.LOCAL, PlaceOf(spoilt));
        Assert.Empty(Directory.GetFiles(Writable, "*.tmp*", SearchOption.AllDirectories));

        server.Cut = null;
        server.Files[name] = right;
        // Covers both ways to recover: a new start after the cut, and the retry within the same
        // run after the damage.
        if (cut)
            Start();
        else
            Press(true);
        AssertNew();
    }

    [Fact]
    public void A_page_in_place_of_a_stamp_is_told_and_not_taken_for_an_old_version()
    {
        ExpectError("load wConfig file error:");
        GameConfig.downMax = "5";
        NewRelease().Serve(server);
        byte[] stamp = server.Files["ver_data.info"];
        // Some servers answer a missing file with a web page. It has no version to compare, and
        // reading it as an old one would hide the failure from the player.
        server.Files["ver_data.info"] = "<!DOCTYPE html><title>Not found</title>"u8.ToArray();
        Start();
        Assert.Contains("是否重新更新", Box!.contentText.text);
        server.Files["ver_data.info"] = stamp;
        Press(true);
        AssertNew();
    }

    [Fact]
    public void A_list_of_changes_leaves_what_it_does_not_name_and_what_still_waits()
    {
        ExpectError("download file :");
        GameConfig.downMax = "5";
        NewRelease().Serve(server);
        // The bundle of version 2 does not arrive, and the player goes on without it, so its row
        // still waits when version 3 appears.
        server.Cut = Release.NameOf(Bundle);
        Start();
        Assert.Contains("是否重新更新", Box!.contentText.text);
        Press(false);
        server.Cut = null;
        // Version 3 names the script alone. The bundle must still be fetched, as version 2 asked
        // for it, and the merged words and the deferred file must stay as they are.
        new Release("3").Add("ver_data", Script, ResType.LUA, "newest script").Serve(server);
        Start();
        Assert.Equal(1, handedOver);
        Assert.Equal(("new bundle", "newest script"), (ReadLocal(Bundle), ReadLocal(Script)));
        Assert.Equal(("new", "kept"), (ReadWord("Words"), ReadWord("Other")));
        Assert.Equal(ResPos.REMOTE_RES, PlaceOf(Deferred));
    }

    [Fact]
    public void A_server_that_is_away_leaves_the_choice_to_the_player()
    {
        ExpectError("load wConfig file error:");
        NewRelease().Serve(server);
        server.Away = true;
        Start();
        Assert.Contains("是否重新更新", Box!.contentText.text);
        // Declining does not block the game: it is handed over once, with the packaged release.
        Press(false);
        AssertOld();

        server.Away = false;
        Start();
        // The first answer was for the failed check. Now the server is back, and this one agrees
        // to the download, since downMax is still "0".
        Press(true);
        AssertNew();
    }

    [Fact]
    public void The_servers_settings_name_the_addresses_and_channels_may_have_their_own()
    {
        ExpectError("load urlconfig error:");
        GameConfig.baseConfigUrl = server.Address + "/cfg";
        // The reset comes first, so that the SDK is made anew with the host that reports channel
        // 2.
        SDKFactory.Reset();
        Host.Activity = new DesktopHost(new() { ["ChannelId"] = "2" });
        NewRelease().Serve(server);
        // Cleared after Serve, so that the addresses can come from the settings file alone.
        GameConfig.resBaseUrl = GameConfig.dataBaseUrl = GameConfig.dbBaseUrl = null;
        server.Away = true;
        Start();
        Assert.Contains("更新资源列表失败", Box!.contentText.text);
        Press(false); // the packaged files are enough
        AssertOld();

        server.Away = false;
        // The settings of group "a". The server list is fetched from serverInfoUrl with "_", the
        // ptid and ".cfg" added, here servers_7.cfg.
        string own =
            $$"""{"resUrl":"{{server.Address}}","uiUrl":"{{server.Address}}","dataUrl":"{{server.Address}}","downMax":"5","serverInfoUrl":"{{server.Address}}/servers","ptid":7}""";
        // Channel 2 stands in both groups of "a:1,2;b:2"; the first match, a, selects baseUrl_a.
        // The general resUrl leads to a port where no server of the test listens, so the update
        // succeeds only if the group's own address replaces it.
        server.Files["cfg"] = Encoding.UTF8.GetBytes(
            $$"""{"resUrl":"http://127.0.0.1:1","channelIdConfig":"a:1,2;b:2","baseUrl_a":{{own}}}"""
        );
        server.Files["servers_7.cfg"] = "1=here\n2=there"u8.ToArray();
        Start();
        AssertNew();
        Assert.Equal("there", LuaUtil.readTextForServerList("2"));

        // the next check moves one server and closes the other
        server.Files["servers_7.cfg"] = "1=elsewhere"u8.ToArray();
        Start();
        // A server that the new list lacks reads as empty text; its old entry "there" must not
        // survive.
        Assert.Equal(("elsewhere", ""), (LuaUtil.readTextForServerList("1"), LuaUtil.readTextForServerList("2")));
    }

    /// <summary>Every version lists the same patch with all its tables, as the content builder packs them.</summary>
    [Fact]
    public void An_installer_brings_its_tables_though_their_patches_were_merged()
    {
        // The patch has the same word as the main tables, as if already packed into them. Which
        // release's word is read therefore shows whose tables or patch won.
        Release Version(int number, string word) =>
            new Release(number.ToString())
                .Add("ver_data", Script, ResType.LUA, "script " + number)
                .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", word)))
                .Add("ver_db", Patch, ResType.DATA_UPDATE, MakeTables(("Words", word)));
        GameConfig.downMax = "5";
        Version(1, "old").Package();
        Start();
        Version(2, "new").Serve(server);
        Start();
        Assert.Equal("new", ReadWord("Words"));
        // Installer 3 is ahead of server 2, so its "old" has to win over the patch that was merged
        // before. With server 4 the patch is newer again.
        Version(3, "old").Package();
        Start();
        Assert.Equal("old", ReadWord("Words"));
        Version(4, "new").Serve(server);
        Start();
        Assert.Equal("new", ReadWord("Words"));

        // below the server's version the merged patch stays in force, and is not fetched again, though its file has gone
        Version(6, "new").Serve(server);
        Start();
        Assert.False(File.Exists(Writable + "/" + Release.NameOf(Patch)));
        // Leaves just the requests of the last start, in which the merged patch must not be asked
        // for.
        server.Asked.Clear();
        Version(5, "old").Package();
        Start();
        Assert.Equal("new", ReadWord("Words"));
        Assert.DoesNotContain(Release.NameOf(Patch), server.Asked);
    }

    /// <summary>
    /// The player has left the channel for testers: the server that he has now is behind his last update. What that server lacks must not stay
    /// in force beside what it has.
    /// </summary>
    [Fact]
    public void A_server_that_is_behind_the_last_update_is_followed_where_it_lacks_files()
    {
        Release Version(int number) =>
            new Release(number.ToString())
                .Add("ver_res", Bundle, ResType.MODEL, "bundle " + number)
                .Add("ver_data", Script, ResType.LUA, "script " + number)
                .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", "package " + number)))
                .Add("ver_db", Patch, ResType.DATA_UPDATE, MakeTables(("Words", number.ToString())));
        // Words reads "4" if the patch of version 4 was merged, but "package 4" if only its main
        // tables arrived.
        void Check(int number) =>
            Assert.Equal(
                (1, $"bundle {number}", $"script {number}", number.ToString()),
                (handedOver, ReadLocal(Bundle), ReadLocal(Script), ReadWord("Words"))
            );
        GameConfig.downMax = "5";
        Version(1).Package();
        Version(4).Serve(server);
        Start();
        Check(4);
        Version(3).Serve(server);
        Start();
        // A server at version 3 does not take back a complete version 4.
        Check(4); // which is whole

        // an installer in whose package files of the update are missing
        Version(2).Package();
        // With package 2 installed, version 4 can no longer be completed, and the server has 3 to
        // offer. All files must then come from 3, with none of 4 left among them.
        Start();
        Check(3);

        // an update of which only a part has come
        ExpectError("status:404");
        Version(6).Serve(server);
        // The script of version 6 answers 404, while its other files can arrive. The step to
        // version 5 must replace those too.
        server.Files.TryRemove(Release.NameOf(Script), out _);
        Start();
        Assert.Contains("是否重新更新", Box!.contentText.text);
        Version(5).Serve(server);
        Start();
        Check(5);
    }

    /// <summary>
    /// An older installer, and the server is away. The update stays only if the package has the rest of it: else scripts would call what their
    /// other half does not have yet.
    /// </summary>
    [Theory]
    [InlineData("bundle 2", true, 3)]
    [InlineData("bundle 2", false, 1)]
    [InlineData("bundle 1", true, 1)]
    public void Without_the_server_an_update_and_an_older_package_never_serve_half_each(
        string bundleOfPackage,
        bool isWithdrawn,
        int inForce
    )
    {
        // The script differs in each version, while the bundle's text is chosen by the caller, so
        // that an update can share it with a package.
        Release Version(int number, string bundle) =>
            new Release(number.ToString())
                .Add("ver_res", Bundle, ResType.MODEL, bundle)
                .Add("ver_data", Script, ResType.LUA, "script " + number)
                .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", number.ToString())));
        void Check(string bundle, int number) =>
            Assert.Equal((bundle, "script " + number), (ReadServed(Row(Bundle)!), ReadServed(Row(Script)!)));
        ExpectError("load wConfig file error:");
        GameConfig.downMax = "5";
        Release WithEvent(int number) =>
            Version(number, "bundle 2").Add("ver_res", "res/role/event.vaskel", ResType.MODEL, "not in version 1");
        // Version 3 has the same bundle as package 2, so the update relies on the package for it
        // and needs just the new script. The event file is either withdrawn by version 3 or still
        // listed.
        WithEvent(2).Package();
        (isWithdrawn ? Version(3, "bundle 2") : WithEvent(3)).Serve(server);
        Start();
        Check("bundle 2", 3);

        // Version 3 now needs "bundle 2" from package 1. If the package has it and the event was
        // withdrawn, 3 stays. If the event is still listed, package 1 lacks it; if the package has
        // "bundle 1", the bundle does not match. In both of these cases everything falls back to
        // version 1.
        Version(1, bundleOfPackage).Package();
        server.Away = true;
        Start();
        Check(bundleOfPackage, inForce);
        server.Away = false;
        Start();
        Check("bundle 2", 3);
    }

    [Fact]
    public void Tables_that_the_server_does_not_have_come_with_each_installer()
    {
        Release Version(int number) =>
            new Release(number.ToString())
                .Add("ver_data", Script, ResType.LUA, "script " + number)
                .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", "words " + number)));
        GameConfig.downMax = "5";
        Version(1).Package();
        Version(3).Serve(server);
        // Without this address the server has no say over the tables, so they must follow the
        // installer while the script follows the update.
        GameConfig.dbBaseUrl = null;
        Start();
        Version(2).Package();
        Start();
        Assert.Equal(("script 3", "words 2"), (ReadServed(Row(Script)!), ReadText(Row(Tables)!.StoredFile, "select msg from Words")));
    }

    /// <summary>
    /// The program ended between entering the files of a newer list and noting that the list is applied. The server then goes back to the files
    /// that the last noted list has named.
    /// </summary>
    [Fact]
    public void A_list_that_was_half_applied_leaves_nothing_behind_when_the_server_takes_it_back()
    {
        Release Version(int number, string bundle) => new Release(number.ToString()).Add("ver_res", Bundle, ResType.MODEL, bundle);
        GameConfig.downMax = "5";
        string noted = Writable + "/ver_res.info";
        Version(2, "good").Serve(server);
        Start();
        string before = File.ReadAllText(noted);
        Version(3, "faulty").Serve(server);
        Start();
        // Puts back the note of version 2 while the files and rows are those of version 3. List 4
        // names the same content as list 2, so a comparison with the note alone would find no
        // change and leave "faulty" in force.
        File.WriteAllText(noted, before);
        Version(4, "good").Serve(server);
        Start();
        Assert.Equal("good", ReadServed(Row(Bundle)!));
    }

    /// <summary>What the first window has asked for before the update is not what the list in force names.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_pack_that_comes_after_another_window_has_updated_does_not_count_as_the_new_one(bool otherHasIt)
    {
        GameConfig.downMax = "5";
        Release Version(int number) => new Release(number.ToString()).Add("ver_res", Deferred, ResType.MODEL_DOWN, "pack " + number);
        Version(2).Serve(server);
        Start();
        var (table, down) = Ask();
        // Fetches pack 2 but does not record it yet, so the first window still holds the old
        // list's request when version 3 arrives.
        down.Down(0);

        Version(3).Serve(server);
        Start();
        if (otherHasIt)
        {
            var (otherTable, other) = Ask();
            other.Down(0);
            // The second window fetches and records pack 3, which makes the row LOCAL before the
            // first window reports.
            Assert.True(new DownloadRecorder(otherTable, other).Finish());
            otherTable.Close();
            File.WriteAllText(Row(Deferred)!.StoredFile, "pack 2"); // the first window's comes last
        }
        Assert.True(new DownloadRecorder(table, down).Finish());
        table.Close();
        // In both cases the row keeps the checksum of pack 3 and goes back to being remote, so the
        // file on disk, pack 2, is not taken for the new one.
        Assert.Equal((ResPos.REMOTE_RES, CommonUtil.Md5Sum("pack 3")), (PlaceOf(Deferred), Row(Deferred)!.ck));

        (VerTable, DownResThread) Ask()
        {
            var opened = new VerTable();
            opened.prepareDb();
            return (opened, new DownResThread(opened.FindRemote(deferred: true), 1) { allspeed = true });
        }
    }

    [Fact]
    public void A_list_that_is_not_what_its_stamp_says_changes_nothing()
    {
        ExpectError("wrong checksum");
        // A start without an update notes version 1 of each list, which the failed one must leave
        // untouched.
        Start();
        NewRelease().Serve(server);
        // A readable list, but not the one whose checksum the stamp gives. It has to be refused
        // before any of its rows are entered.
        server.Files["ver_data.dat"] = server.Files["ver_res.dat"];
        GameConfig.downMax = "5";
        Start();
        Assert.NotNull(Box);
        // The second field of a stamp is its version.
        Assert.Equal("1", File.ReadAllText(Writable + "/ver_data.info").Split(',')[1]);
        Assert.Equal(ResPos.ORIG, PlaceOf(Script));
    }

    /// <summary>
    /// The program ended while a table was being replaced: the test restores the files as they lay on the disk at that moment.
    /// </summary>
    [Fact]
    public void A_merge_that_was_cut_is_undone_even_without_the_server()
    {
        Start();
        string tables = Writable + "/" + Row(Tables)!.GetFileName(false);
        string copy = Folder + "/cut";
        var db = new SQLiteBase(tables, false);
        // With a cache of two pages, SQLite has to write changed pages into the database file
        // before the commit. The file then holds half a transaction, and the journal holds the
        // pages needed to undo it.
        db.ExecuteNonQuery("pragma cache_size=2; begin; update Words set msg='half'; create table Many(id, text)");
        // Three thousand rows are far more than the small cache can hold, which forces that early
        // writing.
        db.ExecuteNonQuery(
            "with recursive n(i) as (select 1 union all select i+1 from n where i<3000) insert into Many select i, hex(randomblob(50)) from n"
        );
        // Both files are copied while the transaction is open, because closing the database rolls
        // it back and removes the journal.
        foreach (string part in new[] { "", "-journal" })
            File.Copy(tables + part, copy + part);
        db.CloseDatabase();
        // Now the pair lies there as after a crash. SQLite rolls such a journal back when the
        // database is next opened, so "half" must not be seen.
        foreach (string part in new[] { "", "-journal" })
            File.Move(copy + part, tables + part, true);
        Start();
        AssertOld();
    }

    [Fact]
    public void A_newer_package_brings_new_tables_and_the_patches_are_merged_again()
    {
        GameConfig.downMax = "5";
        NewRelease().Serve(server);
        Start();
        AssertNew();
        // The new tables have "base" in Words, so the patch that was merged into the old database
        // has to be merged once more. "newer" in Other proves that the installer's tables were
        // taken.
        new Release("3").Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", "base"), ("Other", "newer"))).Package();
        new Release("4").Add("ver_db", Patch, ResType.DATA_UPDATE, MakeTables(("Words", "new"))).Serve(server);
        Start();
        Assert.Equal((1, "new", "newer"), (handedOver, ReadWord("Words"), ReadWord("Other")));
    }

    /// <summary>
    /// A home goes through versions whose servers fail, through the end of the program in the middle of an update, and through installers of
    /// newer, equal and older versions. In the end the game reads the same from it as from a new one.
    /// </summary>
    [Fact]
    public void A_home_of_many_versions_is_like_a_new_one()
    {
        ExpectError("status:404");
        GameConfig.downMax = "5";
        MakeVersion(1).Package();
        Start();

        Serve(2);
        server.Files.TryRemove(Release.NameOf("res/event2"), out _);
        Start();
        Assert.Contains("是否重新更新", Box!.contentText.text);

        Serve(3); // which no longer lists the missing file
        // Holds back one patch, so that the program can be ended while the update is still
        // running.
        server.Late = Release.NameOf("data/patch2");
        // Begin instead of Start, which would wait for the hand-over or a box.
        Begin();
        StepUntil(() => server.Asked.Contains(Release.NameOf("res/event3")), "no download");
        Assert.True(WindowsStyle.WantsToQuit());
        EndWithoutNotice();
        Start();
        AssertLikeNew();

        // Files that the cleaning must spare: one with an ordinary name, and one named like a
        // stored file but in a folder that the client does not use.
        string[] own = [Writable + "/a/mine.txt", Writable + "/notes/" + Release.IdOf("mine")];
        // one that no list names, and a patch that was merged
        string[] leftovers = [Writable + "/" + Release.NameOf("res/unknown"), Writable + "/" + Release.NameOf("data/patch2")];
        foreach (string file in own.Concat(leftovers))
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, "");
        }
        // Skips version 4, so that its patch and the one of version 5 are both due at once.
        Serve(5);
        Start();
        Assert.All(own, file => Assert.True(File.Exists(file)));
        Assert.All(leftovers, file => Assert.False(File.Exists(file)));
        // Against server 5 come an older installer, one with the same number but other content,
        // and one that is older still. The number alone therefore cannot tell whether the package
        // has changed.
        foreach (var (package, build) in new[] { (4, ""), (4, "another build"), (1, "") })
        {
            // Removes the files of the previous package, as an installer would; else a row that
            // still points to them would go unnoticed.
            foreach (var earlier in VersionLists.ReadPackaged().Values)
                FileUtilNew.DropPart(earlier.PackagedFile);
            MakeVersion(package, build).Package();
            Start();
            Assert.Equal("5", ReadWord("Words"));
            AssertLikeNew();
        }
    }

    /// <summary>
    /// Makes one of many versions. Each lists files that the next one has withdrawn, and all table patches so far, which replace the same
    /// table. A package has that table as the patches leave it.
    /// </summary>
    Release MakeVersion(int version, string build = "")
    {
        // Version 3, for example, lists event3 and later3 but not event2, and the patches 2 and 3.
        // The build text changes the content of a package without changing its number.
        var release = new Release(version.ToString())
            .Add("ver_res", "res/same", ResType.MODEL, "same")
            .Add("ver_res", Bundle, ResType.MODEL, "bundle " + version + build)
            .Add("ver_res", "res/event" + version, ResType.MODEL, "event" + build)
            .Add("ver_res", "res/later" + version, ResType.MODEL_DOWN, "later")
            .Add("ver_data", Script, ResType.LUA, "script " + version + build)
            .Add("ver_data", "lua/Event" + version, ResType.LUA, "script of an event" + build)
            .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", version.ToString()), ("Other", "package " + version + build)));
        // Patch n sets Words to n, so version 5 reads "5" only if its patches take effect in
        // rising order. Version 1 has none.
        for (int patch = 2; patch <= version; patch++)
            release.Add("ver_db", "data/patch" + patch, ResType.DATA_UPDATE, MakeTables(("Words", patch.ToString())));
        return release;
    }

    void Serve(int version)
    {
        // Files of earlier versions must not stay available, or a request for a withdrawn file
        // would succeed.
        server.Files.Clear();
        MakeVersion(version).Serve(server);
    }

    void AssertLikeNew()
    {
        Assert.Null(Box);
        // Taken before the folder changes, since the Start below fills an empty home from the same
        // package and server.
        string seen = Seen();
        string home = Folders.Persistent;
        Folders.Persistent = TestRun.NewFolder();
        Start();
        Assert.Equal(Seen(), seen);
        Prefs.Save(); // else the preferences may be written while their folder goes
        TestRun.Delete(Folders.Persistent);
        Folders.Persistent = home;
    }

    /// <summary>Returns what the game reads of each file that the lists in force name, wherever it lies.</summary>
    static string Seen()
    {
        var listed = VersionLists.ReadPlaces();
        // Patches are left out because their effect shows in the tables. The tables are compared
        // by their words, as databases with different merge histories may differ in their bytes.
        // Rows that no list in force names do not count, and sorting makes the two texts
        // comparable.
        return string.Join(
            '\n',
            from row in VerTable.ReadMap()!.Values
            where row.tp != (int)ResType.DATA_UPDATE && listed.ContainsKey(row.id)
            orderby row.name
            select $"{row.name} {row.ck} {(row.id == Release.IdOf(Tables) ? ReadWord("Words") + ReadWord("Other") : ReadServed(row))}"
        );
    }

    /// <summary>The other game ends in the middle of its update: what it has left is this one's work.</summary>
    [Fact]
    public void A_game_waits_while_another_one_updates_the_same_files()
    {
        GameConfig.downMax = "5";
        NewRelease().Serve(server);
        Start();
        string stored = Writable + "/" + Release.NameOf(Script);
        // Temporary files carry the id of the process that writes them. This id stands for a
        // process that has ended, the next one for a process that is still running.
        string abandoned = stored + $".{int.MaxValue}.tmp";
        string current = Writable + "/" + Release.NameOf(Bundle) + $".{Environment.ProcessId}.tmp";
        // Holding the lock plays the other game, so the start has to stop at its notice until the
        // block ends.
        using (Disk.TryLock(Writable + "/update.lock"))
        {
            Begin();
            StepUntil(() => GameObject.Find("info")!.GetComponent<Text>()!.text.Contains("另一个游戏"), "no notice");
            var table = new SQLiteBase(VerTable.Path, false);
            // Leaves the work of the other game half done: the script is marked as remote and its
            // file is gone. The waiting game must read the table after it gets the lock, or it
            // would miss this.
            table.ExecuteNonQuery($"update ver set pos={(int)ResPos.REMOTE_DATA} where id=?", Release.IdOf(Script));
            table.CloseDatabase();
            File.Delete(stored);
            File.WriteAllText(abandoned, "");
            File.WriteAllText(current, "");
            Assert.Equal(0, handedOver);
        }
        StepUntil(() => handedOver > 0, "not ready");
        AssertNew();
        Assert.False(File.Exists(abandoned));
        // A running process may still be writing its temporary file, so the cleaning has to leave
        // it.
        Assert.True(File.Exists(current));
    }

    [Fact]
    public void An_emptied_cache_starts_over()
    {
        GameConfig.downMax = "5";
        NewRelease().Serve(server);
        Start();
        Messenger.Broadcast("cleanDB");
        // Removes the subfolders but not the files directly in the writable folder, so what is
        // noted there must not pass for proof that the downloads still exist.
        foreach (string folder in Directory.GetDirectories(Writable))
            Directory.Delete(folder, true);
        Start();
        AssertNew();
    }

    [Fact]
    public void An_emptied_cache_starts_over_until_a_run_has_got_everything()
    {
        ExpectError("wrong checksum");
        AllowError("update db table error:", "update db error " + Patch); // without packaged lists there are no tables to patch
        GameConfig.downMax = "5";
        // Without packaged lists there is nothing to fall back on: what the game has must come
        // from the server.
        foreach (string list in Directory.GetFiles(Folders.Streaming, "ver_*"))
            File.Delete(list);
        NewRelease().Serve(server);
        Start();
        Messenger.Broadcast("cleanDB");
        byte[] right = server.Files["ver_data.dat"];
        // Breaks the first run after the emptying. That run must not count as the fresh start, so
        // the retry still has to fetch what is missing.
        server.Files["ver_data.dat"] = [1];
        Start();
        Assert.NotNull(Box);
        server.Files["ver_data.dat"] = right;
        Press(true);
        Assert.Equal("new script", ReadLocal(Script));
    }

    /// <summary>The server's next version differs from the installer's in the tables alone, so that its list of scripts is the installer's.</summary>
    [Fact]
    public void A_new_installer_brings_its_scripts_though_an_update_had_changed_them()
    {
        Release Version(int number, string script, string word) =>
            new Release(number.ToString())
                .Add("ver_data", Script, ResType.LUA, script)
                .Add("ver_db", Tables, ResType.DATA, MakeTables(("Words", word)))
                .Add("ver_db", Patch, ResType.DATA_UPDATE, MakeTables(("Words", word)));
        GameConfig.downMax = "5";
        Version(1, "script 1", "old").Package();
        Version(2, "script 2", "old").Serve(server);
        Start();
        Assert.Equal("script 2", ReadLocal(Script));

        Version(3, "script 3", "old").Package();
        Version(4, "script 3", "new").Serve(server);
        Start();
        // List 4 agrees with package 3 about the script, so nothing is to be downloaded, yet the
        // stored "script 2" must give way to the packaged one. Its file is deleted as well.
        Assert.Equal(("script 3", "new"), (ReadServed(Row(Script)!), ReadWord("Words")));
        Assert.False(File.Exists(Writable + "/" + Release.NameOf(Script)));
    }

    [Fact]
    public void What_a_newer_list_does_not_name_stays()
    {
        const string Early = "res/role/init.vaskel";
        GameConfig.downMax = "5";
        // Package and server have the same early file, yet the check below expects it in the
        // writable folder, where ReadLocal looks.
        OldRelease().Add("ver_res", Early, ResType.MODEL_INIT, "early").Package();
        NewRelease().Add("ver_res", Early, ResType.MODEL_INIT, "early").Serve(server);
        Start();
        AssertNew();

        // The list names a single new file. Whatever came with version 2 has to remain, with its
        // rows and its files.
        new Release("3").Add("ver_res", "res/third", ResType.MODEL, "third").Serve(server);
        Start();
        AssertNew();
        Assert.Equal(("early", "third"), (ReadLocal(Early), ReadLocal("res/third")));
    }
}
