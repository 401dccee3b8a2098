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
    const string Manifest = "ui/ui";
    const string ResManifest = "res/res";
    const string Screen = "ui/prefab/denglujiemian/versioncheck.vaskel";
    const string Box = "ui/prefab/commondialog/confirmdialogbox02.vaskel";
    const string Login = "ui/prefab/denglujiemian/login.vaskel";
    const string TapEffect = "res/effect/e_ui_dianji.vaskel";
    const string Empty = """<template><object name="x"/></template>""";
    const string Service = "lua/service/CmdHandler.lua";
    const string Controller = "lua/ctrl/denglujiemian/LoginCtrl.lua";
    const string Tables = "data/data.db";
    const string Patch = "data/patch1";

    /// <summary>Which version of script, login panel and tables the player sees.</summary>
    const string Old = "script 1, panel 1, words 1";
    const string New = "script 2, panel 2, words 2";
    const string FailureBox = "更新资源失败，是否重新更新？";

    readonly FileServer server = new();
    readonly Release update;

    public DamagedStartTests()
    {
        // these tests look at what the player gets; on the way, each layer that meets the damage says so
        AllowMissingBundles();
        AllowError("start failed:", "is damaged", "load manifest error", "load wConfig file error:");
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
    }

    public static TheoryData<string, Damage> StoredDamages()
    {
        var cases = new TheoryData<string, Damage>();
        foreach (string file in new[] { Manifest, Login, Service, Controller, Tables, "ver.ini" })
        foreach (var damage in Enum.GetValues<Damage>())
            cases.Add(file, damage);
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
        string undisturbed = Installation();
        EndProgram();
        Spoil(Writable + "/" + (file == "ver.ini" ? file : Release.NameOf(file)), damage);

        Assert.StartsWith("script ", Start()); // at the login, perhaps with the packaged copy
        Assert.Equal(New, Start());
        Assert.Equal(undisturbed, Installation());
    }

    [Theory]
    [InlineData(Manifest, Damage.Missing, "资源清单 ui")]
    [InlineData(Manifest, Damage.Garbage, "资源清单 ui")]
    [InlineData(ResManifest, Damage.Cut, "资源清单 res")]
    [InlineData(Screen, Damage.Cut, "versioncheck")]
    [InlineData(Login, Damage.Garbage, "denglujiemian/Login")]
    [InlineData(Service, Damage.Missing, "service/CmdHandler")]
    [InlineData(Service, Damage.Garbage, "service/CmdHandler")]
    [InlineData(Controller, Damage.Garbage, "LoginCtrl")]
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
        Spoil(Folders.Streaming + "/" + Release.NameOf(Box), Damage.Cut);
        server.Away = true;
        Assert.Contains("ConfirmDialogBox02", Start());
    }

    [Theory]
    [InlineData("showlog=true")]
    [InlineData("""{"resUrl":"\ud800"}""")]
    public void Settings_that_are_no_JSON_are_named_and_loose_tables_are_only_reported(string settings)
    {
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
        if (damage == Damage.Missing)
            server.Files.TryRemove(name, out _);
        else
            server.Files[name] = Spoilt(server.Files[name], damage);
        for (int start = 0; start < 2; start++)
        {
            Assert.Equal(FailureBox, Start());
            Assert.Equal(seen, EnterAnyway());
        }

        update.Serve(server);
        Assert.Equal(New, Start());
        Assert.DoesNotContain(VerTable.ReadMap()!.Values, row => row.IsWaiting);
    }

    [Fact]
    public void Files_that_wait_for_a_server_that_has_gone_hide_nothing()
    {
        Assert.Equal(New, Start());
        MakeRelease(3).Serve(server);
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
    public void A_file_that_is_found_at_the_second_try_stays()
    {
        server.MissOnce = Release.NameOf(Service);
        Assert.Equal(New, Start());
        Assert.Equal(New, Start());
    }

    [Theory]
    [InlineData("begin exclusive")] // the table cannot be read
    [InlineData("begin; select count(*) from ver")] // it can be written, but no commit succeeds
    public void A_version_table_that_cannot_be_written_leaves_the_lists_unapplied(string locking)
    {
        server.Away = true;
        Start();
        Assert.Equal(Old, EnterAnyway());
        server.Away = false;
        EndProgram();
        var other = new SQLiteWrapper.SQLiteBase(Writable + "/ver.ini", false);
        other.ExecuteNonQuery(locking);
        Assert.Equal(FailureBox, Start());
        other.CloseDatabase();
        Assert.EndsWith(",1", File.ReadAllText(Writable + "/ver_data.info"));
        Assert.Equal(New, Start());
    }

    Release MakeRelease(int version)
    {
        const string LoginCtrl = """
            LoginCtrl = { GetConfig = function() return {} end, CanOpen = function() return true end, OnCreate = function() end }
            """;
        var release = new Release(version.ToString())
            .Add("ver_res", ResManifest, ResType.MODEL, """{"bundles":{}}""")
            .Add("ver_data", Manifest, ResType.UI, """{"bundles":{}}""" + new string(' ', version))
            .Add("ver_data", Screen, ResType.UI, Template(Screen, "versioncheck", Release.UpdateScreen))
            .Add("ver_data", Box, ResType.UI, Template(Box, "ConfirmDialogBox02", Release.ConfirmBox))
            .Add("ver_data", Service, ResType.LUA, $"CmdHandler = {{ Version = function() return {version} end }}")
            .Add("ver_data", Controller, ResType.LUA, LoginCtrl + " -- " + version)
            .Add("ver_db", Tables, ResType.DATA, Words(1));
        string panel = $"""
            <template><object name="Login" rect="fill 0,0,0,0"><object name="panel {version}" rect="c 0,0 9x9"/></object></template>
            """;
        release.Add("ver_data", Login, ResType.UI, Template(Login, "Login", panel));
        release.Add("ver_res", TapEffect, ResType.MODEL, Template(TapEffect, "E_UI_dianji", Empty));
        foreach (string other in new[] { "debugpanel/DebugRoot", "duihua/GuideListener", "newplayerguide/NewPlayerGuide" })
        {
            string file = "ui/" + TemplatePath.Bundle(other);
            release.Add("ver_data", file, ResType.UI, Template(file, TemplatePath.Last(other), Empty));
        }
        foreach (string module in new[] { "ConfigAsset", "UIController", "LuaCustomConfig", "PlayerBIControler" })
            release.Add("ver_data", $"lua/service/{module}.lua", ResType.LUA, module + " = {}");
        return release.Add("ver_data", "lua/UpdateQueue.lua", ResType.LUA, "return true");
    }

    byte[] Words(int version) =>
        MakeDatabase($"create table WordIdConfig(id integer primary key, msg text); insert into WordIdConfig values(1, 'words {version}')");

    static byte[] Template(string file, string name, string xml)
    {
        var maker = new BundleMaker(file[(file.IndexOf('/') + 1)..]);
        maker.Add(name, "template", xml);
        return File.ReadAllBytes(maker.Write(TestRun.NewFolder()));
    }

    static void Spoil(string file, Damage damage)
    {
        if (damage == Damage.Missing)
            File.Delete(file);
        else
            File.WriteAllBytes(file, Spoilt(File.ReadAllBytes(file), damage));
    }

    static byte[] Spoilt(byte[] bytes, Damage damage) =>
        damage switch
        {
            Damage.Empty => [],
            Damage.Cut => bytes[..(bytes.Length / 2)],
            _ => Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat("<html>Please log in</html>", 40))),
        };

    static void EndProgram()
    {
        ClientState.Reset();
        World.Reset();
    }

    /// <summary>Returns what the player is left with.</summary>
    static string Start()
    {
        EndProgram();
        BuiltinFiles.Start();
        return WaitForTheEnd();
    }

    static string EnterAnyway()
    {
        OpenBox!.OnCancelBtn();
        World.Step(0.01f);
        return WaitForTheEnd();
    }

    static ConfirmDialogBox? OpenBox => GameObject.Find("Box(Clone)")?.GetComponent<ConfirmDialogBox>();

    static string WaitForTheEnd()
    {
        string? seen = null;
        StepUntil(() => (seen = ErrorLine() ?? OpenBox?.contentText.text ?? LoginSheet()) != null, "the start ended in silence");
        return seen!;
    }

    static string? ErrorLine() => GameObject.Find("errorcode")?.GetComponent<Text>()!.text is { Length: > 0 } text ? text : null;

    static string? LoginSheet()
    {
        if (
            GameObject.Find("/Root/UIRoot/commonRoot")?.GetComponentsInChildren<Transform>().LastOrDefault(t => t.Name.StartsWith("panel "))
            is not { } panel
        )
            return null;
        int script = LuaManager.Instance!.CallFunR1<int>("CmdHandler.Version");
        return $"script {script}, {panel.Name}, {ConfigAsset.Instance.GetById<WordIdConfig>(1)?.msg}";
    }

    /// <summary>Every row of the version table with the contents of its file; the table database is judged by its words.</summary>
    static string Installation() =>
        string.Join(
            '\n',
            from row in VerTable.ReadMap()!.Values
            orderby row.name
            let contents = row.id == VerTable.TableDatabaseId ? "" : CommonUtil.Md5File(row.FileOnDevice!)
            select $"{row.name} {row.pos} {row.ck} {contents}"
        );
}
