/*
 * Checks that a dialog driven by a host class instead of a Lua controller opens and closes through
 * the same events. HostDialogCtrl is never mentioned by the test, which reaches it only through
 * the name HostDialog.
 */
using Client.Tests.UI;
using Engine;
using Xunit;

namespace kq.ui.ctrl
{
    [Authored]
    public sealed class HostDialogCtrl : BaseUICtrl
    {
        public override UICtrlConfig config { get; } = new();
        public override UIBase? window { get; } = new LuaUIBase("HostDialog", "t/Panel");
    }
}

namespace Client.Tests.UI
{
    public sealed class HostDialogTests() : PanelTest(("t/Panel", ""))
    {
        static bool IsOnScreen => GameObject.Find("Panel(Clone)") != null;

        [Theory]
        [InlineData("'ui.hide.dialog', { 'HostDialog' }")]
        [InlineData("'ui.switch.scene', {}")]
        public void A_dialog_that_the_host_drives_opens_and_leaves_the_screen(string end)
        {
            // A static switch that other tests share, hence the finally block that restores it.
            InitConfig._useLuaUI = false;
            try
            {
                // The second round shows that the dialog can open again after leaving.
                for (int i = 0; i < 2; i++)
                {
                    Open("HostDialog");
                    StepUntil(() => IsOnScreen);
                    Do($"LuaMessenger.Broadcast({end})");
                    World.Step(0.01f);
                    Assert.False(IsOnScreen);
                }
            }
            finally
            {
                InitConfig._useLuaUI = true;
            }
        }
    }
}
