/*
 * Connects pointer events of UI objects to callbacks. ClickListener and PressListener call host
 * delegates, PointerUpDownListener and SelectListener call Lua functions, and DragListener calls
 * both. Script values are stored through Held.Replace, which releases the former value, and the
 * components that keep them set them to null in OnDestroyed. EventGraphic gives an object without
 * a picture a surface that pointers can hit.
 */
namespace uiext;

/// <summary>Tells host code of clicks on its object, and of the pointer coming and going. A drag is none of these.</summary>
public sealed class ClickListener : Component, IPointerClickHandler, IPointerEnterHandler, IPointerExitHandler
{
    public Callback<GameObject>? onClick,
        onHover,
        onExit;

    public void OnPointerClick(PointerEventData e)
    {
        // Without an onClick the click is not recorded either, so the record holds only clicks
        // that had a receiver.
        if (e.Dragging || onClick == null)
            return;
        // Broadcast before the callback, which may change or destroy the object.
        if (GameConfig.isOpenAllClickRecord)
            Messenger.Broadcast("OnRecordPlayerClick", GameObject, 1);
        onClick(GameObject);
    }

    public void OnPointerEnter(PointerEventData e)
    {
        if (!e.Dragging)
            onHover?.Invoke(GameObject);
    }

    /// <summary>
    /// A pointer that enters, starts a drag and then leaves causes onHover but no onExit, so the
    /// two calls need not come in pairs.
    /// </summary>
    public void OnPointerExit(PointerEventData e)
    {
        if (!e.Dragging)
            onExit?.Invoke(GameObject);
    }
}

/// <summary>
/// Passes on each press and release, also a release that ends a drag, which ClickListener would
/// leave out.
/// </summary>
public sealed class PressListener : Component, IPointerDownHandler, IPointerUpHandler
{
    /// <summary>The object, and whether it is pressed.</summary>
    public Callback<GameObject, bool>? onPress;

    public void OnPointerDown(PointerEventData e) => onPress?.Invoke(GameObject, true);

    public void OnPointerUp(PointerEventData e) => onPress?.Invoke(GameObject, false);
}

/// <summary>Hands presses and releases to scripts.</summary>
[LuaVisible("PointerUpDownListener")]
public sealed class PointerUpDownListener : Component, IPointerDownHandler, IPointerUpHandler
{
    /// <summary>
    /// Owns its function: assigning another one, or null, disposes the former.
    /// </summary>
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
    public void OnPointerDown(PointerEventData e) => ondown?.Invoke(e);

    [LuaHidden]
    public void OnPointerUp(PointerEventData e) => onup?.Invoke(e);

    /// <summary>
    /// The chain runs both setters, which dispose the two functions.
    /// </summary>
    protected override void OnDestroyed() => ondown = onup = null;
}

/// <summary>Selects what lies under the pointer when it is released, and tells a script.</summary>
[LuaVisible("SelectListener")]
public sealed class SelectListener : Component, IPointerUpHandler
{
    public LuaFunctionRef? func
    {
        get;
        set => Held.Replace(ref field, value);
    }
    /// <summary>
    /// Optional first argument for func, normally the script object that the function belongs to.
    /// </summary>
    public LuaTableRef? target
    {
        get;
        set => Held.Replace(ref field, value);
    }
    /// <summary>
    /// Handed to func unchanged. A Lua reference stored here is disposed when replaced; a plain
    /// value is just overwritten.
    /// </summary>
    public object? data
    {
        get;
        set => Held.Replace(ref field, value);
    }

    [LuaHidden]
    public void OnPointerUp(PointerEventData e)
    {
        // A release that ends a drag neither selects nor calls the script.
        if (e.Dragging)
            return;
        // Selects before the script runs, so that func already sees the new selection. With
        // nothing under the pointer, the former selection stays.
        if (e.PointerEnter != null && EventSystem.Current is { } events)
            events.Selected = e.PointerEnter;
        // With a live table the script gets (target, data). A missing or released table is left
        // out, and data becomes the first argument.
        if (target is { IsSet: true })
            func?.Invoke(target, data);
        else
            func?.Invoke(data);
    }

    protected override void OnDestroyed()
    {
        func = null;
        target = null;
        data = null;
    }
}

[LuaVisible("DragCallBack")]
public delegate void DragCallBack(PointerEventData e);

[LuaVisible("DragBeginCallBack")]
public delegate void DragBeginCallBack(PointerEventData e);

[LuaVisible("DragEndCallBack")]
public delegate void DragEndCallBack(PointerEventData e);

[LuaVisible("DropCallBack")]
public delegate void DropCallBack(PointerEventData e);

/// <summary>Hands the drags of its object on, to a script first and then to host code.</summary>
[LuaVisible("DragListener")]
public sealed class DragListener : Component, IBeginDragHandler, IDragHandler, IEndDragHandler, IDropHandler
{
    /// <summary>
    /// The four script slots own their functions; the host delegates below are plain fields that
    /// OnDestroyed does not touch.
    /// </summary>
    public LuaFunctionRef? onbegin
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public LuaFunctionRef? ondrag
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public LuaFunctionRef? onend
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public LuaFunctionRef? ondrop
    {
        get;
        set => Held.Replace(ref field, value);
    }
    public DragBeginCallBack? begincb;
    public DragCallBack? dragcb;
    public DragEndCallBack? endcb;
    public DropCallBack? dropcb;

    public void OnBeginDrag(PointerEventData e)
    {
        onbegin?.Invoke(e);
        // Looked up after the script call, so what the script assigns or clears takes effect for
        // this event.
        begincb?.Invoke(e);
    }

    public void OnDrag(PointerEventData e)
    {
        ondrag?.Invoke(e);
        dragcb?.Invoke(e);
    }

    public void OnEndDrag(PointerEventData e)
    {
        onend?.Invoke(e);
        endcb?.Invoke(e);
    }

    public void OnDrop(PointerEventData e)
    {
        ondrop?.Invoke(e);
        dropcb?.Invoke(e);
    }

    /// <summary>
    /// Setting null through the setters disposes all four functions.
    /// </summary>
    protected override void OnDestroyed() => onbegin = ondrag = onend = ondrop = null;
}

/// <summary>Draws nothing and catches every pointer in its rectangle.</summary>
public sealed class EventGraphic : Graphic
{
    protected override void PopulateMesh(UiMesh mesh) { }
}

/// <summary>Script values that a component keeps: the old one is released when another takes its place.</summary>
static class Held
{
    /// <summary>
    /// Puts the value into the slot, which owns it from then on; null only empties the slot. Values
    /// that are not Lua references pass through without a release.
    /// </summary>
    public static void Replace<T>(ref T? slot, T? value)
        where T : class
    {
        // Assigning the held object again must do nothing, or it would be disposed and then kept
        // as a dead reference.
        if (ReferenceEquals(slot, value))
            return;
        (slot as LuaRef)?.Dispose();
        slot = value;
    }
}
