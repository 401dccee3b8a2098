namespace uiext;

public sealed class PressListener : Component, IPointerDownHandler, IPointerUpHandler, IHearsEndWhileHidden
{
    /// <summary>The callback gets the object, and true for a press or false for a release.</summary>
    public Callback<GameObject, bool>? onPress;

    public void OnPointerDown(PointerEventData e) => onPress?.Invoke(GameObject, true);

    public void OnPointerUp(PointerEventData e) => onPress?.Invoke(GameObject, false);
}
