using System.Globalization;

/// <summary>The callback of a finished tip; gets the index that the item was given.</summary>
public delegate void TipsFinish(object lindex);

/// <summary>A row of the floating tips: it rises over the interface, fades and is gone. The row's canvas counts in screen pixels.</summary>
[Authored]
public partial class TipsItem : Component
{
    const int STEP = 50;

    public Text txt;

    /// <summary>Seconds of fading out.</summary>
    public float time = 1;

    /// <summary>Seconds of rising.</summary>
    public float speed = 0.5f;
    public int ease = Ease.InOutQuart;
    TipsFinish? finishcallback;
    bool upping;
    int lindex;
    float curtime;
    float durtime;

    public void ShowTips(string str, TipsFinish? callback, int index)
    {
        curtime = Time.Now;
        lindex = index;
        upping = true;
        finishcallback = callback;
        txt.text = str;
        Rise(0);
    }

    /// <summary>Raises the tip by so many steps to make room for later ones. The tip ends no later for that.</summary>
    public void ShowTips2(int num)
    {
        if (!upping)
            return;
        durtime = Time.Now - curtime;
        Rise(num);
    }

    public void OnFinished(object? obj)
    {
        upping = false;
        Destroy(GameObject);
        finishcallback?.Invoke(lindex);
    }

    /// <summary>Destroys the tip without its callback.</summary>
    public void DestroyItem()
    {
        upping = false;
        Destroy(GameObject);
    }

    /// <summary>Returns the seconds that the next tip stays: scripts may set the time for one tip.</summary>
    internal static float TakeShowTime(float usual)
    {
        const string KEY = "ShowLableTipsTime";
        if (Prefs.Has(KEY))
            usual =
                float.TryParse(Prefs.GetString(KEY), CultureInfo.InvariantCulture, out float asked) && float.IsFinite(asked) ? asked : 1;
        Prefs.SetString(KEY, "1");
        return usual;
    }

    void Rise(int steps)
    {
        Tween.KillAll(Transform);
        int height = Screen.Height - Screen.Height / 4 + steps * STEP;
        Tween.MoveY(Transform, height, speed).Unscaled().Ease(ease).OnComplete(OnAlpha);
    }

    /// <summary>Fades the tip out. A fade that has begun goes on from its current alpha.</summary>
    void OnAlpha()
    {
        time = TakeShowTime(time);
        var tween = MTweenAlpha.Begin(GameObject, time - durtime, 0.01f);
        tween.SetFinished(OnFinished, null);
        tween.PlayForward();
    }
}
