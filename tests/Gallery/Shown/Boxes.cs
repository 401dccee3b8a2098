/*
 * Plays message boxes and rising tips one after another and takes a picture of each state, then
 * shows the pictures in two columns. Play runs as a coroutine once ClientScene has prepared the
 * client. The steps depend on their order, because a picture holds whatever is on the screen at
 * that moment.
 */
using System.Collections;
using Engine;

namespace Gallery.Shown;

sealed class Boxes : ClientScene
{
    public override string Name => "boxes";
    public override string Shows => "confirm dialogs and floating tips";
    /// <summary>
    /// The fixed waits in Play alone add up to 3.5 seconds; opening the client and waiting for the
    /// dialogs come on top.
    /// </summary>
    public override float SettleTime => 8;

    protected override IEnumerator Play()
    {
        MessageBox.ShowOK("你的账号已在其他地方登录！", null, null, null);
        MessageBox.ShowLableTips("请输入账号");
        yield return Wait.Seconds(0.3f);
        MessageBox.ShowLableTips("正在排队，前面还有 12 人");
        yield return Wait.Seconds(0.2f);
        yield return Take("one button; tips rise");
        yield return Wait.Seconds(0.5f);
        yield return Take("the older one above");
        MessageBox.Close();
        MessageBox.ShowOKCancel("要离开雁回关吗？", null, null, null);
        // Waits for the object itself, not for a guessed time, so the picture cannot be taken
        // before the dialog exists.
        yield return Wait.Until(() => GameObject.Find("ConfirmDialogBox02(Clone)") != null);
        yield return Take("a question; tips fade");
        // Hidden by hand so that it does not stand in the next picture.
        GameObject.Find("ConfirmDialogBox02(Clone)")?.SetActive(false);
        MessageBox.ShowContext(
            "",
            "本周六凌晨二时至四时停机维护。\n维护期间无法登录，请各位主公提前下线。\n维护完成后将通过邮件发放补偿。"
        );
        yield return Wait.Until(() => GameObject.Find("ConfirmDialogBox03(Clone)") != null);
        yield return Take("information");
        GameObject.Find("ConfirmDialogBox03(Clone)")?.SetActive(false);
        string rule = "各位主公请于本周六凌晨二时前下线，未领取的奖励将在维护完成后通过邮件补发。";
        MessageBox.ShowOK(rule + rule + rule, null, null, null);
        MessageBox.ShowLableTips("背包已满：\n" + rule + rule);
        yield return Wait.Seconds(0.5f);
        yield return Take("longer texts");
        // Nine repeats, against three above, make the text long enough to scroll.
        MessageBox.ShowOK(string.Concat(Enumerable.Repeat(rule, 9)), null, null, null);
        yield return Wait.Seconds(2);
        yield return Take("a text that scrolls");
        ShowFilm(2);
    }
}
