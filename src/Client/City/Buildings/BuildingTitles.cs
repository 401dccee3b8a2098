using BUILD;

namespace kq.city;

/// <summary>
/// Fills the titles over the buildings of one city map with count-downs and icons. A request that comes before the building has its title
/// is held until then, one for each building. Shown and held count-downs advance a tenth of a second each tick, whatever time has passed:
/// scripts correct the drift.
/// </summary>
sealed class BuildingTitles(BuildMapManager map)
{
    /// <summary>The child of a title that shows the second icon.</summary>
    public const string OtherIconPart = "otherIcon";

    /// <summary>The sprite name that stands for no icon.</summary>
    const string None = "none";

    const int TickMilliseconds = 100;
    const double TickSeconds = 0.1;

    readonly Dictionary<int, BuildingTitleInfo> shown = [];
    readonly Dictionary<int, BuildingTempTitleInfo> held = [];

    public void SetProgress(int gid, string? icon, int allTime, float start, int freeTime)
    {
        if (BuildBuildingUtil.GetBuildingTitle(gid) is not { } view)
        {
            Forget(gid); // drop the record of a deleted view: the count-down is meant for the building's next view
            Hold(
                new()
                {
                    buildingGid = gid,
                    res = icon,
                    allTime = allTime,
                    start = start,
                    freeTime = freeTime,
                }
            );
            return;
        }
        ApplyHeld(gid);
        var title = Filled(gid) ?? Fill(gid, view);
        title.buildingGid = gid;
        title.allTime = allTime;
        title.start = start;
        title.freeTime = freeTime;
        Show(title.iconSpri, false);
        SetIconSprite(title.proIconSpri, icon);
        if (start < allTime)
        {
            view.SetActive(true);
            ShowProgress(title, true);
            ShowTime(title);
        }
        StartOrStopCounting();
    }

    public void SetIcon(int gid, string? icon)
    {
        if (BuildBuildingUtil.GetBuildingTitle(gid) is not { } view)
        {
            Hold(new() { buildingGid = gid, res = icon });
            return;
        }
        if (TitleForIcon(gid, view, icon) is { } title)
        {
            title.icon = icon ?? None;
            ShowIcon(title.iconSpri, icon);
            if (IsNone(icon) && title.start >= title.allTime)
            {
                ShowProgress(title, false);
                Forget(gid);
            }
        }
        StartOrStopCounting();
    }

    /// <summary>Sets the second icon, which is shown in the place of the first.</summary>
    public void SetOtherIcon(int gid, string? icon)
    {
        if (BuildBuildingUtil.GetBuildingTitle(gid) is not { } view)
        {
            Hold(
                new()
                {
                    buildingGid = gid,
                    res = None,
                    otherRes = icon ?? None,
                }
            );
            return;
        }
        if (TitleForIcon(gid, view, icon) is { } title)
        {
            title.otherIcon = icon ?? None;
            ShowIcon(title.otherIconSpri, icon);
            if (IsNone(icon))
                BringIconBack(title);
            else
                Show(title.iconSpri, false);
        }
        else
            Show(view.Transform.Find(OtherIconPart), false); // the icon may have outlasted its record
        StartOrStopCounting();
    }

    public void Forget(int gid) => shown.Remove(gid);

    public void ClearFilled()
    {
        shown.Clear();
        TimerManager2.DelTimer(CountDownShown);
    }

    public void Clear()
    {
        ClearFilled();
        held.Clear();
        TimerManager2.DelTimer(CountDownHeld);
    }

    /// <summary>
    /// Formats a time as "01:02:05", or as "00:05" below a minute. Days have a field only when the map has a text for them.
    /// </summary>
    public string timeToStr(double seconds)
    {
        long left = (long)Math.Ceiling(seconds);
        long days = string.IsNullOrEmpty(map.dayStr) ? 0 : left / TimeSpan.SecondsPerDay;
        left -= days * TimeSpan.SecondsPerDay;
        string dayField = days > 0 ? days + map.dayStr : "";
        string minuteField = left >= 60 ? $"{left / 60 % 60:00}{map.minStr}" : "";
        return $"{dayField}{left / TimeSpan.SecondsPerHour:00}{map.hourStr}{minuteField}{left % 60:00}{map.secStr}";
    }

