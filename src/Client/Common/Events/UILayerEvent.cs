/// <summary>Events of the window stack and of the loading screens.</summary>
public static class UILayerEvent
{
    public const string SHOW_MAIN_UI = "uilayer.show.main.ui";
    public const string HIDE_MAIN_UI = "uilayer.hide.main.ui";
    public const string SHOW_LOGIN = "uilayer.show.login";
    public const string SHOW_CREATEROLE = "uilayer.show.createrole";
    public const string ENTER_DUP = "uilayer.enter.dup";
    public const string LEAVE_DUP = "uilayer.leave.dup";
    /// <summary>
    /// The text spells "laoding", and so does its hiding counterpart; whoever writes either text
    /// out instead of using the constant must keep that spelling, or the event finds no listener.
    /// </summary>
    public const string SHOW_MAP_LOADING = "uilayer.show.map.laoding";
    public const string HIDE_MAP_LOADING = "uilayer.hide.map.laoding";
    public const string SHOW_DUP_LOADING = "uilayer.show.dup.loading";
    public const string CHECK_SHOW_LEVELUP_VIEW = "uilayer.check.show.levelup";
    public const string COMPLETE_LOADING = "uilayer.complete.loading";
    public const string LOGIN_ANIM_END = "uilayer.login.anim.end";
    /// <summary>
    /// From here on the texts lack the "uilayer." prefix, so a search or filter by that prefix
    /// finds only the events above.
    /// </summary>
    public const string DISPLAY_TEXTURE = "display.texture";
    public const string NOTHAS_ADVERTISEMENT_VIEW = "NOTHAS_ADVERTISEMENT_VIEW";
    public const string TEXTURE_LOADER_LUA = "texture.loader.lua";
    public const string CLOSE_FPS_TIPS = "close.fps.tips";
    public const string OPEN_FPS_TIPS = "open.fps.tips";
    public const string END_OF_INIT_USER_DATA = "end.of.init.user.data";
    public const string UPDATE_MAIN_BUILD_NAME_STATE = "update.main.build.name.state";
    /// <summary>
    /// The text belongs to the "guide.event." names, although the constant stands among the window
    /// events.
    /// </summary>
    public const string GUIDE_MAINUI_LOADED = "guide.event.mainui.loaded";
    public const string PLAY_TOUCH_SCREEN_EVENT = "PLAY_TOUCH_SCREEN_EVENT";
    public const string GET_HANDICON = "get_handicon";
    /// <summary>
    /// This text begins with the whole text of GET_HANDICON, so the two are told apart only by
    /// comparing complete strings.
    /// </summary>
    public const string GET_HANDICON_NPC = "get_handicon_npc";
    public const string HIDE_TOUNCH = "HIDE_TOUNCH";
}
