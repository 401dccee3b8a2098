/// <summary>
/// Shows its object only a while after the start. Nothing here uses it; it is kept for templates that name it. Effects use
/// <see cref="Delay"/>.
/// </summary>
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

    /// <summary>Shows the object when it returns to its pool: the return cancels the wait, and there is no second start.</summary>
    [Callable]
    public void OnDespawn() => dengdai();
}
