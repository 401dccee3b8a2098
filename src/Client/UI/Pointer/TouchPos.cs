/*
 * Reacts to presses and releases anywhere on the screen. An event makes LoadEffect build one
 * effect object, held in a static field and moved to each new tap by ShowEffect. OnUpdate shows
 * the effect on the press, then plays the sound and broadcasts the event on the release.
 * OnLateUpdate handles the same release for the soft guide and broadcasts the path of the selected
 * element.
 */
using kq.evt;

/// <summary>
/// Answers every tap on the screen: the tap effect, the click sound, an event for the scripts, and a check for the soft guide.
/// </summary>
public partial class TouchPos : Component
{
    /// <summary>
    /// Cut from the paths sent to the soft guide, so that they start below this node.
    /// </summary>
    const string COMMON_ROOT = "ui.Root/UIRoot/commonRoot/";
    const int TAP_ORDER = 2000;
    /// <summary>
    /// Releases within this many frames of the guide's appearance are not checked.
    /// </summary>
    const int GUIDE_FRAMES = 4;

    /// <summary>The effect that all taps share.</summary>
    internal static GameObject? effectGameObject { get; private set; }
    static GameObject? effectRoot;
    static Canvas? uiRoot;

    /// <summary>
    /// Keeps the canvas once found; after a failed search the next call searches again.
    /// </summary>
    public static Canvas? getUIRoot() => uiRoot != null ? uiRoot : uiRoot = GameObject.Find("UIRoot")?.GetComponent<Canvas>();

    public static GameObject? getRootObj() => effectRoot != null ? effectRoot : effectRoot = GameObject.Find("UIEffect");

    /// <summary>Sends the names of the element and the scene object under the pointer to the usage reports.</summary>
    [Callable]
    public void recordPlayerClickEvent()
    {
        // Looks at UI and scene separately, so one click can send two reports: the first UI hit,
        // and the first collider within 100 units of the camera.
        var hits = new List<HitResult>();
        EventSystem.Current?.RaycastAll(new PointerEventData { Position = Input.MousePosition, PressPosition = Input.MousePosition }, hits);
        if (hits.Count > 0)
            Report("#clickObject:", hits[0].GameObject);
        if (Camera.Main is { } camera && Physics.Raycast(camera.ScreenToRay(Input.MousePosition), out var hit, 100))
            Report("#clickBuildName:", hit.GameObject!);

        static void Report(string label, GameObject what)
        {
            ReportUtil.onReportBiStartCounter("ClickObject", what.Name);
            LoggerHelper.Debug(label + what.Name);
        }
    }

    protected override void OnStart() => OnRestart();

    /// <summary>Adds the listeners. A restart of the client empties the event bus, while this object stays.</summary>
    [Callable]
    public void OnRestart()
    {
        Messenger.AddListener(UILayerEvent.PLAY_TOUCH_SCREEN_EVENT, LoadEffect);
        Messenger.AddListener(UILayerEvent.HIDE_TOUNCH, HideEffect);
    }

    protected override void OnDestroyed()
    {
        // Mirrors OnRestart: a listener added there must be removed here too.
        Messenger.RemoveListener(UILayerEvent.PLAY_TOUCH_SCREEN_EVENT, LoadEffect);
        Messenger.RemoveListener(UILayerEvent.HIDE_TOUNCH, HideEffect);
    }

    protected override void OnUpdate()
    {
        // Only the first finger counts, so further fingers put down beside it do not move the
        // effect.
        if (Input.MouseDown(0) || (Input.TouchCount > 0 && Input.Touches[0].Phase == TouchPhase.Began))
            ShowEffect();
        if (!Input.MouseUp(0))
            return;
        // The script's scene number decides which drag flag is asked. Without a LuaManager, or
        // with a number not listed, the release counts as a tap and the sound plays.
        if (!IsDraggingScene())
            Messenger.Broadcast(AudioEventType.PLAY_SOUND, "dianji.wav", 0f);
        // Sent for every release, also one that ends a drag and stays silent.
        Messenger.Broadcast(UIEventType.ON_CLICK_SCENE_UP);
    }

