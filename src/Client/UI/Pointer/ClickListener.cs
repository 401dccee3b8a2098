namespace uiext;

/// <summary>Tells host code of clicks on its object, and of the pointer entering and leaving. Nothing is reported during a drag.</summary>
public sealed class ClickListener : Component, IPointerClickHandler, IPointerEnterHandler, IPointerExitHandler, IHearsEndWhileHidden
{
    public Callback<GameObject>? onClick;
    public Callback<GameObject>? onHover;
    public Callback<GameObject>? onExit;

    public void OnPointerClick(PointerEventData e)
    {
        if (e.Dragging || onClick == null)
            return;
        if (GameConfig.isOpenAllClickRecord)
            Messenger.Broadcast(ClientEventType.RECORD_PLAYER_CLICK, GameObject, 1);
        onClick(GameObject);
    }

    public void OnPointerEnter(PointerEventData e)
    {
        if (!e.Dragging)
            onHover?.Invoke(GameObject);
    }

    public void OnPointerExit(PointerEventData e)
    {
        if (!e.Dragging)
            onExit?.Invoke(GameObject);
    }
}
