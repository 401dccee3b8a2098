namespace Engine;

/// <summary>
/// The mouse or a finger, with what it is over and what it holds. A finger that comes down on an object which another one holds ends the
/// older one's drag and tap, and gets no tap itself: it drags the object alone, or both pinch it.
/// </summary>
sealed class Pointer(int id)
{
    public int Id => id;
    public Vector2 Position => Held.Position;
    public bool IsOverElement { get; private set; }
    public bool IsLifted { get; private set; }

    /// <summary>Moves the pointer, finds what lies below it, and sends the exit and enter events.</summary>
    public void Move(Vector2 position)
    {
        var hit = Topmost(position);
        IsOverElement = hits.Count > 0;
        foreach (var e in buttons)
        {
            e.Delta = isNew ? default : position - e.Position;
            e.Position = position;
            e.Hit = hit;
        }
        isNew = false;
        Enter(hit.GameObject);
    }

    /// <summary>Sends this frame's press, drag and release events of a button. A cancelled press ends without a click.</summary>
    public void Button(EventSystem system, int button, bool down, bool up, bool cancelled)
    {
        var e = buttons[button];
        if (down)
            Press(system, e);
        else if (e.Delta != Vector2.Zero)
            Drag(system, e);
        if (cancelled)
            clicked[button] = null;
        if (up)
            Release(e);
    }

    public void Scroll(Vector2 delta)
    {
        var e = buttons[MouseButton.Left];
        e.ScrollDelta = delta;
        EventSystem.ExecuteUpwards<IScrollHandler>(e.Hit.GameObject, e, static (h, e) => h.OnScroll(e));
        e.ScrollDelta = default;
    }

    /// <summary>Whether the pointer drags, may still drag, or pinches an object.</summary>
    public bool Holds(GameObject target) => ReferenceEquals(Held.PointerDrag, target) || ReferenceEquals(pinch?.Target, target);

    /// <summary>Keeps a finger that lies on an object from tapping it when it is lifted.</summary>
    public void EndTap(GameObject target)
    {
        if (ReferenceEquals(clicked[MouseButton.Left], target))
            clicked[MouseButton.Left] = null;
    }

    /// <summary>Tells a pinched object how far its fingers have parted in this frame.</summary>
    public void StepPinch() => pinch?.Step(this);

    /// <summary>Makes the finger that is left of a pinch drag the object on, from where it is now.</summary>
    public void DragOn(GameObject target)
    {
        pinch = null;
        Held.PointerDrag = target;
        Held.PressPosition = Held.Position;
        Held.WasPinching = true;
    }

    /// <summary>Sends the exit events of a finger that has been lifted. For the rest of the frame it is still where it was.</summary>
    public void Leave() => Enter(null);

    /// <summary>Leaves nothing below the first finger, which has been lifted in an earlier frame.</summary>
    public void Vanish()
    {
        IsOverElement = false;
        isNew = true;
        foreach (var e in buttons)
            e.Hit = default;
    }

    public void Lift()
    {
        IsLifted = true;
        Leave();
    }

    readonly PointerEventData[] buttons = [New(id, MouseButton.Left), New(id, MouseButton.Right), New(id, MouseButton.Middle)];

    /// <summary>For each button the object that would get the click, found at the press; null once another object drags.</summary>
    readonly GameObject?[] clicked = new GameObject?[MouseButton.Count];

    /// <summary>For each button the point that was pressed.</summary>
    readonly PressedPoint[] pressed = new PressedPoint[MouseButton.Count];
    readonly ClickSeries clicks = new();

    /// <summary>The elements that the last hit test has found.</summary>
    readonly List<HitResult> hits = [];

    /// <summary>The objects that got an enter event and no exit event yet, innermost first.</summary>
    readonly List<GameObject> entered = [];
    PinchedObject? pinch;
    bool isNew = true;

    /// <summary>The state of the button that fingers have too.</summary>
    PointerEventData Held => buttons[MouseButton.Left];

    static PointerEventData New(int id, int button) => new() { PointerId = id, Button = button };

    /// <summary>Finds the topmost element, or where there is none, the nearest collider.</summary>
    HitResult Topmost(Vector2 position)
    {
        hits.Clear();
        HitTest.Elements(position, hits);
        return hits.Count > 0 ? hits[0]
            : HitTest.Collider(position, out var collider) ? collider
            : default;
    }

    /// <summary>Sends the exit and enter events for a new target. An object counts as entered together with all its ancestors.</summary>
    void Enter(GameObject? target)
    {
        var e = buttons[MouseButton.Left];
        if (ReferenceEquals(target, e.PointerEnter) && target != null)
            return;
        for (int i = 0; i < entered.Count; i++)
        {
            var left = entered[i];
            if (left != null && target != null && target.Transform.IsChildOf(left.Transform))
                continue;
            entered.RemoveAt(i--);
            EventSystem.Execute<IPointerExitHandler>(left, e, static (h, e) => h.OnPointerExit(e));
        }
        foreach (var b in buttons)
            b.PointerEnter = target;
        int at = 0;
        for (var t = target?.Transform; t is not null && !entered.Contains(t.GameObject); t = t.Parent)
        {
            entered.Insert(at++, t.GameObject);
            EventSystem.Execute<IPointerEnterHandler>(t.GameObject, e, static (h, e) => h.OnPointerEnter(e));
        }
    }

