/// <summary>Turns an element of a <see cref="ListView"/> into the look of its item.</summary>
public abstract class ItemRender : Component
{
    public int index;

    public abstract void UpdateData(object? data);
}
