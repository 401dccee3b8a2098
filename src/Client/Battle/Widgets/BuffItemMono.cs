/// <summary>Lets a buff icon blink while it is shown.</summary>
[Authored]
public partial class BuffItemMono : Component
{
    const float FAINTEST = 0.01f;

    /// <summary>The duration of one fade, in seconds.</summary>
    public float duration = 1;

    /// <summary>A <see cref="CurveData"/> that eases the fade.</summary>
    public EngineObject? curveObj;

    TweenHandle? tw;
    CanvasGroup? cg;

    /// <summary>Starts the blinking anew, fully opaque.</summary>
    [Callable]
    public void PlayAnim()
    {
        if (cg == null)
            return;
        tw?.Kill();
        cg.Alpha = 1;
        tw = Tween.Alpha(cg, FAINTEST, duration).Loops(-1, yoyo: true);
        if (curveObj is CurveData { cure: { } curve })
            tw.Ease(curve);
    }

    protected override void OnStart()
    {
        cg = GameObject.GetOrAdd<CanvasGroup>();
        PlayAnim();
    }

    protected override void OnEnabled() => PlayAnim();

    protected override void OnDisabled() => tw?.Kill();
}
