/// <summary>Counts a slider up in steps.</summary>
[LuaVisible("SliderAnimation"), Authored]
public class SliderAnimation : Component
{
    const float FirstStepDelay = 0.1f;

    public Slider? sliderGo;

    /// <summary>The value reached so far.</summary>
    public float minValue;
    public float maxValue;

    /// <summary>Both the amount that each step adds and the seconds between two steps.</summary>
    public float speed;

    /// <summary>Called with <see cref="maxValue"/> when the count ends; the slider itself stays one step short of that value.</summary>
    public Action<float>? OnAnimationEnd;

    /// <summary>Starts counting, in place of a running count.</summary>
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
