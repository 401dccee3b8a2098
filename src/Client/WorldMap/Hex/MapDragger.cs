namespace kq.ui.view;

/// <summary>Sits on the parent of the hexagonal map's view, and passes the pointer events of all colliders below on to the view.</summary>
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
