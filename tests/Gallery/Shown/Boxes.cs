using System.Collections;
using Engine;

namespace Gallery.Shown;

sealed class Boxes : ClientScene
{
    public override string Name => "boxes";
    public override string Shows => "confirm dialogs and floating tips";

    protected override IEnumerator Play()
    {
        MessageBox.ShowOK("你的账号已在其他地方登录！", null, null, null);
        MessageBox.ShowLableTips("请输入账号");
        yield return Wait.Seconds(0.2f);
        MessageBox.ShowLableTips("正在排队，前面还有 12 人");
    }
}
