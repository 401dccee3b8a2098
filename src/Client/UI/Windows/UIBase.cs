using kq.res;

/// <summary>
/// A dialog's window: between its controller and its panel, the copy of a template that is on the screen. The window stays when its
/// panel goes; the next opening loads a new one.
/// </summary>
[LuaVisible("UIBase")]
public abstract partial class UIBase
{
    const int UILAYER = Layers.UI;

    /// <summary>
    /// The range of sorting orders above the panel's that move with the panel. Higher orders are fixed, such as that of a tip above all
    /// windows.
    /// </summary>
    const int OWN_ORDERS = 100;

    /// <summary>A root that scripts may set and read; the host does not use it.</summary>
    public static Transform? UIRoot;

    /// <summary>Called when the panel is ready, with true when a dialog that is still open is shown again.</summary>
    public Action<bool>? OnReady;
    public Action? OnHideCallback;

    // callbacks for scripts to call
    public Action? AgainShow;
    public Action? DelayHide;

    /// <summary>Called when the panel could not be loaded.</summary>
    [LuaHidden]
    public Action? OnFailed;

    /// <summary>Whether closing destroys the panel. When off, closing only hides the panel.</summary>
    public bool IsCloseDel = true;
    public bool delayDestroy;

    /// <summary>Whether the panel hangs under the top root instead of the common one.</summary>
    public bool isAddTopRoot;

    /// <summary>Whether an asynchronous load is under way.</summary>
    public bool loading;

    protected string PanelName = "NewPanel";
    protected GameObject? NowUIPanel;
    protected int layer;
    string assetName = "";

    /// <summary>Whether the window was closed; a panel that is still there is only kept for the next opening.</summary>
    bool parked;

    public GameObject? GetNowPanel() => NowUIPanel;

    public virtual string getPanelName() => PanelName;

    public bool visible
    {
        get => NowUIPanel != null && NowUIPanel.ActiveSelf;
        set => DisplayPanel(value);
    }

    /// <summary>Whether the window has a panel for the player, or is loading one. The panel may be covered.</summary>
    [LuaHidden]
    public bool IsOpen => loading || (NowUIPanel != null && !parked);

    /// <summary>Whether the panel of the open window was destroyed by somebody else, such as a script.</summary>
    internal bool HasLostPanel => !parked && NowUIPanel is not null && !EngineObject.Alive(NowUIPanel);

    /// <summary>
    /// The panel's sorting order. Setting it also shifts what is drawn above the panel; the <see cref="UIDepth"/> elements keep their
    /// relative order.
    /// </summary>
    public int LayerOrder
    {
        get => layer;
        set
        {
            if (NowUIPanel != null && value != layer)
                MoveContent(value - layer);
            layer = value;
            if (NowUIPanel == null)
                return;
            if (NowUIPanel.GetComponent<Canvas>() is not { } canvas)
            {
                canvas = NowUIPanel.AddComponent<Canvas>();
                NowUIPanel.GetOrAdd<GraphicRaycaster>();
            }
            canvas.SortAt(layer);
            var elements = NowUIPanel.GetComponentsInChildren<UIDepth>(true).Where(IsActiveInPanel).ToArray();
            for (int i = 0; i < elements.Length; i++)
                elements[i].updateLayer(layer + i);
        }
    }

    /// <summary>
    /// Opens the window. Returns false when the panel cannot be loaded; an asynchronous load tells that later, through
    /// <see cref="OnFailed"/>.
    /// </summary>
    public bool Show(int order, bool isSyncLoad)
    {
        parked = false;
        if (NowUIPanel != null)
        {
            ShowAgain(order);
            return true;
        }
        LayerOrder = order;
        if (loading)
            return true;
        string path = getResName();
        assetName = TemplatePath.Last(path);
        if (!isSyncLoad)
        {
            loading = true;
            AssetLoader2.Instance?.LoadUIAsync(TemplatePath.Bundle(path), assetName, typeof(GameObject), OnLoadEnd);
            return true;
        }
        CloseParts();
        if (LuaUtil.LoadPrefab(path) is not { } panel)
        {
            PanelFailure.Tell(path);
            return false;
        }
        Place(panel);
        return true;
    }

    /// <summary>Shows the loaded panel, orders it, and calls <see cref="OnReady"/>.</summary>
    public void OnLoaded(bool update)
    {
        long begin = System.Diagnostics.Stopwatch.GetTimestamp();
        Uncover(); // a dialog that is opened again comes out from under the one above
        DisplayPanel(true);
        if (NowUIPanel != null)
            Layers.SetTree(NowUIPanel, UILAYER);
        OnRegisterPanelEvent();
        LayerOrder = layer;
        OnShow();
        OnReady?.Invoke(update);
        LoggerHelper.Debug($"OPEN WIN {assetName} TM: {(long)System.Diagnostics.Stopwatch.GetElapsedTime(begin).TotalMilliseconds}");
    }

