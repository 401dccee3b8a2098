/// <summary>Lets its element dip along a curve and come back, again and again.</summary>
[Authored]
public class UIMoveY : Component
{
    /// <summary>The curve of the dip. The default goes down in 0.9 s and back in 0.1 s.</summary>
    public Curve? animationCurve;

    /// <summary>The depth of the dip.</summary>
    public int Delta = 5;

    float restY;
    float time;

    public static Curve CreateAnimationCurve()
    {
        const float TenDegrees = 0.17453294f;
        var curve = new Curve { After = CurveWrap.Loop };
        for (int i = 0; i < 10; i++)
            curve.Add(new CurveKey(i * 0.1f, MathF.Sin(i * TenDegrees), 0, 0));
        curve.Add(new CurveKey(1, 0, 0, 0));
        return curve;
    }

    [Callable]
    public void Init()
    {
        if (animationCurve is not { Count: > 0 })
            animationCurve = CreateAnimationCurve();
    }

    protected override void OnStart()
    {
        restY = Transform.LocalPosition.Y;
        Init();
    }

    protected override void OnUpdate()
    {
        if (animationCurve is not { Count: > 0 } curve)
        {
            LoggerHelper.Warning("Keyframs Length is 0");
            Init();
        }
        else if (time >= curve.Duration)
            time = 0;
        else
        {
            time += Time.Delta;
            Transform.LocalPosition = Transform.LocalPosition with { Y = restY - curve.Evaluate(time) * Delta };
        }
    }
}
