/*
 * Runs whole starts of the client with one thing broken on the device, in the package or on the
 * server. The constructor packages release 1 and serves release 2, so a first undisturbed start is
 * an update. Start, Play and EnterAnyway drive the client and return what the player sees as one
 * string, which most tests compare with a constant. Installation turns the version table and the
 * stored files into text, so that a repaired device can be compared with an untouched one. Call
 * EndProgram before changing stored files, as the running client may have them open or in memory.
 */
using System.Text;
using Engine;
using Engine.Tests;
using kq.config;
using kq.res;
using Xunit;
using ResType = VerData.ResType;

/// <summary>
/// The packaged client, from its first scene on, against damaged files and servers that misbehave. Each start ends at the login or in a
/// message that names the cause, and with a healthy server the next one equals an update that was never disturbed.
/// </summary>
public sealed class DamagedStartTests : GameTest
{
    /// <summary>
    /// These names are the ones the version lists use. Release.NameOf turns them into the names
    /// under which the package, the server and the writable folder keep the files.
    /// </summary>
    const string Manifest = "ui/ui";
    const string ResManifest = "res/res";
    const string Screen = "ui/prefab/denglujiemian/versioncheck.vaskel";
    const string Box = "ui/prefab/commondialog/confirmdialogbox02.vaskel";
    const string Login = "ui/prefab/denglujiemian/login.vaskel";
    const string SelectRole = "ui/prefab/denglujiemian/selectrole.vaskel";
    const string MainPanel = "ui/prefab/main/mainui.vaskel";
    const string Atlas = "ui/atlasnew/main.vaskel";
    const string TapEffect = "res/effect/e_ui_dianji.vaskel";
    const string Empty = """<template><object name="x"/></template>""";
    const string Service = "lua/service/CmdHandler.lua";
    const string Net = "lua/service/Net.lua";
    const string MainController = "lua/ctrl/main/MainUICtrl.lua";
    const string MainScript = "lua/view/MainPanel.lua";
    const string Controller = "lua/ctrl/denglujiemian/LoginCtrl.lua";
    const string Tables = "data/data.db";
    const string Patch = "data/patch1";

    /// <summary>Which version of script, login panel and tables the player sees.</summary>
    const string Old = "script 1, panel 1, words 1";
    /// <summary>
    /// The text has the form that LoginSheet builds. Its three numbers come from different files,
    /// so a mixture such as "script 2, panel 1, words 2" shows which file stayed behind.
    /// </summary>
    const string New = "script 2, panel 2, words 2";
    /// <summary>
    /// Play returns this only when the panel's sprite has its texture, which needs the main panel,
    /// the atlas and the manifest that links them.
    /// </summary>
    const string AtMainPanel = "main panel with its picture";
    const string FailureBox = "更新资源失败，是否重新更新？";

    readonly FileServer server = new();
    readonly Release update;
    readonly List<string> tips = [];

    public DamagedStartTests()
    {
        // only what the player gets is checked; on the way, each layer that meets the damage logs an error
        AllowMissingBundles();
        AllowError("start failed:", "is damaged", "cannot be read:", "load manifest error", "load wConfig file error:");
        AllowError("status:404", "download file :", Manifest, Login, Service, Controller, Patch, "database is locked");
        AllowError(
            "Bundle " + Folder,
            "versionchek file",
            "show ui error:",
            "service/CmdHandler",
            "LoginCtrl",
            "data.db",
            "not in the package"
        );
        AllowError("Bundle prefab/", "Bundle atlasnew/", Net, SelectRole, MainPanel, Atlas);
        // The tables of every release say "words 1". The patch that is added to release 2 is what
        // brings "words 2", so this number shows whether a patch was merged.
        MakeRelease(1).Package();
        update = MakeRelease(2).Add("ver_db", Patch, ResType.DATA_UPDATE, Words(2));
        update.Serve(server);
        GameConfig.downMax = "5";
    }

    public enum Damage
    {
        Missing,
        Empty,
        Cut,
        Garbage,

        /// <summary>One bit inside a bundle's last entry is flipped: the file still opens.</summary>
        Flipped,

        /// <summary>Only the first line of a script is left, which compiles.</summary>
        FirstLine,

        /// <summary>The disk cannot read the file.</summary>
        Unreadable,

        /// <summary>One letter of a name differs; the file has its length, and still reads.</summary>
        Misspelt,
    }

    public static TheoryData<string, Damage> StoredDamages()
    {
        // Six files with five kinds of damage give 30 cases, and the two list files make 32.
        var cases = new TheoryData<string, Damage>();
        foreach (string file in new[] { Manifest, Login, Service, Controller, Tables, "ver.ini" })
        foreach (var damage in new[] { Damage.Missing, Damage.Empty, Damage.Cut, Damage.Garbage, Damage.Unreadable })
            cases.Add(file, damage);
        cases.Add("ver_data.info", Damage.Unreadable);
        cases.Add("ver_data.package", Damage.Unreadable);
        return cases;
    }

