/// <summary>On an element that has followers: passes on to them that its panel is covered or uncovered, and that it goes.</summary>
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

    protected override void OnDestroyed() => TellFollowers(follower => follower.OnRemove());

    /// <summary>Walks a copy, since a follower that is removed leaves the list.</summary>
    void TellFollowers(Action<ElementFollower> tell)
    {
        foreach (var follower in parents.ToArray())
            if (follower != null)
                tell(follower);
    }
}
