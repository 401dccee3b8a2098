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
              OpenTipsBtn="#root" CloseBtn="#root" SureBtn="#root" pauseBtn="#root" StartBtn="#root" tipsRoot="#tips"
              Total="#bar" Total2="#bar" startBtnImg="#bar"/>
            <object name="Tips" id="tips" rect="c 0,0 1x1"/><object name="Bar" id="bar" rect="c 0,0 1x1"><Image/><Slider/></object>
            """
        ),
        ("commondialog/ConfirmDialogBox02", Release.ConfirmBox)
    )
{
    /// <summary>
    /// Field initialisers run before the base constructor, so this holds the value from before any
    /// set-up.
    /// </summary>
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
        // The second request comes before a single frame has been stepped.
        ResDownManager.Open();
        StepUntil(() => ResDownManager.instance != null);
        // A second panel would get three more frames to appear before the count is taken.
        Frames(3);
        var panel = Assert.Single(UGUIUtil.uiroot!.GameObject.GetComponentsInChildren<ResDownManager>());
        Assert.Equal((false, ""), (panel.tipsRoot.ActiveSelf, panel.desc.text));
        Do("kq.view.ResDownManager.instance:ExitLoadRes()");
        Frames(1);
        Assert.Null(ResDownManager.instance);
    }

    /// <summary>The list in force names only what has changed, so the pack is in none, though the server has it.</summary>
    [Fact]
    public void A_page_in_place_of_a_pack_is_no_pack_and_a_full_disk_is_named()
    {
        AllowMissingBundles();
        AllowError("failed to load sprite loadres"); // the picture of the pause button
        const string Pack = "res/later";
        using var server = new FileServer();
        GameConfig.resBaseUrl = server.Address;
        // The page's MD5 differs from `ck`, which is taken from the real pack's bytes below.
        server.Files[Release.NameOf(Pack)] = "<html>Please log in</html>"u8.ToArray();
        byte[] pack = [1, 2, 3];
        var table = new VerTable();
        table.prepareDb();
        table.updateVerDb(
            new VerData
            {
                id = Release.IdOf(Pack),
                ck = CommonUtil.Md5Sum(pack),
                tp = (int)VerData.ResType.MODEL_DOWN,
                pos = (int)VerData.ResPos.REMOTE_RES,
            }
        );
        table.Close();

        Device.Network = NetworkKind.Local;
        ResDownManager.Open();
        // The name is worked out before the first box: that run takes `LastRun + 1`, the retry
        // `LastRun + 2`. Writing through the link to /dev/full then fails as on a full disk.
        string unfinished = $"{Writable}/{Release.NameOf(Pack)}.{FetchedFiles.LastRun + 2}.{Environment.ProcessId}.tmp";
        Assert.Contains("是否重新下载", Answer(() => File.CreateSymbolicLink(unfinished, "/dev/full")));
        Assert.Contains("磁盘空间不足", Answer(() => server.Files[Release.NameOf(Pack)] = pack));
        Assert.Contains("已下载完成", Answer(() => { }));

        // reads what the box says, changes the world and presses the button that goes on
        string Answer(Action change)
        {
            StepUntil(() => UGUIUtil.uiroot!.GameObject.GetComponentInChildren<ConfirmDialogBox>() != null);
            var box = UGUIUtil.uiroot!.GameObject.GetComponentInChildren<ConfirmDialogBox>()!;
            string text = box.contentText.text;
            // The change comes before the press, so the run that the press starts already meets
            // it.
            change();
            box.OnContinueBtn();
            Frames(1);
            return text;
        }
    }
}
