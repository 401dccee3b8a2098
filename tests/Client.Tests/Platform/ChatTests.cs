/*
 * Checks the chat history kept for each account and the sending of voice messages, mostly through
 * the Lua calls that the scripts use. History tests choose an account with ChatManager.uesrname,
 * change its lines and look at the XML file or read it back; saving happens in the background, so
 * ChatFile.WaitUntilSaved must come before a look at the file. Voice tests put their own service
 * into the static VoiceMessages.Service and listen for the finished message on send.msg.ex.
 */
using System.Xml.Serialization;
using Client.Tests.Script;
using Engine;
using Xunit;

public sealed class ChatTests : ScriptTest
{
    /// <summary>
    /// The service is static, so one left by a test would reach the tests after it.
    /// </summary>
    public override void Dispose()
    {
        base.Dispose();
        VoiceMessages.Service = new WebVoiceService();
    }

    [Fact]
    public void The_history_is_the_standard_XML_of_each_account_and_holds_one_more_than_its_cap()
    {
        Do(
            """
            ChatManager.uesrname = "../a"
            chats = ChatManager.GetInst()
            for i = 1, 102 do chats:SetChatInfo(ChatInfo.New(i, i % 2 == 0 and "even" or "odd", 1, " <\1&😀\r\n", nil)) end
            chats:AddChatInfo(ChatInfo.New(0, "unsaved", 0, "", ""))
            """
        );
        Assert.Equal("51 1 nil", Do("return chats:GetChatNum('odd'), chats:GetChatNum('unsaved'), chats:GetChatInfo('nobody', 0)"));
        ChatFile.WaitUntilSaved();
        using (var file = File.OpenRead(Assert.Single(Directory.GetFiles(Writable, "*-chatinfo.xml"))))
        {
            var stored = (List<ChatInfo>)new XmlSerializer(typeof(List<ChatInfo>)).Deserialize(file)!;
            // Of 102 lines the file keeps the newest 101, numbers 2 to 102. Memory still has all
            // 51 odd ones, as checked above, but the file has 50.
            Assert.Equal(Enumerable.Range(2, 101), stored.Select(info => info._id));
            Assert.Null(stored[0]._time);
        }

        // Deleting under account b must leave the lines of ../a alone, which the next check shows.
        Assert.Equal("0", Do("ChatManager.uesrname = 'b'  chats:DelectChatInfo('even')  return #chats:GetAllChatInfo()"));
        Do("ChatManager.uesrname = '../a'");
        // Coming back to the account reads its file: the first odd line and the unsaved one are
        // gone. The control character \1, which XML 1.0 cannot hold, is dropped, while the line
        // break keeps its \r.
        Assert.Equal(
            "50 0  <&😀\r\n",
            Do("return chats:GetChatNum('odd'), chats:GetChatNum('unsaved'), chats:GetChatObj('even', 0)._chatstr")
        );
        Assert.Equal("50", Do("chats:DelectChatInfo('even')  return #chats:GetAllChatInfo()"));
        Do("ChatManager.uesrname = 'b'  chats:GetAllChatInfo()  ChatManager.uesrname = '../a'"); // so that the file is read again
        Assert.Equal("50 0", Do("return chats:GetChatNum('odd'), chats:GetChatNum('even')"));
    }

    [Fact]
    public void Accounts_with_odd_names_each_read_back_their_own_history()
    {
        // These names would meet in one file if odd characters were merely replaced or dropped, or
        // if %41 were taken for A.
        string[] accounts = ["a", "a.", "a/b", "a*b", "a_b", "a%41", "aA", "a#b", "林"];
        foreach (string account in accounts)
        {
            ChatManager.uesrname = account;
            ChatManager.GetInst().SetChatInfo(new ChatInfo { _chatstr = account });
        }
        // Reading starts only after all accounts are written, so a shared file would show up as a
        // second line or a wrong text.
        foreach (string account in accounts)
        {
            ChatManager.uesrname = account;
            Assert.Equal(account, Assert.Single(ChatManager.GetInst().GetAllChatInfo())._chatstr);
        }
    }

    [Fact]
    public void An_unreadable_history_is_kept_aside()
    {
        ExpectError("chat history cannot be read");
        Directory.CreateDirectory(Writable);
        File.WriteAllText(Writable + "/default-chatinfo.xml", "<ArrayOfChatInfo><ChatInfo>");
        // Adding a line makes the manager read the broken file first; it moves that text to
        // .damaged and begins a new history with this line.
        ChatManager.GetInst().SetChatInfo(new ChatInfo());
        Assert.Single(ChatManager.GetInst().GetAllChatInfo());
        Assert.Equal("<ArrayOfChatInfo><ChatInfo>", File.ReadAllText(Writable + "/default-chatinfo.xml.damaged"));
    }

    [Fact]
    public void A_line_that_cannot_be_written_fails_for_its_caller_and_leaves_the_history()
    {
        ChatManager.GetInst().SetChatInfo(new ChatInfo { _chatstr = "kept" });
        ChatFile.WaitUntilSaved();
        string file = ChatFile.PathOf("default");
        // A directory in the place of the temporary file makes the save fail. The error must reach
        // the calling script, and the saved history must still hold its old line.
        Directory.CreateDirectory(file + ".tmp");
        World.Step(0.1f);
        Assert.Equal("false", Do("return (pcall(function() ChatManager.GetInst():SetChatInfo(ChatInfo.New(0, '', 0, 'lost', '')) end))"));
        Assert.Equal("kept", Assert.Single(ChatFile.Read(file))._chatstr);
    }

