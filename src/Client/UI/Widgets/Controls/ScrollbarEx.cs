/// <summary>A scrollbar that announces a press on the event bus.</summary>
[LuaVisible("ScrollbarEx")]
public class ScrollbarEx : Scrollbar
{
    public override void OnPointerDown(PointerEventData e)
    {
        base.OnPointerDown(e);
        Messenger.Broadcast(SmallMapEventType.SCROLLBAR_PRESSED);
    }
}
