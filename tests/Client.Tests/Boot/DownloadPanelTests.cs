using Engine;
using kq.view;
using Xunit;

/// <summary>The update screen's way to the download panel. The walk "1-packs" plays the panel itself, opened by a script.</summary>
public sealed class DownloadPanelTests()
    : WidgetTest(
        (
            "ResDown",
            """
            <Canvas/><Text/><Button/>
            <ResDownManager DragRoot="#root" desc="#root" TotalText="#root" TotalText2="#root" ItemText="#root" internetType="#root"
              OpenTipsBtn="#root" CloseBtn="#root" SureBtn="#root" pauseBtn="#root" StartBtn="#root" tipsRoot="#tips"/>
            <object name="Tips" id="tips" rect="c 0,0 1x1"/>
            """
        )
    )
{
    readonly NetworkKind networkBefore = Device.Network;

    public override void Dispose()
    {
        Device.Network = networkBefore;
        base.Dispose();
    }

    [Fact]
    public void Two_requests_open_one_panel_that_waits_for_a_network()
    {
        Device.Network = NetworkKind.None;
        ResDownManager.Open();
        ResDownManager.Open();
        StepUntil(() => ResDownManager.instance != null);
        Frames(3);
        var panel = Assert.Single(UGUIUtil.uiroot!.GameObject.GetComponentsInChildren<ResDownManager>());
        Assert.Equal((false, ""), (panel.tipsRoot.ActiveSelf, panel.desc.text));
        Do("kq.view.ResDownManager.instance:ExitLoadRes()");
        Frames(1);
        Assert.Null(ResDownManager.instance);
    }
}
