/// <summary>Sits on a state of an animator and tells the model's controller when the state is entered and left.</summary>
public abstract class StateRelay : StateBehaviour
{
    /// <summary>Empties the slots that hold a method of <paramref name="owner"/>; all of them when that is null.</summary>
    public abstract void Clear(object? owner);

    protected static T? Without<T>(T? slot, object? owner)
        where T : Delegate => owner == null || slot?.Target == owner ? null : slot;
}
