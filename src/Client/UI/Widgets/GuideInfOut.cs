/// <summary>Two texts by which the newcomers' guide knows a panel.</summary>
[LuaVisible("GuideInfOut")]
[Authored]
public partial class GuideInfOut : Component
{
    public string IsOn = "1";
    public string CurTp = "0";

    [Callable]
    public void SetOn(string text) => IsOn = text;

    [Callable]
    public void SetTp(string text) => CurTp = text;

    [Callable]
    public void SetNone() => IsOn = CurTp = "0";

    [Callable]
    public string GetGuideInfo() => IsOn + "_" + CurTp;
}
