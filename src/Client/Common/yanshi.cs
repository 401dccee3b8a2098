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
