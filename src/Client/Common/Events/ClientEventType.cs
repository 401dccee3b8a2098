/// <summary>Events of the client as a whole that belong to no larger family.</summary>
public static class ClientEventType
{
    // start-up and life of the application
    public const string LOAD_CUSTOM_CONFIG = "loadcustomconfig";
    /// <summary>
    /// The text has a capital L in the middle, and string comparison heeds case: a script that
    /// writes it out must copy it exactly.
    /// </summary>
    public const string START_PRELOADER = "start.proLoader";
    /// <summary>
    /// GameCacheFile broadcasts this after its last item and just before the end callback, in a
    /// test run that deletes nothing as well.
    /// </summary>
    public const string CLEAN_DB = "cleanDB";
    public const string APP_PAUSE_OR_OPEN = "APP_PAUSE_OR_OPEN";

    // the publisher's services
    public const string DOWNLOAD_APP_PROGRESS = "OnDownloadAppProgressChanged";
    public const string DOWNLOAD_APP_STATE = "OnDownloadAppStateChanged";
    public const string PAY_LOG = "OnPayLog";
    public const string VIP_OPENED = "OpenZKVipSuccess";

    // windows and battles
    public const string MASK_SETUILAYER = "MASK_SETUILAYER";
    public const string GET_LAST_VIDEO_BATTLE = "GET_LAST_VIDEO_BATTLE";

    // developer tools
    public const string LOG_UPDATE = "LOG_UPDATE";
    public const string PARSE_CHAT = "parse_chat";
    public const string RECORD_PLAYER_CLICK = "OnRecordPlayerClick";
    public const string RECORD_GUIDE = "RecordGuide";
    public const string WRITE_CLICK_RECORDS = "RecordPlayerActionWriteData";
    public const string POST_CLICK_REPORT = "RecordPlayerActionSendPhp";
    /// <summary>
    /// The text does not resemble the constant's name, so search for both when looking for senders
    /// and listeners.
    /// </summary>
    public const string POST_DEVELOPMENT_REPORT = "RecordPlayerAction_UpdateChinese";
    public const string FIND_PANEL_SCRIPTS = "GetPanelCtrlPath";
    public const string PANEL_SCRIPT_FOUND = "GetPanelCtrlName";
    public const string GUIDE_POSITION_QUERY = "GetGirlPos";
    /// <summary>
    /// This is the query's text with "Back" added: a listener that matched by prefix would take the
    /// answer for the query.
    /// </summary>
    public const string GUIDE_POSITION_ANSWER = "GetGirlPosBack";
    public const string CAPTURE_FOR_REPORT = "F5sendError";
    public const string HIDE_MAIN_UI_GM = "HideMainUIGM";
}
