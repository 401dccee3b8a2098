namespace Engine;

public interface IPointerHandler;

/// <summary>
/// Marks a component that also hears the end of what it has heard begin (up, end drag, exit) when its object was hidden in between. It is for
/// components that tell others, who would wait for ever. All others find the end by themselves when they are disabled.
/// </summary>
public interface IHearsEndWhileHidden;

public interface IPointerEnterHandler : IPointerHandler
{
    void OnPointerEnter(PointerEventData e);
}

public interface IPointerExitHandler : IPointerHandler
{
    void OnPointerExit(PointerEventData e);
}

public interface IPointerDownHandler : IPointerHandler
{
    void OnPointerDown(PointerEventData e);
}

public interface IPointerUpHandler : IPointerHandler
{
    void OnPointerUp(PointerEventData e);
}

public interface IPointerClickHandler : IPointerHandler
{
    void OnPointerClick(PointerEventData e);
}

/// <summary>A handler that is called at the press, before anybody knows whether the press becomes a drag.</summary>
public interface IPotentialDragHandler : IPointerHandler
{
    void OnPotentialDrag(PointerEventData e);
}

public interface IBeginDragHandler : IPointerHandler
{
    void OnBeginDrag(PointerEventData e);
}

public interface IDragHandler : IPointerHandler
{
    void OnDrag(PointerEventData e);
}

public interface IEndDragHandler : IPointerHandler
{
    void OnEndDrag(PointerEventData e);
}

/// <summary>
/// A handler of drags that two fingers can also pinch. Neither of them taps or drags it then; the one that is left drags on.
/// </summary>
public interface IPinchHandler : IPointerHandler
{
    /// <summary>
    /// Called when the second finger comes down, before the press and the drag of the first one end, and then in each frame in which the
    /// fingers part or close.
    /// </summary>
    void OnPinch(Pinch pinch);
}

/// <summary>Two fingers on an object, in logical pixels.</summary>
/// <param name="IsNew">Whether the pinch begins. When one of the fingers is replaced by another, a new pinch begins.</param>
/// <param name="Centre">The point between the fingers when the pinch began.</param>
/// <param name="SpreadBefore">How far the fingers were apart at the last call, along each axis.</param>
/// <param name="Spread">How far they are apart now.</param>
public readonly record struct Pinch(bool IsNew, Vector2 Centre, Vector2 SpreadBefore, Vector2 Spread)
{
    /// <summary>How far the fingers have parted since the last call; negative when they close.</summary>
    public float Parted => Spread.Length() - SpreadBefore.Length();
}

public interface IDropHandler : IPointerHandler
{
    void OnDrop(PointerEventData e);
}

public interface IScrollHandler : IPointerHandler
{
    void OnScroll(PointerEventData e);
}

public interface ISelectHandler : IPointerHandler
{
    void OnSelect(PointerEventData e);
}

public interface IDeselectHandler : IPointerHandler
{
    void OnDeselect(PointerEventData e);
}

public interface ISubmitHandler : IPointerHandler
{
    void OnSubmit(PointerEventData e);
}
