using System.Globalization;

/// <summary>The settings of a dialog: where it belongs, what it covers, how it comes and goes.</summary>
[LuaVisible("UICtrlConfig")]
public sealed class UICtrlConfig
{
    public bool canTween;

    /// <summary>Whether the dialog covers the screen: what lies below is switched off, and the scene too.</summary>
    public bool fullscreen;

    /// <summary>Seconds after the close at which the dialog is hidden once more; 0 for never. The panel is not kept that long.</summary>
    public int delayDestroyTm;

    /// <summary>The dialog's layer, 1 to 6; see the constants of <see cref="UILayer"/>.</summary>
    public int layerType = UILayer.NORMAL;
    public bool keepBetweenScene;
    public float zDepth = 500;
    public bool canMoveTween;
    public bool captexture;

    /// <summary>Whether this is the main screen's panel, whose script hides the content when the panel is covered.</summary>
    public bool isMainUI;

    /// <summary>Whether the dialog is left out when scripts ask for open dialogs.</summary>
    public bool isUnShelterUI;
    public bool isSyncLoad;

    /// <summary>The kind of window, a value of <see cref="WindowKind"/>.</summary>
    public int winType = WindowKind.Plain;
    public bool isAddTopRoot;

    /// <summary>Whether the main screen's panel stays hidden while this dialog is open.</summary>
    public bool isExistNoShowMain;

    /// <summary>Whether closing destroys the panel. When off, closing only hides the panel.</summary>
    public bool IsCloseDel = true;
    public int winType2_bgColor = 2;

    /// <summary>Whether the interface fades with a full-screen dialog.</summary>
    public bool bgAlpha = true;

    /// <summary>Whether the dialog shares the dimmed backdrop; a full-screen dialog has none.</summary>
    [LuaHidden]
    public bool IsModal => (winType is WindowKind.Popup or WindowKind.Modal) && !fullscreen;

    /// <summary>Reads a script's settings. A missing key means off or 0; a few keys keep their start value instead.</summary>
    [LuaHidden]
    public void Update(LuaTableRef table)
    {
        winType = table.ReadInt("winType");
        canTween = Flag("canTween");
        canMoveTween = Flag("canMoveTween");
        captexture = Flag("captexture");
        isMainUI = Flag("ismainui");
        isUnShelterUI = Flag("isunshelterui");
        IsCloseDel = FlagOr("IsCloseDel", IsCloseDel);
        bgAlpha = FlagOr("bgAlpha", bgAlpha);
        if (table.Get("winType2_bgColor") != null)
            winType2_bgColor = table.ReadInt("winType2_bgColor");
        isSyncLoad = true;
        fullscreen = FlagOr("fullscreen", fullscreen);
        isExistNoShowMain = FlagOr("isExistNoShowMain", isExistNoShowMain);
        keepBetweenScene = Flag("keepBetweenScene");
        delayDestroyTm = table.ReadInt("delayDestroyTm");
        layerType = table.ReadInt("layerType") is > 0 and var type ? type : UILayer.NORMAL;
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

        bool Flag(string key) => table.ReadFlag(key);
        bool FlagOr(string key, bool value) => table.Get(key) == null ? value : Flag(key);
    }
}