    public override void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    [Theory]
    [MemberData(nameof(StoredDamages))]
    public void A_damaged_stored_file_is_replaced(string file, Damage damage)
    {
        Assert.Equal(New, Start());
        // The snapshot is taken from a good installation before the damage. The last check needs
        // the same rows with the same file contents, so a start that merely looks right is not
        // enough.
        string undisturbed = Installation();
        EndProgram();
        // The version files lie in the writable folder under their own names; the other files go
        // through Release.NameOf.
        Spoil(Writable + "/" + (file.StartsWith("ver") ? file : Release.NameOf(file)), damage);

        // The first start may still show packaged contents, so only the beginning of the text is
        // fixed. The second has to be fully repaired.
        Assert.StartsWith("script ", Start()); // at the login, perhaps with the packaged copy
        Assert.Equal(New, Start());
        Assert.Equal(undisturbed, Installation());
    }

    [Theory]
    [InlineData(Login, Damage.Flipped)]
    [InlineData(SelectRole, Damage.Flipped)]
    [InlineData(MainPanel, Damage.Flipped)]
    [InlineData(Atlas, Damage.Flipped)]
    [InlineData(Service, Damage.FirstLine)]
    [InlineData(Net, Damage.FirstLine)]
    [InlineData(Net, Damage.Misspelt)]
    [InlineData(Manifest, Damage.Misspelt)]
    public void A_stored_file_that_opens_and_is_wrong_inside_is_replaced(string file, Damage damage)
    {
        Assert.Equal(AtMainPanel, Play());
        string undisturbed = Installation();
        EndProgram();
        Spoil(Stored(file), damage);
        // Forgets the requests of the first installation, so that the list below holds just those
        // of the two starts after the damage.
        server.Asked.Clear();

        Assert.Equal(AtMainPanel, Play()); // the packaged copy stands in for the damaged file
        Assert.Equal(AtMainPanel, Play());
        // One request over two starts: the damaged file is fetched once, and no sound file is
        // fetched along with it.
        Assert.Equal([Release.NameOf(file)], FetchedFiles());
        Assert.Equal(undisturbed, Installation());
    }

    [Theory]
    [InlineData(Login, Damage.Flipped, "启动失败：无法显示登录界面")]
    [InlineData(MainPanel, Damage.Flipped, "无法打开界面 main/MainUI")]
    [InlineData(Service, Damage.FirstLine, "启动失败：无法载入脚本 service/CmdHandler")]
    public void Without_a_packaged_copy_the_damage_is_told_and_then_replaced(string file, Damage damage, string told)
    {
        Assert.Equal(AtMainPanel, Play());
        string undisturbed = Installation();
        EndProgram();
        Spoil(Stored(file), damage);
        // Removes the packaged copy as well. With nothing to stand in for the damaged file, the
        // first start has to end in a message, and the next one repairs it.
        Spoil(Folders.Streaming + "/" + Release.NameOf(file), Damage.Missing);

        Assert.StartsWith(told, Play());
        Assert.Equal(AtMainPanel, Play());
        Assert.Equal(undisturbed, Installation());
    }

    [Fact]
    public void A_script_that_is_whole_and_faulty_is_named_and_not_fetched_again()
    {
        // The stray "end" on the second line is a syntax error in a file that arrives just as it
        // was published. Fetching it again could not help, so the second start must ask for no
        // files.
        MakeRelease(3, service: "CmdHandler = {}\nend").Serve(server);
        ExpectError("service/CmdHandler.lua:2:");
        Assert.StartsWith("启动失败：无法载入脚本 service/CmdHandler", Start());
        server.Asked.Clear();
        Assert.StartsWith("启动失败：无法载入脚本 service/CmdHandler", Start());
        Assert.Empty(FetchedFiles());
    }

    [Theory]
    [InlineData(MainPanel, Damage.Flipped)]
    [InlineData(Atlas, Damage.Flipped)]
    [InlineData(SelectRole, Damage.Cut)]
    [InlineData(Manifest, Damage.Garbage)]
    public void A_bundle_that_the_server_lists_with_its_damage_is_fetched_once_and_the_packaged_copy_serves(string file, Damage damage)
    {
        // The bytes are changed before the release is served, so the list describes the damaged
        // file and a comparison with the list finds nothing wrong.
        MakeRelease(3).Change(file, bytes => Spoilt(bytes, damage)).Serve(server);
        Assert.Equal(AtMainPanel, Play());
        server.Asked.Clear();
        Assert.Equal(AtMainPanel, Play());
        Assert.Empty(FetchedFiles());

        MakeRelease(4).Serve(server);
        Assert.Equal(AtMainPanel, Play());
        // Reaching the main panel would also succeed with the packaged copy. The path shows that
        // the stored file of release 4 is in use.
        Assert.Equal(Stored(file), AssetLoader2.Instance!.getRealPath(file));
    }