    static string RoundedTime(double seconds) => seconds >= 60 ? (int)(seconds / 60) + "分" : (int)seconds + "秒";

    /// <summary>
    /// Returns a building's title record; null when there is none, or the title went back to its pool with a replaced view.
    /// </summary>
    BuildingTitleInfo? Filled(int gid) => shown.TryGetValue(gid, out var title) && !title.use.IsOver ? title : null;

    /// <summary>
    /// Returns the title record for an icon request. Returns null and hides the view when there would be nothing to show.
    /// </summary>
    BuildingTitleInfo? TitleForIcon(int gid, GameObject view, string? icon)
    {
        ApplyHeld(gid);
        var title = Filled(gid) ?? (IsNone(icon) ? null : Fill(gid, view));
        view.SetActive(title != null);
        return title;
    }

    /// <summary>Creates a title record. The title's parts start hidden, except for a second icon that the building already shows.</summary>
    BuildingTitleInfo Fill(int gid, GameObject view)
    {
        var parts = view.Transform;
        var title = new BuildingTitleInfo
        {
            go = view,
            use = new ModelUse(view),
            spriteTrans = parts.Find("FillSprite"),
            timeText = parts.Find("FillText")?.GameObject.GetComponent<WorldText>(),
            freeTimeText = parts.Find("freetime")?.GameObject.GetComponent<WorldText>(),
            proIconSpri = parts.Find("FillIcon"),
            iconSpri = parts.Find("itemIcon"),
            otherIconSpri = parts.Find(OtherIconPart),
            icon = None,
            otherIcon = None,
        };
        object?[] needed = [title.spriteTrans, title.timeText, title.freeTimeText, title.proIconSpri, title.iconSpri, title.otherIconSpri];
        if (needed.Contains(null))
            LoggerHelper.Error($"the title of building {gid} needs FillSprite, FillText, freetime, FillIcon, itemIcon and otherIcon");
        title.timeText?.SortingOrder = map.TitleTextOrder;
        title.freeTimeText?.SortingOrder = map.TitleTextOrder;
        ShowProgress(title, false);
        Show(title.iconSpri, false);
        return shown[gid] = title;
    }

    void Hold(BuildingTempTitleInfo request)
    {
        held[request.buildingGid] = request;
        TimerManager2.KeepTimer(TickMilliseconds, CountDownHeld);
    }

    void StartOrStopCounting()
    {
        if (shown.Count > 0)
            TimerManager2.KeepTimer(TickMilliseconds, CountDownShown);
        else
            TimerManager2.DelTimer(CountDownShown);
    }

    void CountDownShown()
    {
        bool anyRuns = false;
        foreach (var (gid, title) in shown)
        {
            // a title without a count-down gives NaN here, which fails the test below
            double progress = title.start / title.allTime;
            if (progress <= 1 && !title.use.IsOver)
            {
                CountDown(title);
                anyRuns = true;
            }
            else
            {
                if (title.buildingGid != 0)
                    EndCountDown(title);
                if (!KeepsIcons(title))
                    Forget(gid);
            }
        }
        if (!anyRuns)
            TimerManager2.DelTimer(CountDownShown);
    }

    void ShowTime(BuildingTitleInfo title)
    {
        SpriteFill.Set(title.spriteTrans?.GameObject.GetComponent<SpriteRenderer>(), (float)(title.start / title.allTime));
        title.timeText?.Text = timeToStr(title.allTime - title.start);
    }

