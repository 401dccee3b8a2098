/// <summary>Who and where the player is, for login and analytics.</summary>
public static class ChannelConstant
{
    public static string pf = "";
    public static string zone = "";

    public static string? ChannelId { get { NotBuilt.Log(); return ""; } }
    public static string biPf { get { NotBuilt.Log(); return ""; } }
    public static string biImei { get { NotBuilt.Log(); return ""; } }
    public static string? BiChannel { get { NotBuilt.Log(); return ""; } }
    public static string RealName { get { NotBuilt.Log(); return ""; } }
    public static int IsSupportRealName { get { NotBuilt.Log(); return 0; } }
    public static int IsRealName { get { NotBuilt.Log(); return 0; } }
    public static int IsAdult { get { NotBuilt.Log(); return 0; } }
    public static int Age { get { NotBuilt.Log(); return 0; } }
}
