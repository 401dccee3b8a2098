/// <summary>
/// The host's side of click recording: tells the scripts of touches on the interface, writes the records that they have collected, and
/// posts their reports. The remote configuration switches it, not the developer switch.
/// </summary>
public class RecordPlayerAction : Component
{
    /// <summary>Only grows: each file repeats the records of the earlier ones.</summary>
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

    /// <summary>When a record is faulty or the file cannot be written, none of the new records is kept.</summary>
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

    /// <summary>Announces each dialog controller whose file's path contains the text.</summary>
    static void FindPanelScripts(string wanted)
    {
        string scripts = Folders.Data + "/lua/";
        foreach (string file in Directory.GetFiles(scripts + "ctrl/", "*.lua", SearchOption.AllDirectories).Order())
        {
            if (!file.Contains(wanted))
                continue;
            string module = file.Replace(scripts, "").Replace(".lua", "").Replace("\\", "//");
            Messenger.Broadcast(ClientEventType.PANEL_SCRIPT_FOUND, module, wanted);
        }
    }
}
