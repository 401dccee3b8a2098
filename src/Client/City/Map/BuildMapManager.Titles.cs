using kq.city;

// The titles over buildings with their count-downs, and effects on the map.
public partial class BuildMapManager
{
    /// <summary>How many seconds before the free part of a count-down the free-time text appears.</summary>
    public int showFreeTime = 900;
    public string showFreeTxt = "可免费";
    public string dayStr = "";
    public string hourStr = ":";
    public string minStr = ":";
    public string secStr = "";

    internal Transform? titleParent;

    internal int TitleTextOrder => BuildingIconOrder + 5;

    internal BuildingTitles Titles => field ??= new(this);

    /// <summary>Creates the title of an object on an object layer. Returns null when the template cannot be loaded.</summary>
    public Transform? CreateTitle(int id, int tp, string titleName, bool titleShow)
    {
        if (luaScript?.OnCreateTitle is { IsSet: true } instead)
            return instead.Ask<Transform?>([id, tp, titleName, titleShow], nameof(luaScript.OnCreateTitle));
        if (PooledViews.Load(titleName) is not { } title)
            return null;
        title.Name = TemplatePath.Last(titleName);
        title.SetActive(titleShow);
        TemplateCopies.WakeScript(title);
        if (title.GetComponent<LuaBehaviour>() is { } script)
            titleCb.Report(id, tp, true, script.tb);
        return title.Transform;
    }

    public void DisposeTitle(int id, int type, Transform? title)
    {
        GameObjectUtil.DisposeGameObject(title?.GameObject);
        titleCb.Report(id, type, false);
    }

    /// <param name="callback">Called for each title of an object layer that is created or disposed.</param>
    public void SetTitleConfig(Transform? parent, LuaFunctionRef? callback)
    {
        titleParent = parent;
        Held.Replace(ref titleCb, callback);
    }

    /// <summary>Shows a count-down over a building. Times are seconds.</summary>
    /// <param name="start">The part of <paramref name="allTime"/> that is done.</param>
    /// <param name="freeTime">The last part, which the player may skip for free.</param>
    public void SetTitlePro(int gid, string proIconSpriteName, int allTime, float start, int freeTime)
    {
        if (luaScript?.OnSetTitlePro is { IsSet: true } instead)
            instead.Call(gid, proIconSpriteName, allTime, start, freeTime);
        else
            Titles.SetProgress(gid, proIconSpriteName, allTime, start, freeTime);
    }

    /// <param name="icon">The sprite name; "none" removes the icon.</param>
    public void SetTitleIcon(int gid, string icon)
    {
        if (luaScript?.OnSetTitleIcon is { IsSet: true } instead)
            instead.Invoke(gid, icon);
        else
            Titles.SetIcon(gid, icon);
    }

    public void SetOtherIcon(int gid, string icon)
    {
        if (luaScript?.OnSetOtherIcon is { IsSet: true } instead)
            instead.Invoke(gid, icon);
        else
            Titles.SetOtherIcon(gid, icon);
    }

    /// <summary>Stops all count-downs. Titles that wait for their building stay.</summary>
    public void ClearTimer() => Titles.ClearFilled();

    public virtual int PlayEffect(
        string effectName,
        Transform? bindTf,
        int ownId,
        Vector3 pos,
        float liveTime,
        float delayTime,
        Vector3 worldUp,
        float scale,
        int sortingOrder,
        bool alphaDispose,
        Vector3 forceAngle
    ) =>
        EffectManager
            .GetInst()
            .CreateEffect3(
                effectName,
                bindTf != null ? bindTf : null,
                pos,
                worldUp,
                forceAngle,
                ownId,
                liveTime,
                delayTime,
                scale,
                sortingOrder,
                Layers.SlgMap,
                alphaDispose
            );

    public virtual void RemoveEffect(int index) => EffectManager.GetInst().RemoveEffect(index);

    /// <summary>Cross-fades from the previous overlay of <see cref="openSR"/> to the one at this index.</summary>
    public void OpenSREffect(int index)
    {
        if (index < 1 || index >= openSR.Length || openSR[index - 1] == null || openSR[index] == null)
            return;
        FadeOverlay(openSR[index - 1]!, 1, 0);
        FadeOverlay(openSR[index]!, 0, 1);
    }

    void FadeOverlay(SpriteRenderer overlay, float from, float to)
    {
        overlay.GameObject.SetActive(true);
        overlay.Color = Color.White.WithAlpha(from);
        Tween.KillAll(overlay);
        Tween.Alpha(overlay, to, openFadeTime);
    }
}
