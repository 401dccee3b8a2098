public abstract partial class UIBase
{
    const float PANEL_DEPTH = -1500;

    TweenHandle? panelTweener;

    /// <summary>Whether a motion was asked for before the panel was loaded.</summary>
    bool delayTween;

    // the staged entrance: the body rises, its title settles, the tabs come in one after the other
    TweenHandle? entrance;
    Transform? movePanelObj;
    Transform? moveTitleObj;
    Transform? moveTabObj;
    TabContainer? tabCont;
    readonly Queue<string> comingTabs = [];
    float panelPosY;

    /// <summary>Lets the panel pop up.</summary>
    public void onPanelTweener()
    {
        if (StartAt(new(0, 0, PANEL_DEPTH)) is not { } panel)
            return;
        panel.LocalScale = new(0.8f);
        panelTweener = Tween.Scale(panel, 1, 0.1f).Ease(Ease.OutBounce).OnComplete(() => delayTween = false);
    }

    /// <summary>Slides the panel in from the left.</summary>
    public void onPanelHorTweener()
    {
        if (StartAt(new(-200, 0, PANEL_DEPTH)) is not { } panel)
            return;
        panelTweener = Tween.MoveLocalX(panel, 0, 0.3f).Ease(Ease.OutCirc).OnComplete(() => delayTween = false);
    }

    /// <summary>Puts the parts of the staged entrance where they start.</summary>
    public void onInitMovePos()
    {
        if (NowUIPanel == null)
            return;
        EndEntrance();
        movePanelObj = NowUIPanel.Transform.Find("mianban");
        moveTitleObj = NowUIPanel.Transform.Find("title");
        if (moveTitleObj is { } title)
            title.LocalPosition += new Vector3(0, 150, 0);
        if (movePanelObj is not { } body)
            return;
        panelPosY = body.LocalPosition.Y;
        body.LocalPosition = new(body.LocalPosition.X, -UGUIUtil.getScreenHeight(), 0);
        moveTabObj = body.Find("qieye/tab");
        tabCont = moveTabObj?.Parent?.GameObject.GetComponent<TabContainer>();
        if (tabCont == null)
            return;
        foreach (var button in tabCont.tabButtons.Values)
        {
            button.Transform.LocalPosition += new Vector3(100, 0, 0);
            button.GameObject.SetActive(false);
        }
    }

    public void movePanel()
    {
        if (movePanelObj == null)
            onPanelMove();
        else
            entrance = Tween
                .MoveLocal(movePanelObj, new(movePanelObj.LocalPosition.X, panelPosY, 0), 0.2f)
                .Ease(Ease.Linear)
                .OnComplete(onPanelMove);
    }

    /// <summary>Continues the staged entrance once the body has arrived: moves the title, then the tabs.</summary>
    public void onPanelMove()
    {
        if (moveTitleObj == null)
        {
            MoveTabs();
            return;
        }
        var place = moveTitleObj.LocalPosition;
        entrance = Tween
            .MoveLocal(moveTitleObj, place - new Vector3(0, 170, 0), 0.1f)
            .Ease(Ease.Linear)
            .OnComplete(() =>
                entrance = Tween.MoveLocal(moveTitleObj, place - new Vector3(0, 150, 0), 0.1f).Ease(Ease.Linear).OnComplete(MoveTabs)
            );
    }

    /// <summary>Puts the parts in their places at once, if the panel was closed while they came in, and is shown again.</summary>
    void EndEntrance()
    {
        while (entrance is { IsPlaying: true })
            entrance.Complete(); // which starts the next part
    }

    void MoveTabs()
    {
        if (tabCont == null)
            return;
        comingTabs.Clear();
        foreach (string tab in tabCont.tabButtons.Keys)
            comingTabs.Enqueue(tab);
        MoveNextTab();
    }

    void MoveNextTab()
    {
        if (!comingTabs.TryDequeue(out string? tab) || tabCont?.tabButtons.GetValueOrDefault(tab) is not { } button)
            return;
        button.GameObject.SetActive(true);
        entrance = Tween
            .MoveLocal(button.Transform, button.Transform.LocalPosition - new Vector3(100, 0, 0), 0.1f)
            .Ease(Ease.Linear)
            .OnComplete(MoveNextTab);
    }

    Transform? StartAt(Vector3 place)
    {
        delayTween = NowUIPanel == null;
        if (NowUIPanel == null)
            return null;
        panelTweener?.Kill();
        NowUIPanel.Transform.LocalPosition = place;
        return NowUIPanel.Transform;
    }
}
