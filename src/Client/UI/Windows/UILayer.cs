/// <summary>
/// The window stack: decides where an opening dialog goes, above what it is drawn and what it covers; closing undoes that. Kinds of layers
/// lie one above the other: main screen, normal dialogs, higher, topmost and system ones. Dialogs of the lowest layer are drawn below all
/// others.
/// </summary>
[LuaVisible("UILayer")]
public sealed partial class UILayer : IUILayer
{
    // the layer types that dialogs name in their settings
    [LuaHidden]
    public const int MAINUI = 1;

    [LuaHidden]
    public const int NORMAL = 2;

    [LuaHidden]
    public const int HIGHER = 3;

    [LuaHidden]
    public const int TOPMOST = 4;

    [LuaHidden]
    public const int LOWEST = 5;

    [LuaHidden]
    public const int SYSTEM = 6;

    // the order that the first dialog of a layer gets; the higher layers count from lowestlayer
    const int MAINUI_LAYER = 10;
    const int NORMAL_LAYER = 100;
    const int HIGHER_LAYER = 500;
    const int TOPMOST_LAYER = 1000;
    const int LOWEST_LAYER = 1;
    const int SYSTEM_LAYER = 1500;

    const int MOST_ORDER = 32767;
    const int ORDER_STEP = 20;

    /// <summary>The sorting order from which normal dialogs push the higher layers up too.</summary>
    const int HIGH_NORMAL = 501;

    /// <summary>The stack of dialogs, bottom first.</summary>
    readonly List<IUIController> uiStack = [];

    /// <summary>
    /// The dialogs that are marked as main panels, in the order in which they were first opened: the main screen comes before other ones, such as a
    /// map. In the stack their order changes whenever one is opened again.
    /// </summary>
    readonly List<IUIController> mainPanels = [];

    /// <summary>The sorting order that the higher layers are counted from.</summary>
    int lowestlayer = NORMAL_LAYER;

    // both values widen the step in sorting order between two dialogs of a layer
    public static int AddEffectLayers { get; set; }
    public static int SetUILayer { get; set; }

    public void ShowDialog(IUIController ui, ShowDialogData? obj)
    {
        try
        {
            Open(ui, obj ?? new ShowDialogData());
        }
        catch (Exception e)
        {
            LoggerHelper.Error("show ui error:" + e + " win " + ui.GetDilogName(), true);
            if (ui.window == null)
                OnRefused(ui);
            else
                ui.ImmediateHide();
        }
    }

    /// <summary>Returns a sorting order right above the topmost panel of the ordinary layers.</summary>
    public int getNormalLayer() => uiStack.FindLast(ui => ui.window is { LayerOrder: <= 999 })?.window!.LayerOrder + 1 ?? NORMAL_LAYER;

    void Open(IUIController ui, ShowDialogData request)
    {
        string name = ui.GetDilogName() ?? "";
        if (ui.config.delayDestroyTm >= 1 && name == "shangzhen/SelectHeroNew")
            ui.OnFocus();
        if (HoldsBack(ui, request))
            return;
        waiting.Remove(ui);
        toDestroy.Remove(name);

        // a dialog of the lowest layer that is opened again goes below the others, and covers them no longer
        if (ui.config.layerType == LOWEST && IsOpen(ui))
            AdjustFullscreen(uiStack.IndexOf(ui), false);
        bool reopened = uiStack.RemoveAll(other => other.GetDilogName() == name) > 0;
        if (ui.config.fullscreen || uiStack.Any(IsFullscreen))
            Messenger.Broadcast(UIEventType.SEND_HAS_WIN_FULLSCREEN, true);
        ui.OnHideCallback = onDialogHide;
        if ((ui.config.isMainUI || name == MAIN_SCREEN) && !mainPanels.Contains(ui))
            mainPanels.Add(ui);
        Place(ui);
        ui.Show(request, ui.orderLayer, reopened, DialogIsOpen("Loading"));

        if (IsOpen(ui))
            AdjustFullscreen(uiStack.LastIndexOf(ui), true);
        else
            OnRefused(ui);
    }

    /// <summary>Handles a dialog that its script refused or failed to open: the dialog stays in the stack and counts for nothing.</summary>
    void OnRefused(IUIController ui)
    {
        if (ui.config.fullscreen)
            Messenger.Broadcast(UIEventType.SEND_HAS_WIN_FULLSCREEN, uiStack.Any(IsFullscreen));
        if (IsActivityPanel(ui))
            OnShowWaitQueue(ActivityPanel);
    }

