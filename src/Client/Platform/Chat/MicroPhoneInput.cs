using System.Text.Json.Nodes;
using kq.evt;
using kq.game.service;

/// <summary>Records a voice message, has the voice service turn it into text, and sends both into the chat. Scripts drive it.</summary>
[LuaVisible("MicroPhoneInput")]
public partial class MicroPhoneInput : Component
{
    /// <summary>The longest recording, in seconds.</summary>
    public const int RECORD_TIME = 60;
    const string SEPARATOR = "VOICE_KQ";

    static MicroPhoneInput? instance;

    /// <summary>The id of the user that the voice service has accepted.</summary>
    string curId = "";

    /// <summary>The message that the running recording will fill.</summary>
    ChatMsg? msg;
    TaskHandle? countdown;

    public uint appid => uint.TryParse(string_appid, out uint id) ? id : 0;
    public string string_appid => GameConfig.voiceAppId ?? "";

    static IVoiceService Service => VoiceMessages.Service;

    public static MicroPhoneInput getInstance()
    {
        if (instance != null)
            return instance;
        var holder = new GameObject("MicObj");
        GameObject.DontDestroyOnLoad(holder);
        return instance = holder.AddComponent<MicroPhoneInput>();
    }

    public void Init()
    {
        LoggerHelper.Debug("++++++++++++++YuYin _Init");
        TellAddress();
        Service.Initialise(string_appid, FileUtilNew.GetPersisitPath(), Answered(OnInitialised));
    }

    /// <summary>Binds the user to the voice service, unless that user is bound already.</summary>
    public void Login(string sUid)
    {
        if (curId != "" && curId == sUid)
            return;
        string user = FlatJson.Write([("nickname", Prefs.GetString("USER_ACCNAME")), ("uid", sUid)]);
        Service.Bind(user, "1", ["0x001", "0x002"], Answered(answer => OnBound(sUid, answer)));
    }

    /// <summary>
    /// Starts a recording, which ends by itself after <see cref="RECORD_TIME"/>. The service knows the sender from <see cref="Login"/>.
    /// </summary>
    public void StartRecord(string uid, string zone, string ptid, ChatMsg? msg)
    {
        this.msg = msg;
        countdown?.Stop();
        countdown = StartTask(CountDown());
        string folder = Directory.CreateDirectory(FileUtilNew.GetPersisitPath() + "/amr").FullName;
        Service.StartRecording($"{folder}/{FileTime()}.amr", "test");
        UpdateSilence(true);
    }

    public void StopRecord()
    {
        AndroidUtil.CheckDynamicsPermission_Voice();
        countdown?.Stop();
        // the service may answer during the next recording, so the callback keeps this recording's message
        var msg = this.msg;
        this.msg = null;
        Service.StopRecording(Answered(answer => OnStopped(msg, answer)));
        UpdateSilence(false);
    }

    public void PlayRecord(string url)
    {
        LoggerHelper.Debug("++++++++++++++开始播放");
        TellAddress(); // a player who only listens has not called Init
        Service.Play(url, Answered(answer => LoggerHelper.Debug($"++++++++++++++播放:{Number(answer, "result")}")));
    }

    public void StopPlayRecord()
    {
        LoggerHelper.Debug("++++++++++++StopPlayRecord:");
        Service.StopPlaying();
    }

    /// <summary>Tells the scripts to quiet other sound, or to bring it back.</summary>
    public void UpdateSilence(bool bo) => Messenger.Broadcast(AudioEventType.SOUND_STATUS, bo);

    internal static void Reset()
    {
        if (instance != null)
            DestroyImmediate(instance.GameObject);
        instance = null;
    }

    protected override void OnDestroyed()
    {
        Service.StopRecording(_ => { });
        Service.StopPlaying();
    }

    static void TellAddress()
    {
        if (Service is WebVoiceService own)
            own.Address = GameConfig.voiceUrl ?? "";
    }

    static string FileTime() => TimerClock.UtcNow.ToFileTime().ToString();

    static string Text(JsonObject answer, string key) => answer[key]?.ToString() ?? "";

    static long Number(JsonObject answer, string key) => long.TryParse(Text(answer, key), out long number) ? number : 0;

    /// <summary>Wraps a handler as a callback for the service's JSON answer. An answer that arrives after a restart is dropped.</summary>
    Action<string> Answered(Action<JsonObject> handle) =>
        json =>
        {
            if (this != null)
                handle(CustomConfig.Decode(json) ?? new JsonObject { ["result"] = 1, ["errId"] = 1 });
        };

    IEnumerator CountDown()
    {
        yield return Wait.RealSeconds(RECORD_TIME);
        LoggerHelper.Debug("+++++++++ RECORD_TIME is out! stop record!");
        StopRecord();
    }

    static void OnInitialised(JsonObject answer)
    {
        if (Number(answer, "result") != 0)
            LoggerHelper.Error("MicroPhone初始化失败...");
        else
            LoggerHelper.Debug("++++++++++++++MicroPhone初始化成功...");
    }

    void OnBound(string sUid, JsonObject answer)
    {
        if (Number(answer, "result") != 0)
        {
            LoggerHelper.Error("++++++++++++++登录失败，错误消息：" + Text(answer, "msg"));
            return;
        }
        curId = sUid;
        Service.SetLanguage("cmn", "zh-Hans");
    }

    void OnStopped(ChatMsg? msg, JsonObject answer)
    {
        string file = Text(answer, "strfilepath");
        if (file == "")
        {
            LoggerHelper.Debug($"+++++++++ 识别失败，原因:{Text(answer, "msg")}");
            return;
        }
        long voiceTime = Number(answer, "time");
        Service.Upload(file, FileTime(), Answered(OnUploaded), Answered(recognised => OnRecognised(msg, voiceTime, recognised)));
    }

    static void OnUploaded(JsonObject answer) =>
        LoggerHelper.Debug(
            Number(answer, "result") == 0 ? "+++++++++ 语言上传成功" : "+++++++++ 语言上传失败，原因:" + Text(answer, "msg")
        );

    static void OnRecognised(ChatMsg? msg, long voiceTime, JsonObject answer)
    {
        if (Number(answer, "errId") != 0 || msg == null)
        {
            LoggerHelper.Debug($"+++++++++ 识别失败，原因:{Text(answer, "errMsg")}");
            return;
        }
        msg.msg = Text(answer, "resultInfo") + SEPARATOR + voiceTime + SEPARATOR + Text(answer, "url");
        Messenger.Broadcast(ChatEventType.SEND_MSG_EX, msg);
    }
}
