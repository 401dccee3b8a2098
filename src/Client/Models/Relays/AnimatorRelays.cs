/// <summary>The relays of a whole animator. Main thread only.</summary>
public static class AnimatorRelays
{
    static readonly List<StateRelay> found = [];

    /// <summary>
    /// Clears the relay callbacks that are methods of <paramref name="owner"/>, for a controller that goes while its model stays. Without
    /// an owner all callbacks are cleared, as when the model pool takes a model back.
    /// </summary>
    public static void ClearRelays(this Animator animator, object? owner = null)
    {
        animator.GetBehaviours(found);
        foreach (var relay in found)
            relay.Clear(owner);
        found.Clear();
    }
}
