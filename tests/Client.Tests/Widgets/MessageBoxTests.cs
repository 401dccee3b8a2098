/*
 * Checks the message boxes, the short tips and the rising pop texts through their static entry
 * points, while the world is stepped by hand. Boxes appear some steps after the call, so a case
 * waits with StepUntil until the expected number is there before it looks at one. Tips and pop
 * texts run on time, and their cases add up small steps and look just before and just after a row
 * should end. A scene change in between must not lose a box or a tip.
 */
using Engine;
using Xunit;

public sealed class MessageBoxTests : InterfaceTest
{
    /// <summary>
    /// Searches anew at each use and includes inactive dialogs, so a count of 2 means that no
    /// hidden third one was left behind.
    /// </summary>
    ConfirmDialogBox[] Dialogs => Root.GameObject.GetComponentsInChildren<ConfirmDialogBox>(true);
    /// <summary>
    /// Inactive rows are left out, so a tip that has been switched off no longer counts.
    /// </summary>
    static TipsItem[] Rows => MessageBox.GetLableTips2.GameObject.GetComponentsInChildren<TipsItem>();

    static int OrderOf(ConfirmDialogBox dialog) => dialog.GetComponent<Canvas>()!.SortingOrder;

    /// <summary>
    /// The calls are made before anything has appeared. Of the two plain boxes just "two" arrives,
    /// next to the question, and Close later takes away the plain box alone.
    /// </summary>
    [Fact]
    public void The_latest_plain_box_replaces_the_one_before_and_questions_stay()
    {
        object? pressed = null;
        MessageBox.ShowOKCancel("really?", null, null, null);
        MessageBox.ShowOK("one", null, null, null);
        MessageBox.ShowOK("two", p => pressed = p, "param", null);
        StepUntil(() => Dialogs.Length == 2);
        World.Step(0.1f);
        var question = Dialogs.First(d => d.contentText.text == "really?");
        var box = Dialogs.First(d => d.contentText.text == "two");
        Assert.Equal((1001, 1001), (OrderOf(question), OrderOf(box))); // no window stack gives an order yet
        Assert.Equal(-2000, box.Transform.Position.Z, 1f);
        Assert.False(box.cancelBtn.GameObject.ActiveSelf);

        // The listener answers with the highest order in use, and the box goes one above it: 130
        // gives 131, and 1620 further down gives 1621.
        Messenger.AddReturnListener("GET_UI_TOPLAYER", () => 130);
        MessageBox.ShowOK("three", null, null, null);
        StepUntil(() => Dialogs.Any(d => d.contentText.text == "three"));
        World.Step(0.1f);
        Assert.Equal(131, OrderOf(MessageBox.GetConfirmDialogBox));
        MessageBox.Close();
        World.Step(0.1f);
        Assert.Same(question, Assert.Single(Dialogs));

        Messenger.AddReturnListener("GET_UI_TOPLAYER", () => 1620); // a dialog of a high layer is open
        MessageBox.ShowOKCancel("leave?", null, null, null);
        StepUntil(() => Dialogs.Length == 2);
        var leave = Dialogs.First(d => d != question);
        Assert.Equal(1621, OrderOf(leave));
        // Removed by hand so that the wait for two dialogs below can be met by the new plain box
        // alone.
        EngineObject.DestroyImmediate(leave.GameObject);

        MessageBox.ShowOK("four", p => pressed = p, "param", null);
        StepUntil(() => Dialogs.Length == 2);
        // Pressing the button hands the stored parameter to the callback and closes the box.
        MessageBox.GetConfirmDialogBox.continueBtn.OnClick.Raise();
        World.Step(0.1f);
        Assert.Equal("param", pressed);
        Assert.Same(question, Assert.Single(Dialogs));
        MessageBox.Close();
    }

