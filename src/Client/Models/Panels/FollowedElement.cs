/// <summary>
/// The component on an element that has followers: tells them when the element's panel is covered or uncovered, and when the element is
/// destroyed.
/// </summary>
[LuaVisible("FollowedElement")]
public abstract class FollowedElement : Component
{
    readonly List<ElementFollower> parents = [];

    /// <summary>Null until the element is told: it may have come into a panel that is covered already.</summary>
    bool? blur;

    /// <summary>What covered the panel when the element was told; null when a script has hidden the effects of this element alone.</summary>
    CoveredPanel? cover;

    public void AddParent(ElementFollower follower)
    {
        if (!parents.Contains(follower))
            parents.Add(follower);
        if (IsBlur())
            follower.Hide();
    }

    public void RemoveParent(ElementFollower follower) => parents.Remove(follower);

    public bool IsBlur() => blur == true;

    /// <summary>Whether the element lies in a covered panel without having been told.</summary>
    internal bool IsCovered => blur == null && GameObject.GetComponentInParent<CoveredPanel>() != null;

    [Callable]
    public void OnBlur()
    {
        blur = true;
        cover = GameObject.GetComponentInParent<CoveredPanel>();
        TellFollowers(follower => follower.Hide());
    }

    [Callable]
    public void OnFocus()
    {
        blur = false;
        TellFollowers(follower => follower.Show());
    }

    /// <summary>
    /// The next panel that gets the element from the pool is not covered, so that the followers are shown again; what a script has hidden stays so.
    /// </summary>
    [Callable, LuaHidden]
    public void OnDespawn()
    {
        if (IsBlur() && cover != null)
            OnFocus();
        blur = null;
    }

    protected override void OnDestroyed() => TellFollowers(follower => follower.OnRemove());

    /// <summary>Notifies all followers. Iterates over a copy of the list, since a follower that is removed leaves the list.</summary>
    void TellFollowers(Action<ElementFollower> tell)
    {
        foreach (var follower in parents.ToArray())
            if (follower != null)
                tell(follower);
    }
}
