namespace kq.ui.view;

/// <summary>On the parent of the hexagonal map's view: hands it the pointer events of all colliders below.</summary>
[Authored]
public partial class MapDragger : Component, IBeginDragHandler, IDragHandler, IEndDragHandler, IPointerClickHandler
{
    public SLGMapLoader? loader;
    public GameObject? back;

    public void OnBeginDrag(PointerEventData e)
    {
        if (loader != null)
            loader.OnBeginDrag(e.Position);
    }

    public void OnDrag(PointerEventData e)
    {
        if (loader != null)
            loader.OnDrag(e.Position);
    }

    public void OnEndDrag(PointerEventData e) => LoggerHelper.Debug("hex map: end of drag");

    public void OnPointerClick(PointerEventData e)
    {
        if (loader != null && !e.Dragging)
            loader.OnPointerClick(e.Position);
    }
}
