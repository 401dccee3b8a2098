/// <summary>Says when a flip-book animation shows its next frame: at most one for each frame that is drawn.</summary>
public struct FrameClock
{
    float gathered;

    public bool Tick(int framesPerSecond)
    {
        if (framesPerSecond <= 0)
            return false;
        gathered += Time.Delta;
        float period = 1f / framesPerSecond;
        if (gathered <= period)
            return false;
        gathered -= period;
        return true;
    }
}

/// <summary>Counts a slider up in steps.</summary>
[LuaVisible("SliderAnimation"), Authored]
public class SliderAnimation : Component
{
    const float FirstStepDelay = 0.1f;

    public Slider? sliderGo;

    /// <summary>The value reached so far.</summary>
    public float minValue;
    public float maxValue;

    /// <summary>The size of a step, and the seconds between two.</summary>
    public float speed;

    /// <summary>Gets <see cref="maxValue"/>; the slider itself stays one step short of it.</summary>
    public Action<float>? OnAnimationEnd;

    /// <summary>Replaces a running count.</summary>
    public void StartAnimation(Slider sliderGo, float minValue, float maxValue, float speed)
    {
        this.sliderGo = sliderGo;
        this.minValue = minValue;
        this.maxValue = maxValue;
        this.speed = speed;
        InvokeRepeating(nameof(ChangeValue), FirstStepDelay, speed);
    }

    [Callable]
    public void ChangeValue()
    {
        minValue += speed;
        if (minValue >= maxValue)
        {
            CancelInvoke(nameof(ChangeValue));
            OnAnimationEnd?.Invoke(maxValue);
        }
        else if (sliderGo != null)
            sliderGo.Value = minValue;
    }

    protected override void OnDestroyed() => OnAnimationEnd = null;
}

/// <summary>Moves its object around an ellipse, against the clock.</summary>
[LuaVisible("RoundAction"), Authored]
public class RoundAction : Component
{
    /// <summary>The vertical radius.</summary>
    public float _radius_length = 20;
    public float _radius_lengthX = 30;

    /// <summary>Radians a second.</summary>
    public float _angle_speed = 2;
    public float temp_angle;

    /// <summary>The position that was set last.</summary>
    public Vector3 _pos_new;
    public Vector3 _center_pos;

    /// <summary>The centre is where the object stands at the start.</summary>
    public bool _round_its_center = true;
    public bool isStart;

    protected override void OnStart()
    {
        if (_round_its_center)
            _center_pos = Transform.LocalPosition;
    }

    protected override void OnUpdate()
    {
        if (!isStart)
            return;
        temp_angle += _angle_speed * Time.Delta;
        var (sin, cos) = MathF.SinCos(temp_angle);
        _pos_new = new Vector3(_center_pos.X + cos * _radius_lengthX, _center_pos.Y + sin * _radius_length, Transform.LocalPosition.Z);
        Transform.LocalPosition = _pos_new;
    }
}

/// <summary>A row of a list, named "item" and its number, that shows its content only near the list's window.</summary>
[Authored]
public class UIMaskItemMono : Component
{
    public GameObject showContainer;

    /// <summary>Of a row.</summary>
    public float height;

    /// <summary>Of the window.</summary>
    public float maskHeight;
    public float lastY = -9999;
    public int index = -1;

    /// <summary>The row knows its number.</summary>
    public bool isShow;

    protected override void OnStart()
    {
        if (!int.TryParse(Name.Replace("item", ""), out int number))
            return;
        index = number;
        isShow = true;
    }

    protected override void OnUpdate()
    {
        if (!isShow || height <= 0 || Transform.Parent is not { } rows)
            return;
        float scrolled = rows.LocalPosition.Y;
        if (Math.Abs(scrolled - lastY) <= 0.01f)
            return;
        float bottom = height * (index + 1);
        showContainer.SetActive(scrolled < bottom && bottom < scrolled + maskHeight + 2 * height);
        lastY = scrolled;
    }
}

