namespace Engine;

public interface IPointerHandler;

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
