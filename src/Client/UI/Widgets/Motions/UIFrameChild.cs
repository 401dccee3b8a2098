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

    readonly List<GameObject> childList = [];
    bool play;
    int curIndex;
    FrameClock clock;

    [Callable]
    public void Play() => play = true;

    protected override void OnEnabled()
    {
        childList.Clear();
        for (int i = 0; i < Transform.ChildCount; i++)
            childList.Add(Transform.GetChild(i).GameObject);
        HideFrom(0);
        curIndex = 0;
        clock = default;
        play |= m_auto;
    }

    protected override void OnDisabled() => play = false;

    protected override void OnUpdate()
    {
        if (!play || childList.Count == 0 || !clock.Tick(m_fps))
            return;
        childList[curIndex].SetActive(m_keepActive);
        if (++curIndex == childList.Count)
        {
            curIndex = 0;
            play = m_loop;
            HideFrom(1);
        }
        childList[curIndex].SetActive(true);
    }

    void HideFrom(int first)
    {
        for (int i = first; i < childList.Count; i++)
            childList[i].SetActive(false);
    }
}
