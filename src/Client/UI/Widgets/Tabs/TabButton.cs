/// <summary>One tab of a <see cref="TabContainer"/>, beside a toggle. The tab's id is the name of its object.</summary>
[LuaVisible("TabButton"), Authored]
public sealed class TabButton : Component
{
    /// <summary>The path of the page's template.</summary>
    public string? prefab;
    public TabContainer? container;
    public GameObject? RedPoint;
    public GameObject? LockObj;

    [Authored]
    bool m_interactable = true;

    /// <summary>
    /// Whether the tab can be used. When off, the button is almost invisible, and neither its toggle nor its clicks reach the container.
    /// </summary>
    public bool interactable
    {
        get => m_interactable;
        set
        {
            m_interactable = value;
            OnInteractable();
        }
    }

    public void Bind(TabContainer cont)
    {
        container = cont;
        cont.Register(this);
    }

    [Callable]
    public void OnClick()
    {
        if (m_interactable && container != null)
            container.OnSingleClick(Name, prefab);
    }

    protected override void OnCreated()
    {
        if (container != null)
            container.Register(this);
    }

    protected override void OnStart()
    {
        GetComponent<Toggle>()?.OnValueChanged.AddListener(OnValueChange);
        if (!m_interactable)
            LockToggle();
    }

    void OnInteractable()
    {
        LuaUtil.SetGray(GameObject, !m_interactable);
        LockToggle();
    }

    /// <summary>Keeps a tap from switching the toggle: its group would switch the current tab off, and no page would take its place.</summary>
    void LockToggle() => GetComponent<Toggle>()?.Interactable = m_interactable;

    /// <summary>A tab that was locked while its page was shown still takes the page away.</summary>
    void OnValueChange(bool val)
    {
        if ((m_interactable || !val) && container != null)
            container.OnTabChange(val, Name, prefab, refreshdata: false);
    }
}
