/// <summary>
/// The player's identity, channel and device, for the login server and analytics. Scripts and the login flow write the fields.
/// </summary>
[LuaVisible("ChannelConstant")]
public static class ChannelConstant
{
    // the ids under which the publisher knows this game
    public static string pf = "YH";
    public static string snid = "100";
    public static string gameId = "10";
    public static string subGameId = "101";

    /// <summary>The player's platform: "Android", "iOS" or "other".</summary>
    public static string? sourcePlatform;
    public static int appPtid;
    public static int subChannel;
    public static string extraChannel = "";
    public static string productName = "";
    public static string zone = "";
    public static string downloadfrom = "";
    public static string username = "";
    public static int userlevel;
    public static int viplevel;
    public static string userID = "";

    /// <summary>A device id for tests.</summary>
    public static string Test_UDID = "";

    static ISDKInterface Sdk => SDKFactory.getInterface;

    public static string biPf => pf + "-" + Sdk.biChannnel + (extraChannel == "" ? "" : "_" + extraChannel);
    public static string biUid => Sdk.biUid;

    /// <summary>The channel that the publisher's services name. Setting the property changes nothing.</summary>
    public static string pfChannel
    {
        get => Sdk.pfChannel;
        set { }
    }
    public static string compilePlatform => "Android";
    public static string? BiChannel => Sdk.BiChannel;
    public static string? ProductId => Sdk.ProductId;
    public static string? Channel => Sdk.Channel;
    public static string? ChannelId => Sdk.ChannelId;
    public static string? BiGameId => Sdk.BiGameId;
    public static string biImei => Sdk.biImei;
    public static string loginUin => Sdk.loginUin;
    public static int IsSupportRealName => Sdk.IsSupportRealName;
    public static int IsRealName => Sdk.IsRealName;
    public static int IsAdult => Sdk.IsAdult;
    public static int Age => Sdk.Age;
    public static string RealName => Sdk.RealName;
    public static bool IsLogined => Sdk.IsLogined();
}