    void CountDown(BuildingTitleInfo title)
    {
        ShowTime(title);
        title.start = TickAfter(title.start);
        double untilFree = title.allTime - title.start - title.freeTime;
        bool isSoonFree = title.freeTime > 1 && untilFree > 0 && untilFree <= map.showFreeTime;
        if (isSoonFree)
            title.freeTimeText?.Text = RoundedTime(untilFree) + map.showFreeTxt;
        Show(title.freeTimeText?.Transform, isSoonFree);
    }

    /// <summary>Ends the building site, once for each count-down, and brings back the icon that the count-down had hidden.</summary>
    static void EndCountDown(BuildingTitleInfo title)
    {
        BuildBuildingUtil.SetBuildingCreate(title.buildingGid, false);
        title.buildingGid = 0;
        if (!title.use.IsOver)
            BringIconBack(title);
    }

    /// <summary>Shows the icon again when neither the second one nor a count-down is in its place any more.</summary>
    static void BringIconBack(BuildingTitleInfo title)
    {
        if (IsNone(title.otherIcon) && title.start >= title.allTime)
            ShowIcon(title.iconSpri, title.icon);
    }

    /// <summary>Hides the parts of a count-down, and the title too unless it has an icon to show.</summary>
    static bool KeepsIcons(BuildingTitleInfo title)
    {
        if (title.use.IsOver)
            return false;
        ShowProgress(title, false);
        bool hasIcon = !IsNone(title.icon) || !IsNone(title.otherIcon);
        title.go!.SetActive(hasIcon);
        return hasIcon;
    }

    void CountDownHeld()
    {
        if (held.Count == 0)
            TimerManager2.DelTimer(CountDownHeld);
        // loop over a copy: applying a request may run a script, which may add requests
        foreach (var request in held.Values.ToArray())
        {
            int gid = request.buildingGid;
            if (held.GetValueOrDefault(gid) != request)
                continue;
            bool isExpired = request.allTime != 0 && request.start >= request.allTime;
            if (isExpired || BuildBuildingUtil.GetBuildingTitle(gid) != null)
                ApplyHeld(gid);
            else if (request.allTime != 0)
                request.start = TickAfter(request.start);
        }
    }

    /// <summary>Returns the time one tick later, in whole milliseconds: the errors of thousands of small steps would add up.</summary>
    static double TickAfter(double seconds) => Math.Round(seconds + TickSeconds, 3);

    /// <summary>
    /// Applies a building's held request through the map, whose operations scripts may override. A new request that finds the title before
    /// the next tick calls this first, so that requests keep their order. An expired request that is held again is dropped.
    /// </summary>
    void ApplyHeld(int gid)
    {
        if (!held.Remove(gid, out var request))
            return;
        if (request.allTime != 0)
            map.SetTitlePro(gid, request.res ?? None, request.allTime, (float)request.start, request.freeTime);
        else
            map.SetTitleIcon(gid, request.res ?? None);
        if (!IsNone(request.otherRes))
            map.SetOtherIcon(gid, request.otherRes);
        held.Remove(gid);
    }

    /// <summary>Shows or hides the parts of a count-down. The free-time text only appears with a tick.</summary>
    static void ShowProgress(BuildingTitleInfo title, bool show)
    {
        Show(title.spriteTrans, show);
        Show(title.proIconSpri, show);
        Show(title.timeText?.Transform, show);
        if (!show)
            Show(title.freeTimeText?.Transform, false);
    }

    static void ShowIcon(Transform? part, string? icon)
    {
        Show(part, !IsNone(icon));
        SetIconSprite(part, icon);
    }

    static void SetIconSprite(Transform? part, string? icon)
    {
        if (!IsNone(icon) && part?.GameObject.GetComponent<SpriteRenderer>() is { } sprite)
            BuildMapTool.LoadTitleIcon(icon!, sprite);
    }

    static void Show(Transform? part, bool show) => part?.GameObject.SetActive(show);

    static bool IsNone(string? icon) => icon is null or None;
}
