/// <summary>Keeps released objects for the next request; the last one released is the first one taken.</summary>
public class ObjectPool<T>
    where T : class
{
    public delegate T? CreatorDelegate();
    public delegate T? CreatorDelegate1(object? obj);
    public delegate void CleanerDelegate(T obj);

    readonly CreatorDelegate? creator;
    readonly CreatorDelegate1? creator1;
    readonly CleanerDelegate? cleaner;
    readonly Stack<T> freeList = new();

    public ObjectPool(CreatorDelegate creator, CleanerDelegate? cleaner = null)
    {
        this.creator = creator;
        this.cleaner = cleaner;
    }

    public ObjectPool(CreatorDelegate1 creator, CleanerDelegate? cleaner = null)
    {
        creator1 = creator;
        this.cleaner = cleaner;
    }

    public int Length => freeList.Count;

    /// <summary>Returns a free object or a new one. A creator that returns null is asked a second time.</summary>
    public T? GetObject() => freeList.TryPop(out T? free) ? free : creator!() ?? creator!();

    public T? GetObject(object? obj) => freeList.TryPop(out T? free) ? free : creator1!(obj);

    public void DisposeObject(T? obj)
    {
        if (obj != null)
            freeList.Push(obj);
    }

    /// <summary>Hands the free objects to the cleaner, oldest first; without a cleaner they stay.</summary>
    public void Clear()
    {
        if (cleaner == null)
            return;
        foreach (T free in freeList.Reverse())
            cleaner(free);
        freeList.Clear();
    }
}
