/// <summary>Base of the items of a <see cref="ListView"/>: shows one value of the list's data.</summary>
public abstract class ItemRender : Component
{
    public int index;

    public abstract void UpdateData(object? data);
}
