/*
 * Types the host callback that DragListener runs when a drag ends.
 */
namespace uiext;

[LuaVisible("DragEndCallBack")]
public delegate void DragEndCallBack(PointerEventData e);
