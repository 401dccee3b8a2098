/*
 * Passes presses and releases to two Lua functions through LuaManager.CallGuarded. The component
 * owns both functions: Held.Replace disposes the former one on assignment, and OnDestroyed empties
 * both slots the same way.
 */
namespace uiext;

/// <summary>Hands presses and releases to scripts.</summary>
[LuaVisible("PointerUpDownListener")]
public sealed class PointerUpDownListener : Component, IPointerDownHandler, IPointerUpHandler, IHearsEndWhileHidden
{
    public LuaFunctionRef? ondown
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public LuaFunctionRef? onup
    {
        get;
        set => Held.Replace(ref field, value);
    }

    [LuaHidden]
    public void OnPointerDown(PointerEventData e) => LuaManager.CallGuarded(ondown, e);

    [LuaHidden]
    public void OnPointerUp(PointerEventData e) => LuaManager.CallGuarded(onup, e);

    protected override void OnDestroyed() => ondown = onup = null;
}
