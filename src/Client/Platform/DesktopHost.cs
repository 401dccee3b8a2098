using System.Text.Json;

/// <summary>
/// This computer as the host, without a publisher's services or payment. The account is the one that the player has typed, which scripts
/// keep as "account", or else the one in the settings file "host.cfg" of the writable root. A line of that file says "account=NAME", or
/// sets the answer of a text query under the query's name: "ChannelId=1".
/// </summary>
public sealed class DesktopHost : IHostActivity
{
    /// <summary>The name of the object that carries the first scene's loader.</summary>
    public const string LoaderObject = "Loader";
    const string Connector = "sdkconnector";

    readonly Dictionary<string, string> settings;
    readonly Dictionary<string, Method> methods = [];
    string account = "";
    string session = "";

    /// <summary>
    /// A method of the host. Takes is the signature, with a letter for each argument's type: text, integer, boolean, object (also null);
    /// "|" separates overloads.
    /// </summary>
    sealed record Method(string Takes, Func<object?[], object?> Run);

    public DesktopHost()
        : this(ReadSettings(FileUtilNew.GetPersisitPath() + "/host.cfg")) { }

    public DesktopHost(Dictionary<string, string> settings)
    {
        this.settings = settings;
        AddAccount();
        AddDevice();
    }

    /// <summary>Tells the <see cref="global::Connector"/> that the services are ready. Call once the connector exists.</summary>
    public void Start() =>
        Host.Post(Connector, "InitResult", $$"""{"biChannel":"{{JsonEncodedText.Encode(Setting("BiChannel", "pc"))}}"}""");

    public object? Call(string name, object?[] args)
    {
        if (!methods.TryGetValue(name, out var method))
            throw new MissingMethodException("the host has no method " + name);
        if (!Fits(method.Takes, args))
            throw new ArgumentException(
                $"the host's method {name} does not take ({string.Join(", ", args.Select(a => a?.GetType().Name ?? "null"))})"
            );
        return method.Run(args);
    }

    void AddAccount()
    {
        Do("SdkLogin", "i", _ => Login());
        Do("SdkLoginOut", "", _ => Logout());
        Do("SdkPay", "tito", _ => Host.Post(Connector, "PayResultFailed", "no payment on this computer"));
        Answer("SdkUid", "", _ => account);
        Answer("SdkTokenId", "", _ => session);
        Do("Sharetolvak", "ttt", _ => Host.Post(Connector, "shareCallback", "no sharing on this computer"));
        // a desktop has no push service, and an empty token would be reported as a failure
        Answer("GetPushToken", "", _ => Setting("GetPushToken", "none"));
        // never empty after the login, or the scripts ask for the login again; the text is appended to the login query
        Answer("SdkExtraInfo", "", _ => account == "" ? "" : "&host=desktop");
        Answer("SdkbiImei", "", _ => Device.UniqueId);
        foreach (
            string query in (string[])
                [
                    "SdkNickName",
                    "SdkbiUid",
                    "SdkbiChannnel",
                    "SdkpfChannel",
                    "BiChannel",
                    "ProductId",
                    "Channel",
                    "ChannelId",
                    "BiGameId",
                    "RealName",
                    "GetJVXLoginError",
                ]
        )
            Answer(query, "", _ => Setting(query));
        foreach (
            string query in (string[])
                ["IsSdkPause", "GetJVXLoginStatus", "GetJVXLoginErrorCode", "IsSupportRealName", "IsRealName", "IsAdult", "Age"]
        )
            Answer(query, "", _ => 0);
        Ignore("", "SdkShowUserCenter", "SdkLoaderStart", "SdkSwitchAccount", "SdkChangeServer");
        Ignore("tttttttt", "SdkUpExternData", "SdkUpExternDataLevelup");
        Ignore("ttttttttt", "SdkUpExternDataCreateRole");
        Ignore("ttt", "SdkUpExternDataUpdate");
        Ignore("tto", "SdkSendBIData");
        Ignore("bbb", "OpenNotificationSetting");
        Answer("isNotificationEnabled", "", _ => false);
        Answer("getExtendInfo", "t", _ => "");
    }

    void AddDevice()
    {
        Do("CopyLabelText", "t|to", args => Device.Clipboard = (string?)args[0] ?? "");
        Do("TakePhoto", "t", _ => ChoosePhoto());
        Answer("GetVersionName", "", _ => Device.Version);
        Ignore("", "ShowExit", "TestCrash", "requestP", "getlocation", "StopScreenRecord");
        Ignore("t", "ReportError", "RefreshFile", "StartScreenRecord");
        Ignore("tt", "Logcat");
        foreach (string query in (string[])["GetDownloadPath", "GetMemInfo", "GetScreenRecordFilePath"])
            Answer(query, "", _ => "");
        foreach (string query in (string[])["GetDCIMPath", "GetCpuInfo", "GetChannelResName", "GetOpenGLinfo"])
            Answer(query, "", _ => "null");
        foreach (string query in (string[])["GetVersionCode", "getProcessCpuRate", "pfptid", "getTestin"])
            Answer(query, "", _ => 0);
        foreach (
            string query in (string[])["TakeCameraPermissions", "TakeWriteExternalStoragePermissions", "CheckDynamicsPermission_Voice"]
        )
            Answer(query, "", _ => true);
        Answer("getExtendStr", "t", _ => "");
        Answer("getExtendInt", "t", _ => 0);
        Answer("isNotchScreen", "", _ => false);
    }

    void Login()
    {
        string typed = LuaUtil.GetString("account");
        string name = typed != "" ? typed : Setting("account");
        if (name == "")
        {
            Host.Post(Connector, "LoginResultFail", "no account was typed, and none is set in host.cfg");
            return;
        }
        account = name;
        session = Guid.NewGuid().ToString("N");
        Host.Post(Connector, "LoginResultSuccess", account);
    }

    void Logout()
    {
        account = session = "";
        Host.Post(Connector, "SessionInvalid", "");
    }

    /// <summary>Lets the player choose a picture, and copies the file to the folder where the loader looks for photos.</summary>
    internal static void ChoosePhoto() =>
        PicturePicker.Choose(file =>
        {
            string name = Folders.CleanName(Path.GetFileName(file));
            FileUtilNew.WriteWhole(Folders.Persistent + "/headIcon/" + name, File.ReadAllBytes(file));
            Host.Post(LoaderObject, "open_photo_callBack", name);
        });

    string Setting(string name, string fallback = "") => settings.GetValueOrDefault(name, fallback);

    void Answer(string name, string takes, Func<object?[], object?> run) => methods.Add(name, new Method(takes, run));

    void Do(string name, string takes, Action<object?[]> run) =>
        Answer(
            name,
            takes,
            args =>
            {
                run(args);
                return null;
            }
        );

    void Ignore(string takes, params string[] names)
    {
        foreach (string name in names)
            Do(name, takes, _ => { });
    }

    static bool Fits(string takes, object?[] args) =>
        takes.Split('|').Any(form => form.Length == args.Length && form.Zip(args, IsOfKind).All(fits => fits));

    static bool IsOfKind(char kind, object? argument) =>
        kind switch
        {
            't' => argument is null or string,
            'i' => argument is int,
            'b' => argument is bool,
            _ => true,
        };

    static Dictionary<string, string> ReadSettings(string file)
    {
        if (!File.Exists(file))
            return [];
        return File.ReadLines(file)
            .Select(line => line.Split('=', 2))
            .Where(pair => pair.Length == 2)
            .GroupBy(pair => pair[0].Trim())
            .ToDictionary(same => same.Key, same => same.Last()[1].Trim());
    }
}
