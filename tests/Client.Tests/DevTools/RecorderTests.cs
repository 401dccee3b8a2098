/*
 * Checks the developer tools that record and report: shortcut keys, test scripts, click files,
 * reports, the search for panel scripts, movies and the link to a debug agent. Components sit on
 * one root object and are driven by keys, messages or Lua. What they broadcast reaches the Lua
 * callback, which the constructor points at a list of heard events, while other results are read
 * back from files, a local server or a socket.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Xml.Linq;
using Client.Tests.Script;
using Engine;
using Xunit;

namespace Client.Tests.DevTools;

public sealed class RecorderTests : ScriptTest
{
    readonly List<string> heard = [];
    readonly GameObject root;
    readonly string directoryBefore = Environment.CurrentDirectory;

    public RecorderTests()
    {
        root = new GameObject("Root");
        DeveloperSwitch.IsOn = true;
        GameConfig.isOpenAllClickRecord = true;
        // Set after the base constructor, which clears this callback. An event is kept as its name
        // and its string arguments, joined by blanks; arguments of other types are dropped, so
        // they never show up in the expected texts.
        Messenger.luaCallback = (name, args) =>
        {
            heard.Add(string.Join(' ', args.OfType<string>().Prepend(name)));
            return null;
        };
    }

    public override void Dispose()
    {
        // The movie test works in a directory inside the test's folder. The process has to leave
        // it before the base class deletes that folder, or later tests would start in a directory
        // that is gone.
        Environment.CurrentDirectory = directoryBefore;
        GameConfig.isOpenAllClickRecord = true;
        GameConfig.devReportUrl = null;
        GameConfig.screenOrientationKind = ScreenOrientation.LandscapeLeft;
        base.Dispose();
    }

    /// <summary>
    /// Keys in one case are held down together, and a combination can replace the event of a single
    /// key: F10 alone changes the orientation, but with F7 it opens the log view instead.
    /// </summary>
    [Theory]
    [InlineData("F4", "ui.show.dialog newplayerGuide/NewPlayerGirlTest")]
    [InlineData("F3 F4 F8", "ui.show.dialog newplayerGuide/NewPlayerGirlTest, ui.show.dialog functions/QianCengTa")]
    [InlineData(
        "F12",
        "ui.show.dialog UITest/SaveGuidePanel, lua.ui.hide.dialog newplayerGuide/NewplayerGirlTest, lua.ui.hide.dialog newplayerGuide/NewPlayerGirlTest"
    )]
    [InlineData("F3", "ui.show.dialog liaotianNew/ChatMain, lua.ui.hide.dialog newplayerGuide/IndicatorView")]
    [InlineData("F9 F7 F6", "HideMainUIGM")]
    [InlineData("F7 F10", "ui.show.dialog UITest/LogView")]
    [InlineData("F10", "CHANGE_LIUHAI_ORIENTATION")]
    [InlineData("Q", "ui.show.dialog UITest/UIDemo")]
    public void Keys_act_for_developers_only(string keys, string events)
    {
        var panel = Add<AutoTest>().runPanel = new GameObject("panel");
        Add<UITest>();
        DeveloperSwitch.IsOn = false;
        Press(keys);
        Assert.Empty(heard);

        DeveloperSwitch.IsOn = true;
        Press(keys);
        Assert.Equal(events, string.Join(", ", heard));
        Assert.Equal(!keys.Contains("F9"), panel.ActiveSelf);
        Assert.Equal(keys == "F10", GameConfig.screenOrientationKind == ScreenOrientation.LandscapeRight);
    }

    [Fact]
    public void A_test_script_has_paths_and_positions_and_overwrites_nothing_even_after_a_restart()
    {
        var recorder = Add<AutoTest>();
        // Imitates a restart: the listeners are dropped, and OnRestart has to register the
        // recorder again, or none of the messages below would reach it.
        Messenger.Cleanup();
        root.BroadcastMessage("OnRestart");
        var button = root;
        // Builds Root/UIRoot/commonRoot/Login/btnOk. The script later names the button
        // ui.Login/btnOk, so everything down to commonRoot shrinks to the prefix.
        foreach (string name in "UIRoot/commonRoot/Login/btnOk".Split('/'))
        {
            var child = new GameObject(name);
            child.Transform.SetParent(button.Transform, false);
            button = child;
        }
        var figure = new GameObject("fanzhanBtnTemp").Transform;
        figure.Position = new(1.5f, -2, 0);
        figure.LocalScale = new(-1, 1, 1);
        // The recorder asks for the figure's position by message and waits for the answer in
        // another one; this listener plays the part of the game that answers.
        Messenger.AddListener("GetGirlPos", () => Messenger.Broadcast("GetGirlPosBack", figure));

        Messenger.Broadcast("ClickBtn", button); // not recording yet
        Press("F4");
        Messenger.Broadcast("ClickBtn", button);
        Messenger.Broadcast("ClickBtn", figure.GameObject);
        Press("F12");
        Messenger.Broadcast("ClickBtn", button);
        Messenger.Broadcast("SaveScript", "../a");

        // The name ../a becomes the file .._a.txt, which the first save has already made. The
        // second save must fail and leave that text as it was, and the refused recording can still
        // be saved under the free name b.
        ExpectError("already exists");
        Messenger.Broadcast("guideSetting", "", "");
        Messenger.Broadcast("ClickBtn", button);
        Messenger.Broadcast("SaveScript", "../a");
        Assert.Equal("ui.Login/btnOk\r\n位置：\r\n1.5,-2,0,1\r\n", File.ReadAllText(AutoTest.ScriptFolder + "/.._a.txt"));
        Messenger.Broadcast("SaveScript", "b");
        Assert.Equal(5, File.ReadAllLines(AutoTest.ScriptFolder + "/b.txt").Length);

        byte[] picture = [];
        Messenger.AddListener<byte[]>("send.errordata", bytes => picture = bytes);
        Messenger.Broadcast("F5sendError");
        Pass(0.1f);
        // FF D8 are the first two bytes of a JPEG file.
        Assert.Equal([0xFF, 0xD8], picture[..2]);
        Assert.True(recorder.Enabled);
    }

    [Fact]
    public void Click_files_repeat_earlier_records_but_not_those_of_a_failed_write()
    {
        Add<RecordPlayerAction>();
        Do("function write(records, index) LuaMessenger.Broadcast('RecordPlayerActionWriteData', { records, index }) end");
        // Lua turns \1 into a control character, which XML cannot hold, so it is left out, while <
        // and & survive by escaping. The string among the records is skipped, and missing fields
        // become 0 or empty.
        Do(@"write({ { index = 1, clickPath = 'a<b>\1&', playerLv = 12, time = 5 }, 'junk', { index = 2 } }, '1')");
        ExpectError("soon");
        // The second record has no usable index, so the whole write fails: record 8, though valid
        // itself, must not turn up in the next file.
        Do("write({ { index = 8 }, { index = 'soon' } }, '2')");
        Do("write({ { index = 3 } }, '/../3')");

        // Slashes in the index become underscores, which keeps the file in the log folder. It
        // holds records 1 and 2 of the first write as well as its own.
        string file = Writable + "/log/test__.._3.xml";
        Assert.Equal(Encoding.UTF8.Preamble.ToArray(), File.ReadAllBytes(file)[..3]);
        var records = XDocument.Load(file).Element("RecordActionConfig")!.Element("RecordItemList")!.Elements("RecordItem");
        Assert.Equal(
            ["Index=1 ActionStr=a<b>& UserLevel=12 Time=5", "Index=2 ActionStr= UserLevel=0 Time=", "Index=3 ActionStr= UserLevel=0 Time="],
            records.Select(record => string.Join(' ', record.Elements().Select(field => $"{field.Name}={field.Value}")))
        );
    }

    [Fact]
    public void Reports_go_out_only_with_recording_on_and_an_address_and_controllers_are_found_by_name()
    {
        using var server = new FileServer();
        Add<RecordPlayerAction>();
        ReportBIToolsUtil.StartPostReportData();
        GameConfig.biReportUrl = server.Address;
        // Dropped because the developer address is still unset; the other report address does not
        // replace it.
        Messenger.Broadcast("RecordPlayerAction_UpdateChinese", "no address");
        GameConfig.devReportUrl = server.Address;
        GameConfig.isOpenAllClickRecord = false;
        Messenger.Broadcast("RecordPlayerActionSendPhp", "off");
        GameConfig.isOpenAllClickRecord = true;
        Messenger.Broadcast("RecordPlayerActionSendPhp", "click");
        Messenger.Broadcast("RecordPlayerAction_UpdateChinese", "words");
        // Both addresses lead to this server, so other reports may arrive too; only the two kinds
        // under test are picked out.
        string[] Posted() =>
            [
                .. server
                    .Posted.Select(post => $"{post.path} {Encoding.UTF8.GetString(post.body)}")
                    .Where(post => post.Contains("report_op") || post.Contains("setrecord")),
            ];
        StepUntil(() => Posted().Length >= 2);
        Assert.Equal(["report_op.php click", "report/setrecord.php words"], Posted());
    }

    [Fact]
    public void Panel_scripts_are_found_once_wherever_they_lie()
    {
        Add<RecordPlayerAction>();
        string Found()
        {
            heard.Clear();
            Do("LuaMessenger.Broadcast('GetPanelCtrlPath', { 'BagC' })");
            return string.Join(", ", heard.Where(line => line.StartsWith("GetPanelCtrlName ")).Select(line => line.Split(' ', 2)[1]));
        }
        Assert.Equal("", Found());

        LuaUtil.DEBUG_LUA = true;
        // The loose script is both listed here and on disk but may be found only once. BagCell
        // matches the name but lies outside the ctrl folder, and MainCtrl lies inside it but does
        // not match. Paths are expected in sorted order, without the lua folder and the extension.
        kq.res.AssetLoader2.dbVer = [];
        foreach (string name in new[] { "lua/ctrl/packed/BagCtrl.lua", "lua/ctrl/loose/BagCtrl.lua", "lua/view/BagCell.lua" })
            kq.res.AssetLoader2.dbVer[LuaUtil.md5(name)] = new VerData { name = name };
        FileUtilNew.WriteWhole(FileUtilNew.GetPersisitPath() + "/lua/ctrl/loose/BagCtrl.lua", []);
        FileUtilNew.WriteWhole(FileUtilNew.GetPersisitPath() + "/lua/ctrl/new/BagCtrl.lua", []);
        FileUtilNew.WriteWhole(Folders.Data + "/lua/ctrl/bag/BagCtrl.lua", []);
        FileUtilNew.WriteWhole(Folders.Data + "/lua/ctrl/main/MainCtrl.lua", []);
        Assert.Equal("ctrl/bag/BagCtrl BagC, ctrl/loose/BagCtrl BagC, ctrl/new/BagCtrl BagC, ctrl/packed/BagCtrl BagC", Found());
    }

    [Fact]
    public void The_movie_is_made_beside_the_game_by_an_encoder_that_cannot_wait_for_an_answer()
    {
        if (OperatingSystem.IsWindows())
        {
            Assert.Skip("the stand-in for the encoder is a shell script");
            return;
        }
        // The blank in the path shows whether the encoder gets the path as one argument.
        string home = Environment.CurrentDirectory = Directory.CreateDirectory(Folder + "/with blank").FullName;
        var recorder = Add<movieRecord>();
        var movies = new List<string>();
        movieRecord.OnMovieCreateOver = movies.Add;

        // There is no encoder in the directory yet, so the first recording must end in an error.
        ExpectError("was not made");
        recorder.StartRecord();
        Pass(0.5f);
        recorder.StopRecord();
        StepUntil(() => Errors.Count > 0);

        // The script's read returns at once only if its input is closed; otherwise it would hang.
        // It then waits for the file go, or until its own file is deleted with the test's folder,
        // and writes its arguments into the seventh, the movie's path.
        File.WriteAllText(
            "ffmpeg.exe",
            "#!/bin/sh\nread answer\nwhile [ -e ffmpeg.exe -a ! -e go ]; do sleep 0.01; done\nprintf '%s\\n' \"$@\" > \"$7\"\n"
        );
        File.SetUnixFileMode("ffmpeg.exe", UnixFileMode.UserRead | UnixFileMode.UserExecute);
        recorder.StartRecord();
        // Ten frames of 15 ms leave three pictures, img0 to img2.
        Pass(0.15f, frame: 0.015f);
        recorder.StopRecord();
        recorder.StartRecord(); // a new recording must not delete the pictures that the encoder still reads
        Pass(0.2f);
        Assert.Equal(["tImg/img0.jpg", "tImg/img1.jpg", "tImg/img2.jpg"], Directory.GetFiles("tImg").Order());
        Assert.Empty(movies);

        File.WriteAllText("go", "");
        StepUntil(() => movies.Count > 0);
        Assert.Equal(["-i", home + "/tImg/img%d.jpg", "-r", "25", "-vcodec", "mpeg4", movies[0]], File.ReadAllLines(movies[0]));
        // The hour is written on the twelve-hour clock: 15:07:09 becomes 030709.
        Assert.Equal("movie/20240302030709.mp4", movieRecord.MovieName(new DateTime(2024, 3, 2, 15, 7, 9)));
    }

    [Fact]
    public void The_agent_gets_texts_behind_their_length_also_after_a_refusal_and_a_clean()
    {
        var link = DebugAgentLink.Instance;
        // Bound but not yet listening, the socket holds its port and refuses connections, which
        // gives the failed first attempt.
        using var agent = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        agent.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        int port = ((IPEndPoint)agent.LocalEndPoint!).Port;
        Assert.Throws<SocketException>(() => link.Connect(port));
        agent.Listen();

        foreach (string text in new[] { "ab", "cd" })
        {
            link.Connect(port);
            using var peer = new NetworkStream(agent.Accept(), ownsSocket: true) { ReadTimeout = 60_000 };
            // an answer that is shorter than its header must not end the link
            for (int round = 0; round < 2; round++)
            {
                link.TestSocket("key", text);
                var message = new byte[6];
                peer.ReadExactly(message);
                // The length comes first as four bytes, lowest first: 2, 0, 0, 0 and then the two
                // letters.
                Assert.Equal([2, 0, 0, 0, (byte)text[0], (byte)text[1]], message);
                peer.WriteByte(1);
            }
            link.Clean();
        }
    }

    T Add<T>()
        where T : Component, new()
    {
        var component = root.AddComponent<T>();
        // A frame of no length lets the component start before the test uses it, without moving
        // the time.
        World.Step(0);
        return component;
    }

    /// <summary>Presses and releases the keys, all in one frame.</summary>
    static void Press(string keys)
    {
        // The frame between down and up is needed for the keys to be seen as held.
        foreach (bool down in new[] { true, false })
        {
            foreach (string key in keys.Split(' '))
                PushedInput.Key(Enum.Parse<Key>(key), down);
            Pass(0.05f);
        }
    }
}
