/// <summary>Resets the roots of the interface with all panels, and the static state that windows and widgets keep for a run.</summary>
static class UIState
{
    public static void Reset()
    {
        UGUIUtil.ClearCommonRoot();
        MessageBox2.Reset();
        MessageBox3.Reset();
        MessageBox4.Reset();
        uiext.VirtualLayoutGroup.VirtualChildPool.Reset();
        SceneCameras.Reset();
        FontUpdate.Reset();
        uiext.TextWithIcon.DefaultSpriteCat = null;
    }
}
