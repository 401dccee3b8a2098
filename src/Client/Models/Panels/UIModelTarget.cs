/// <summary>The component on an element that a <see cref="UIModelObj"/> belongs to.</summary>
[LuaVisible("UIModelTarget")]
public sealed class UIModelTarget : FollowedElement;
