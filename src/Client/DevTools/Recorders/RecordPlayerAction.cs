using kq.res;

/// <summary>
/// The host's side of click recording: tells the scripts of touches on the interface, writes the records that they have collected, and
/// posts their reports. The remote configuration switches recording on, not the developer switch.
/// </summary>
public class RecordPlayerAction : Component
{
    /// <summary>All records so far. The list only grows: each file repeats the records of the earlier files.</summary>
    readonly RecordActionConfig config = new();

    protected override void OnStart()
    {
        Messenger.AddListener<LuaTableRef, string>(ClientEventType.WRITE_CLICK_RECORDS, WriteData);
        Messenger.AddListener<string>(ClientEventType.POST_CLICK_REPORT, PostReport);
        Messenger.AddListener<string>(ClientEventType.POST_DEVELOPMENT_REPORT, PostDevelopmentReport);
        Messenger.AddListener<string>(ClientEventType.FIND_PANEL_SCRIPTS, FindPanelScripts);
    }

    protected override void OnUpdate()
    {
        if (Input.TouchCount == 0 || !GameConfig.isOpenAllClickRecord || Input.Touches[0] is not { Phase: TouchPhase.Began } touch)
            return;
        if (EventSystem.Current is { } events && events.IsPointerOver(touch.FingerId) && events.Selected != null)
            Messenger.Broadcast(ClientEventType.RECORD_PLAYER_CLICK, events.Selected, 1);
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener<LuaTableRef, string>(ClientEventType.WRITE_CLICK_RECORDS, WriteData);
        Messenger.RemoveListener<string>(ClientEventType.POST_CLICK_REPORT, PostReport);
        Messenger.RemoveListener<string>(ClientEventType.POST_DEVELOPMENT_REPORT, PostDevelopmentReport);
        Messenger.RemoveListener<string>(ClientEventType.FIND_PANEL_SCRIPTS, FindPanelScripts);
    }

    /// <summary>
    /// Adds the scripts' records and writes the click file. When a record is faulty or the file cannot be written, none of the new records
    /// is kept.
    /// </summary>
    void WriteData(LuaTableRef records, string index)
    {
        int earlier = config.RecordItemList.Count;
        try
        {
            config.RecordItemList.AddRange(records.OnlyTables().Select(ReadRecord));
            FileUtilNew.WriteWhole($"{FileUtilNew.GetPersisitPath()}/log/{Folders.CleanName("test_" + index)}.xml", config.ToXml());
        }
        catch
        {
            config.RecordItemList.RemoveRange(earlier, config.RecordItemList.Count - earlier);
            throw;
        }
    }

    static RecordItem ReadRecord(LuaTableRef record) =>
        new(record.ReadInt("index"), record.ReadText("clickPath"), record.ReadInt("playerLv"), record.ReadText("time"));

    static void PostReport(string text) => Post(GameConfig.biReportUrl, "/report_op.php", text);

    static void PostDevelopmentReport(string text) => Post(GameConfig.devReportUrl, "/report/setrecord.php", text);

    static void Post(string? server, string path, string text)
    {
        if (GameConfig.isOpenAllClickRecord && !string.IsNullOrEmpty(server))
            ReportBIToolsUtil.otherreportData(server + path, text);
    }

    /// <summary>Announces each dialog controller whose file's path contains the text, once however many copies of it there are.</summary>
    static void FindPanelScripts(string wanted)
    {
        var files = ControllersIn(Folders.Data + "/lua/").Concat(ListedControllers());
        if (LuaUtil.DEBUG_LUA)
            files = files.Concat(ControllersIn(LuaLoader.LooseFolder));
        var modules = files
            .Where(file => (file.Root + file.Name).Contains(wanted))
            .Select(file => file.Name.Replace(".lua", "").Replace("\\", "//"));
        foreach (string module in modules.Distinct().Order(StringComparer.Ordinal))
            Messenger.Broadcast(ClientEventType.PANEL_SCRIPT_FOUND, module, wanted);
    }

    static IEnumerable<ScriptFile> ControllersIn(string root) =>
        from file in Directory.Exists(root + "ctrl/") ? Directory.GetFiles(root + "ctrl/", "*.lua", SearchOption.AllDirectories) : []
        select new ScriptFile(root, file[root.Length..]);

    /// <summary>
    /// Returns the controllers among the packaged and downloaded scripts. Such scripts lie under the hash of their path; only the version
    /// table knows their names.
    /// </summary>
    static IEnumerable<ScriptFile> ListedControllers() =>
        from data in AssetLoader2.dbVer?.Values ?? []
        where data.name.StartsWith("lua/ctrl/") && data.name.EndsWith(".lua")
        select new ScriptFile("lua/", data.name["lua/".Length..]);

    /// <param name="Name">The path below the root of all scripts.</param>
    readonly record struct ScriptFile(string Root, string Name);
}
