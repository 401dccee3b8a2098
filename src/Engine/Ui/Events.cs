namespace Engine;

public interface IPointerHandler;
public interface IPointerEnterHandler : IPointerHandler { void OnPointerEnter(PointerEventData e); }
public interface IPointerExitHandler : IPointerHandler { void OnPointerExit(PointerEventData e); }
public interface IPointerDownHandler : IPointerHandler { void OnPointerDown(PointerEventData e); }
public interface IPointerUpHandler : IPointerHandler { void OnPointerUp(PointerEventData e); }
public interface IPointerClickHandler : IPointerHandler { void OnPointerClick(PointerEventData e); }
/// <summary>At the press, before anybody knows whether it becomes a drag.</summary>
public interface IPotentialDragHandler : IPointerHandler { void OnPotentialDrag(PointerEventData e); }
public interface IBeginDragHandler : IPointerHandler { void OnBeginDrag(PointerEventData e); }
public interface IDragHandler : IPointerHandler { void OnDrag(PointerEventData e); }
public interface IEndDragHandler : IPointerHandler { void OnEndDrag(PointerEventData e); }
public interface IDropHandler : IPointerHandler { void OnDrop(PointerEventData e); }
public interface IScrollHandler : IPointerHandler { void OnScroll(PointerEventData e); }
public interface ISelectHandler : IPointerHandler { void OnSelect(PointerEventData e); }
public interface IDeselectHandler : IPointerHandler { void OnDeselect(PointerEventData e); }
public interface ISubmitHandler : IPointerHandler { void OnSubmit(PointerEventData e); }

public readonly record struct HitResult(GameObject GameObject, Vector3 WorldPosition, float Distance, Camera? Camera);

/// <summary>One pointer's story; made by code too, and usable across frames.</summary>
public sealed class PointerEventData
{
    public int PointerId { get; set; }
    public int Button { get; set; }
    public Vector2 Position { get; set; }
    public Vector2 PressPosition { get; set; }
    public Vector2 Delta { get; set; }
    public Vector2 ScrollDelta { get; set; }
    /// <summary>Still true during up, click and drop after a drag.</summary>
    public bool Dragging { get; set; }
    public int ClickCount { get; set; }
    public Camera? PressCamera { get; set; }
    /// <summary>The object whose handler took the press.</summary>
    public GameObject? PointerPress { get; set; }
    public GameObject? PointerDrag { get; set; }
    /// <summary>The topmost object below the pointer.</summary>
    public GameObject? PointerEnter { get; set; }
    public GameObject? Selected => EventSystem.Current?.Selected;
    public HitResult Hit { get; set; }
}

/// <summary>Turns input into pointer events. Without an active one there are none.</summary>
public sealed class EventSystem : Component
{
    public const int MousePointer = 0;
    public static EventSystem? Current => throw new NotImplementedException();
    public GameObject? Selected { get; set; }
    /// <summary>Logical pixels before a press becomes a drag.</summary>
    [Authored] public float DragThreshold { get; set; } = 10;
    /// <summary>Over an interface element; colliders do not count.</summary>
    public bool IsPointerOver(int fingerId = MousePointer) => throw new NotImplementedException();
    /// <summary>Topmost first: elements, then colliders.</summary>
    public void RaycastAll(PointerEventData at, List<HitResult> into) => throw new NotImplementedException();
    /// <summary>On all handlers of that kind of one object; false when there is none.</summary>
    public static bool Execute<T>(GameObject? target, PointerEventData data, Action<T, PointerEventData> call) where T : class, IPointerHandler => throw new NotImplementedException();
    /// <summary>On the nearest object upwards that has such a handler; the object, or null.</summary>
    public static GameObject? ExecuteUpwards<T>(GameObject? target, PointerEventData data, Action<T, PointerEventData> call) where T : class, IPointerHandler => throw new NotImplementedException();
    public static GameObject? HandlerOf<T>(GameObject? target) where T : class, IPointerHandler => throw new NotImplementedException();
}

/// <summary>Lets the camera beside it find colliders for pointer events.</summary>
public sealed class ColliderRaycaster : Component
{
    [Authored] public int Mask { get; set; } = Physics.DefaultMask;
}
