/*
 * Raises OnClick for a left click or a submit; both pass through Click, which ignores them while
 * the button is inactive or not interactable.
 */
namespace Engine;

public class Button : Selectable, IPointerClickHandler, ISubmitHandler
{
    [Authored]
    public Signal OnClick { get; } = new();

    public virtual void OnPointerClick(PointerEventData e)
    {
        if (e.Button == MouseButton.Left)
            Click();
    }

    public virtual void OnSubmit(PointerEventData e) => Click();

    void Click()
    {
        if (IsActive && IsInteractable)
            OnClick.Raise();
    }
}
