/// <summary>For templates: a follower that is hidden and removed with its element, and stays where it stands.</summary>
[LuaVisible("UIModelObj")]
public sealed class UIModelObj : ElementFollower
{
    private protected override FollowedElement FollowedOn(GameObject element) => element.GetOrAdd<UIModelTarget>();
}
