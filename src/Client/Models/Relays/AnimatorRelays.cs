/// <summary>The relays of a whole animator. Main thread only.</summary>
public static class AnimatorRelays
{
    static readonly List<StateRelay> found = [];

    /// <summary>
    /// For a controller that goes while its model stays: empties the slots that hold methods of <paramref name="owner"/>. Without an
    /// owner it empties all, as the model pool does at a give-back.
    /// </summary>
    public static void ClearRelays(this Animator animator, object? owner = null)
    {
        animator.GetBehaviours(found);
        foreach (var relay in found)
            relay.Clear(owner);
        found.Clear();
    }
}
