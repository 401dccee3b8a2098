/// <summary>Passes requests to share or to copy a text on to the host, and logs the result of the sharing.</summary>
public class PlayerShareController
{
    public PlayerShareController()
    {
        // The type arguments choose the overload of OnPlayerShare: three texts from C#, or one
        // table from the scripts.
        Messenger.AddListener<string, string, string>(PlayerCommonEvent.PLAYER_TOLVAK_SHARE, OnPlayerShare);
        Messenger.AddListener<LuaTableRef>(PlayerCommonEvent.PLAYER_TOLVAK_SHARE_TO_LUA, OnPlayerShare);
        Messenger.AddListener<string>(UIEventType.tolvak_SHARE_BACK, OnShareBack);
        Messenger.AddListener<LuaTableRef>(PlayerCommonEvent.PLAYER_COPY_LABLE_TEXT_LUA, OnPlayerCopyLableText);
    }

    static void OnPlayerShare(string title, string desc, string url) => AndroidUtil.Sharetolvak(title, desc, url);

    /// <summary>
    /// Missing fields become "", and the three-text overload does the rest, so both events take one
    /// path.
    /// </summary>
    static void OnPlayerShare(LuaTableRef table) =>
        OnPlayerShare(table.OptionalText("title") ?? "", table.OptionalText("desc") ?? "", table.OptionalText("url") ?? "");

    /// <summary>
    /// The code arrives through ReceiveOCMsg's broadcast. Only "0" and "-2" are logged; other codes
    /// pass silently.
    /// </summary>
    static void OnShareBack(string code)
    {
        if (code == "0")
            LoggerHelper.Debug("分享成功");
        else if (code == "-2")
            LoggerHelper.Debug("分享失败");
    }

    /// <summary>
    /// A table without "copyText" passes on an empty text, not null.
    /// </summary>
    static void OnPlayerCopyLableText(LuaTableRef table) => AndroidUtil.CopyLableText(table.OptionalText("copyText") ?? "");
}