    [Theory]
    [InlineData(null, false)]
    [InlineData(Damage.FirstLine, false)]
    [InlineData(Damage.Garbage, false)]
    [InlineData(Damage.Misspelt, true)]
    public void An_installation_without_fingerprints_fetches_only_what_is_damaged(Damage? damage, bool afterItsFirstStart)
    {
        Assert.Equal(AtMainPanel, Play());
        string undisturbed = Installation();
        EndProgram();
        // Leaves the version rows in place and takes away the table of fingerprints, as if the
        // installation had never had one.
        Execute(Writable + "/ver.ini", "drop table fingerprint");
        server.Asked.Clear();
        // Misspelt keeps the length and still compiles, so without a fingerprint nothing gives it
        // away. The extra start runs while the file is whole, before the damage is done.
        if (afterItsFirstStart)
            Assert.Equal(AtMainPanel, Play());
        if (damage != null)
            Spoil(Stored(Net), damage.Value);

        Assert.Equal(AtMainPanel, Play());
        Assert.Equal(AtMainPanel, Play());
        // Without damage no file may be fetched, so missing fingerprints alone are no reason to
        // load the installation again.
        Assert.Equal(damage == null ? [] : [Release.NameOf(Net)], FetchedFiles());
        Assert.Equal(undisturbed, Installation());
    }

    [Theory]
    [InlineData(Net)]
    [InlineData(Service)]
    [InlineData(Controller)]
    [InlineData(Login)]
    [InlineData(Tables)]
    public void One_changed_letter_in_the_version_table_does_not_stop_every_start(string file)
    {
        Assert.Equal(AtMainPanel, Play());
        string undisturbed = Installation();
        var row = VerTable.ReadMap()![CommonUtil.Md5Sum(file)];
        EndProgram();
        byte[] bytes = File.ReadAllBytes(VerTable.Path);
        // SQLite stores the text columns of a row one after the other, so id and checksum are
        // found as one run of letters. The lowest bit of the id's first letter is flipped, which
        // makes "a" a "`" and leaves the length alone.
        bytes[bytes.AsSpan().IndexOf(Encoding.ASCII.GetBytes(row.id + row.ck))] ^= 1;
        File.WriteAllBytes(VerTable.Path, bytes);

        // What this start shows is left open, since the client may notice the broken row only now.
        // The following one has to be right.
        Play();
        Assert.Equal(AtMainPanel, Play());
        Assert.Equal(undisturbed, Installation());
    }

    [Fact]
    public void Damage_to_any_page_or_column_name_of_the_fingerprints_does_not_stop_updates()
    {
        const int Page = 4096;
        const int PagesOfVer = 3; // the schema, the rows and their index
        Assert.Equal(New, Start());
        EndProgram();
        string file = Writable + "/ver.ini";
        byte[] whole = File.ReadAllBytes(file);
        // Latin-1 maps each byte to one character and back, so the binary file survives the detour
        // through a string. The new column name has the same length, which keeps every offset in
        // the database valid.
        List<byte[]> damaged = [Encoding.Latin1.GetBytes(Encoding.Latin1.GetString(whole).Replace("crc integer", "csc integer"))];
        // Each further copy has one page overwritten. Counting starts at 3, because pages 0 to 2
        // belong to the version rows and not to the fingerprints.
        for (int page = PagesOfVer; page < whole.Length / Page; page++)
        {
            damaged.Add([.. whole]);
            damaged[^1].AsSpan(page * Page, Page).Fill(0xff);
        }

        int version = 2;
        foreach (byte[] bytes in damaged)
        {
            EndProgram();
            // Every round puts back a damaged copy of the table from release 2, although the files
            // on the device already come from a later release. The version rises each time, so
            // there is always an update to carry out.
            File.WriteAllBytes(file, bytes);
            MakeRelease(++version).Serve(server);
            Assert.StartsWith($"script {version}, panel {version}", Start());
        }
    }

    [Theory]
    [InlineData(SelectRole, Damage.Missing, "denglujiemian/SelectRole")]
    [InlineData(SelectRole, Damage.Flipped, "denglujiemian/SelectRole")]
    [InlineData(MainPanel, Damage.Missing, "main/MainUI")]
    [InlineData(MainPanel, Damage.Flipped, "main/MainUI")]
    [InlineData(MainController, Damage.Garbage, "main/MainUI")]
    [InlineData(MainScript, Damage.Empty, "main/MainUI")]
    public void A_packaged_panel_that_cannot_be_loaded_is_named_in_a_tip(string file, Damage damage, string panel)
    {
        AllowError("MainUICtrl", "view/MainPanel");
        // Without addresses there is no server to repair from, and the packaged file is the only
        // copy. The login still works, so the fault shows up as a tip when the panel is opened.
        GameConfig.resBaseUrl = GameConfig.dataBaseUrl = GameConfig.dbBaseUrl = null;
        Spoil(Folders.Streaming + "/" + Release.NameOf(file), damage);
        Assert.Equal("无法打开界面 " + panel, Play());
    }

