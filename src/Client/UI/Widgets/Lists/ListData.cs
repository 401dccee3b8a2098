/// <summary>The values of a <see cref="ListView"/>, with a mark on each that has changed since the view was last rebuilt.</summary>
public sealed class ListData : IList
{
    readonly IList data;
    bool isDirty = true;

    public ListData()
        : this(new List<object?>()) { }

    /// <summary>Wraps a list or an array without copying it.</summary>
    public ListData(IList data)
    {
        this.data = data;
        ModifyFlag = [.. Enumerable.Repeat(true, data.Count)];
    }

    /// <summary>For each element, whether it has changed.</summary>
    public List<bool> ModifyFlag { get; }

    /// <summary>Whether anything has changed since the last rebuild. Setting false clears every element's mark too.</summary>
    public bool IsDirty
    {
        get => isDirty;
        set
        {
            if (!value)
                System.Runtime.InteropServices.CollectionsMarshal.AsSpan(ModifyFlag).Clear();
            isDirty = value;
        }
    }

    public int Count => data.Count;
    public bool IsFixedSize => false;
    public bool IsReadOnly => throw new NotImplementedException();
    public bool IsSynchronized => throw new NotImplementedException();
    public object SyncRoot => throw new NotImplementedException();

    public object? this[int index]
    {
        get => data[index];
        set
        {
            data[index] = value;
            ModifyFlag[index] = isDirty = true;
        }
    }

    public int Add(object? item)
    {
        Insert(Count, item);
        return Count - 1;
    }

    public void Insert(int index, object? item)
    {
        data.Insert(index, item);
        ModifyFlag.Add(true);
        MarkFrom(index);
    }

    public void RemoveAt(int index)
    {
        data.RemoveAt(index);
        ModifyFlag.RemoveAt(index);
        MarkFrom(index);
    }

    public void Remove(object? item)
    {
        if (IndexOf(item) is >= 0 and var index)
            RemoveAt(index);
    }

    public void Clear()
    {
        data.Clear();
        ModifyFlag.Clear();
        isDirty = true;
    }

    public int IndexOf(object? item) => data.IndexOf(item);

    public bool Contains(object? item) => data.Contains(item);

    public void CopyTo(Array array, int index) => throw new NotImplementedException();

    public IEnumerator GetEnumerator() => throw new NotImplementedException();

    void MarkFrom(int index)
    {
        for (int i = index; i < ModifyFlag.Count; i++)
            ModifyFlag[i] = true;
        isDirty = true;
    }
}