    /// <summary>
    /// No step passes between the request and the scene load, so the box is still on its way when
    /// the scene changes.
    /// </summary>
    [Fact]
    public void A_box_asked_for_during_a_scene_change_still_comes()
    {
        MessageBox.ShowOK("kicked out", null, null, null);
        var change = Scenes.LoadAsync("maindummy");
        StepUntil(() => change.Done && Dialogs.Length == 1);
    }

    /// <summary>
    /// The third tip pushes out the first and the fourth the second. A tip shown directly on the
    /// row holder obeys the same limit.
    /// </summary>
    [Fact]
    public void Tips_keep_to_two_rows_and_outlive_scenes()
    {
        foreach (string text in (string[])["1", "2", "3", "4"])
        {
            MessageBox.ShowLableTips(text);
            World.Step(0.05f);
        }
        Assert.Equal(["3", "4"], Rows.Select(r => r.txt.text));
        MessageBox.GetLableTips2.Show("5", [], []);
        World.Step(0.05f);
        Assert.Equal(["4", "5"], Rows.Select(r => r.txt.text));
        var change = Scenes.LoadAsync("maindummy");
        StepUntil(() => change.Done);
        Assert.Equal(2, Rows.Length);
        World.Step(0.6f);
        // The older row stands 50 above the newer one.
        Assert.Equal([590f, 540f], Rows.Select(r => r.Transform.Position.Y));
        for (int i = 0; i < 20; i++)
            World.Step(0.1f);
        Assert.Empty(Rows);
    }

    /// <summary>
    /// The setting is read when a tip is shown: changing it after 0.6 seconds does not shorten the
    /// tip, which is still there at 2.6 seconds and gone at 3.6.
    /// </summary>
    [Fact]
    public void A_longer_stay_holds_for_one_tip_and_later_rows_end_by_themselves()
    {
        Prefs.SetString("ShowLableTipsTime", "3");
        MessageBox.ShowLableTips("long");
        Pass(0.6f);
        Prefs.SetString("ShowLableTipsTime", "soon"); // a text that is no number counts as 1
        Pass(2);
        Assert.Equal(["long"], Rows.Select(r => r.txt.text));
        Pass(1);
        Assert.Empty(Rows);

        MessageBox.ShowLableTips("short");
        Pass(1.2f);
        Assert.Single(Rows);
        Pass(0.5f);
        Assert.Empty(Rows);
        // The setting is back at "1" although it was never written here, so showing a tip has put
        // it back.
        Assert.Equal("1", Prefs.GetString("ShowLableTipsTime"));
    }

    /// <summary>
    /// Two calls without a panel yield a single error line and nothing to see later. The second
    /// round shows that nothing from the destroyed first panel is needed.
    /// </summary>
    [Fact]
    public void Pop_texts_queue_up_and_come_back_with_the_next_panel()
    {
        ExpectError("no open panel has the service that shows common/LableUIPop");
        MessageBox2.ShowUIPop2("early", true);
        MessageBox2.ShowUIPopNew("early", 21, 100, 170, 0);
        for (int panel = 0; panel < 2; panel++)
        {
            var target = GameObject.NewElement("panel", Root);
            target.AddComponent<MessageBox2>();
            World.Step(0.01f);
            MessageBox2.Init();
            for (int i = 0; i < 3; i++)
                MessageBox2.ShowUIPop(i.ToString(), target);
            var pops = target.GetComponentsInChildren<LableUIPop>();
            Assert.Equal([0f, -35, -70], pops.Select(p => p.Transform.LocalPosition.Y));
            Pass(0.3f);
            // The texts start 35 apart and leave in turn. After 0.3 seconds the first two have
            // risen from their starting places, and the third still waits at -70.
            Assert.Equal([true, true, false], pops.Select((p, i) => p.Transform.LocalPosition.Y > -35 * i));
            Pass(2.2f);
            Assert.All(pops, p => Assert.False(p.GameObject.ActiveSelf));
            EngineObject.Destroy(target);
            World.Step(0.01f);
        }
    }
}