    [Fact]
    public void A_dialog_script_that_defines_nothing_is_named()
    {
        // The empty script loads without an error. What fails is the look for the table LoginCtrl
        // afterwards.
        MakeRelease(3, loginCtrl: "").Serve(server);
        Assert.Contains("does not define LoginCtrl", Start());
    }

    /// <summary>
    /// The last value is what the message must name. An empty Net is reported as
    /// service/CmdHandler, because that script requires Net and is the one being loaded.
    /// </summary>
    [Theory]
    [InlineData(Manifest, Damage.Missing, "资源清单 ui")]
    [InlineData(Manifest, Damage.Garbage, "资源清单 ui")]
    [InlineData(ResManifest, Damage.Cut, "资源清单 res")]
    [InlineData(Screen, Damage.Cut, "versioncheck")]
    [InlineData(Login, Damage.Garbage, "denglujiemian/Login")]
    [InlineData(Login, Damage.Flipped, "Login.template.xml")]
    [InlineData(Service, Damage.Empty, "service/CmdHandler")]
    [InlineData(Service, Damage.Missing, "service/CmdHandler")]
    [InlineData(Net, Damage.Empty, "service/CmdHandler")]
    [InlineData(Service, Damage.Garbage, "service/CmdHandler")]
    [InlineData(Controller, Damage.Garbage, "LoginCtrl")]
    [InlineData(Controller, Damage.Empty, "LoginCtrl")]
    [InlineData(Tables, Damage.Missing, "data.db")]
    public void A_damaged_package_is_named_with_the_log(string file, Damage damage, string named)
    {
        GameConfig.resBaseUrl = GameConfig.dataBaseUrl = GameConfig.dbBaseUrl = null;
        Spoil(Folders.Streaming + "/" + Release.NameOf(file), damage);
        string shown = Start();
        Assert.StartsWith("启动失败", shown);
        Assert.Contains(named, shown);
        Assert.EndsWith(LoggerHelper.LogWriter.LogPath, shown);
    }

    [Fact]
    public void A_question_that_cannot_be_shown_is_told_on_the_error_line()
    {
        // With the server away the client wants to ask a question, but the box for it is cut in
        // half. The text must then reach the error line, or the start would end in silence.
        Spoil(Folders.Streaming + "/" + Release.NameOf(Box), Damage.Cut);
        server.Away = true;
        Assert.Contains("ConfirmDialogBox02", Start());
    }

    [Theory]
    [InlineData("showlog=true")]
    [InlineData("""{"resUrl":"\ud800"}""")]
    public void Settings_that_are_no_JSON_are_named_and_loose_tables_are_only_reported(string settings)
    {
        // No start has run yet, so the writable folder may not exist.
        Directory.CreateDirectory(Writable);
        File.WriteAllText(Writable + "/custom.cfg", settings);
        File.WriteAllText(Writable + "/data.db", "a developer's own, and no database");
        Assert.Contains("data.db is no database", Start());
        ExpectError("custom.cfg is no JSON object");
        Assert.StartsWith("a developer's own", File.ReadAllText(Writable + "/data.db"));
    }

    [Theory]
    [InlineData(Manifest, Damage.Garbage, New)]
    [InlineData(Login, Damage.Missing, "script 2, panel 1, words 2")]
    [InlineData(Service, Damage.Missing, "script 1, panel 2, words 2")]
    [InlineData(Service, Damage.Garbage, "script 1, panel 2, words 2")]
    [InlineData(Patch, Damage.Cut, "script 2, panel 2, words 1")]
    public void While_the_server_fails_a_file_the_earlier_copy_serves(string file, Damage damage, string seen)
    {
        string name = Release.NameOf(file);
        // Missing takes the file off the server. Other damage replaces its bytes while the list
        // still describes the good file, so the client can tell that the download is wrong.
        if (damage == Damage.Missing)
            server.Files.TryRemove(name, out _);
        else
            server.Files[name] = Spoilt(server.Files[name], damage);
        // The second start shows that the failure is neither forgotten nor made worse: the
        // question comes again, and the earlier copy still serves.
        for (int start = 0; start < 2; start++)
        {
            Assert.Equal(FailureBox, Start());
            Assert.Equal(seen, EnterAnyway());
        }

        update.Serve(server);
        Assert.Equal(New, Start());
        // Once the files have arrived, no row may still be marked as waiting for its download.
        Assert.DoesNotContain(VerTable.ReadMap()!.Values, row => row.IsWaiting);
    }

