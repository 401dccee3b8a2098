/// <summary>The root of a <see cref="TweenContainer"/>'s page: tells the page's script when it slides in and out.</summary>
[LuaVisible("TweenItem")]
public sealed class TweenItem : Component
{
    public LuaBehaviour? lb => GetComponent<LuaBehaviour>();

    public void OnDragTween(object? context) => lb?.CallFunction("OnTweenOn", [context]);

    public void CloseTweenView(object? context) => lb?.CallFunction("OnTweenOff", [context]);
}
