/*
 * Takes JSON settings from three sources and puts them where other code reads them, mainly in
 * GameConfig. LoadGameConfig and LoadResConfig write there at once, while LoadConfig parks the
 * player's values in the static properties here until CopyValueToGameConfig lays them over. That
 * copy has to run after LoadResConfig, which would otherwise overwrite the player's values, even
 * with null where its table lacks a key. All values pass through TryGetValue_string, so a flag may
 * be a JSON literal or a quoted text.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

/// <summary>Reads the settings texts; what the player's own file says wins over what the update server says.</summary>
[LuaVisible("CustomConfig")]
public static class CustomConfig
{
    /// <summary>The key of the voice service's application id.</summary>
    const string VoiceKey = "voiceAppId";
    static readonly JsonSerializerOptions plainText = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>
    /// The raw text is stored before it is parsed, so it stays even when it is rejected;
    /// customconfigtext works the same way. resconfigtext is instead written anew from a table that
    /// is already parsed.
    /// </summary>
    public static string? gameconfigtext { get; set; }
    public static string? customconfigtext { get; set; }
    public static string? resconfigtext { get; set; }
    public static string? resBaseUrl { get; set; }
    public static string? dataBaseUrl { get; set; }
    public static string? dbBaseUrl { get; set; }
    public static string? srvListUrl { get; set; }
    public static string? baseUrl { get; set; }
    public static string? serverUrl { get; set; }
    public static string? sensitiveWordUrl { get; set; }
    public static string? voiceAppId { get; set; }
    public static string? ptid { get; set; }
    public static string? snid { get; set; }
    public static string? handIconUrl { get; set; }
    public static string? testcalculate { get; set; }
    /// <summary>
    /// Null until LoadConfig finds true or false under the key, so "not set" can be told from
    /// "off"; the next two flags follow the same rule.
    /// </summary>
    public static bool? showlog { get; set; }
    public static bool? debuglua { get; set; }
    public static bool? debugres { get; set; }

    /// <summary>Reads the settings that ship with the client. Returns false, and takes no value, when the text is no JSON object.</summary>
    public static bool LoadGameConfig(string text)
    {
        gameconfigtext = text;
        if (Decode(text) is not { } table)
            return false;
        // Both start with the shipped address. CopyValueToGameConfig can later replace baseUrl,
        // but it leaves baseConfigUrl alone.
        GameConfig.baseConfigUrl = GameConfig.baseUrl = Text(table, "baseUrl");
        GameConfig.biReportUrl = Text(table, "biReportUrl");
        // Holds only until LoadResConfig runs, which sets this value again, to null if its table
        // lacks the key. The same goes for handIconReportUrl below.
        GameConfig.srvListUrl = Text(table, "srvListUrl");
        ChannelConstant.Test_UDID = Text(table, "Test_UDID") ?? "";
        GameConfig.handIconReportUrl = Text(table, "handIconUrl");
        GameConfig.devReportUrl = Text(table, "devReportUrl");
        GameConfig.voiceUrl = Text(table, "voiceUrl");
        GameConfig.platformReportUrl = Text(table, "platformReportUrl");
        GameConfig.platformCode = Text(table, "platformCode");
        GameConfig.platformAppId = Text(table, "platformAppId");
        GameConfig.rsaPublicKey = Text(table, "rsaPublicKey");
        return true;
    }

    /// <summary>Reads the player's own settings; they take effect with <see cref="CopyValueToGameConfig"/>.</summary>
    public static bool LoadConfig(string text)
    {
        customconfigtext = text;
        // A rejected text leaves the values of an earlier load in the properties, and
        // CopyValueToGameConfig would still apply those.
        if (Decode(text) is not { } table)
            return false;
        resBaseUrl = Text(table, "resUrl");
        // Key and property names differ: uiUrl feeds dataBaseUrl, while dataUrl feeds dbBaseUrl.
        // LoadResConfig uses the same pairs, and the two must stay alike for an override to reach
        // the right value.
        dataBaseUrl = Text(table, "uiUrl");
        dbBaseUrl = Text(table, "dataUrl");
        srvListUrl = Text(table, "srvListUrl");
        baseUrl = Text(table, "baseUrl");
        serverUrl = Text(table, "serverInfoUrl");
        sensitiveWordUrl = Text(table, "sensitiveWordUrl");
        voiceAppId = Text(table, VoiceKey);
        ptid = Text(table, "ptid");
        snid = Text(table, "snid");
        handIconUrl = Text(table, "handIconUrl");
        testcalculate = Text(table, "testcalculate");
        // A flag changes only when its key holds true or false. A missing key keeps the earlier
        // state, whereas the texts above fall back to null.
        if (TryGetValue_bool(table, "showlog", out bool flag))
            showlog = flag;
        if (TryGetValue_bool(table, "debuglua", out flag))
            debuglua = flag;
        if (TryGetValue_bool(table, "debugres", out flag))
            debugres = flag;
        return true;
    }

    /// <summary>Reads the settings of the update server. A missing key empties its value.</summary>
    public static void LoadResConfig(JsonObject table)
    {
        resconfigtext = table.ToJsonString(plainText);
        GameConfig.auditingversion = Text(table, "auditingversion");
        GameConfig.resBaseUrl = Text(table, "resUrl");
        GameConfig.dataBaseUrl = Text(table, "uiUrl");
        GameConfig.dbBaseUrl = Text(table, "dataUrl");
        GameConfig.srvListUrl = Text(table, "srvListUrl");
        GameConfig.errorReportUrl = LoggerHelper.reportUrl = Text(table, "errorReportUrl");
        GameConfig.appBaseUrl = Text(table, "appBaseUrl");
        GameConfig.ptid = Text(table, "ptid");
        ChannelConstant.snid = Text(table, "snid") ?? "";
        GameConfig.voiceAppId = Text(table, VoiceKey);
        GameConfig.errorAndImage = Text(table, "errorAndImage");
        // The default replaces only a missing key or a JSON null; an empty text stays empty.
        GameConfig.downMax = Text(table, "downMax") ?? "0";
        GameConfig.handIconReportUrl = Text(table, "handIconUrl");
        GameConfig.RobothandIconReportUrl = Text(table, "robothandIconUrl");
        GameConfig.serverUrl = Text(table, "serverInfoUrl");
        GameConfig.sensitiveWordUrl = Text(table, "sensitiveWordUrl");
        // This flag is spelled 1 or 0, unlike those in LoadConfig. The word "true" or "false"
        // matches neither and so yields the default, true.
        GameConfig.isOpenAllClickRecord = GetValue_bool_01(table, "isOpenAllClickRecord", true);
        LoggerHelper.Debug($"baseUrl resconfig:{resconfigtext}");
    }

    public static string? LoadChannelIdConfig(JsonObject table) => Text(table, "channelIdConfig");

    /// <summary>Replaces the server's values in <see cref="GameConfig"/> with the player's own, where those are not empty.</summary>
    public static void CopyValueToGameConfig()
    {
        Copy("resBaseUrl", resBaseUrl, value => GameConfig.resBaseUrl = value);
        Copy("dataBaseUrl", dataBaseUrl, value => GameConfig.dataBaseUrl = value);
        Copy("dbBaseUrl", dbBaseUrl, value => GameConfig.dbBaseUrl = value);
        Copy("srvListUrl", srvListUrl, value => GameConfig.srvListUrl = value);
        Copy("baseUrl", baseUrl, value => GameConfig.baseUrl = value);
        Copy("voiceAppId", voiceAppId, value => GameConfig.voiceAppId = value);
        Copy("ptid", ptid, value => GameConfig.ptid = value);
        Copy("snid", snid, value => ChannelConstant.snid = value);
        Copy("serverUrl", serverUrl, value => GameConfig.serverUrl = value);
        Copy("sensitiveWordUrl", sensitiveWordUrl, value => GameConfig.sensitiveWordUrl = value);
        // Comes after the copies so that the logger gets the address that won, whether it is the
        // server's or the player's.
        LoggerHelper.srvListUrl = GameConfig.srvListUrl;
    }

    /// <summary>
    /// Shows the player's own values as loaded, not the ones in force in GameConfig; a null prints
    /// as nothing.
    /// </summary>
    public static void PrintLog() =>
        LoggerHelper.Debug(
            $"resUrl:{resBaseUrl}uiUrl:{dataBaseUrl},dataUrl:{dbBaseUrl},srvListUrl:{srvListUrl},baseUrl:{baseUrl},serverUrl:{serverUrl},sensitiveWordUrl:{sensitiveWordUrl},voiceAppId:{voiceAppId},ptid:{ptid},snid:{snid},configtext:{customconfigtext}"
        );

    public static string? GetValue_string(JsonObject table, string key, string? @default) =>
        TryGetValue_string(table, key, out string? value) ? value : @default;

    public static bool TryGetValue_string(JsonObject table, string key, out string? value)
    {
        // ToString gives a JSON string without its quotes and other nodes as JSON text, so 1 and
        // "1" read alike. A missing key and a JSON null both count as not found.
        value = table.TryGetPropertyValue(key, out var node) ? node?.ToString() : null;
        return value != null;
    }

    public static bool GetValue_bool(JsonObject table, string key, bool @default) =>
        TryGetValue_bool(table, key, out bool value) ? value : @default;

    public static bool TryGetValue_bool(JsonObject table, string key, out bool value) => TryGetFlag(table, key, "true", "false", out value);

    public static bool GetValue_bool_01(JsonObject table, string key, bool @default) =>
        TryGetValue_bool_01(table, key, out bool value) ? value : @default;

    public static bool TryGetValue_bool_01(JsonObject table, string key, out bool value) => TryGetFlag(table, key, "1", "0", out value);

    static string? Text(JsonObject table, string key) => GetValue_string(table, key, null);

    /// <inheritdoc cref="JsonText.ReadObject"/>
    [LuaHidden]
    public static JsonObject? Decode(string text) => JsonText.ReadObject(text);

    /// <summary>
    /// The log line appears only for a value that takes effect, and it names the property, not the
    /// JSON key: resBaseUrl, for example, where the file says resUrl.
    /// </summary>
    static void Copy(string name, string? value, Action<string> set)
    {
        if (string.IsNullOrEmpty(value))
            return;
        set(value);
        LoggerHelper.Debug($"custom cfg {name}:{value}");
    }

    /// <summary>
    /// The result tells whether the text is one of the two words, and value tells which. With "1"
    /// and "0" as the words, "1" gives value true and result true, "0" gives false and true, and
    /// "2" gives false and false, upon which the GetValue methods return their default.
    /// </summary>
    static bool TryGetFlag(JsonObject table, string key, string yes, string no, out bool value)
    {
        // The result can be ignored, because a null text equals neither word and so ends as not
        // found.
        TryGetValue_string(table, key, out string? text);
        value = string.Equals(text, yes, StringComparison.OrdinalIgnoreCase);
        return value || string.Equals(text, no, StringComparison.OrdinalIgnoreCase);
    }
}
