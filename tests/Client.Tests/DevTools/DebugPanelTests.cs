/*
 * Checks four developer aids: the error log panel, the frame rate label, the recorded list of
 * asset loads and the photo display. GameTest gives each case a new world and folders, and the
 * constructor then turns the developer switch on. Two tests turn it off again to see what is left
 * out meanwhile. Messages, frames and files go in; the texts, lists and sizes that come out are
 * compared.
 */
using System.Text.RegularExpressions;
using Engine;
using kq.res;
using kq.view;
using Xunit;

namespace Client.Tests.DevTools;

public sealed class DebugPanelTests : GameTest
{
    public DebugPanelTests() => DeveloperSwitch.IsOn = true;

    [Fact]
    public void The_log_shows_the_newest_matches_numbered_from_the_length_of_its_list()
    {
        var panel = new GameObject("log").AddComponent<ShowErrorLog>();
        panel.logMsg = GameObject.NewElement("text").AddComponent<Text>();
        panel.filter = GameObject.NewElement("filter").AddComponent<InputField>();
        // The two texts told with the switch on get through, even the one from before the panel's
        // first frame; the one told in between gets no entry and uses up no number.
        Tell("before the start");
        World.Step(0);
        DeveloperSwitch.IsOn = false;
        Tell("for nobody");
        DeveloperSwitch.IsOn = true;
        Tell("b");
        Assert.Equal("\n<color=#00ff00>2</color>--b\n<color=#00ff00>1</color>--before the start", panel.logMsg.text);

        for (int i = 0; i < 1010; i++)
            Tell("line " + i);
        // 1012 texts were told with the switch on: the list keeps 1001 of them and the panel shows
        // 15.
        Assert.Equal((1001, 15), (panel.logs.Count, Shown().Length));
        panel.onClearBtnClick();
        Assert.Empty(Shown());
        panel.filter.Text = "line 100";
        panel.OnFilterChange();
        Assert.Equal(("15--line 1009", "5--line 100"), (Shown()[0], Shown()[^1]));

        static void Tell(string text) => Messenger.Broadcast("LOG_UPDATE", text);
        string[] Shown() => Regex.Replace(panel.logMsg.text, "<.*?>", "").Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    [Theory]
    [InlineData(0.02f, "50.00 FPS/0.000", 0, 1)]
    [InlineData(0.04f, "25.00 FPS/0.000", 1, 1)]
    [InlineData(0.2f, "5.00 FPS/0.200", 1, 0)]
    public void The_frame_rate_has_its_colour_and_leaves_out_a_pause(float frame, string firstLine, int red, int green)
    {
        var label = GameObject.NewElement("fps").AddComponent<Text>();
        label.GameObject.AddComponent<FPS>();
        Assert.False(label.GameObject.ActiveSelf); // before a frame could draw the empty label
        Messenger.Broadcast("open.fps.tips");
        // These frames pass at time scale 0; if they counted, they would spoil the average of the
        // frames that follow.
        Time.Scale = 0;
        Pass(0.3f);
        Time.Scale = 1;
        Pass(0.6f, frame);
        Assert.Equal(firstLine + "\n memory:\nqlv:0 light :4", label.text);
        Assert.Equal((red, green), ((int)Math.Round(label.Color.R), (int)Math.Round(label.Color.G)));
        // The memory line is still empty after the first 0.6 seconds and has its figures only
        // after this longer wait.
        Pass(1.2f, frame);
        Assert.Matches(@"\n memory:\d+\.\dM\n lua :0\.0M\n", label.text);
    }

    [Fact]
    public void The_saved_list_of_loads_can_be_preloaded()
    {
        const string Effect = "effect/e_ui_zhandou_xuecao.vaskel";
        Folders.Data = Folder + "/data";
        AssetLoader2.debugRes = true;
        AssetsProfiler.LoadList.Clear();
        var ui = new BundleFolder("ui", loose: true).Add("a.vaskel", []).Add("old.vaskel", []).Add("unseen.vaskel", []);
        ui.Finish();
        new BundleFolder("res", loose: true).Add("b.vaskel", []).Add("skillanims.vaskel", []).Add(Effect, []).Finish();
        var loader = StartAssets();

        loader.LoadUIAbSync("a.vaskel");
        AssetsProfiler.AddLoadItem(false, true, "a.vaskel", 1);
        AssetsProfiler.AddLoadItem(false, true, "b.vaskel", 1);
        // With the switch off the bundle still loads but is not recorded, so it is missing from
        // the saved list below.
        DeveloperSwitch.IsOn = false;
        loader.LoadUIAbSync("unseen.vaskel");
        Assert.Equal(new LoadResInfo(true, false, "a.vaskel", (int)new FileInfo(ui.FileOf("a.vaskel")).Length), AssetsProfiler.LoadList[0]);

        AssetsProfiler.DoSaveLog();
        string saved = File.ReadAllText(Folders.Data + "/Resources/proloader.txt");
        Assert.Equal(saved, Device.Clipboard);
        Assert.Equal(
            "res/b.vaskel\t1\nui/a.vaskel\t1\nui/ui\t1\nres/skillanims.vaskel\t1\nres/effect/E_UI_zhandou_xuecao.vaskel\t1\n",
            saved.ReplaceLineEndings("\n")
        );
        // Besides the saved form, a line may be a name, a colon and the root; a line that fits
        // neither is passed over. The effect is saved with capitals but has to be found under its
        // lower-case name.
        loader.PreloadList(saved + "old.vaskel:UI\r\nnonsense\r\n");
        Assert.Equal(["a.vaskel", "b.vaskel", Effect, "old.vaskel", "skillanims.vaskel"], AssetLoader2.preloadAssetBundles.Keys.Order());
    }

    [Theory]
    [InlineData("photoOk")]
    [InlineData("open_photo_callBack")]
    public void A_photo_is_shown_at_its_own_size_and_only_from_the_photo_folder(string message)
    {
        // The blank and the # would cut or break an address that is put together without escaping.
        // The second picture does exist, so its refusal cannot come from a missing file.
        FileUtilNew.WriteWhole(Folders.Persistent + "/headIcon/me #1.png", Engine.Tests.BundleMaker.Picture());
        FileUtilNew.WriteWhole(Folders.Persistent + "/other.png", Engine.Tests.BundleMaker.Picture());
        var panel = new GameObject("photo").AddComponent<TestPhoto>();
        var image = panel.img = GameObject.NewElement("img").AddComponent<RawImage>();
        image.GameObject.SetActive(false);

        ExpectError("other.png");
        panel.GameObject.SendMessage(message, "../other.png");
        StepUntil(() => Errors.Count > 0);
        Assert.False(image.GameObject.ActiveSelf);
        panel.GameObject.SendMessage(message, "me #1.png");
        StepUntil(() => image.GameObject.ActiveSelf);
        Assert.Equal(image.Texture!.Width, image.GameObject.Rect!.SizeDelta.X);
    }
}
