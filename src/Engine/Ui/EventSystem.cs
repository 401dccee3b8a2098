namespace Engine;

/// <summary>Turns input into pointer events. Without an active event system there are no pointer events.</summary>
public sealed class EventSystem : Component
{
    public const int MousePointer = 0;

    public static EventSystem? Current => active.Count > 0 ? active[^1] : null;

    /// <summary>
    /// The selected object, set by a press, by scripts and by controls. The old object is deselected before the new one is selected.
    /// </summary>
    public GameObject? Selected
    {
        get => selected != null ? selected : null;
        set
        {
            if (value == null)
                value = null; // a destroyed object counts as none
            if (ReferenceEquals(value, Selected))
                return;
            var old = Selected;
            selected = value;
            Execute<IDeselectHandler>(old, selection, static (h, e) => h.OnDeselect(e));
            if (ReferenceEquals(selected, value))
                Execute<ISelectHandler>(value, selection, static (h, e) => h.OnSelect(e));
        }
    }

    /// <summary>The distance in logical pixels after which a press becomes a drag.</summary>
    [Authored]
    public float DragThreshold { get; set; } = 10;

    /// <summary>Whether the pointer is over an interface element; colliders do not count.</summary>
    public bool IsPointerOver(int fingerId = MousePointer) => PointerFrame.IsOverElement(fingerId);

    /// <summary>Fills the list with all hits at the pointer's position, topmost first: elements, then colliders.</summary>
    public void RaycastAll(PointerEventData at, List<HitResult> into)
    {
        into.Clear();
        HitTest.Elements(at.Position, into);
        HitTest.Colliders(at.Position, into);
    }

    /// <summary>Calls all active handlers of a kind on one object. Returns false when there is none.</summary>
    public static bool Execute<T>(GameObject? target, PointerEventData data, Action<T, PointerEventData> call)
        where T : class, IPointerHandler => Execute<T, PointerEventData>(target, data, call);

    internal static bool Execute<T, TData>(GameObject? target, TData data, Action<T, TData> call)
        where T : class, IPointerHandler
    {
        if (target == null)
            return false;
        var handlers = Scratch<T>.Rent();
        foreach (var c in target.Components)
            if (c is T handler && (c.IsActive || (IsEnd<T>() && c is IHearsEndWhileHidden && c.Enabled)))
                handlers.Add(handler);
        foreach (var handler in handlers)
        {
            try
            {
                call(handler, data);
            }
            catch (Exception e)
            {
                Failures.Report((Component)(object)handler, typeof(T).Name, e);
            }
        }
        bool any = handlers.Count > 0;
        Scratch<T>.Return(handlers);
        return any;
    }

    /// <summary>Calls the handlers of a kind on the target or its nearest ancestor that has one. Returns that object, or null.</summary>
    public static GameObject? ExecuteUpwards<T>(GameObject? target, PointerEventData data, Action<T, PointerEventData> call)
        where T : class, IPointerHandler
    {
        var found = HandlerOf<T>(target);
        Execute(found, data, call);
        return found;
    }

    /// <summary>Returns the target or its nearest ancestor that has an active handler of a kind; null when there is none.</summary>
    public static GameObject? HandlerOf<T>(GameObject? target)
        where T : class, IPointerHandler
    {
        if (target == null)
            return null;
        for (var t = target.Transform; t is not null; t = t.Parent)
            foreach (var c in t.GameObject.Components)
                if (c is T && c.IsActive)
                    return t.GameObject;
        return null;
    }

    static bool IsEnd<T>() =>
        typeof(T) == typeof(IPointerUpHandler) || typeof(T) == typeof(IEndDragHandler) || typeof(T) == typeof(IPointerExitHandler);

    static readonly List<EventSystem> active = [];
    readonly PointerEventData selection = new();
    GameObject? selected;

    protected override void OnEnabled() => active.Add(this);

    protected override void OnDisabled() => active.Remove(this);

    internal static void ResetAll() => active.Clear();
}
