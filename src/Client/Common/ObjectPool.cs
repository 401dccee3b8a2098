/// <summary>Keeps released objects for the next request; the last one released is the first one taken.</summary>
public class ObjectPool<T>
    where T : class
{
    public delegate T? CreatorDelegate();
    public delegate T? CreatorDelegate1(object? obj);
    public delegate void CleanerDelegate(T obj);

    readonly CreatorDelegate? mCreator;
    readonly CreatorDelegate1? mCreator1;
    readonly CleanerDelegate? mCleaner;
    readonly Stack<T> mFreeList = new();

    public ObjectPool(CreatorDelegate creator, CleanerDelegate? cleaner = null)
    {
        mCreator = creator;
        mCleaner = cleaner;
    }

    public ObjectPool(CreatorDelegate1 creator, CleanerDelegate? cleaner = null)
    {
        mCreator1 = creator;
        mCleaner = cleaner;
    }

    public int Length => mFreeList.Count;

    /// <summary>Returns a free object or a new one. A creator that returns null is asked a second time.</summary>
    public T? GetObject() => mFreeList.TryPop(out T? free) ? free : mCreator!() ?? mCreator!();

    public T? GetObject(object? obj) => mFreeList.TryPop(out T? free) ? free : mCreator1!(obj);

    public void DisposeObject(T? obj)
    {
        if (obj != null)
            mFreeList.Push(obj);
    }

    /// <summary>Hands the free objects to the cleaner, oldest first; without a cleaner they stay.</summary>
    public void Clear()
    {
        if (mCleaner == null)
            return;
        foreach (T free in mFreeList.Reverse())
            mCleaner(free);
        mFreeList.Clear();
    }
}
