namespace Engine;

/// <summary>Turns input into pointer events. Without an active one there are none.</summary>
public sealed class EventSystem : Component
{
    public const int MousePointer = 0;

    public static EventSystem? Current => active.Count > 0 ? active[^1] : null;

    /// <summary>Set by a press, by scripts and by controls; the old object hears of it first.</summary>
    public GameObject? Selected
    {
        get => selected != null ? selected : null;
        set
        {
            if (value == null)
                value = null; // a dead one is none
            if (ReferenceEquals(value, Selected))
                return;
            var old = Selected;
            selected = value;
            Execute<IDeselectHandler>(old, selection, static (h, e) => h.OnDeselect(e));
            if (ReferenceEquals(selected, value))
                Execute<ISelectHandler>(value, selection, static (h, e) => h.OnSelect(e));
        }
    }

    /// <summary>Logical pixels before a press becomes a drag.</summary>
    [Authored]
    public float DragThreshold { get; set; } = 10;

    /// <summary>Over an interface element; colliders do not count.</summary>
    public bool IsPointerOver(int fingerId = MousePointer) => PointerFrame.IsOverElement(fingerId);

    /// <summary>Topmost first: elements, then colliders.</summary>
    public void RaycastAll(PointerEventData at, List<HitResult> into)
    {
        into.Clear();
        HitTest.Elements(at.Position, into);
        HitTest.Colliders(at.Position, into);
    }

    /// <summary>On all handlers of that kind of one object; false when there is none.</summary>
    public static bool Execute<T>(GameObject? target, PointerEventData data, Action<T, PointerEventData> call)
        where T : class, IPointerHandler
    {
        if (target == null)
            return false;
        var handlers = Scratch<T>.Rent();
        foreach (var c in target.Components)
            if (c is T handler && c.IsActive)
                handlers.Add(handler);
        foreach (var handler in handlers)
        {
            try
            {
                call(handler, data);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{typeof(T).Name} of '{target.Name}'");
            }
        }
        bool any = handlers.Count > 0;
        Scratch<T>.Return(handlers);
        return any;
    }

    /// <summary>On the nearest object upwards that has such a handler; the object, or null.</summary>
    public static GameObject? ExecuteUpwards<T>(GameObject? target, PointerEventData data, Action<T, PointerEventData> call)
        where T : class, IPointerHandler
    {
        var found = HandlerOf<T>(target);
        Execute(found, data, call);
        return found;
    }

    /// <summary>The nearest object upwards that has such a handler.</summary>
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

    static readonly List<EventSystem> active = [];
    readonly PointerEventData selection = new();
    GameObject? selected;

    protected override void OnEnabled() => active.Add(this);

    protected override void OnDisabled() => active.Remove(this);

    internal static void ResetAll() => active.Clear();
}
