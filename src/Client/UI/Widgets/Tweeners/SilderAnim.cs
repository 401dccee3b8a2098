/// <summary>
/// Animates the progress bar beside it, in stages from one value to another; for level-ups it runs through full and starts again.
/// </summary>
[LuaVisible("SilderAnim"), Authored]
public sealed class SilderAnim : Component
{
    /// <summary>Seconds of each stage that is given no duration.</summary>
    const float SHORT_STAGE = 0.2f;

    public Slider? target;

    /// <summary>Seconds that the bar stays empty between two full runs.</summary>
    public float loopInter = 0.1f;

    /// <summary>The value at which the running stage begins.</summary>
    public float startVal;

    /// <summary>The value at which the running stage ends; above 1 the bar runs through full.</summary>
    public float maxValue = 1;

    /// <summary>What the bar shows when the animation is over.</summary>
    public float endVal = 0.01f;

    /// <summary>Seconds of the running stage.</summary>
    public float interval = 0.5f;

    /// <summary>Full runs still to come.</summary>
    public int looptimes;

    /// <summary>The effect that is shown while the bar fills.</summary>
    public GameObject? effGo;

    /// <summary>Called with <see cref="endVal"/> when the animation is over.</summary>
    public Action<float>? OnAnimationEnd;

    /// <summary>When the running stage began; null when none runs.</summary>
    float? starttime;

    public void SetEffectObj(GameObject? eff) => effGo = eff;

    /// <summary>
    /// Animates the bar from one value to another, through full when the second is lower. Filled to exactly 1, the bar ends at 0: the next
    /// level has begun.
    /// </summary>
    public void UpdateStatus(float stVal, float enVal, float intVal)
    {
        if (target == null)
            return;
        looptimes = 0;
        endVal = enVal >= 1 ? enVal - 1 : enVal;
        StartStage(stVal, enVal >= stVal ? enVal : enVal + 1, intVal);
        effGo?.SetActive(true);
    }

    /// <summary>Fills up so many times, then shows the value.</summary>
    public void LoopEndVal(int times, float val)
    {
        if (target == null)
            return;
        if (times < 1)
        {
            Stop();
            target.Value = val;
            effGo?.SetActive(false);
            return;
        }
        looptimes = times - 1;
        endVal = Wrapped(val);
        StartStage(target.Value, 1, SHORT_STAGE);
    }

    public void showProgess(float stval, float eval) => StartStage(stval, eval, SHORT_STAGE);

    /// <summary>Jumps to the end, without the callback.</summary>
    public void EndLoop()
    {
        Stop();
        Show(endVal);
    }

    /// <summary>Empties the bar for the pause between two runs.</summary>
    [Callable]
    public void LoopStage()
    {
        Show(0);
        Invoke(nameof(ChangeValue), loopInter);
    }

    /// <summary>Starts the next run.</summary>
    [Callable]
    public void ChangeValue()
    {
        if (looptimes < 1)
        {
            StartStage(0, endVal, SHORT_STAGE);
            effGo?.SetActive(true);
            return;
        }
        looptimes--;
        StartStage(0, 1, SHORT_STAGE);
    }

    // the slider is needed before the start too: panels set their bars when they are created
    protected override void OnCreated() => FindSlider();

    protected override void OnStart() => FindSlider();

    protected override void OnLateUpdate()
    {
        if (starttime is not { } start)
            return;
        float passed = Time.Now - start;
        if (passed <= interval)
        {
            ShowStage(passed);
            return;
        }
        starttime = null;
        effGo?.SetActive(false);
        if (looptimes > 0)
        {
            LoopStage();
            return;
        }
        Show(endVal);
        OnAnimationEnd?.Invoke(endVal);
    }

    void FindSlider() => target = GetComponent<Slider>() ?? target;

    /// <summary>Stops the running stage, and the pause between two runs: the next run would overwrite whatever comes now.</summary>
    void Stop()
    {
        starttime = null;
        CancelInvoke();
    }

    void StartStage(float from, float to, float seconds)
    {
        Stop();
        startVal = from;
        maxValue = to;
        interval = seconds;
        starttime = Time.Now;
        if (seconds <= 0)
            ShowStage(0);
    }

    void ShowStage(float passed) => Show(Wrapped(interval > 0 ? float.Lerp(startVal, maxValue, passed / interval) : maxValue));

    void Show(float value) => target?.Value = value;

    static float Wrapped(float value) => value > 1 ? value - 1 : value;
}
