/// <summary>Tells short presses from long ones. A long press is reported once, while the pointer is still down.</summary>
[LuaVisible("OnButtonPressed")]
public sealed class OnButtonPressed : Component, IPointerDownHandler, IPointerUpHandler, IPointerExitHandler
{
    float _delay = 0.5f;
    bool _isDown;
    float _lastIsDownTime;
    LuaFunctionRef? _shortPress;
    LuaFunctionRef? _longPress;
    object?[]? _shortParams;
    object?[]? _longParams;
    bool _isLongPressCall;

    public void SetDelayTime(float delay) => _delay = delay;

    public void SetShortPress(LuaFunctionRef? fun, object?[]? param = null)
    {
        Held.Replace(ref _shortPress, fun);
        _shortParams = param;
    }

    public void SetLongPress(LuaFunctionRef? fun, object?[]? param = null)
    {
        Held.Replace(ref _longPress, fun);
        _longParams = param;
    }

    public void OnPointerDown(PointerEventData eventData)
    {
        _isDown = true;
        _lastIsDownTime = Time.Now;
        _isLongPressCall = false;
    }

    /// <summary>Reports a short press, also when the pointer has left the element before the release.</summary>
    public void OnPointerUp(PointerEventData eventData)
    {
        _isDown = false;
        if (Time.Now - _lastIsDownTime <= _delay)
            ShortAction(eventData);
    }

    [LuaHidden]
    public void ShortAction(PointerEventData eventData) => LuaManager.Instance?.CallLuaFun(_shortPress, _shortParams);

    public void OnPointerExit(PointerEventData eventData) => _isDown = false;

    protected override void OnUpdate()
    {
        if (!_isDown || _isLongPressCall || Time.Now - _lastIsDownTime <= _delay)
            return;
        _isLongPressCall = true;
        LuaManager.Instance?.CallLuaFun(_longPress, _longParams);
    }

    protected override void OnDestroyed()
    {
        SetShortPress(null);
        SetLongPress(null);
    }
}
