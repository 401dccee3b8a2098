/// <summary>
/// Moves one property of its object from a start to an end, a step a frame while enabled. A tweener lies on a panel template, or is made
/// and used again by the Begin methods of the derived classes.
/// </summary>
[Authored]
public abstract partial class MTweener : Component
{
    public enum Method
    {
        Linear,
        EaseIn,
        EaseOut,
        EaseInOut,
        BounceIn,
        BounceOut,
    }

    public enum Style
    {
        Once,
        Loop,
        PingPong,
    }

    /// <summary>The tweener whose end callbacks are running. Tweeners that end during that time call no callbacks.</summary>
    public static MTweener? current;

    public Method method;
    public Style style;

    /// <summary>The curve that is applied after <see cref="method"/>.</summary>
    public Curve? animationCurve = Curve.Linear();
    public bool ignoreTimeScale = true;

    /// <summary>The seconds that the tween waits before it starts to move.</summary>
    public float delay;
    public float duration = 1;
    public bool steeperCurves;

    /// <summary>The tweener's group. The Begin methods use only tweeners of group 0 again.</summary>
    public int tweenGroup;
    public Callback<object?>? onFinished;
    public object? argument;

    /// <summary>The object whose callable method <see cref="callWhenFinished"/> is called at the end.</summary>
    public GameObject? eventReceiver;
    public string? callWhenFinished;

    bool started;
    float startTime;
    float _duration;
    float factor;
    float _amountPerDelta = 1000;

    /// <summary>The change of <see cref="tweenFactor"/> per second; negative when the tween runs backwards.</summary>
    public float amountPerDelta
    {
        get
        {
            if (_duration == duration)
                return _amountPerDelta;
            _duration = duration;
            return _amountPerDelta = MathF.CopySign(duration > 0 ? 1 / duration : 1000, _amountPerDelta);
        }
    }

    /// <summary>Progress of the pass, 0 to 1.</summary>
    public float tweenFactor
    {
        get => factor;
        set => factor = Math.Clamp(value, 0, 1);
    }

    public void SetFinished(Callback<object?>? finished, object? obj)
    {
        onFinished = finished;
        argument = obj;
    }

    public void RemoveOnFinished() => SetFinished(null, null);

    public void Play() => Play(true);

    public void PlayForward() => Play(true);

    public void PlayReverse() => Play(false);

    public void Play(bool forward)
    {
        _amountPerDelta = MathF.Abs(amountPerDelta) * (forward ? 1 : -1);
        Enabled = true;
        Step();
    }

    public void ResetToBeginning()
    {
        started = false;
        factor = amountPerDelta < 0 ? 1 : 0;
        Sample(factor, false);
    }

    /// <summary>Reverses the direction of a tween that is under way, else starts forward.</summary>
    public void Toggle()
    {
        _amountPerDelta = factor > 0 ? -amountPerDelta : MathF.Abs(amountPerDelta);
        Enabled = true;
    }

    public void Sample(float factor, bool isFinished)
    {
        float v = Eased(Math.Clamp(factor, 0, 1));
        OnUpdate(animationCurve?.Evaluate(v) ?? v, isFinished);
    }

    public virtual void SetStartToCurrentValue() { }

    public virtual void SetEndToCurrentValue() { }

    /// <summary>Returns the object's own tweener of this kind, or a new one, ready for a forward pass.</summary>
    public static T Begin<T>(GameObject go, float duration)
        where T : MTweener, new()
    {
        var tween = Array.Find(go.GetComponents<T>(), t => t.tweenGroup == 0) ?? go.AddComponent<T>();
        tween.started = false;
        tween.duration = duration;
        tween.factor = 0;
        tween._amountPerDelta = MathF.Abs(tween.amountPerDelta);
        tween.style = Style.Once;
        tween.animationCurve = Curve.Linear();
        tween.eventReceiver = null;
        tween.callWhenFinished = null;
        tween.Enabled = true;
        tween.EndIfTimeless();
        return tween;
    }

    /// <summary>Gives the property its value at this point of the way.</summary>
    protected abstract void OnUpdate(float factor, bool isFinished);

    /// <summary>Jumps to the end when the tween has no duration.</summary>
    protected void EndIfTimeless()
    {
        if (duration > 0)
            return;
        Sample(1, true);
        Enabled = false;
    }

    protected override void OnStart() => Step();

    protected override void OnUpdate() => Step();

    protected override void OnDisabled() => started = false;

    void Step()
    {
        float now = ignoreTimeScale ? Time.UnscaledNow : Time.Now;
        if (!started)
        {
            started = true;
            startTime = now + delay;
        }
        if (now < startTime)
            return;

        factor += (ignoreTimeScale ? Time.UnscaledDelta : Time.Delta) * amountPerDelta;
        if (style == Style.Once)
        {
            if (duration == 0 || factor > 1 || factor < 0)
            {
                Finish();
                return;
            }
        }
        else if (factor > 1)
        {
            factor -= MathF.Floor(factor);
            if (style == Style.PingPong)
                TurnRound(1 - factor);
        }
        else if (factor < 0 && style == Style.PingPong)
            TurnRound(-factor - MathF.Floor(-factor));
        Sample(factor, false);
    }

    void TurnRound(float factor)
    {
        this.factor = factor;
        _amountPerDelta = -_amountPerDelta;
    }

    void Finish()
    {
        factor = Math.Clamp(factor, 0, 1);
        Sample(factor, true);
        if (duration == 0 || factor == (_amountPerDelta > 0 ? 1 : 0))
            Enabled = false;
        if (current != null)
            return;
        current = this;
        try
        {
            onFinished?.Invoke(argument);
            if (eventReceiver != null && !string.IsNullOrEmpty(callWhenFinished))
                eventReceiver.SendMessage(callWhenFinished, this);
        }
        finally
        {
            current = null;
        }
    }

    float Eased(float v)
    {
        switch (method)
        {
            case Method.EaseIn:
                v = 1 - MathF.Sin(MathF.PI / 2 * (1 - v));
                return steeperCurves ? v * v : v;
            case Method.EaseOut:
                v = MathF.Sin(MathF.PI / 2 * v);
                return steeperCurves ? 1 - (1 - v) * (1 - v) : v;
            case Method.EaseInOut:
                v -= MathF.Sin(MathF.Tau * v) / MathF.Tau;
                if (!steeperCurves)
                    return v;
                float way = 2 * v - 1;
                float rest = 1 - MathF.Abs(way);
                return MathF.CopySign(1 - rest * rest, way) * 0.5f + 0.5f;
            case Method.BounceIn:
                return BounceLogic(v);
            case Method.BounceOut:
                return 1 - BounceLogic(1 - v);
            default:
                return v;
        }
    }

    /// <summary>The bounce curve: four parabolas, each touching 1 where the next begins.</summary>
    static float BounceLogic(float v)
    {
        var (middle, foot) = v switch
        {
            < 0.363636f => (0, 0),
            < 0.727272f => (0.545454f, 0.75f),
            < 0.90909f => (0.818181f, 0.9375f),
            _ => (0.9545454f, 0.984375f),
        };
        return 7.5625f * (v - middle) * (v - middle) + foot;
    }
}
