using System.Text.Json.Nodes;

/// <summary>Reads the settings texts; what the player's own file says wins over what the update server says.</summary>
[LuaVisible("CustomConfig")]
public static class CustomConfig
{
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
    public static bool? showlog { get; set; }
    public static bool? debuglua { get; set; }
    public static bool? debugres { get; set; }

    public static bool LoadGameConfig(string text) { NotBuilt.Log(); return false; }
    public static bool LoadConfig(string text) { NotBuilt.Log(); return false; }
    public static void LoadResConfig(JsonObject table) => NotBuilt.Log();
    public static string? LoadChannelIdConfig(JsonObject table) { NotBuilt.Log(); return null; }
    public static void CopyValueToGameConfig() => NotBuilt.Log();
    public static void PrintLog() => NotBuilt.Log();

    public static string? GetValue_string(JsonObject table, string key, string? @default) =>
        TryGetValue_string(table, key, out string? value) ? value : @default;

    public static bool TryGetValue_string(JsonObject table, string key, out string? value)
    {
        value = table.TryGetPropertyValue(key, out var node) ? node?.ToString() : null;
        return value != null;
    }

    public static bool GetValue_bool(JsonObject table, string key, bool @default) =>
        TryGetValue_bool(table, key, out bool value) ? value : @default;

    public static bool TryGetValue_bool(JsonObject table, string key, out bool value) => TryGetFlag(table, key, "true", "false", out value);

    public static bool GetValue_bool_01(JsonObject table, string key, bool @default) =>
        TryGetValue_bool_01(table, key, out bool value) ? value : @default;

    public static bool TryGetValue_bool_01(JsonObject table, string key, out bool value) => TryGetFlag(table, key, "1", "0", out value);

    static bool TryGetFlag(JsonObject table, string key, string yes, string no, out bool value)
    {
        TryGetValue_string(table, key, out string? text);
        value = string.Equals(text, yes, StringComparison.OrdinalIgnoreCase);
        return value || string.Equals(text, no, StringComparison.OrdinalIgnoreCase);
    }
}
