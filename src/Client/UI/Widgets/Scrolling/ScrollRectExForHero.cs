namespace uiext;

/// <summary>A drawer with two positions: every drag ends in a slide to one of them, and a script hears of its start and end.</summary>
[LuaVisible("ScrollRectExForHero"), Authored]
public sealed class ScrollRectExForHero : ScrollView
{
    public LuaBehaviour? lb;

    /// <summary>The content's local x when the drawer is shut.</summary>
    public float frompos = 45;

    /// <summary>The content's local x when the drawer is open.</summary>
    public float topos = -470;
    public Curve m_FadeCurve = Curve.Linear();
    public float m_AnimTime = 0.4f;

    /// <summary>The value that is passed to every call of the script.</summary>
    public object? context
    {
        get;
        set => Held.Replace(ref field, value);
    }

    bool ScriptAllowsDrag => lb == null || lb.CallMethod("OnCanDrag", [context]) is not [false, ..];

    /// <summary>Opens the drawer.</summary>
    [Callable]
    public void DragLeftBtn() => StartSlide(topos, "OnTweenOn", "TweenOnFinish");

    /// <summary>Shuts the drawer.</summary>
    [Callable]
    public void DragRightBtn() => StartSlide(frompos, "OnTweenOff", "TweenOffFinish");

    public override void OnDrag(PointerEventData e)
    {
        if (e.Selected == null && ScriptAllowsDrag)
            base.OnDrag(e);
    }

    public override void OnEndDrag(PointerEventData e)
    {
        base.OnEndDrag(e);
        if (SelectedControl.TakesRelease(e) || !ScriptAllowsDrag)
            return;
        if (e.Position.X > e.PressPosition.X)
            DragRightBtn();
        else
            DragLeftBtn();
    }

    /// <summary>Ignores the wheel, which would leave the drawer between its two positions.</summary>
    public override void OnScroll(PointerEventData e) { }

    protected override void OnDestroyed() => context = null;

    /// <summary>
    /// Starts a slide that goes on while the drawer is hidden: broken off, it would leave the drawer half open and the script waiting.
    /// </summary>
    void StartSlide(float end, string startHook, string endHook) => StartTask(Slide(end, startHook, endHook), TaskLife.UntilDestroyed);

    IEnumerator Slide(float end, string startHook, string endHook)
    {
        Tell(startHook);
        if (Content is not { } content)
            yield break;
        float begin = content.LocalPosition.X;
        for (float start = Time.Now; Time.Now - start < m_AnimTime; )
        {
            float done = m_FadeCurve.Evaluate((Time.Now - start) / m_AnimTime);
            content.LocalPosition = content.LocalPosition with { X = end + (1 - done) * (begin - end) };
            yield return null;
        }
        content.LocalPosition = new(end, 0, 0);
        Tell(endHook);
    }

    void Tell(string hook)
    {
        if (lb != null)
            lb.CallFunction(hook, [context]);
    }
}
