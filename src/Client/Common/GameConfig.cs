/// <summary>Addresses and flags that the whole client reads. Settings files, the update server and scripts fill them.</summary>
[LuaVisible("GameConfig")]
public static class GameConfig
{
    public const string assetBase = "";
    public const string modelBase = "/res/model";
    public const string mapBase = "/res/map";

    public static string? auditingversion;
    public static string? resBaseUrl;
    public static string? appBaseUrl;
    public static string? srvListUrl { get; set; }
    public static string? voiceAppId;
    public static string? ptid;
    public static string? dataBaseUrl;
    public static string? dbBaseUrl;
    public static string? baseUrl;
    public static string? errorReportUrl;
    public static string? biReportUrl;
    public static string? serverUrl;
    public static string? sensitiveWordUrl;
    public static string? baseConfigUrl;

    /// <summary>The address of the development report server. Without an address, development reports are dropped.</summary>
    public static string? devReportUrl;

    /// <summary>Where voice messages are posted.</summary>
    public static string? voiceUrl;

    /// <summary>The game platform's report service, the code of that platform, and the product's id there.</summary>
    public static string? platformReportUrl;
    public static string? platformCode;
    public static string? platformAppId;

    /// <summary>The public key for <c>RsaUtil.Encrypt</c>, as an RSAKeyValue element.</summary>
    public static string? rsaPublicKey;
    public static string serverinfos = "";

    /// <summary>The device has a notch.</summary>
    public static bool isLiuHai;
    public static ScreenOrientation screenOrientationKind = ScreenOrientation.LandscapeLeft;
    public static bool isGuideding;
    public static bool isGuideingSoft;
    public static float curFrameCountWhenGuidingSoftUI;
    public static string[]? testAgentBlockPanels;
    public static bool isOpenAllClickRecord = true;

    /// <summary>Whether closing the window is refused. Only scripts set it: the host's own work may end at any moment.</summary>
    public static bool invalidClose;
    public static bool isGSToolsOpen;

    /// <summary>The stream-cipher key; scripts set it.</summary>
    public static string? key;
    public static bool isTestin;
    public static string downMax { get; set; } = "0";

    static string? _handIconReportUrl = "";
    static string? robothandIconReportUrl = "";
    static string? _errorAndImage;

    public static string? handIconReportUrl
    {
        get => _handIconReportUrl;
        set => Offer(ref _handIconReportUrl, value);
    }
    public static string? RobothandIconReportUrl
    {
        get => robothandIconReportUrl;
        set => Offer(ref robothandIconReportUrl, value);
    }
    public static string? errorAndImage
    {
        get => _errorAndImage;
        set => LoggerHelper.errorAndImgUrl = _errorAndImage = value;
    }

    public static string ShopTitle(int type) => "zoda_04";

    public static string ShopClerk(int type) => "dadazivurovezuve_32";

    [LuaVisible]
    public enum EQuestStatus
    {
        eQuestStatus_CanAccept,
        eQuestStatus_Accepted,
        eQuestStatus_Finished,
        eQuestStatus_Rewarded,
        eQuestStatus_End,
    }

    [LuaVisible]
    public enum EQuestDataOperator
    {
        eQuestDataOperator_Add,
        eQuestDataOperator_Del,
        eQuestDataOperator_Update,
    }

    /// <summary>Stores an address; an empty address never replaces a stored one.</summary>
    static void Offer(ref string? stored, string? value)
    {
        if (stored == "" || !string.IsNullOrEmpty(value))
            stored = value;
    }
}
