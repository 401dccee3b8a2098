using System.Globalization;

/// <summary>What a dialog says of itself: where it belongs, what it covers, how it comes and goes.</summary>
[LuaVisible("UICtrlConfig")]
public sealed class UICtrlConfig
{
    public bool canTween;

    /// <summary>Covers the screen: what lies below is switched off, and the scene too.</summary>
    public bool fullscreen;

    /// <summary>Seconds between the close and the destruction; 0: no such step.</summary>
    public int delayDestroyTm;

    /// <summary>1 to 6, see <see cref="UILayer"/>.</summary>
    public int layerType = UILayer.NORMAL;
    public bool keepBetweenScene;
    public float zDepth = 500;
    public bool canMoveTween;
    public bool captexture;

    /// <summary>The main screen's panel: its script hides the content when it is covered.</summary>
    public bool isMainUI;

    /// <summary>Does not count as an open dialog.</summary>
    public bool isUnShelterUI;
    public bool isSyncLoad;

    /// <summary>One of <see cref="WindowKind"/>.</summary>
    public int winType = WindowKind.Plain;
    public bool isAddTopRoot;

    /// <summary>While it is open, the main screen's panel stays hidden.</summary>
    public bool isExistNoShowMain;

    /// <summary>Off: closing only hides the panel.</summary>
    public bool IsCloseDel = true;
    public int winType2_bgColor = 2;

    /// <summary>The interface fades with the full-screen dialog.</summary>
    public bool bgAlpha = true;

    /// <summary>Shares the dimmed backdrop; a full-screen dialog has none.</summary>
    [LuaHidden]
    public bool IsModal => (winType is WindowKind.Popup or WindowKind.Modal) && !fullscreen;

    /// <summary>A script's settings. What they do not say is off or 0; a few keys keep their start value instead.</summary>
    [LuaHidden]
    public void Update(LuaTableRef table)
    {
        winType = Short("winType");
        canTween = Flag("canTween");
        canMoveTween = Flag("canMoveTween");
        captexture = Flag("captexture");
        isMainUI = Flag("ismainui");
        isUnShelterUI = Flag("isunshelterui");
        IsCloseDel = FlagOr("IsCloseDel", IsCloseDel);
        bgAlpha = FlagOr("bgAlpha", bgAlpha);
        if (table.Get("winType2_bgColor") != null)
            winType2_bgColor = Short("winType2_bgColor");
        isSyncLoad = true;
        fullscreen = FlagOr("fullscreen", fullscreen);
        isExistNoShowMain = FlagOr("isExistNoShowMain", isExistNoShowMain);
        keepBetweenScene = Flag("keepBetweenScene");
        delayDestroyTm = Convert.ToInt32(table.Get("delayDestroyTm"), CultureInfo.InvariantCulture);
        layerType = Short("layerType") is > 0 and var type ? type : UILayer.NORMAL;
        isAddTopRoot = Flag("isAddTopRoot");
        if (table.Get("z") is { } z)
            zDepth = float.TryParse(
                Convert.ToString(z, CultureInfo.InvariantCulture),
                NumberStyles.Float,
                CultureInfo.InvariantCulture,
                out float depth
            )
                ? depth
                : 0;
        LoggerHelper.Debug($"update ui config canTween:{canTween},layerType:{layerType},fullscreen:{fullscreen}");

        short Short(string key) => Convert.ToInt16(table.Get(key), CultureInfo.InvariantCulture);
        bool Flag(string key) => Short(key) == 1;
        bool FlagOr(string key, bool value) => table.Get(key) == null ? value : Flag(key);
    }
}
