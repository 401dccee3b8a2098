using kq.city;

/// <summary>
/// Passes the pointer events of a map's collider on to the city map, or else to the siege map. Each map registers itself.
/// </summary>
[LuaVisible]
public class BuildMapDragger
    : Component,
        IBeginDragHandler,
        IDragHandler,
        IEndDragHandler,
        IPinchHandler,
        IPointerClickHandler,
        IPointerDownHandler,
        IPointerUpHandler
{
    public BuildMapManager? mapManager;
    public IMapPointerReceiver? fight2MapManger;

    IMapPointerReceiver? Receiver
    {
        get
        {
            if (mapManager != null)
                return mapManager;
            return Alive(fight2MapManger) ? fight2MapManger : null;
        }
    }

    public void OnBeginDrag(PointerEventData data) => DragReceiver(data)?.OnPointerDragBegin(PositionOf(data));

    public void OnDrag(PointerEventData data) => DragReceiver(data)?.OnPointerDrag(PositionOf(data));

    public void OnEndDrag(PointerEventData data) => DragReceiver(data)?.OnPointerDragEnd(PositionOf(data));

    // the cameras read the fingers by themselves; the map only must not take a pinch for a drag or a tap
    void IPinchHandler.OnPinch(Pinch pinch) { }

    public void OnPointerClick(PointerEventData data)
    {
        if (!data.Dragging)
            Receiver?.OnPointerClick(PositionOf(data), getRaycastAllObjNames(data));
    }

    public void OnPointerDown(PointerEventData data)
    {
        if (mapManager != null && !data.Dragging)
            mapManager.OnPointerDown(PositionOf(data), getRaycastAllObjNames(data), BuildMapManager.NoCell, BuildMapManager.NoCell);
    }

    public void OnPointerUp(PointerEventData data)
    {
        if (mapManager != null)
            mapManager.OnPointerUp(PositionOf(data), getRaycastAllObjNames(data), BuildMapManager.NoCell, BuildMapManager.NoCell);
    }

    /// <summary>Returns a new list of all that lies under the pointer, topmost first.</summary>
    public List<HitResult> getRaycastAllObjNames(PointerEventData data)
    {
        var hits = new List<HitResult>();
        EventSystem.Current?.RaycastAll(data, hits);
        return hits;
    }

    /// <summary>What is left of a pinch drags no building.</summary>
    IMapPointerReceiver? DragReceiver(PointerEventData data) => data.WasPinching ? null : Receiver;

    static Vector3 PositionOf(PointerEventData data) => new(data.Position, 0);
}
