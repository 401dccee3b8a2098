/// <summary>
/// The component on an element that has followers: tells them when the element's panel is covered or uncovered, and when the element is
/// destroyed.
/// </summary>
[LuaVisible("FollowedElement")]
public abstract class FollowedElement : Component
{
    readonly List<ElementFollower> parents = [];
    bool blur;

    public void AddParent(ElementFollower follower)
    {
        if (!parents.Contains(follower))
            parents.Add(follower);
        if (blur)
            follower.Hide();
    }

    public void RemoveParent(ElementFollower follower) => parents.Remove(follower);

    public bool IsBlur() => blur;

    [Callable]
    public void OnBlur()
    {
        blur = true;
        TellFollowers(follower => follower.Hide());
    }

    [Callable]
    public void OnFocus()
    {
        blur = false;
        TellFollowers(follower => follower.Show());
    }

    /// <summary>The next panel that gets the element from the pool is not covered.</summary>
    [Callable, LuaHidden]
    public void OnDespawn() => blur = false;

    protected override void OnDestroyed() => TellFollowers(follower => follower.OnRemove());

    /// <summary>Notifies all followers. Iterates over a copy of the list, since a follower that is removed leaves the list.</summary>
    void TellFollowers(Action<ElementFollower> tell)
    {
        foreach (var follower in parents.ToArray())
            if (follower != null)
                tell(follower);
    }
}
