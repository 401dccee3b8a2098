/// <summary>
/// The root of a tab's page: tells the page's script when it is switched on and off, and waits for the script's animations.
/// </summary>
public sealed class TabItem : Component
{
    /// <summary>The seconds that an animated page waits before it opens, so that the previous page can start leaving.</summary>
    const float OPEN_DELAY = 0.1f;

    [Authored]
    public Vector3 anchorPos;

    /// <summary>Whether the page's script animates its opening and closing, and answers "CheckAni" with true when it is done.</summary>
    [Authored]
    public bool isPlayAni;

    /// <summary>The path of the page's template.</summary>
    internal string Template = "";

    /// <summary>The last switches of the page's tab bar.</summary>
    internal TabSwitches Switches = new();

    TaskHandle? animation;

    /// <summary>Whether this page was last switched on.</summary>
    bool isOn;

    /// <summary>What the page was last switched on with.</summary>
    (string Id, object? Context) latest;

    LuaBehaviour? lb => GetComponent<LuaBehaviour>();

    public void Position() => GameObject.Rect?.AnchoredPosition = new(anchorPos.X, anchorPos.Y);

    /// <param name="refreshdata">True when the page was on already: no waiting and no animation.</param>
    public void OnTabSwitch(bool on, string id, object? context, string prefab, bool refreshdata)
    {
        if (on)
            Switches.LastOn = prefab;
        else
            Switches.LastOff = prefab;
        Switches.LastWasOn = isOn = on;
        if (on)
            latest = (id, context);
        GameObject.SetActive(on || isPlayAni);
        if (isPlayAni)
            Run(WaitForOn(on, id, context, prefab, refreshdata));
        else
            lb?.CallFunction(on ? "OnTabOn" : "OnTabOff", [id, context]);
    }

    /// <summary>
    /// Returns whether the script's "CheckAni" says that its animation is over: true unless the first result is false or nil.
    /// </summary>
    public bool PlayAni(bool on) => lb?.CallMethod("CheckAni", [on]) is not [false or null, ..];

    /// <summary>
    /// Starts a task that goes on while the panel is hidden: else the panel would come back with the old page over the new one.
    /// </summary>
    TaskHandle Run(IEnumerator steps) => StartTask(steps, TaskLife.UntilDestroyed);

    IEnumerator WaitForOn(bool on, string id, object? context, string prefab, bool refreshdata)
    {
        while (!Switches.LastWasOn) // a page that leaves waits until it is known which one comes
            yield return null;
        if (on && !refreshdata)
            yield return Wait.Seconds(OPEN_DELAY);
        if (on && !isOn) // left again before it could open
            yield break;
        if (on) // a refresh during the wait has brought newer data
            (id, context) = latest;
        if (Switches.LastOff == Switches.LastOn && prefab == Switches.LastOn) // two tabs of this page
        {
            lb?.CallFunction(on ? "OnTabCurOn" : "OnTabCurOff", [id, context]);
            yield break;
        }
        if (!refreshdata)
        {
            StopTask(animation);
            animation = Run(WaitAniFinish(on, prefab));
        }
        lb?.CallFunction(on ? "OnTabOn" : "OnTabOff", [id, context]);
    }

    IEnumerator WaitAniFinish(bool on, string prefab)
    {
        bool over;
        do
        {
            over = PlayAni(on);
            yield return null;
        } while (!over);
        bool isBack = !on && prefab == Switches.LastOn;
        if (!isBack)
            GameObject.SetActive(on);
    }
}

/// <summary>Whether a tab bar's last switch was to on, and the templates of the pages that it last switched on and off.</summary>
sealed class TabSwitches
{
    public bool LastWasOn;
    public string LastOn = "";
    public string LastOff = "";
}
