namespace Engine;

/// <summary>
/// Pointer events of a frame, for elements and colliders: enter, down, potential drag, begin drag, drag; at the release up, click,
/// drop, end drag, exit. The mouse is pointer 0, and so is the first finger; further fingers are pointers of their own.
/// </summary>
internal static class PointerFrame
{
    public static void Run()
    {
        if (EventSystem.Current is not { } system)
        {
            if (isUsed)
                Forget();
            return;
        }
        isUsed = true;
        mouse.Move(Input.MousePosition);
        bool cancelled = Input.TouchCount > 0 && Input.Touches[0] is { FingerId: 0, Phase: TouchPhase.Cancelled };
        for (int button = 0; button < MouseButton.Count; button++)
            mouse.Button(system, button, Input.MouseDown(button), Input.MouseUp(button), cancelled);
        if (Input.ScrollDelta != Vector2.Zero)
            mouse.Scroll(Input.ScrollDelta);
        RunFingers(system);
    }

    public static void Reset()
    {
        Forget();
        EventSystem.ResetAll();
    }

    public static bool IsOverElement(int id)
    {
        if (id == EventSystem.MousePointer)
            return mouse.IsOverElement;
        foreach (var finger in fingers)
            if (finger.Id == id)
                return finger.IsOverElement;
        return false;
    }

    static Pointer mouse = new(EventSystem.MousePointer);
    static bool isUsed;
    static readonly List<Pointer> fingers = [];

    /// <summary>Forgets everything that was pressed or entered, without sending events.</summary>
    static void Forget()
    {
        mouse = new(EventSystem.MousePointer);
        fingers.Clear();
        isUsed = false;
    }

    static void RunFingers(EventSystem system)
    {
        for (int i = fingers.Count - 1; i >= 0; i--)
            if (fingers[i].IsLifted)
                fingers.RemoveAt(i);
        for (int i = 0; i < Input.TouchCount; i++)
        {
            var touch = Input.Touches[i];
            if (touch.FingerId == 0)
                continue; // finger 0 is the mouse, which was handled already
            var finger = FingerOf(touch.FingerId);
            finger.Move(touch.Position);
            bool lifted = touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled;
            finger.Button(system, MouseButton.Left, touch.Phase == TouchPhase.Began, lifted, touch.Phase == TouchPhase.Cancelled);
            if (lifted)
                finger.Lift();
        }
    }

    static Pointer FingerOf(int id)
    {
        foreach (var known in fingers)
            if (known.Id == id)
                return known;
        var finger = new Pointer(id);
        fingers.Add(finger);
        return finger;
    }
}

/// <summary>The mouse or a finger, with what it is over and what it holds.</summary>
sealed class Pointer(int id)
{
    public int Id => id;
    public bool IsOverElement { get; private set; }
    public bool IsLifted { get; private set; }

    /// <summary>Moves the pointer, finds what lies below it, and sends the exit and enter events.</summary>
    public void Move(Vector2 position)
    {
        hits.Clear();
        HitTest.Elements(position, hits);
        IsOverElement = hits.Count > 0;
        var hit =
            IsOverElement ? hits[0]
            : HitTest.Collider(position, out var collider) ? collider
            : default;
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

    public void Lift()
    {
        IsLifted = true;
        Enter(null);
    }

    const float DoubleClickSeconds = 0.3f;
    readonly PointerEventData[] buttons = [New(id, MouseButton.Left), New(id, MouseButton.Right), New(id, MouseButton.Middle)];

    /// <summary>For each button the object that would get the click, found at the press; null once another object drags.</summary>
    readonly GameObject?[] clicked = new GameObject?[MouseButton.Count];
    readonly List<HitResult> hits = [];

    /// <summary>The objects that got an enter event and no exit event yet, innermost first.</summary>
    readonly List<GameObject> entered = [];
    bool isNew = true;
    float lastClickTime = float.NegativeInfinity;
    GameObject? lastClicked;

    static PointerEventData New(int id, int button) => new() { PointerId = id, Button = button };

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
        e.Dragging = false;
        e.UseDragThreshold = true;
        e.PressPosition = e.Position;
        e.PressCamera = e.Hit.Camera;
        if (!ReferenceEquals(EventSystem.HandlerOf<ISelectHandler>(hit), system.Selected))
            system.Selected = null;
        var click = EventSystem.HandlerOf<IPointerClickHandler>(hit);
        e.ClickCount =
            click is not null && ReferenceEquals(click, lastClicked) && Time.UnscaledNow - lastClickTime < DoubleClickSeconds
                ? e.ClickCount + 1
                : 1;
        lastClicked = click;
        lastClickTime = Time.UnscaledNow;
        e.PointerPress = EventSystem.HandlerOf<IPointerDownHandler>(hit) ?? click;
        clicked[e.Button] = click;
        EventSystem.Execute<IPointerDownHandler>(e.PointerPress, e, static (h, e) => h.OnPointerDown(e));
        e.PointerDrag = EventSystem.HandlerOf<IDragHandler>(hit);
        EventSystem.Execute<IPotentialDragHandler>(e.PointerDrag, e, static (h, e) => h.OnPotentialDrag(e));
    }

    void Drag(EventSystem system, PointerEventData e)
    {
        if (e.PointerDrag == null)
            return;
        if (!e.Dragging)
        {
            if (e.UseDragThreshold && Vector2.Distance(e.Position, e.PressPosition) < system.DragThreshold)
                return;
            e.Dragging = true;
            EventSystem.Execute<IBeginDragHandler>(e.PointerDrag, e, static (h, e) => h.OnBeginDrag(e));
            if (!ReferenceEquals(e.PointerPress, e.PointerDrag))
            {
                // another object has taken the drag: the press ends without a click
                EventSystem.Execute<IPointerUpHandler>(e.PointerPress, e, static (h, e) => h.OnPointerUp(e));
                e.PointerPress = clicked[e.Button] = null;
            }
        }
        EventSystem.Execute<IDragHandler>(e.PointerDrag, e, static (h, e) => h.OnDrag(e));
    }

    void Release(PointerEventData e)
    {
        var hit = e.Hit.GameObject;
        EventSystem.Execute<IPointerUpHandler>(e.PointerPress, e, static (h, e) => h.OnPointerUp(e));
        var click = clicked[e.Button];
        if (click != null && ReferenceEquals(click, EventSystem.HandlerOf<IPointerClickHandler>(hit)))
            EventSystem.Execute<IPointerClickHandler>(click, e, static (h, e) => h.OnPointerClick(e));
        if (e.Dragging)
        {
            EventSystem.ExecuteUpwards<IDropHandler>(hit, e, static (h, e) => h.OnDrop(e));
            EventSystem.Execute<IEndDragHandler>(e.PointerDrag, e, static (h, e) => h.OnEndDrag(e));
        }
        e.Dragging = false;
        e.PointerPress = e.PointerDrag = clicked[e.Button] = null;
    }
}
