/// <summary>Marks the container of an effect, so that the effect ends when the model that it hangs on goes back to its pool.</summary>
public sealed partial class EffectContainer : Component
{
    public int handle;

    [Callable]
    public void OnDespawn() => EffectManager.GetInst().RemoveEffect(handle);
}
