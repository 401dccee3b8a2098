/// <summary>Passes the pointer events of the world map's plane on to the view, which is its child and registers itself here.</summary>
public class SlgMapDragger
    : Component,
        IBeginDragHandler,
        IDragHandler,
        IEndDragHandler,
        IPinchHandler,
        IScrollHandler,
        IPointerClickHandler
{
    public MapManager? mapManager;

    /// <summary>Whether the view's object is destroyed together with this component.</summary>
    [Authored]
    public bool isDestroyMapManager;

    MapManager? View => mapManager != null ? mapManager : null;

    public void OnBeginDrag(PointerEventData data) => View?.OnBeginDrag(new Vector3(data.Position, 0));

    public void OnDrag(PointerEventData data) => View?.OnDrag(new Vector3(data.Position, 0));

    public void OnEndDrag(PointerEventData data) => View?.OnEndDrag(new Vector3(data.Position, 0));

    public void OnPinch(Pinch pinch) => View?.OnPinch(pinch);

    public void OnScroll(PointerEventData data) => View?.OnScroll(data.ScrollDelta.Y);

    public void OnPointerClick(PointerEventData data)
    {
        if (!data.Dragging)
            View?.OnPointerClick(new Vector3(data.Position, 0));
    }

    protected override void OnDestroyed()
    {
        if (isDestroyMapManager)
            Destroy(View?.GameObject);
    }
}
