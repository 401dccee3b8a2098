/// <summary>
/// Carries the old and the new first element, fixed at construction.
/// </summary>
public class KeyedPriorityQueueHeadChangedEventArgs<V>(V? oldFirstElement, V? newFirstElement) : EventArgs
{
    public readonly V? newFirstElement = newFirstElement;
    public readonly V? oldFirstElement = oldFirstElement;
}
