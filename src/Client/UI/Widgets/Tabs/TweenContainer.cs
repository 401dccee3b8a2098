/// <summary>Slides a panel aside to make room for a second page, which is loaded when it is first shown.</summary>
[LuaVisible("TweenContainer"), Authored]
public sealed class TweenContainer : Component
{
    const int IN_PLACE = 1;
    const int ASIDE = -1;

    /// <summary>The parent of the page.</summary>
    public GameObject? content;

    /// <summary>The object that slides, by the width of the screen.</summary>
    public GameObject? ParentPanel;

    /// <summary>The panel's state: 1 in place, -1 aside.</summary>
    public int TweenValue = IN_PLACE;

    /// <summary>Seconds that a slide takes.</summary>
    public int tweenspeed = 10;
    public int tweentype = Ease.Linear;

    /// <summary>The page, once it is loaded.</summary>
    public GameObject? tweenPanel;
    public TweenItem? tweenitem;

    /// <summary>The slide started last.</summary>
    public TweenHandle? curtween;

    /// <summary>Whether a drag on one of the container's buttons is under way.</summary>
    [LuaHidden]
    public bool isDrag;

    /// <summary>The value that is passed to the page's hooks.</summary>
    public object? context
    {
        get;
        set => Held.Replace(ref field, value);
    }

    public void OnShowPerfab(string prefab, int dir)
    {
        if (tweenPanel == null)
            LoadPerfab(prefab);
        else
            SlideAside();
        if (tweenitem != null)
            tweenitem.OnDragTween(context);
    }

    /// <summary>Loads the page and slides to it. Nothing slides for a template that cannot be loaded.</summary>
    public TweenItem? LoadPerfab(string prefab)
    {
        if (TemplateCopies.Load(prefab) is not { } page)
            return null;
        tweenPanel = page;
        TemplateCopies.WakeScript(page);
        SceneUtil.ChangeLayers(page, Layers.UI);
        page.Transform.SetParent(content?.Transform, false);
        SlideAside();
        return tweenitem = page.GetComponent<TweenItem>();
    }

    /// <summary>Slides back. The page stays loaded; its script decides whether it hides.</summary>
    public void OnClosePerfab()
    {
        if (TweenValue == ASIDE)
            Slide(IN_PLACE, 0);
        if (tweenitem != null)
            tweenitem.CloseTweenView(context);
    }

    public void OnDragBegin(string? prefab, PointerEventData? data) => isDrag = true;

    public void OnDragEnd(string? prefab, PointerEventData? data) => isDrag = false;

    // the following methods do nothing; scripts still call them
    public void OnDrag(string? prefab, PointerEventData? data) { }

    public void Register(TweenButton? button) { }

    protected override void OnDestroyed() => context = null;

    void SlideAside()
    {
        if (TweenValue == IN_PLACE)
            Slide(ASIDE, -UGUIUtil.getScreenWidth());
    }

    void Slide(int state, float x)
    {
        TweenValue = state;
        if (ParentPanel != null)
            curtween = Tween.MoveLocalX(ParentPanel.Transform, x, tweenspeed).Ease(tweentype);
    }
}
