/// <summary>The one bridge to the publisher's services, and the flags of this build.</summary>
[LuaVisible("SDKFactory")]
public static class SDKFactory
{
    const string PLATFORM_EDITOR = "EDITOR";
    const string PLATFORM_IOS = "IOS";
    const string PLATFORM_ANDROID = "ANDROID";

    static readonly List<string> precompiledMacro = [];
    static bool initMacroInfo;
    static ISDKInterface? sdk;

    /// <summary>The bridge, created on the first request. That request also fills the build flags: until then all flags are off.</summary>
    public static ISDKInterface getInterface
    {
        get
        {
            if (sdk != null)
                return sdk;
            InitMacroInfo();
            return sdk = new VesmarGame();
        }
    }

    public static bool USE_SDK => CheckPrecompiledMacro("USE_SDK");
    public static bool IN_EDITOR => CheckPrecompiledMacro(PLATFORM_EDITOR);
    public static bool IOS_DEVELOP => CheckPrecompiledMacro(PLATFORM_IOS) && !USE_SDK;
    public static bool IOS_DISTRIBUTION => CheckPrecompiledMacro(PLATFORM_IOS) && USE_SDK;
    public static bool ANDROID_DEVELOP => CheckPrecompiledMacro(PLATFORM_ANDROID) && !USE_SDK;
    public static bool ANDROID_DISTRIBUTION => CheckPrecompiledMacro(PLATFORM_ANDROID) && USE_SDK;

    /// <summary>A copy of the list of build flags.</summary>
    public static List<string> PrecompiledMacro => [.. precompiledMacro];

    public static bool CheckPrecompiledMacro(string macro) => precompiledMacro.Contains(macro);

    public static void InsertMacro(string macro)
    {
        if (!CheckPrecompiledMacro(macro))
            precompiledMacro.Add(macro);
    }

    public static void InitMacroInfo()
    {
        if (initMacroInfo)
            return;
        initMacroInfo = true;
        precompiledMacro.Clear();
        // scripts and servers know this client as the edition with these flags, whatever it runs on
        precompiledMacro.AddRange(["NOT_ASYNVLOAD", "USE_SDK", PLATFORM_ANDROID, "AftVesmar"]);
    }

    /// <summary>For tests: forgets the bridge and the build flags.</summary>
    internal static void Reset()
    {
        precompiledMacro.Clear();
        initMacroInfo = false;
        sdk = null;
    }
}
