using SLG;

// Drags with their glide, clicks, and the selection marker. Positions are those of the screen.
public partial class MapManager
{
    const int NoSelection = -1;
    const int EventLayerMask = 1 << Layers.SlgEvent;
    const int ClickLayerMask = (1 << Layers.SlgMap) | (1 << Layers.SlgMapObj) | EventLayerMask;
    static readonly Vector3 OutOfSight = new(1_000_000, 1_000_000, 0);

    /// <summary>Scales the pointer's position before the rays of a drag are cast.</summary>
    public float followSpeed = 1;

    /// <summary>Seconds by which the map lags behind the pointer.</summary>
    public float mapDragSmooth = 0.05f;
    public int mapDragMoveEase = Ease.Linear;

    /// <summary>The damping of the glide after a drag: the greater, the sooner the glide ends.</summary>
    public float endDragSpeedDamp = 180;

    /// <summary>The part of its speed that the map loses when it is let go.</summary>
    public float endDragSeedPer = 0.7f;
    public int mapDragEndMoveEase = Ease.OutCirc;

    /// <summary>A drag slides along the outline of the bounds instead of stopping at their cells.</summary>
    public bool isUseSpecialDrag;

    /// <summary>The slope of the bounds' outline: units across for each unit down.</summary>
    public float boundScale = 1.984375f;

    /// <summary>Map units by which a drag beyond the outline is set back.</summary>
    public float dragOutSpeed = 1;

    /// <summary>Whether the drag is being held at the outline of the bounds.</summary>
    public bool isDragOut;
    public bool isCanClickMap = true;

    /// <summary>The selection marker.</summary>
    public Transform? select;
    public SpriteRenderer? selectSprite;
    public int selectStartIndex = 350;

    /// <summary>Whether the selection marker pulses, fading out and in for <see cref="effectTime"/> seconds each.</summary>
    public bool isUseSelectEffect = true;
    public float effectTime = 0.7f;

    bool isDragging;

    /// <summary>Where the pointer that drags the map was last: the mouse or any finger.</summary>
    Vector3 dragPointer;

    /// <summary>The map point that a drag keeps under the pointer.</summary>
    Vector2 startDragPos;

    /// <summary>Moves the view's centre: after the pointer, and in the glide.</summary>
    PointTween? dragTween;

    /// <summary>Whether the map follows a drag, or still glides after one.</summary>
    public bool mapMoveing => dragTween is { IsPlaying: true };

    /// <summary>Starts a drag of the map, unless the pointer is on an object of the event layer, which keeps the drag for itself.</summary>
    [LuaHidden]
    public void OnBeginDrag(Vector3 position)
    {
        if (Raycast(position, EventLayerMask, out _))
            return;
        StopMoves();
        isDragging = true;
        dragPointer = position;
        AnchorDrag();
        onBeginDragCall.Report();
    }

    [LuaHidden]
    public void OnDrag(Vector3 position)
    {
        dragPointer = position;
        if (!isDragging)
        {
            if (Raycast(position * followSpeed, EventLayerMask, out var hit))
                hit.GameObject?.GetComponent<LuaBehaviour>()?.CallFunction("OnGameObjectDrag");
        }
        else if (moveTween is not { IsPlaying: true } && LagBehind(position) is { } lag && lag != Vector2.Zero)
            FollowPointer(Centre + lag);
    }

    public void OnEndDrag(Vector3 position)
    {
        if (!isDragging)
            return;
        if (dragTween != null && Time.Delta > 0 && position != dragPointer)
            OnDrag(position); // scripts may end the drag ahead of its last event
        isDragging = false;
        onEndDragCall.Report();
        if (isDragOut)
            isDragOut = false;
        else if (dragTween is { IsPlaying: false } && moveTween is not { IsPlaying: true })
            Glide(Vector2.Zero); // tells the drag from a tap, and leads back within bounds that were drawn in meanwhile
        else if (mapMoveing && Time.Delta > 0 && LagBehind(position) is { } lag)
            Glide(lag / Time.Delta);
    }

    /// <summary>Passes the click to the script of a clickable object, or else selects the cell.</summary>
    [LuaHidden]
    public void OnPointerClick(Vector3 position)
    {
        if (!isCanClickMap || !Raycast(position, ClickLayerMask, out var hit))
            return;
        if (hit.GameObject is { Layer: not Layers.SlgMap } clicked)
        {
            clicked.GetComponent<LuaBehaviour>()?.CallFunction("OnGameObjectClick");
            return;
        }
        var (x, y) = grid.CellAt(root.InverseTransformPoint(hit.Point).AsVector2());
        if (x < 0 || y < 0 || x >= mapInfo.allWidth || y >= mapInfo.allHeight)
            return;
        PlaceSelection(x, y);
        clickFunc.Report(x, y);
    }

    /// <summary>Puts the selection marker on a cell; -1 hides it.</summary>
    public void SetSelectPos(int key)
    {
        KeyToPos(key, out int x, out int y);
        if (key == NoSelection)
            select?.LocalPosition = OutOfSight;
        else
            PlaceSelection(x, y);
    }

    void AnchorDrag()
    {
        if (Projection.TryPointUnder(dragPointer.AsVector2() * followSpeed, out var point, RayLength))
            startDragPos = point;
    }

    /// <summary>
    /// Returns how far the centre has to move for the drag's anchor to lie under the pointer; null when the pointer is off the map's plane.
    /// </summary>
    Vector2? LagBehind(Vector3 pointer) =>
        Projection.TryPointUnder(pointer.AsVector2() * followSpeed, out var point, RayLength) ? startDragPos - point : null;

    void FollowPointer(Vector2 target)
    {
        if (isUseSpecialDrag)
            isDragOut = bounds.HoldAtOutline(ref target, grid, boundScale, dragOutSpeed);
        DragTo(target, Time.Delta + mapDragSmooth, mapDragMoveEase);
    }

    void Glide(Vector2 velocity)
    {
        float speed = velocity.Length();
        float seconds = speed > 0 ? speed / (endDragSpeedDamp + speed * endDragSeedPer) : 0;
        DragTo(Centre + velocity * (1 - endDragSeedPer) * seconds / 2, seconds, mapDragEndMoveEase);
    }

    void DragTo(Vector2 target, float seconds, int ease)
    {
        dragTween ??= new PointTween(this, StepDrag);
        dragTween.Start(new Vector3(Centre, 0), new Vector3(target, 0), seconds, ease).CountThisFrame();
    }

    void StepDrag(Vector3 centre)
    {
        CentreOn(centre.AsVector2());
        if (isDragOut)
            AnchorDrag();
    }

    void StartSelectPulse()
    {
        if (isUseSelectEffect && selectSprite != null)
            Tween.Alpha(selectSprite, 0, effectTime).Loops(-1, yoyo: true);
    }

    void PlaceSelection(int x, int y)
    {
        select?.LocalPosition = PositionOf(x, y);
        selectSprite?.SortingOrder = SortingOrderAt(selectStartIndex, x, y);
    }
}
