/// <summary>Reports clicks with the first mouse button to a callback.</summary>
public sealed class EventTriggerListener : Component, IPointerClickHandler
{
    public Action<GameObject>? onClick;

    public static EventTriggerListener Get(GameObject go) => go.GetOrAdd<EventTriggerListener>();

    public void OnPointerClick(PointerEventData e)
    {
        if (e.Button == 0)
            onClick?.Invoke(GameObject);
    }
}
