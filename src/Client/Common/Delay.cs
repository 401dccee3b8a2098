/// <summary>The calls that the parts of an effect get when the effect is reset and when it begins.</summary>
public interface IEffectInterface
{
    void onReset();
    void begin();
}

/// <summary>Hides its object when the effect begins and shows it a while later.</summary>
public partial class Delay : Component, IEffectInterface
{
    [Authored]
    public float delayTime = 1;

    public void onReset() { }

    [Callable]
    public void begin()
    {
        GameObject.SetActive(false);
        Invoke(nameof(DelayFunc), delayTime);
    }

    [Callable]
    public void DelayFunc() => GameObject.SetActive(true);
}