    protected override void OnLateUpdate()
    {
        bool touchEnded = Input.TouchCount > 0 && Input.Touches[0].Phase == TouchPhase.Ended;
        if (!touchEnded && !Input.MouseUp(0))
            return;
        float shown = GameConfig.curFrameCountWhenGuidingSoftUI;
        // With the guide shown in frame 1000, a release in frame 1004 is still ignored and one in
        // frame 1005 is checked. A frame of 0 or less also means no check.
        if (!GameConfig.isGuideingSoft || shown <= 0 || Time.FrameCount - shown <= GUIDE_FRAMES)
            return;
        // Stays empty when nothing is selected or the pointer is not over the UI; the event is
        // sent all the same. A selected "Root/UIRoot/commonRoot/bag/btn" becomes "bag/btn", while
        // a path outside that root keeps its "ui." prefix.
        string path = "";
        if (
            EventSystem.Current is { Selected: { } selected } events
            && events.IsPointerOver(touchEnded ? Input.Touches[0].FingerId : EventSystem.MousePointer)
        )
            path = ("ui." + GameObjectUtil.GetObjALLPath(selected.Transform)).Replace(COMMON_ROOT, "");
        Messenger.Broadcast(UIEventType.SOFTGUIDE_CLICKGOCHECK, path);
    }

    /// <summary>Returns whether the released pointer was dragging the scene's map or camera.</summary>
    static bool IsDraggingScene() =>
        LuaManager.Instance?.CallFunR1<int>("UIController.getcurMainUIScene") switch
        {
            1 => MainSceneDragger.instance != null && MainSceneDragger.instance.Draging,
            2 => BuildBuildingUtil.GetIsCameraDragging(),
            3 or 5 or 6 => MapManager.instance != null && MapManager.instance.mapMoveing,
            _ => false,
        };

    static void ShowEffect()
    {
        // Until LoadEffect's callback has built the object, taps show nothing.
        if (effectGameObject == null || getUIRoot() is not { } canvas)
            return;
        if (!((RectTransform)canvas.Transform).ScreenPointToLocal(Input.MousePosition, canvas.Camera, out var clickPos))
            return;
        // Switching off first restarts an effect that is still active from the previous tap;
        // switching on alone would change nothing.
        effectGameObject.SetActive(false);
        effectGameObject.SetActive(true);
        effectGameObject.Rect!.AnchoredPosition = clickPos;
    }

    /// <summary>
    /// Keeps the object, so the next tap shows it again without loading.
    /// </summary>
    static void HideEffect() => effectGameObject?.SetActive(false);

    static void LoadEffect() =>
        kq.res.AssetLoader2.Instance?.LoadAsset(
            "effect/e_ui_dianji.vaskel",
            "e_ui_dianji",
            typeof(GameObject),
            (template, _) =>
            {
                // Two load requests may both be answered; the second finds the object built and
                // leaves it alone. A result that is not a GameObject is dropped as well.
                if (effectGameObject != null || template is not GameObject effect)
                    return;
                // The loaded effect becomes a child of a UI element, because ShowEffect positions
                // it through the element's rectangle.
                effectGameObject = GameObject.NewElement("E_UI_dianji", getRootObj()?.Transform);
                // Parks the effect away from the origin until the first tap moves it.
                effectGameObject.Transform.LocalPosition = new Vector3(1000, 1000, 0);
                GameObject.Instantiate(effect, effectGameObject.Transform);
                GameObject.DontDestroyOnLoad(effectGameObject);
                // The order and the isUI flag are filled in before setorder() is called, so that
                // it finds them.
                var depth = effectGameObject.AddComponent<UIDepth>();
                depth.order = TAP_ORDER;
                depth.isUI = false;
                depth.setorder();
            }
        );
}