    /// <summary>
    /// Returns whether the dialog has a panel for the player, covered or not. A dialog that was refused or failed has none.
    /// </summary>
    static bool IsOpen(IUIController ui) => ui.window is { IsOpen: true };

    static bool IsFullscreen(IUIController ui) => ui.config.fullscreen && IsOpen(ui);

    void Place(IUIController ui)
    {
        int type = ui.config.layerType;
        int at = uiStack.FindLastIndex(other => other.config.layerType is var t && (t < type || (t == type && type != LOWEST))) + 1;
        if (!uiStack.Exists(other => (other.config.layerType is HIGHER or TOPMOST or SYSTEM) && IsOpen(other)))
            lowestlayer = uiStack
                .Where(other => other.config.layerType == NORMAL && IsOpen(other))
                .Select(OrderOf)
                .Where(order => order >= HIGH_NORMAL)
                .DefaultIfEmpty(NORMAL_LAYER)
                .Max();
        uiStack.Insert(at, ui);
        int order = NextOrder(at);
        ui.orderLayer = Clamp(order);
        // a long chain of dialogs has outgrown its layer: assign all sorting orders anew
        if (order > MOST_ORDER || (type != LOWEST && !Fits(at, order)))
            OrderAll();
    }

    /// <summary>Returns whether the order is above those of all lower layers, and below those of all higher ones.</summary>
    bool Fits(int at, int order)
    {
        for (int i = 0; i < uiStack.Count; i++)
        {
            var other = uiStack[i];
            if (!IsOpen(other) || other.config.layerType == LOWEST || other.config.layerType == uiStack[at].config.layerType)
                continue;
            if (i < at ? OrderOf(other) >= order : OrderOf(other) <= order)
                return false;
        }
        return true;
    }

    /// <summary>Returns the sorting order for the dialog at this stack index: above the next open dialog of its layer.</summary>
    int NextOrder(int at)
    {
        int type = uiStack[at].config.layerType;
        var below = uiStack.Take(at).LastOrDefault(other => other.config.layerType == type && IsOpen(other));
        if (type == LOWEST || below == null)
            return BaseOrder(type);
        if (type == MAINUI)
            return MAINUI_LAYER * 2;
        int order = OrderOf(below) + EffectLayers + UIDepth.addorder + SetUILayer + ORDER_STEP;
        if (order >= HIGH_NORMAL)
            lowestlayer = order;
        return order;
    }

    int BaseOrder(int layerType) =>
        layerType switch
        {
            MAINUI => MAINUI_LAYER,
            HIGHER => lowestlayer + HIGHER_LAYER,
            TOPMOST => lowestlayer + TOPMOST_LAYER,
            LOWEST => LOWEST_LAYER,
            SYSTEM => lowestlayer + SYSTEM_LAYER,
            _ => NORMAL_LAYER,
        };

    void OrderAll()
    {
        lowestlayer = NORMAL_LAYER;
        for (int i = 0; i < uiStack.Count; i++)
        {
            var ui = uiStack[i];
            ui.orderLayer = Clamp(NextOrder(i));
            if (ui.window is { } window)
                window.LayerOrder = ui.orderLayer;
        }
        LuaUICtrl.UpdateBackdrop();
    }

    static int Clamp(int order) => order is < 0 or > MOST_ORDER ? MOST_ORDER : order;

    static int OrderOf(IUIController ui) => IsOpen(ui) ? ui.window!.LayerOrder : ui.orderLayer;

    /// <summary>The sorting orders left free for effects between two dialogs: 4 + 5 + … + <see cref="AddEffectLayers"/>.</summary>
    static int EffectLayers => AddEffectLayers < 4 ? 0 : AddEffectLayers * (AddEffectLayers + 1) / 2 - 6;

    /// <summary>Returns a sorting order above every window, for confirm dialogs.</summary>
    int GetTopLayer()
    {
        int top = 0;
        foreach (var ui in Enumerable.Reverse(uiStack))
            if (ui.orderLayer > top)
                top = ui.orderLayer + EffectLayers + UIDepth.addorder + ORDER_STEP;
        return top;
    }
}
