/// <summary>Hands the scripts' economy records and the milestones of a role to the publisher's services.</summary>
public class PlayerController
{
    /// <summary>The role's level at the last milestone.</summary>
    public string roleLevel = "";

    public PlayerController()
    {
        // The economy handler is static, as it keeps nothing; the other is bound to this instance
        // because it updates roleLevel.
        Messenger.AddListener<LuaTableRef>(BIEventType.BI_REPROT_ECONOMY_DATA, OnReportEconomyData);
        Messenger.AddListener<LuaTableRef>(BIEventType.BI_ACTION_EVENT_DATA, OnBIExternData);
    }

    /// <summary>Reports a new role to the platform. A worker posts the report; a failure is logged as an error.</summary>
    public Task PlatformGameCreateReprot(string zone, string zonename, string roleid, string name)
    {
        // The report is filled on the calling thread, so the settings and the account id are those
        // of the moment of the call; the worker does nothing but post.
        var report = new PostReport();
        // The limit holds for each try, so three tries that all time out take about 3 × 15 = 45
        // seconds before the error is logged.
        report.SetConnectTimeOut(15);
        report.SetRetryCount(3);
        report.SetUrl(GameConfig.platformReportUrl + "/rpt/regchar");
        report.SetParams("appid", GameConfig.platformAppId);
        report.SetParams("openid", SDKFactory.getInterface.loginUin);
        report.SetParams("pf", GameConfig.platformCode);
        report.SetParams("zoneid", zone);
        report.SetParams("zonename", zonename);
        report.SetParams("roleid", roleid);
        report.SetParams("rolename", name);
        return Task.Run(() =>
        {
            try
            {
                // The answer is ignored. SyncPost throws the IOException of the third try, which
                // is caught below; an exception of another type would instead fault the returned
                // task.
                report.SyncPost();
            }
            catch (IOException e)
            {
                LoggerHelper.Error("create role report error:" + e.Message);
            }
        });
    }

    static void OnReportEconomyData(LuaTableRef table)
    {
        LoggerHelper.Debug("#BI ECONOMYDATA...");
        var sdk = SDKFactory.getInterface;
        // Kept apart because a missing level leaves "extra" empty, while a level of "12" makes it
        // end in "user_level:12".
        string? level = table.OptionalText("roleLevel");
        (string, string?)[] record =
        [
            ("currency", "yb"),
            ("family", table.OptionalText("currency")),
            ("amount", table.OptionalText("amount")),
            ("value", table.OptionalText("value")),
            ("kingdom", table.OptionalText("kingdom")),
            ("phylum", table.OptionalText("phylum")),
            ("classfield", ""),
            ("genus", table.OptionalText("genus")),
            ("date", table.OptionalText("Data")),
            ("time", table.OptionalText("Time")),
            ("extra", level == null ? "" : $"download_from:{ChannelConstant.downloadfrom},user_level:{level}"),
            ("udid", sdk.biImei),
            ("roleid", table.OptionalText("roleid")),
        ];
        LoggerHelper.Debug($"#ECONOMYDATA:{FlatJson.Describe(record)}");
        // Fields that the table lacks are null here, and FlatJson writes them as "", so the record
        // has the same keys each time.
        sdk.sendBIData("economy", FlatJson.Write(record));
    }

    /// <summary>
    /// Copies the fields out of the script's table, then picks the SDK call by "action_type". The
    /// local function Text turns a missing field into "", so the SDK gets no null.
    /// </summary>
    void OnBIExternData(LuaTableRef table)
    {
        LoggerHelper.Debug("#BI EXTERNDATA...");
        var sdk = SDKFactory.getInterface;
        string type = Text("action_type");
        string serverId = Text("action_serverId");
        string serverName = Text("action_serverName");
        string roleName = Text("action_roleName");
        string roleId = Text("action_role_id");
        // Set before the type is looked at, so an event of an unknown type still changes the
        // level.
        roleLevel = Text("action_roleLevel");
        LoggerHelper.Debug($"#SDK BI：type:{type},serverId:{serverId}");
        // A type outside these three sends nothing to the SDK.
        switch (type)
        {
            case "ACTION_ENTER_SERVER":
                // The three empty texts stand in the places of balance, vipLevel and faction.
                sdk.SdkUpExternData(serverId, serverName, roleLevel, "", "", "", roleName, roleId);
                break;
            case "ACTION_CREATE_ROLE":
                sdk.SdkUpExternDataCreateRole(serverId, serverName, roleLevel, "", "", "", roleName, roleId, Text("action_nowtime"));
                break;
            case "ACTION_LEVEL_UP":
                sdk.SdkUpExternDataLevelup(serverId, serverName, roleLevel, "", "", "", roleName, roleId);
                break;
        }

        string Text(string key) => table.OptionalText(key) ?? "";
    }
}
