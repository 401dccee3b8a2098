/// <summary>An item of a <see cref="ListView"/> that a click selects.</summary>
public abstract class SelectableItemRender : ItemRender, IPointerClickHandler
{
    /// <summary>Called with the item's index when the item is clicked.</summary>
    public Action<int>? OnItemClick;

    public virtual bool selected { get; set; }

    public virtual void OnPointerClick(PointerEventData e) => OnItemClick?.Invoke(index);
}
