namespace uiext;

/// <summary>Selects what lies under the pointer when it is released, and tells a script.</summary>
[LuaVisible("SelectListener")]
public sealed class SelectListener : Component, IPointerDownHandler, IPointerUpHandler, ISelectHandler
{
    public LuaFunctionRef? func
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public LuaTableRef? target
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public object? data
    {
        get;
        set => Held.Replace(ref field, value);
    }

    [LuaHidden]
    public void OnPointerUp(PointerEventData e)
    {
        if (e.Dragging)
            return;
        if (e.PointerEnter != null && EventSystem.Current is { } events)
            events.Selected = e.PointerEnter;
        if (target is { IsSet: true })
            func?.Invoke(target, data);
        else
            func?.Invoke(data);
    }

    /// <summary>Does nothing: a release is sent only to an object that takes the press.</summary>
    [LuaHidden]
    public void OnPointerDown(PointerEventData e) { }

    /// <summary>Does nothing: only an object that can be selected stays so when it is pressed again.</summary>
    [LuaHidden]
    public void OnSelect(PointerEventData e) { }

    protected override void OnDestroyed()
    {
        func = null;
        target = null;
        data = null;
    }
}
