/*
 * Types the host callback that DragListener runs while a drag moves.
 */
namespace uiext;

[LuaVisible("DragCallBack")]
public delegate void DragCallBack(PointerEventData e);
