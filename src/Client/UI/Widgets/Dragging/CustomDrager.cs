/// <summary>
/// Base of the input handlers of scenes: turns the first touch into begin, drag, end and click. Touches over the interface are left to the
/// panels. The derived class calls <see cref="updateDrag"/> once a frame; the left mouse button is a touch too.
/// </summary>
public class CustomDrager : Component
{
    /// <summary>
    /// The furthest that a touch may end from its start and still be a click, as a fraction of the interface's width or height.
    /// </summary>
    const float ClickReach = 0.2f;

    /// <summary>Whether a touch has begun on the scene and not ended yet.</summary>
    protected bool down;
    protected bool isDraging;

    /// <summary>The position at which the touch began, in screen pixels.</summary>
    protected Vector3 downpos;

    /// <summary>
    /// Whether the current or last touch has moved. The flag stays set after the release, when the tap feedback reads it.
    /// </summary>
    public bool Draging => isDraging;

    [LuaHidden]
    public virtual void OnBeginDrag(EventData pos) { }

    [LuaHidden]
    public virtual void OnDrag(EventData pos) { }

    /// <summary>Called when a mouse drag ends or a moved touch is cancelled. Not called when a touch is released.</summary>
    [LuaHidden]
    public virtual void OnEndDrag(EventData pos) { }

    [LuaHidden]
    public virtual void OnPointerClick(EventData pos) { }

    public void updateDrag()
    {
        if (EventSystem.Current is not { } events || Input.TouchCount == 0)
            return;
        var touch = Input.Touches[0];
        if (touch.Phase == TouchPhase.Began)
            down = isDraging = false; // the touch before may have ended over a panel, unseen
        if (Input.TouchCount > 1 && !events.IsPointerOver(Input.Touches[1].FingerId))
        {
            down = false; // two fingers on the scene are a pinch, and neither of them clicks
            return;
        }
        if (events.IsPointerOver(touch.FingerId))
            return;
        var at = new Vector3(touch.Position, 0);
        switch (touch.Phase)
        {
            case TouchPhase.Began:
                LoggerHelper.Debug($"begin drag,phase:{touch.Phase}");
                Begin(at);
                break;
            case TouchPhase.Moved when down:
                LoggerHelper.Debug($"drag,phase:{touch.Phase}");
                Drag(at);
                break;
            case TouchPhase.Ended when down:
                down = false;
                if (IsNearStart(at))
                    OnPointerClick(new EventData(at));
                break;
            case TouchPhase.Cancelled when down && isDraging:
                LoggerHelper.Debug($"end drag,phase:{touch.Phase}");
                down = false;
                OnEndDrag(new EventData(at));
                isDraging = false;
                break;
        }
    }

    /// <summary>
    /// Does the work of <see cref="updateDrag"/> from the mouse's own state: every drag has an end, and a release without a drag is a
    /// click.
    /// </summary>
    public void UpdateMouse()
    {
        if (EventSystem.Current is not { } events || events.IsPointerOver())
            return;
        var at = new Vector3(Input.MousePosition, 0);
        if (Input.MouseDown(0))
            Begin(at);
        if (Input.MouseHeld(0) && isDrag())
            Drag(at);
        if (!Input.MouseUp(0))
            return;
        if (!isDraging)
            OnPointerClick(new EventData(at));
        else if (down)
        {
            down = isDraging = false;
            OnEndDrag(new EventData(at));
        }
    }

    public bool isDrag() => down && new Vector3(Input.MousePosition, 0) != downpos;

    /// <summary>Writes what the event system makes of the touches into the debug log.</summary>
    public void testTounch()
    {
        var events = EventSystem.Current;
        LoggerHelper.Debug($"touch count:{Input.TouchCount}");
        foreach (var touch in Input.Touches)
            LoggerHelper.Debug($"touch {touch.FingerId} over ui:{events?.IsPointerOver(touch.FingerId)}");
        LoggerHelper.Debug($"selected:{events?.Selected}");
    }

    /// <summary>Whether an element of the root canvas itself lies under the mouse.</summary>
    public bool CheckGuiRaycastObjects()
    {
        var hits = new List<HitResult>();
        GameObject.Find("Root/UIRoot")?.GetComponent<GraphicRaycaster>()?.Raycast(Input.MousePosition, hits);
        return hits.Count > 0;
    }

    protected override void OnStart() => downpos = Vector3.Zero;

    void Begin(Vector3 at)
    {
        down = true;
        downpos = at;
        OnBeginDrag(new EventData(at));
        isDraging = false;
    }

    void Drag(Vector3 at)
    {
        isDraging = true;
        OnDrag(new EventData(at));
    }

    /// <summary>
    /// Returns whether a touch is near enough to its start to be a click. Pixels are compared with interface units: scenes are tuned
    /// to this comparison.
    /// </summary>
    bool IsNearStart(Vector3 at)
    {
        var way = Vector3.Abs(downpos - at);
        bool isFar = way.X / UGUIUtil.getScreenWidth() > ClickReach || way.Y / UGUIUtil.getScreenHeight() > ClickReach;
        return !isFar;
    }

    /// <param name="pos">The pointer's position in screen pixels.</param>
    public readonly record struct EventData(Vector3 pos);
}