    /// <summary>Closes the dialog: its controller ends the panel.</summary>
    public bool Hide()
    {
        loading = false; // cleared first: the callbacks may open the dialog again
        OnHide();
        OnHideCallback?.Invoke();
        return true;
    }

    public void DestroyHide()
    {
        OnHide();
        DestroyPanel();
        OnHideCallback?.Invoke();
    }

    public void DestroyPanel()
    {
        parked = true;
        if (!IsCloseDel)
            DisplayPanel(false);
        else if (NowUIPanel != null)
        {
            OnDelteUI();
            leaving.Add((NowUIPanel, this));
            GameObjectUtil.DisposeGameObject(NowUIPanel);
            NowUIPanel = null;
        }
    }

    public void DisplayPanel(bool b)
    {
        if (NowUIPanel != null)
            NowUIPanel.SetActive(b);
    }

    /// <summary>Lets clicks beside the panel's content through, to the backdrop.</summary>
    public void removeEventGraphics()
    {
        if (NowUIPanel != null && NowUIPanel.GetComponent<uiext.EventGraphic>() is { } catcher)
            catcher.Enabled = false;
    }

    [LuaHidden]
    public abstract string getResName();
    protected abstract void OnDelteUI();
    protected abstract void OnShow();

    protected virtual void OnRegisterPanelEvent() { }

    protected virtual void OnHide() { }

    // focus and blur go to everything in the panel that listens: models and effects show or pause themselves
    [LuaHidden]
    public virtual void OnFocus()
    {
        Uncover();
        Tell("OnFocus");
    }

    [LuaHidden]
    public virtual void OnBlur()
    {
        LoggerHelper.Debug($"OnBlur {PanelName}");
        if (NowUIPanel != null)
            NowUIPanel.GetOrAdd<CoveredPanel>();
        Tell("OnBlur");
    }

    /// <summary>Called with false when the main screen's panel is covered, and with true when it is seen again.</summary>
    [LuaHidden]
    public virtual void OnMainUI(bool bo) { }

    /// <summary>Shifts the sorting orders of the panel's models, effects and elements with an order of their own.</summary>
    void MoveContent(int shift)
    {
        foreach (var renderer in NowUIPanel!.GetComponentsInChildren<Renderer>(true))
            if (FollowsPanel(renderer.SortingOrder))
                renderer.SortingOrder += shift;
        foreach (var canvas in NowUIPanel.GetComponentsInChildren<Canvas>(true))
        {
            if (!canvas.OverrideSorting || !FollowsPanel(canvas.SortingOrder))
                continue;
            if (canvas.GetComponent<kq.ui.ext.UICanvas>() is not { } element)
                canvas.SortingOrder += shift;
            else if (!element.ignore)
                element.MoveWithPanel(shift);
        }
        foreach (var element in NowUIPanel.GetComponentsInChildren<UIDepth>(true))
            if (FollowsPanel(element.order))
                element.order += shift;
    }

    bool FollowsPanel(int order) => order > layer && order < layer + OWN_ORDERS;

    /// <summary>
    /// Returns whether the element is active within the panel. The panel's own state does not count: a covered panel is ordered anew too.
    /// </summary>
    bool IsActiveInPanel(Component element)
    {
        for (var t = element.Transform; t != NowUIPanel!.Transform; t = t.Parent!)
            if (!t.GameObject.ActiveSelf)
                return false;
        return true;
    }

    void Uncover()
    {
        if (NowUIPanel != null)
            EngineObject.DestroyImmediate(NowUIPanel.GetComponent<CoveredPanel>());
    }

    void Tell(string message)
    {
        if (NowUIPanel != null)
            NowUIPanel.BroadcastMessage(message);
    }

    void ShowAgain(int order)
    {
        NowUIPanel!.Transform.SetAsLastSibling();
        NowUIPanel.SetActive(true);
        LayerOrder = order;
        OnShow();
        OnReady?.Invoke(false);
        OnFocus();
    }

    void OnLoadEnd(EngineObject? obj, object?[]? param)
    {
        if (!loading)
            return; // closed meanwhile
        loading = false;
        if (obj is not GameObject template || template == null || Templates.IsPlaceholder(template))
        {
            PanelFailure.Tell(getResName());
            OnFailed?.Invoke();
            return;
        }
        CloseParts();
        var panel = GameObject.Instantiate(template);
        UIResMonitor.Hold(panel, TemplatePath.Bundle(getResName()));
        Place(panel);
    }

    void Place(GameObject panel)
    {
        if (isAddTopRoot)
            UGUIUtil.AddToTopRoot(panel);
        else
            UGUIUtil.AddToCommonRoot(panel);
        NowUIPanel = panel;
        OnLoaded(false);
    }
}