/// <summary>Lets its element dip along a curve and come back, again and again.</summary>
[Authored]
public class UIMoveY : Component
{
    /// <summary>Without one: down in 0.9 s, back in 0.1 s.</summary>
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

/// <summary>Lets its object float up and down on a sine.</summary>
[LuaVisible("MoveObjectScript"), Authored]
public class MoveObjectScript : Component
{
    /// <summary>The phase, in radians.</summary>
    public float moveY;
    public float speed = 7.34f;

    /// <summary>The amplitude.</summary>
    public float lengh = 11.69f;
    public Vector3 initPos;
    public bool isStart;

    protected override void OnStart() => initPos = Transform.LocalPosition;

    protected override void OnUpdate()
    {
        if (!isStart)
            return;
        moveY += Time.Delta * speed;
        Transform.LocalPosition = new Vector3(Transform.LocalPosition.X, initPos.Y + lengh * MathF.Sin(moveY), 0);
    }
}

/// <summary>Lets its object drift up and down at an even pace.</summary>
[LuaVisible("MoveUpDown"), Authored]
public class MoveUpDown : Component
{
    const float StartSpeed = 0.6f;

    public bool move;
    public Vector3 startMoveVec;

    /// <summary>Units a frame, not a second.</summary>
    public float speed = StartSpeed;

    /// <summary>The distance from the start at which it turns.</summary>
    public int border = 10;

    [Callable]
    public void DoMove()
    {
        move = true;
        startMoveVec = Transform.LocalPosition;
        speed = StartSpeed;
    }

    [Callable]
    public void StopMove() => move = false;

    protected override void OnUpdate()
    {
        if (!move)
            return;
        Transform.LocalPosition += new Vector3(0, speed, 0);
        if (Math.Abs(Transform.LocalPosition.Y - startMoveVec.Y) >= border)
            speed = -speed;
    }
}

/// <summary>Slides a background up or down by a fixed distance, once for each time that a flag is set.</summary>
[LuaVisible("TransLateBackground"), Authored]
public class TransLateBackground : Component
{
    const float Distance = 460;

    /// <summary>Seconds of a slide.</summary>
    public float mTime = 1;

    /// <summary>Wins when both are set.</summary>
    public bool isMoveUp;
    public bool isMoveDown;

    protected override void OnUpdate()
    {
        if (!isMoveUp && !isMoveDown)
            return;
        Tween.MoveLocalY(Transform, Transform.LocalPosition.Y + (isMoveUp ? Distance : -Distance), mTime);
        isMoveUp = isMoveDown = false;
    }
}

/// <summary>A picture over the whole screen that fades out behind a particle effect.</summary>
[Authored]
public class dougouTexture : Component
{
    const float FaintestAlpha = 0.01f;

    /// <summary>Particles live this many times as long as the fade.</summary>
    const float ParticleLifetimes = 100;

    public RawImage image;
    public Canvas? cas;

    /// <summary>Seconds of the fade.</summary>
    public float tm = 1;
    public ParticleSystem effect;

    /// <summary>The ease of the fade.</summary>
    public int e = Ease.InQuart;

    [Callable]
    public void DOFade()
    {
        Tween.KillAll(image); // the end of an earlier fade would hide the picture too soon
        image.GameObject.SetActive(true);
        image.Color = image.Color.WithAlpha(1);
        effect.StartLifetime = tm * ParticleLifetimes;
        effect.GameObject.SetActive(false);
        effect.GameObject.SetActive(true);
        Tween.Alpha(image, FaintestAlpha, tm).Ease(e).OnComplete(() => image.GameObject.SetActive(false));
    }
}

/// <summary>The effect markers along a trial track, which scripts switch on and off. All start hidden.</summary>
[LuaVisible("ShiLianGuiJiCtrl"), Authored]
public class ShiLianGuiJiCtrl : Component
{
    public GameObject?[] effectPoints = new GameObject?[10];

    /// <summary>An index outside the markers is the caller's error.</summary>
    public void ShowEffectByIndex(int index, bool show) => effectPoints[index]?.SetActive(show);

    protected override void OnCreated()
    {
        foreach (var point in effectPoints)
            point?.SetActive(false);
    }
}
