/*
 * Forwards four drag events, each to a Lua function and then to a host delegate of the same stage.
 * The Lua functions sit in properties whose setters go through Held.Replace, so the component owns
 * them and releases them when they are replaced or when it is destroyed.
 */
namespace uiext;

/// <summary>Hands the drags of its object on, to a script first and then to host code.</summary>
[LuaVisible("DragListener")]
public sealed class DragListener : Component, IBeginDragHandler, IDragHandler, IEndDragHandler, IDropHandler, IHearsEndWhileHidden
{
    /// <summary>
    /// Owns the reference: assigning another function, or null, disposes the former one, so it must
    /// not be used elsewhere afterwards.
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
        LuaManager.CallGuarded(onbegin, e);
        // Read only after the script has returned, so a script may set or clear the host callback
        // for this same event.
        begincb?.Invoke(e);
    }

    public void OnDrag(PointerEventData e)
    {
        LuaManager.CallGuarded(ondrag, e);
        dragcb?.Invoke(e);
    }

    public void OnEndDrag(PointerEventData e)
    {
        LuaManager.CallGuarded(onend, e);
        endcb?.Invoke(e);
    }

    public void OnDrop(PointerEventData e)
    {
        LuaManager.CallGuarded(ondrop, e);
        dropcb?.Invoke(e);
    }

    /// <summary>
    /// Each assignment of null runs a setter, which disposes the function held there.
    /// </summary>
    protected override void OnDestroyed() => onbegin = ondrag = onend = ondrop = null;
}
