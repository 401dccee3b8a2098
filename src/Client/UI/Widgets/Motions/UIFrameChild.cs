namespace uiext;

/// <summary>Shows the children of its object one after another, from the beginning whenever the component is enabled.</summary>
[LuaVisible("UIFrameChild"), Authored]
public class UIFrameChild : Component
{
    public int m_fps = 3;
    public bool m_loop = true;

    /// <summary>Whether a child stays visible when the next one comes.</summary>
    public bool m_keepActive = true;

    /// <summary>Whether the animation plays whenever the component is enabled.</summary>
    public bool m_auto = true;

    readonly List<GameObject> m_childList = [];
    bool m_play;
    int m_curIndex;
    FrameClock clock;

    [Callable]
    public void Play() => m_play = true;

    protected override void OnEnabled()
    {
        m_childList.Clear();
        for (int i = 0; i < Transform.ChildCount; i++)
            m_childList.Add(Transform.GetChild(i).GameObject);
        HideFrom(0);
        m_curIndex = 0;
        clock = default;
        m_play |= m_auto;
    }

    protected override void OnDisabled() => m_play = false;

    protected override void OnUpdate()
    {
        if (!m_play || m_childList.Count == 0 || !clock.Tick(m_fps))
            return;
        m_childList[m_curIndex].SetActive(m_keepActive);
        if (++m_curIndex == m_childList.Count)
        {
            m_curIndex = 0;
            m_play = m_loop;
            HideFrom(1);
        }
        m_childList[m_curIndex].SetActive(true);
    }

    void HideFrom(int first)
    {
        for (int i = first; i < m_childList.Count; i++)
            m_childList[i].SetActive(false);
    }
}
