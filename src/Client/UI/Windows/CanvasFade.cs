/// <summary>Fades an object's elements through its canvas group, a step a frame.</summary>
public sealed class CanvasFade : Component
{
    public delegate void FadeFinish(object?[]? param);

    const float HALF = 0.5f;
    const float ALMOST_NOTHING = 0.01f;

    CanvasGroup? cg;
    bool istoon;
    bool istooff;
    bool istooffzero;

    /// <summary>The seconds that a fade from alpha 0 to 1 takes.</summary>
    float fakeouttime = 0.3f;
    FadeFinish? finishcallback;
    object?[]? cparam;

    // the overloads without a callback keep the callback that was given before
    public void FadeOn(float time) => Begin(time, on: true);

    /// <summary>Fades down to half alpha.</summary>
    public void FadeOff(float time) => Begin(time, off: true);

    /// <summary>Fades to an alpha of almost 0, at which the object can still be hit. Never calls the callback.</summary>
    public void FadeOfftozero(float time) => Begin(time, zero: true);

    public void FadeOn(float time, FadeFinish? callback, object?[]? param)
    {
        FadeOn(time);
        finishcallback = callback;
        cparam = param;
    }

    public void FadeOff(float time, FadeFinish? callback, object?[]? param)
    {
        FadeOff(time);
        finishcallback = callback;
        cparam = param;
    }

    /// <summary>Ends the fade without its callback, and makes the object wholly visible at once.</summary>
    public void Stop()
    {
        istoon = istooff = istooffzero = false;
        finishcallback = null;
        cparam = null;
        if (cg != null)
            cg.Alpha = 1;
    }

    protected override void OnUpdate()
    {
        if (cg == null)
            return;
        if (istoon)
            Step(ref istoon, 1, finishcallback);
        else if (istooff)
            Step(ref istooff, HALF, finishcallback);
        else if (istooffzero)
            Step(ref istooffzero, ALMOST_NOTHING, null);
    }

    /// <summary>Moves the alpha one frame towards its end. The fade ends in the frame after the last step.</summary>
    void Step(ref bool running, float end, FadeFinish? finished)
    {
        float step = fakeouttime > 0 ? Time.Delta / fakeouttime : 1;
        float alpha = cg!.Alpha;
        bool rising = end == 1;
        if (rising ? alpha < end : alpha > end)
        {
            cg.Alpha = rising ? Math.Min(end, alpha + step) : Math.Max(end, alpha - step);
            return;
        }
        running = false;
        finished?.Invoke(cparam);
    }

    void Begin(float time, bool on = false, bool off = false, bool zero = false)
    {
        fakeouttime = time;
        istoon = on;
        istooff = off;
        istooffzero = zero;
        if (cg == null)
            cg = GameObject.GetOrAdd<CanvasGroup>();
    }
}