    [Theory]
    [InlineData("ver_data", "script 2, panel 2, words 3")]
    [InlineData("ver_db", "script 3, panel 3, words 2")]
    public void A_list_that_was_published_with_damage_leaves_the_one_in_force_and_the_other_lists(string list, string seen)
    {
        ExpectError("zlib uncompress error");
        Assert.Equal(New, Start());
        var next = MakeRelease(3).Add("ver_db", Patch, ResType.DATA_UPDATE, Words(3));
        next.Serve(server);
        byte[] damaged = server.Files[list + ".dat"] = Spoilt(server.Files[list + ".dat"], Damage.Cut);
        // The checksum is that of the damaged bytes, so the download itself passes and the fault
        // appears only when the list is unpacked.
        server.Files[list + ".info"] = Encoding.UTF8.GetBytes(CommonUtil.Md5Sum(damaged) + ",3");
        for (int start = 0; start < 2; start++)
        {
            Assert.Equal(FailureBox, Start());
            // Each list is applied by itself. With ver_data broken the patch of release 3 still
            // arrives, so the words say 3 while script and panel stay at 2.
            Assert.Equal(seen, EnterAnyway());
        }

        update.Serve(server); // which takes the faulty version back
        Assert.Equal(New, Start());
        next.Serve(server);
        Assert.Equal("script 3, panel 3, words 3", Start());
    }

    [Theory]
    [InlineData("<ResUpdate ")]
    [InlineData("<Slider/>")]
    public void An_update_screen_that_was_published_with_a_fault_can_be_replaced(string misspelt)
    {
        ExpectError("damaged as the server sent it");
        AllowError("there is no component class");
        // Dropping each "e" turns "<Slider/>" into "<Slidr/>": the XML stays readable, but no
        // component class has that name.
        string faulty = Release.UpdateScreen.Replace(misspelt, misspelt.Replace("e", ""));
        MakeRelease(3).Change(Screen, _ => Template(Screen, "versioncheck", faulty)).Serve(server);
        // Each release is started twice, so that the later start begins with what the earlier one
        // left on the device. Release 3 carries no patch, which is why the words stay at 1.
        Assert.Equal("script 3, panel 3, words 1", Start());
        Assert.Equal("script 3, panel 3, words 1", Start());
        MakeRelease(4).Serve(server);
        Assert.Equal("script 4, panel 4, words 1", Start());
        Assert.Equal("script 4, panel 4, words 1", Start());
    }

    [Fact]
    public void Files_that_wait_for_a_server_that_has_gone_hide_nothing()
    {
        Assert.Equal(New, Start());
        MakeRelease(3).Serve(server);
        // Names with a slash are the contents and those without are the version lists. The client
        // thus learns of release 3 and can fetch none of its files.
        foreach (string name in server.Files.Keys.Where(name => name.Contains('/')))
            server.Files.TryRemove(name, out _);
        Assert.Equal(FailureBox, Start());
        Assert.Equal(New, EnterAnyway());

        // without an address there is nothing to ask the player
        GameConfig.resBaseUrl = GameConfig.dataBaseUrl = GameConfig.dbBaseUrl = null;
        GameConfig.downMax = "0";
        Assert.Equal(New, Start());
    }

    [Fact]
    public void A_disk_that_is_too_full_for_an_unpacked_file_is_named()
    {
        if (!OperatingSystem.IsLinux())
            return; // only Linux has a file that is always full
        // The file name must be exactly the one that the next run writes to, made of the run
        // number and the process id. The prefix global:: is needed because this class has a method
        // that is also called FetchedFiles.
        int nextRun = global::FetchedFiles.LastRun + 1;
        string unpacked = Stored(Patch) + $".{nextRun}.{Environment.ProcessId}.tmp2";
        Directory.CreateDirectory(Path.GetDirectoryName(unpacked)!);
        // Each write to /dev/full fails with the error for a full disk, so the unpacking fails
        // without filling a real one.
        File.CreateSymbolicLink(unpacked, "/dev/full");
        Assert.Equal("磁盘空间不足，请清理后重试", Start());
        Assert.Equal(New, Start());
    }

    [Fact]
    public void A_file_that_is_found_at_the_second_try_stays()
    {
        // The server denies the script once. A single miss must not leave the client with the
        // older script or mark the file as lost.
        server.MissOnce = Release.NameOf(Service);
        Assert.Equal(New, Start());
        Assert.Equal(New, Start());
    }

    [Theory]
    [InlineData("begin exclusive")] // the table cannot be read
    [InlineData("begin; select count(*) from ver")] // the table can be written, but no commit succeeds
    public void A_version_table_that_cannot_be_written_leaves_the_lists_unapplied(string locking)
    {
        // Without a server the client stays at version 1, so the update is still to be done when
        // the table is locked.
        server.Away = true;
        Start();
        Assert.Equal(Old, EnterAnyway());
        server.Away = false;
        EndProgram();
        var other = new SQLiteWrapper.SQLiteBase(Writable + "/ver.ini", false);
        other.ExecuteNonQuery(locking);
        Assert.Equal(FailureBox, Start());
        other.CloseDatabase();
        // The stored list still carries version 1. Had it moved on to 2 without the rows being
        // written, the next start would see no update to do.
        Assert.EndsWith(",1", File.ReadAllText(Writable + "/ver_data.info"));
        Assert.Equal(New, Start());
    }

