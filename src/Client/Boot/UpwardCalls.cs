/// <summary>
/// Connects the few places where a lower layer (ring) of the client needs a higher one: the lower layer declares a delegate or an
/// interface, which is filled in here.
/// </summary>
public static class UpwardCalls
{
    public static void Connect()
    {
        PlayerNotices.ShowTip = MessageBox.ShowLableTips;
        PlayerNotices.ShowOK = (text, confirmed) => MessageBox.ShowOK(text, confirmed, null, null);
        SuperSkillResManager.LoadModel = ModelManager.GetInst().LoadModel;
        BattleFightUserCmdProcessor.Statistics = Fight1Cmd.Fight1CmdHandler.Instance;
        BattleCopyCmdProcessor.CheckLog = Fight2Cmd.Fight2CmdHandler.Instance;
        BattleSceneController.AddDebugWindow = holder => holder.AddComponent<Fight1DebugMono>();
        kq.res.SubAssetLoader.BundleOpened = kq.res.AssetsProfiler.OnBundleOpened;
        LuaUtil.ShowDebugButton = show => DebugShow.instance?.btn.GameObject.SetActive(show);
    }
}
