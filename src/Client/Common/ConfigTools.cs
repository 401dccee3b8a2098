/// <summary>
/// The names of the frame sprites for item qualities and hero grades. Nothing here uses it; scripts choose the sprites of their panels
/// themselves.
/// </summary>
public partial class ConfigTools : Component
{
    public static string GetItemQualityImgName(int itemQuality) => itemQuality is >= 1 and <= 5 ? "zhuangbeikuang_0" + itemQuality : "null";

    public static string GetRoleHeadBorderName(int grade) =>
        grade switch
        {
            4 => "biankuangzi",
            5 => "biankuangcheng",
            6 => "biankuanghong",
            _ => "biankuanglan",
        };
}