    /// <summary>
    /// The first window stays open while a second one updates: what it finds changed is no damage, and it goes on with the newer files.
    /// </summary>
    [Fact]
    public void A_window_that_was_open_before_an_update_does_not_spoil_it()
    {
        Assert.Equal(New, Start());
        // Copies the rows as they were before the update; they stand for what the first window
        // keeps in memory.
        var rows = AssetLoader2.dbVer!.ToArray();
        MakeRelease(3).Serve(server);
        // bundles that the first window holds open get new names; the former files go with a later update
        using (File.OpenRead(Stored(MainPanel)))
        using (File.OpenRead(Stored(Atlas)))
            Assert.Equal("script 3, panel 3, words 2", Start());
        File.Delete(Stored(MainPanel));
        File.Delete(Stored(Atlas));
        string updated = Installation();

        BeFirstWindow();
        // The rows speak of release 2 while the file on disk is from release 3. The loader must
        // take the newer script and not treat it as damaged.
        Assert.Contains("version = 3", Encoding.UTF8.GetString(new LuaLoader().ReadFile("service/Net")!));
        BeFirstWindow();
        GameObject? panel = null;
        AssetLoader2.Instance!.LoadUIAsync("prefab/main/mainui.vaskel", "MainUI", typeof(GameObject), (o, _) => panel = (GameObject)o!);
        StepUntil(() => panel != null);
        // The width of the panel equals the version of its release, so 3 shows that the new bundle
        // was loaded. The texture shows that its atlas was found too.
        Assert.Equal((3, "0.png"), (panel!.Rect!.Size.X, panel.GetComponent<Image>()!.Sprite?.Texture.Name));
        BeFirstWindow();
        // Whatever was noted as damaged is thrown away here. The comparison after it proves that
        // no file of the update was among it.
        StoredFiles.DiscardDamaged();
        Assert.Equal(updated, Installation());

        void BeFirstWindow()
        {
            // The map is reachable from three places, and all of them must get the old rows. Each
            // call builds a new map, so changes made during one check do not reach the next.
            var assets = AssetLoader2.Instance!;
            AssetLoader2.dbVer = assets.uiLoader!.dbVer = assets.resLoader!.dbVer = new(rows);
        }
    }

    /// <summary>
    /// Builds the whole set of files for one version. The number is written into scripts, manifest
    /// and panels, so these differ between releases, while a given service or loginCtrl replaces
    /// that script completely.
    /// </summary>
    Release MakeRelease(int version, string? service = null, string? loginCtrl = null)
    {
        // Names the atlas as a dependency of the main panel. If the panel's name is misspelt here,
        // the atlas is not loaded with it and Play reports "no picture".
        const string Bundles = """{"bundles":{"prefab/main/mainui.vaskel":{"hash":"","deps":["atlasnew/main.vaskel"]}}}""";
        service ??= $$"""
            CmdHandler = { Version = function() return {{version}} end }
            require "service/Net"
            function CmdHandler.PanelAfterRole() return "main/MainUI" end
            """;
        var release = new Release(version.ToString())
            .Add("ver_res", ResManifest, ResType.MODEL, """{"bundles":{}}""")
            .Add("ver_data", Manifest, ResType.UI, Bundles + new string(' ', version))
            .Add("ver_data", Screen, ResType.UI, Template(Screen, "versioncheck", Release.UpdateScreen))
            .Add("ver_data", Box, ResType.UI, Template(Box, "ConfirmDialogBox02", Release.ConfirmBox))
            .Add("ver_data", Service, ResType.LUA, service)
            .Add("ver_data", Controller, ResType.LUA, loginCtrl ?? DialogScript("Login") + " -- " + version)
            .Add("ver_db", Tables, ResType.DATA, Words(1));
        // The child's name carries the version, and LoginSheet looks for the beginning "panel ".
        string panel = $"""
            <template><object name="Login" rect="fill 0,0,0,0"><object name="panel {version}" rect="c 0,0 9x9"/></object></template>
            """;
        release.Add("ver_data", Login, ResType.UI, Template(Login, "Login", panel));
        AddWayToMainPanel(release, version);
        release.Add("ver_res", TapEffect, ResType.MODEL, Template(TapEffect, "E_UI_dianji", Empty));
        // No test looks inside these panels or the modules below. They carry no version and are
        // there so that a request for them finds something.
        foreach (string other in new[] { "debugpanel/DebugRoot", "duihua/GuideListener", "newplayerguide/NewPlayerGuide" })
        {
            string file = "ui/" + TemplatePath.Bundle(other);
            release.Add("ver_data", file, ResType.UI, Template(file, TemplatePath.Last(other), Empty));
        }
        foreach (string module in new[] { "ConfigAsset", "UIController", "LuaCustomConfig", "PlayerBIControler" })
            release.Add("ver_data", $"lua/service/{module}.lua", ResType.LUA, module + " = {}");
        return release.Add("ver_data", "lua/UpdateQueue.lua", ResType.LUA, "return true");
    }

