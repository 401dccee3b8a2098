/// <summary>Turns a short press, or a very short swipe, on the campaign map into a walk of the figure.</summary>
public partial class BigMapRpgMono
    : Component,
        IPointerDownHandler,
        IPointerUpHandler,
        IBeginDragHandler,
        IDragHandler,
        IEndDragHandler,
        IPinchHandler
{
    enum Gesture
    {
        None,
        Press,
        Drag,
    }

    [Authored]
    public MapController? mapController;

    /// <summary>The collider that takes the taps. If none is set, one is added to the controller's RpgRoot.</summary>
    [Authored]
    public BoxCollider? collider;

    /// <summary>Seconds that a swipe may take; a press may take twice as long.</summary>
    [Authored]
    public float interval = 0.15f;

    Gesture gesture;
    float startTime;

    public void OnPointerDown(PointerEventData e) => Begin(Gesture.Press);

    public void OnPointerUp(PointerEventData e) => End(Gesture.Press, 2 * interval, e.Position);

    public void OnBeginDrag(PointerEventData e)
    {
        if (!e.WasPinching)
            Begin(Gesture.Drag);
    }

    public void OnDrag(PointerEventData e) { }

    public void OnEndDrag(PointerEventData e) => End(Gesture.Drag, interval, e.Position);

    public void OnPinch(Pinch pinch) => gesture = Gesture.None;

    protected override void OnCreated()
    {
        if (collider == null)
            collider = mapController?.RpgRoot?.AddComponent<BoxCollider>();
        Messenger.AddListener<int, int>(BigMapEventType.SET_SIZE, Resize);
    }

    protected override void OnDestroyed() => Messenger.RemoveListener<int, int>(BigMapEventType.SET_SIZE, Resize);

    void Resize(int width, int height) => collider?.Size = new Vector3(width, height, 0);

    void Begin(Gesture begun)
    {
        if (gesture == begun)
            return;
        gesture = begun;
        startTime = Time.Now;
    }

    void End(Gesture ended, float limit, Vector2 pointer)
    {
        if (gesture != ended)
            return;
        gesture = Gesture.None;
        float took = Time.Now - startTime;
        if (took > 0 && took <= limit)
            Tap(pointer);
    }

    void Tap(Vector2 pointer)
    {
        if (mapController is not { Cam: { } camera, RpgRoot: { } root, Background: { } ground })
            return;
        if (!Physics.Raycast(camera.ScreenToRay(pointer), out var hit) || hit.GameObject!.Name != root.Name)
            return;
        Vector3 point = ground.Transform.InverseTransformPoint(hit.Point);
        Messenger.Broadcast(BigMapEventType.ROLE_MOVE, point.X, point.Y);
    }
}
