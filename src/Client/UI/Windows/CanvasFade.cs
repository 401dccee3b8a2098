/// <summary>Fades an object's elements through its canvas group, a step a frame.</summary>
public sealed class CanvasFade : Component
{
    public delegate void FadeFinish(object?[]? param);

    const float WHOLE = 1;
    const float HALF = 0.5f;
    const float ALMOST_NOTHING = 0.01f;

    CanvasGroup? cg;

    /// <summary>The alpha that the running fade leads to; null at rest.</summary>
    float? goal;

    internal bool IsFadingOff => goal < WHOLE;

    /// <summary>The seconds that a fade from alpha 0 to 1 takes.</summary>
    float fakeouttime = 0.3f;
    FadeFinish? finishcallback;
    object?[]? cparam;

    // the overloads without a callback keep the callback that was given before
    public void FadeOn(float time) => Begin(time, WHOLE);

    /// <summary>Fades down to half alpha.</summary>
    public void FadeOff(float time) => Begin(time, HALF);

    /// <summary>Fades to an alpha of almost 0, at which the object can still be hit. Never calls the callback.</summary>
    public void FadeOfftozero(float time) => Begin(time, ALMOST_NOTHING);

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
        goal = null;
        finishcallback = null;
        cparam = null;
        if (cg != null)
            cg.Alpha = 1;
    }

    /// <summary>Moves the alpha one frame towards its goal. The fade ends in the frame after the last step.</summary>
    protected override void OnUpdate()
    {
        if (cg == null || goal is not { } end)
            return;
        float step = fakeouttime > 0 ? Time.Delta / fakeouttime : 1;
        if (end == WHOLE && cg.Alpha < end)
            cg.Alpha = Math.Min(end, cg.Alpha + step);
        else if (end != WHOLE && cg.Alpha > end)
            cg.Alpha = Math.Max(end, cg.Alpha - step);
        else
        {
            goal = null;
            if (end != ALMOST_NOTHING)
                finishcallback?.Invoke(cparam);
        }
    }

    void Begin(float time, float end)
    {
        fakeouttime = time;
        goal = end;
        if (cg == null)
            cg = GameObject.GetOrAdd<CanvasGroup>();
    }
}
