using kq.city;
using kq.res;

/// <summary>A small panel in the world, over a map object: an icon, a bar that fills, and the time that is left.</summary>
[LuaVisible, Authored]
public class ZFTitle : Component
{
    const int TickMilliseconds = 100;

    public Transform? icon;

    // the bar
    public Transform? spriteTrans;
    public SpriteRenderer? sr;

    public WorldText? timeText;
    public int TextMeshOrder = 460;

    // the suffixes of the hours, the minutes and the seconds in the time text
    public string hourStr = ":";
    public string minStr = ":";
    public string secStr = "";

    // the countdown's length and the part that has passed, in seconds; a float that holds days could not take steps of a tenth
    public float allTime;
    public double pastTime;

    /// <summary>
    /// Counts down from <paramref name="all"/> seconds, of which some have passed. Without a length it hides bar and text.
    /// </summary>
    public void StartPro(float all, float past)
    {
        allTime = all;
        pastTime = past;
        StopTimer();
        SetProShow(all > 0);
        if (!(all > 0))
            return;
        SetPrecent();
        TimerManager2.AddTimer(0, TickMilliseconds, SetPrecent);
    }

    /// <summary>Shows or hides icon, bar and text. Hiding also stops the countdown.</summary>
    public void SetAllShow(bool show)
    {
        SetIconShow(show);
        SetProShow(show);
        if (!show)
            StopTimer();
    }

    public void SetIconShow(bool show) => icon?.GameObject.SetActive(show);

    public void SetProShow(bool show)
    {
        if (spriteTrans == null || timeText == null)
            return;
        spriteTrans.GameObject.SetActive(show);
        timeText.GameObject.SetActive(show);
    }

    protected override void OnStart()
    {
        if (spriteTrans != null)
            AssetLoader2.Instance?.ReplaceShaderGo(spriteTrans.GameObject, "", SpriteFill.BarShader);
        timeText?.SortingOrder = TextMeshOrder;
    }

    protected override void OnDestroyed() => StopTimer();

    void StopTimer() => TimerManager2.DelTimer(SetPrecent);

    void SetPrecent()
    {
        if (sr == null)
            return;
        double done = pastTime / allTime;
        SpriteFill.Set(sr, (float)done);
        timeText?.Text = TimeText(allTime - pastTime);
        pastTime = Math.Round(pastTime + TickMilliseconds / 1000.0, 3); // or the errors of thousands of steps would add up
        if (done >= 1)
            StopTimer();
    }

    /// <summary>Formats a time in whole seconds, rounded up. Hours and minutes appear only when there are any.</summary>
    string TimeText(double seconds)
    {
        int total = Math.Max(0, (int)Math.Ceiling(seconds));
        string hours = total >= 3600 ? $"{total / 3600:00}{hourStr}" : "";
        string minutes = total >= 60 ? $"{total / 60 % 60:00}{minStr}" : "";
        return $"{hours}{minutes}{total % 60:00}{secStr}";
    }
}