    void Press(EventSystem system, PointerEventData e)
    {
        var hit = e.Hit.GameObject;
        e.Dragging = e.WasPinching = false;
        e.UseDragThreshold = true;
        e.PressPosition = e.Position;
        e.PressCamera = e.Hit.Camera;
        pressed[e.Button] = new(e.Hit, e.Position);
        if (!ReferenceEquals(EventSystem.HandlerOf<ISelectHandler>(hit), system.Selected))
            system.Selected = null;

        var drag = EventSystem.HandlerOf<IDragHandler>(hit);
        var holder = e.Button == MouseButton.Left ? PointerFrame.HolderOf(drag, except: this) : null;
        if (holder != null && ReferenceEquals(EventSystem.HandlerOf<IPinchHandler>(drag), drag))
        {
            PinchWith(holder, drag!);
            return;
        }
        holder?.LetGo();

        var click = EventSystem.HandlerOf<IPointerClickHandler>(hit);
        float time = id == EventSystem.MousePointer ? InputFrame.PressTime : Time.UnscaledNow;
        if (!clicks.Begin(e, click, canClick: click is not null || !IsOverElement, time, system.DragThreshold))
            click = null;
        e.PointerPress = EventSystem.HandlerOf<IPointerDownHandler>(hit) ?? click;
        clicked[e.Button] = holder == null ? click : null;
        EventSystem.Execute<IPointerDownHandler>(e.PointerPress, e, static (h, e) => h.OnPointerDown(e));
        e.PointerDrag = drag;
        EventSystem.Execute<IPotentialDragHandler>(e.PointerDrag, e, static (h, e) => h.OnPotentialDrag(e));
    }

    static bool Clicks(GameObject click, GameObject? hit) => ReferenceEquals(click, EventSystem.HandlerOf<IPointerClickHandler>(hit));

    /// <summary>
    /// Whether the pressed object has moved away from under the pointer, as in a panel that still grows or slides. Its click counts as if the
    /// pointer had moved along. In a drag the pointer itself moves the object.
    /// </summary>
    bool HasLeftPointer(GameObject click, PointerEventData e)
    {
        if (e.Dragging)
            return false;
        var way = pressed[e.Button].Way();
        return way != Vector2.Zero && Clicks(click, Topmost(e.Position + way).GameObject);
    }

    void PinchWith(Pointer holder, GameObject target)
    {
        pinch = holder.pinch ??= new(target, holder);
        pinch.Add(this);
        holder.LetGo();
    }

    /// <summary>Ends the press and the drag without a click or a drop.</summary>
    void LetGo()
    {
        clicked[MouseButton.Left] = null;
        EventSystem.Execute<IPointerUpHandler>(Held.PointerPress, Held, static (h, e) => h.OnPointerUp(e));
        if (Held.Dragging)
            EventSystem.Execute<IEndDragHandler>(Held.PointerDrag, Held, static (h, e) => h.OnEndDrag(e));
        Held.Dragging = false;
        Held.PointerPress = Held.PointerDrag = null;
    }

    void Drag(EventSystem system, PointerEventData e)
    {
        if (e.PointerDrag == null)
            return;
        if (!e.Dragging)
        {
            if (e.UseDragThreshold && Vector2.Distance(e.Position, e.PressPosition) < system.DragThreshold)
                return;
            e.Dragging = e.BeginsDrag = true;
            EventSystem.Execute<IBeginDragHandler>(e.PointerDrag, e, static (h, e) => h.OnBeginDrag(e));
            e.BeginsDrag = false;
            if (!ReferenceEquals(e.PointerPress, e.PointerDrag))
            {
                // another object has taken the drag: the press ends without a click
                EventSystem.Execute<IPointerUpHandler>(e.PointerPress, e, static (h, e) => h.OnPointerUp(e));
                e.PointerPress = clicked[e.Button] = null;
                clicks.Cancel();
            }
        }
        EventSystem.Execute<IDragHandler>(e.PointerDrag, e, static (h, e) => h.OnDrag(e));
    }

    void Release(PointerEventData e)
    {
        var hit = e.Hit.GameObject;
        EventSystem.Execute<IPointerUpHandler>(e.PointerPress, e, static (h, e) => h.OnPointerUp(e));
        var click = clicked[e.Button];
        if (click != null && (Clicks(click, hit) || HasLeftPointer(click, e)))
        {
            PointerFrame.EndTaps(click, except: this);
            EventSystem.Execute<IPointerClickHandler>(click, e, static (h, e) => h.OnPointerClick(e));
        }
        else if (click is not null)
            clicks.Cancel();
        if (e.Dragging)
        {
            EventSystem.ExecuteUpwards<IDropHandler>(hit, e, static (h, e) => h.OnDrop(e));
            EventSystem.Execute<IEndDragHandler>(e.PointerDrag, e, static (h, e) => h.OnEndDrag(e));
        }
        e.Dragging = false;
        e.PointerPress = e.PointerDrag = clicked[e.Button] = null;
        if (e.Button != MouseButton.Left)
            return;
        pinch?.Remove(this);
        pinch = null;
    }
}