    [Fact]
    public void Every_recording_keeps_its_own_message_length_and_countdown()
    {
        var service = new HandService();
        VoiceMessages.Service = service;
        var sent = new List<string>();
        Messenger.AddListener<ChatMsg?>("send.msg.ex", msg => sent.Add($"{msg!.toUserName} {msg.msg}"));
        Prefs.SetString("USER_ACCNAME", "a\"b");
        // The second login with the same id must not bind the user again, and the quote in the
        // nickname must be escaped in the JSON.
        Do("mic = MicroPhoneInput.getInstance()  mic:Login('7')  mic:Login('7')");
        Assert.Equal("""{"nickname":"a\"b","uid":"7"}""", Assert.Single(service.Users));

        Do("function record(to) local msg = ChatMsg.New()  msg.toUserName = to  mic:StartRecord('7', '1', '1', msg) end  record 'dropped'");
        // The first recording is replaced before its countdown ends. Were that countdown still
        // running, it would stop something during the next Pass(59), where Stops must stay empty.
        Pass(40, 0.25f);
        Do("record 'first'");
        Pass(59, 0.25f);
        Assert.Empty(service.Stops);
        // The countdown of 'first' itself runs out here, so Stops[0] belongs to it and Stops[1] to
        // 'second', which is stopped by hand.
        Pass(2, 0.25f);
        Do("record 'second'  mic:StopRecord()");
        service.Stops[0]("""{"strfilepath":"1","time":60}""");
        service.Stops[1]("""{"strfilepath":"2","time":3}""");
        // The answers come in reverse order, and each must find its own message. The sent text is
        // the recognised words, the marker, the length, the marker and the address, so 'second'
        // gives b, 3 and B. The late error for 'first' must not send it again.
        service.Recognitions[1]("""{"resultInfo":"b","url":"B"}""");
        service.Recognitions[0]("""{"resultInfo":"a","url":"A"}""");
        service.Recognitions[0]("""{"errId":5}""");
        Assert.Equal(["second bVOICE_KQ3VOICE_KQB", "first aVOICE_KQ60VOICE_KQA"], sent);
    }

    [Fact]
    public void Without_an_address_or_a_microphone_nothing_is_sent()
    {
        ExpectError("MicroPhone初始化失败", "no voice service");
        int sent = 0;
        Messenger.AddListener<ChatMsg?>("send.msg.ex", _ => sent++);
        foreach (string address in new[] { "", "http://127.0.0.1:1/voice" })
        {
            GameConfig.voiceUrl = address;
            Do(
                "local mic = MicroPhoneInput.getInstance()  mic:Init()  mic:Login('7')  mic:StartRecord('7', '', '', ChatMsg.New())  mic:StopRecord()"
            );
            // Gives late answers time to arrive before the count is checked.
            Pass(1);
        }
        Assert.Equal(0, sent);
    }

    [Fact]
    public void A_recording_stays_on_the_disk_only_until_it_is_sent()
    {
        VoiceMessages.Service = new WebVoiceService { Address = "http://127.0.0.1:1/voice", Record = () => new Second() };
        Do("local mic = MicroPhoneInput.getInstance()  mic:StartRecord('7', '', '', ChatMsg.New())  mic:StopRecord()");
        Assert.Single(Directory.GetFiles(Writable + "/amr"));
        // The file is removed some time after the recording stops, so the test steps on until the
        // folder is empty.
        StepUntil(() => Directory.GetFiles(Writable + "/amr").Length == 0);
    }

    sealed class Second : IRecording
    {
        /// <summary>
        /// One second of silence: as many zero samples as the microphone takes in a second.
        /// </summary>
        public short[] Stop() => new short[Microphone.SampleRate];
    }

    /// <summary>A voice service that answers when the test says so.</summary>
    sealed class HandService : IVoiceService
    {
        /// <summary>
        /// The callbacks are kept in the order of the calls, so a test picks a recording by its
        /// index and answers when it likes.
        /// </summary>
        public readonly List<string> Users = [];
        public readonly List<Action<string>> Stops = [];
        public readonly List<Action<string>> Recognitions = [];

        public void Bind(string userJson, string server, string[] channels, Action<string> answer)
        {
            Users.Add(userJson);
            answer("{}");
        }

        public void StopRecording(Action<string> answer) => Stops.Add(answer);

        /// <summary>
        /// Keeps only the recognition callback; uploaded is not called, so a message must go out
        /// without it.
        /// </summary>
        public void Upload(string file, string id, Action<string> uploaded, Action<string> recognised) => Recognitions.Add(recognised);

        public void Initialise(string application, string folder, Action<string> answer) { }

        public void SetLanguage(string speech, string text) { }

        public void StartRecording(string file, string extra) { }

        public void Play(string url, Action<string> answer) { }

        public void StopPlaying() { }
    }
}
