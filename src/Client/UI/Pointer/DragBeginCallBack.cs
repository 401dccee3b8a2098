/*
 * Types the host callback that DragListener runs when a drag begins.
 */
namespace uiext;

[LuaVisible("DragBeginCallBack")]
public delegate void DragBeginCallBack(PointerEventData e);
