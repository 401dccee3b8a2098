/// <summary>
/// Returns a constant affiliate text and calls NotBuilt.Log on each read.
/// </summary>
public static class ReportUtil
{
    public static string affiliate { get { NotBuilt.Log(); return "unknow"; } }
}
