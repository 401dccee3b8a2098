namespace Engine;

/// <summary>
/// Pointer events of a frame, for elements and colliders: enter, down, potential drag, begin drag, drag; at the release up, click,
/// drop, end drag, exit. The mouse is pointer 0, and so is the first finger; further fingers are pointers of their own. An object is
/// dragged by one pointer at a time: see <see cref="Pointer"/>.
/// </summary>
internal static class PointerFrame
{
    public static void Run()
    {
        if (EventSystem.Current is not { } system)
        {
            if (pointers.Count > 0)
                Forget();
            return;
        }
        pointers.RemoveAll(p => p.IsLifted);
        var mouse = PointerOf(EventSystem.MousePointer);
        if (InputFrame.IsPointing || Input.MouseUp(MouseButton.Left))
            mouse.Move(Input.MousePosition);
        else
            mouse.Vanish();
        foreach (var touch in Input.Touches)
            if (touch.FingerId != EventSystem.MousePointer)
                PointerOf(touch.FingerId).Move(touch.Position);

        bool cancelled = Input.Touches is [{ FingerId: EventSystem.MousePointer, Phase: TouchPhase.Cancelled }, ..];
        for (int button = 0; button < MouseButton.Count; button++)
            mouse.Button(system, button, Input.MouseDown(button), Input.MouseUp(button), cancelled);
        if (!InputFrame.IsPointing)
            mouse.Leave();
        if (Input.ScrollDelta != Vector2.Zero)
            mouse.Scroll(Input.ScrollDelta);
        foreach (var touch in Input.Touches)
            if (touch.FingerId != EventSystem.MousePointer)
                RunFinger(system, touch);
        foreach (var pointer in pointers)
            pointer.StepPinch();
    }

    public static void Reset()
    {
        Forget();
        EventSystem.ResetAll();
    }

    public static bool IsOverElement(int id) => Find(id) is { IsOverElement: true };

    /// <summary>Returns the pointer that drags, may drag or pinches an object, other than the given one.</summary>
    public static Pointer? HolderOf(GameObject? target, Pointer except) =>
        target is null ? null : pointers.Find(p => p != except && p.Holds(target));

    /// <summary>
    /// Ends the taps of the other pointers that press an object which has been tapped: two fingers on a switch would turn it on and off.
    /// </summary>
    public static void EndTaps(GameObject target, Pointer except)
    {
        foreach (var pointer in pointers)
            if (pointer != except)
                pointer.EndTap(target);
    }

    static readonly List<Pointer> pointers = [];

    /// <summary>Forgets everything that was pressed or entered, without sending events.</summary>
    static void Forget() => pointers.Clear();

    static void RunFinger(EventSystem system, in Touch touch)
    {
        var finger = PointerOf(touch.FingerId);
        bool lifted = touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled;
        finger.Button(system, MouseButton.Left, touch.Phase == TouchPhase.Began, lifted, touch.Phase == TouchPhase.Cancelled);
        if (lifted)
            finger.Lift();
    }

    static Pointer PointerOf(int id)
    {
        if (Find(id) is { } known)
            return known;
        var pointer = new Pointer(id);
        pointers.Add(pointer);
        return pointer;
    }

    // runs in every frame; a lambda would allocate, as it holds the id
    static Pointer? Find(int id)
    {
        foreach (var pointer in pointers)
            if (pointer.Id == id)
                return pointer;
        return null;
    }
}
