/// <summary>The tab bar of a panel: knows its buttons by name, and loads the page of a tab when that is first shown.</summary>
[LuaVisible("TabContainer")]
public sealed class TabContainer : Component
{
    /// <summary>The parent of the pages.</summary>
    [Authored]
    public GameObject? content;

    /// <summary>The panel's script, which hears of clicks; by default that of the bar's parent.</summary>
    [Authored]
    public LuaBehaviour? lb;

    /// <summary>The buttons by tab id, which is the name of the button's object.</summary>
    public Dictionary<string, TabButton> tabButtons = [];

    /// <summary>
    /// The value that is passed to every hook of the pages. A replaced value is not disposed: an animated page may still be waiting to pass
    /// it to its script.
    /// </summary>
    public object? context;

    /// <summary>The loaded pages by template path: buttons with the same template share one page.</summary>
    readonly Dictionary<string, TabItem> tabItems = [];

    readonly TabSwitches switches = new();

    /// <summary>The tab that is shown at the start.</summary>
    string? firstTab;
    string? _curTab;
    bool started;

    /// <summary>The last page that could not be loaded: the second switch-on of <see cref="ShowTab"/> does not try and log again.</summary>
    (string Prefab, int Frame) failed;

    public string? curTab => _curTab ?? firstTab;

    public void Register(TabButton button)
    {
        tabButtons[button.Name] = button;
        if (string.IsNullOrEmpty(firstTab) && button.Transform.SiblingIndex == 0)
            firstTab = button.Name;
    }

    /// <summary>
    /// Shows a tab; before the bar has started, only names the first tab. A tab that was off is switched on twice, by its toggle and from
    /// here; one that was on is refreshed. Returns false for an unknown tab and for a button without a toggle.
    /// </summary>
    public bool ShowTab(string? tab)
    {
        if (!started)
        {
            firstTab = tab;
            return true;
        }
        if (ButtonOf(tab) is not { } button)
            return false;
        var toggle = button.GetComponent<Toggle>();
        bool wasOn = toggle is { IsOn: true };
        if (toggle is { IsActive: false, Group: { } group })
            SwitchOthersOff(toggle, group);
        toggle?.IsOn = true;
        OnTabChange(true, tab!, button.prefab, refreshdata: wasOn);
        return toggle != null;
    }

    public GameObject? GetTabGo(string? tabName) => ButtonOf(tabName)?.GameObject;

    public void SetRedPointStatus(string? tabName, bool hasRed) => ButtonOf(tabName)?.RedPoint?.SetActive(hasRed);

    public void SetLockStatus(string? tabName, bool islock) => ButtonOf(tabName)?.LockObj?.SetActive(islock);

    public void SetButtonInteractable(string? tabName, bool isEnable) => ButtonOf(tabName)?.interactable = isEnable;

    public void OnSingleClick(string? id, string? prefab)
    {
        if (lb != null && ButtonOf(id) != null)
            lb.CallFunction("OnClickLockTog", [id]);
    }

    [LuaHidden]
    public void OnTabChange(bool on, string id, string? prefab, bool refreshdata)
    {
        prefab ??= "";
        var page = tabItems.GetValueOrDefault(prefab);
        if (on)
            _curTab = id;
        if (on && page == null)
            page = LoadPrefab(prefab);
        if (page != null)
            page.OnTabSwitch(on, id, context, prefab, on && refreshdata);
    }

    /// <summary>Loads a page. Returns null for a tab without a page, and for a template that cannot be loaded.</summary>
    [LuaHidden]
    public TabItem? LoadPrefab(string prefab)
    {
        if (prefab == "" || failed == (prefab, Time.FrameCount))
            return null;
        if (LiesInPage(prefab))
        {
            Excess.Report($"the page {prefab} holds a {nameof(TabContainer)} with itself as a page");
            return null;
        }
        if (TemplateCopies.Load<TabItem>(prefab) is not { } page)
        {
            failed = (prefab, Time.FrameCount);
            return null;
        }
        if (TemplateCopies.WakeScript(page.GameObject) is { } script && lb != null)
            script._AddTopLayerTopOrder = lb._AddTopLayerTopOrder;
        SceneUtil.ChangeLayers(page.GameObject, Layers.UI);
        page.Transform.SetParent(content?.Transform, false);
        page.Position();
        page.Template = prefab;
        page.Switches = switches;
        return tabItems[prefab] = page;
    }

    protected override void OnCreated()
    {
        if (lb == null)
            lb = Transform.Parent?.GameObject.GetComponent<LuaBehaviour>();
    }

    protected override void OnStart()
    {
        started = true;
        ShowTab(firstTab);
    }

    protected override void OnDestroyed() => Held.Replace(ref context, null);

    /// <summary>Whether this bar belongs to such a page: each page would then load the next one.</summary>
    bool LiesInPage(string prefab)
    {
        for (var above = Transform.Parent; above is not null; above = above.Parent)
            if (above.GameObject.GetComponent<TabItem>()?.Template == prefab)
                return true;
        return false;
    }

    /// <summary>
    /// Switches the group's other toggles off. A group knows only its active toggles, so in a hidden panel the old tab would stay on beside
    /// the new one.
    /// </summary>
    void SwitchOthersOff(Toggle chosen, ToggleGroup group)
    {
        foreach (var button in tabButtons.Values.ToArray()) // the pages' scripts may bind more buttons
            if (button != null && button.GetComponent<Toggle>() is { } other && other != chosen && other.Group == group)
                other.IsOn = false;
    }

    TabButton? ButtonOf(string? tab) => tab != null && tabButtons.TryGetValue(tab, out var button) && button != null ? button : null;
}
