/// <summary>Records for the analytics server.</summary>
public static class ReportBIToolsUtil
{
    public static bool isDebugShow;
}
