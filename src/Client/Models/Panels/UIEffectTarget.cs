/// <summary>The component on an element that a <see cref="UIEffectFollow"/> follows.</summary>
[LuaVisible("UIEffectTarget")]
public sealed class UIEffectTarget : FollowedElement;
