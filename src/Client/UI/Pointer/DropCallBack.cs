/*
 * Types the host callback that DragListener runs on a drop.
 */
namespace uiext;

[LuaVisible("DropCallBack")]
public delegate void DropCallBack(PointerEventData e);