    /// <summary>Adds the panels that follow the login. The role panel loads in the background, the main panel at once.</summary>
    static void AddWayToMainPanel(Release release, int version)
    {
        // The first line compiles by itself but lacks PanelAfterLogin. That is why cutting a
        // script after its first line does harm that a syntax check cannot find.
        string net = $$"""
            Net = { version = {{version}} }
            function Net.PanelAfterLogin() return "denglujiemian/SelectRole" end
            """;
        string role = $"""<template><object name="SelectRole" rect="c 0,0 9x9"><object name="role {version}"/></object></template>""";
        string main = $"""
            <template><object name="MainUI" rect="c 0,0 {version}x9">
              <LuaBehaviour luaFile="view/MainPanel"/><Image sprite="@atlasnew/main:seal"/>
            </object></template>
            """;
        // The second sprite's name contains the version, so the atlas differs from release to
        // release although the panel uses just "seal".
        var atlas = new BundleMaker("atlasnew/main.vaskel").AddSprites("seal", "version" + version);
        release
            .Add("ver_data", Net, ResType.LUA, net)
            .Add("ver_data", "lua/ctrl/denglujiemian/SelectRoleCtrl.lua", ResType.LUA, DialogScript("SelectRole"))
            .Add("ver_data", MainController, ResType.LUA, DialogScript("MainUI", "isSyncLoad = true"))
            .Add("ver_data", MainScript, ResType.LUA, "MainPanel = {}")
            .Add("ver_data", SelectRole, ResType.UI, Template(SelectRole, "SelectRole", role))
            .Add("ver_data", MainPanel, ResType.UI, Template(MainPanel, "MainUI", main))
            .Add("ver_data", Atlas, ResType.UI, File.ReadAllBytes(atlas.Write(TestRun.NewFolder())));
    }

    /// <summary>
    /// Defines the global table that a dialog needs. For ("MainUI", "isSyncLoad = true") the result
    /// is MainUICtrl, whose GetConfig returns { isSyncLoad = true }.
    /// </summary>
    static string DialogScript(string name, string settings = "") =>
        $$"""
            {{name}}Ctrl = { GetConfig = function() return { {{settings}} } end, CanOpen = function() return true end, OnCreate = function() end }
            """;

    static string Stored(string file) => Writable + "/" + Release.NameOf(file);

    /// <summary>Returns the files that the server was asked for, without the version lists.</summary>
    string[] FetchedFiles() => [.. server.Asked.Where(name => name.Contains('/'))];

    byte[] Words(int version) =>
        MakeDatabase($"create table WordIdConfig(id integer primary key, msg text); insert into WordIdConfig values(1, 'words {version}')");

    static byte[] Template(string file, string name, string xml)
    {
        // A bundle's own path lacks the first folder: "ui/prefab/main/mainui.vaskel" becomes
        // "prefab/main/mainui.vaskel".
        var maker = new BundleMaker(file[(file.IndexOf('/') + 1)..]);
        maker.Add(name, "template", xml);
        return File.ReadAllBytes(maker.Write(TestRun.NewFolder()));
    }

    static void Spoil(string file, Damage damage)
    {
        // The old file has to go before a link can take its name.
        if (damage is Damage.Missing or Damage.Unreadable)
            File.Delete(file);
        if (damage == Damage.Unreadable)
            File.CreateSymbolicLink(file, "/proc/self/mem"); // its first byte fails to be read, as a bad sector does
        else if (damage != Damage.Missing)
            File.WriteAllBytes(file, Spoilt(File.ReadAllBytes(file), damage));
    }

