/// <summary>What effect playback tells the parts of an effect.</summary>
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

/// <summary>Shows its object only a while after the start.</summary>
public partial class yanshi : Component
{
    [Authored]
    public float time;

    protected override void OnStart()
    {
        GameObject.SetActive(false);
        Invoke(nameof(dengdai), time);
    }

    [Callable]
    public void dengdai() => GameObject.SetActive(true);

    /// <summary>A give-back cancels the wait, and there is no second start.</summary>
    [Callable]
    public void OnDespawn() => dengdai();
}
