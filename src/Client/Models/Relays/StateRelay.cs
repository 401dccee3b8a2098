/// <summary>Sits on a state of an animator and tells the model's controller when the state is entered and left.</summary>
public abstract class StateRelay : StateBehaviour
{
    /// <summary>Clears the callbacks that are methods of <paramref name="owner"/>; all callbacks when the owner is null.</summary>
    public abstract void Clear(object? owner);

    protected static T? Without<T>(T? slot, object? owner)
        where T : Delegate => owner == null || slot?.Target == owner ? null : slot;
}