    /// <summary>
    /// Returns the changed bytes and leaves the given array as it is. Missing and Unreadable have
    /// no bytes of their own and would end in the last arm as garbage, so callers handle them
    /// first. FirstLine needs a line break in the file, as the index would otherwise be -1 and the
    /// range would throw.
    /// </summary>
    static byte[] Spoilt(byte[] bytes, Damage damage) =>
        damage switch
        {
            Damage.Empty => [],
            Damage.Cut => bytes[..(bytes.Length / 2)],
            Damage.Flipped => FlipInLastEntry(bytes),
            Damage.FirstLine => bytes[..Array.IndexOf(bytes, (byte)'\n')],
            Damage.Misspelt => Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(bytes).Replace("Login", "Logim").Replace("mainui", "maimui")),
            _ => Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat("<html>Please log in</html>", 40))),
        };

    static byte[] FlipInLastEntry(byte[] zip)
    {
        // Looks for the last local file header and the first record of the central directory,
        // which enclose the last entry of the zip.
        int entry = zip.AsSpan().LastIndexOf("PK\x03\x04"u8);
        int directory = zip.AsSpan().IndexOf("PK\x01\x02"u8);
        byte[] flipped = [.. zip];
        // The changed byte lies a quarter of the entry before its end: with entry = 1000 and
        // directory = 1400 it is 1300. The directory stays whole, so the bundle opens and the
        // fault appears when the entry is read.
        flipped[directory - (directory - entry) / 4] ^= 4;
        return flipped;
    }

    /// <summary>
    /// Drops the client's state and the scene but leaves the files on the device. Start calls it
    /// too, so it must bear being called twice in a row.
    /// </summary>
    static void EndProgram()
    {
        ClientState.Reset();
        World.Reset();
    }

    /// <summary>Starts the client anew and returns what the player sees in the end: the versions at the login, or a message.</summary>
    static string Start()
    {
        EndProgram();
        BuiltinFiles.Start();
        return WaitForTheEnd();
    }

    /// <summary>Starts, and opens the panels that the scripts name after the login. Returns what the player sees in the end.</summary>
    string Play()
    {
        string seen = Start();
        // Any other text is a message that ended the start, and without a login there are no
        // panels to open.
        if (!seen.StartsWith("script "))
            return seen;
        tips.Clear();
        PlayerNotices.ShowTip = tips.Add;
        GameObject? panel = null;
        foreach (string step in new[] { "Net.PanelAfterLogin", "CmdHandler.PanelAfterRole" })
        {
            // The panel names come from the scripts under test, so a script that lost the function
            // ends here with its own result and not with an exception.
            if (LuaManager.Instance!.CallFunR1<string>(step) is not { } name)
                return "nothing follows " + step;
            Messenger.Broadcast(UIEventType.SHOW_DIALOG, name, new ShowDialogData());
            // Waits for a tip or the panel, whichever comes first. If neither comes, the text
            // tells which panel was awaited.
            StepUntil(() => tips.Count > 0 || (panel = FindPanel(name)) != null, name + " ended in silence");
            // Single also fails the test when one fault produced more than one tip.
            if (tips.Count > 0)
                return tips.Single();
            if (panel!.Rect == null)
                return "an empty " + name;
        }
        return panel!.GetComponent<Image>()?.Sprite?.Texture.Name == "0.png" ? AtMainPanel : "no picture";

        static GameObject? FindPanel(string name) => GameObject.Find(TemplatePath.Last(name) + "(Clone)");
    }

    /// <summary>
    /// Declines the question of the open box and goes on waiting. A box must be open, so call it
    /// after a start that returned the box's text.
    /// </summary>
    static string EnterAnyway()
    {
        OpenBox!.OnCancelBtn();
        // One step lets the declined box disappear; otherwise its text could be taken for the next
        // result.
        World.Step(0.01f);
        return WaitForTheEnd();
    }

    static ConfirmDialogBox? OpenBox => GameObject.Find("Box(Clone)")?.GetComponent<ConfirmDialogBox>();

    static string WaitForTheEnd()
    {
        string? seen = null;
        // An error line counts before an open box, and a box before the login, so a login behind a
        // message is not reported as success.
        StepUntil(() => (seen = ErrorLine() ?? OpenBox?.contentText.text ?? LoginSheet()) != null, "the start ended in silence");
        return seen!;
    }

    /// <summary>
    /// An empty line is treated like a missing one, so the wait goes on until there is a text.
    /// </summary>
    static string? ErrorLine() => GameObject.Find("errorcode")?.GetComponent<Text>()!.text is { Length: > 0 } text ? text : null;

    static string? LoginSheet()
    {
        // Until the login panel stands in the scene the result is null, which keeps WaitForTheEnd
        // waiting. The script is asked only after that.
        if (
            GameObject.Find("/Root/UIRoot/commonRoot")?.GetComponentsInChildren<Transform>().LastOrDefault(t => t.Name.StartsWith("panel "))
            is not { } panel
        )
            return null;
        int script = LuaManager.Instance!.CallFunR1<int>("CmdHandler.Version");
        // Joins the answer of the running script, the name of the object on screen and a word from
        // the tables, for example "script 2, panel 2, words 2".
        return $"script {script}, {panel.Name}, {ConfigAsset.Instance.GetById<WordIdConfig>(1)?.msg}";
    }

    /// <summary>Returns every row of the version table with the contents of its file; the table database is judged by its words.</summary>
    static string Installation() =>
        string.Join(
            '\n',
            from row in VerTable.ReadMap()!.Values
            orderby row.name
            // a merged patch lives on in the tables, and its own file may be gone
            let contents = row.IsMergedPatch || row.id == VerTable.TableDatabaseId ? "" : CommonUtil.Md5File(row.FileOnDevice!)
            select $"{row.name} {row.pos} {row.ck} {contents}"
        );
}
