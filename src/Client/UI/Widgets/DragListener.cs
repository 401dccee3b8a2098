/// <summary>Hands the drags of its object on.</summary>
public partial class DragListener : Component, IDragHandler
{
    public Action<PointerEventData>? dragcb;

    public void OnDrag(PointerEventData e) => dragcb?.Invoke(e);
}
