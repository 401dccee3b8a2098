/// <summary>Tells short presses from long ones. A long press is reported once, while the pointer is still down.</summary>
[LuaVisible("OnButtonPressed")]
public sealed class OnButtonPressed : Component, IPointerDownHandler, IPointerUpHandler, IPointerExitHandler
{
    float delay = 0.5f;
    bool isDown;
    float lastIsDownTime;
    LuaFunctionRef? shortPress;
    LuaFunctionRef? longPress;
    object?[]? shortParams;
    object?[]? longParams;
    bool isLongPressCall;

    public void SetDelayTime(float delay) => this.delay = delay;

    public void SetShortPress(LuaFunctionRef? fun, object?[]? param = null)
    {
        Held.Replace(ref shortPress, fun);
        shortParams = param;
    }

    public void SetLongPress(LuaFunctionRef? fun, object?[]? param = null)
    {
        Held.Replace(ref longPress, fun);
        longParams = param;
    }

    public void OnPointerDown(PointerEventData eventData)
    {
        isDown = true;
        lastIsDownTime = Time.Now;
        isLongPressCall = false;
    }

    /// <summary>Reports a short press, also when the pointer has left the element before the release.</summary>
    public void OnPointerUp(PointerEventData eventData)
    {
        isDown = false;
        if (Time.Now - lastIsDownTime <= delay)
            ShortAction(eventData);
    }

    [LuaHidden]
    public void ShortAction(PointerEventData eventData) => LuaManager.Instance?.CallLuaFun(shortPress, shortParams);

    public void OnPointerExit(PointerEventData eventData) => isDown = false;

    /// <summary>Ends the press without a call: when a panel comes back, the pointer has long been lifted.</summary>
    protected override void OnDisabled()
    {
        isDown = false;
        lastIsDownTime = float.NegativeInfinity;
    }

    protected override void OnUpdate()
    {
        if (!isDown || isLongPressCall || Time.Now - lastIsDownTime <= delay)
            return;
        isLongPressCall = true;
        LuaManager.Instance?.CallLuaFun(longPress, longParams);
    }

    protected override void OnDestroyed()
    {
        SetShortPress(null);
        SetLongPress(null);
    }
}
