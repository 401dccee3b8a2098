namespace uiext;

public sealed class PressListener : Component, IPointerDownHandler, IPointerUpHandler
{
    /// <summary>The object, and whether it is pressed.</summary>
    public Callback<GameObject, bool>? onPress;

    public void OnPointerDown(PointerEventData e) => onPress?.Invoke(GameObject, true);

    public void OnPointerUp(PointerEventData e) => onPress?.Invoke(GameObject, false);
}
