/// <summary>A priority queue whose entries can also be replaced or removed by their key. The lowest priority is the front.</summary>
public class KeyedPriorityQueue<K, V, P>
    where K : notnull
{
    // slot 0 is never an entry: the children of slot i are 2i and 2i+1
    readonly List<HeapNode> heap = [default];
    readonly Dictionary<K, int> map = [];
    int size;

    public event EventHandler<KeyedPriorityQueueHeadChangedEventArgs<V>>? firstElementChanged;

    public int Count => size;

    public bool Contains(K key) => map.ContainsKey(key);

    /// <summary>Returns the front value; the type's default when the queue is empty.</summary>
    public V? Peek() => size > 0 ? heap[1].Value : default;

    public void Enqueue(K key, V value, P priority)
    {
        if (map.ContainsKey(key))
            Remove(key);
        V? oldHead = Peek();
        if (++size == heap.Count)
            heap.Add(default);
        Raise(size, new HeapNode(key, value, priority));
        V? newHead = Peek();
        if (!EqualityComparer<V>.Default.Equals(newHead, oldHead))
            RaiseHeadChangedEvent(oldHead, newHead);
    }

    public V? Dequeue()
    {
        V? result = size > 0 ? DequeueImpl() : default;
        RaiseHeadChangedEvent(default, Peek());
        return result;
    }

    public V? Remove(K key)
    {
        if (size == 0 || !map.TryGetValue(key, out int slot))
            return default;
        V? oldHead = Peek();
        V result = heap[slot].Value;
        Swap(slot, size);
        heap[size--] = default;
        map.Remove(key);
        if (slot <= size)
        {
            if (slot > 1 && IsHigher(heap[slot].Priority, heap[slot / 2].Priority))
                Raise(slot, heap[slot]);
            else
                Heapify(slot);
        }
        V? newHead = Peek();
        if (!EqualityComparer<V>.Default.Equals(newHead, oldHead))
            RaiseHeadChangedEvent(oldHead, newHead);
        return result;
    }

    /// <summary>
    /// Returns whether the first priority comes before the second. Equal counts as higher: of two equal entries the later one comes out
    /// first.
    /// </summary>
    protected virtual bool IsHigher(P p1, P p2) => Comparer<P>.Default.Compare(p1, p2) <= 0;

    V DequeueImpl()
    {
        V result = heap[1].Value;
        map.Remove(heap[1].Key);
        heap[1] = heap[size];
        heap[size--] = default;
        if (size > 0)
            map[heap[1].Key] = 1;
        Heapify(1);
        return result;
    }

    void Raise(int slot, HeapNode node)
    {
        for (; slot > 1 && IsHigher(node.Priority, heap[slot / 2].Priority); slot /= 2)
        {
            heap[slot] = heap[slot / 2];
            map[heap[slot].Key] = slot;
        }
        heap[slot] = node;
        map[node.Key] = slot;
    }

    void Heapify(int slot)
    {
        while (true)
        {
            int best = slot;
            int left = 2 * slot;
            int right = left + 1;
            if (left <= size && IsHigher(heap[left].Priority, heap[slot].Priority))
                best = left;
            if (right <= size && IsHigher(heap[right].Priority, heap[best].Priority))
                best = right;
            if (best == slot)
                return;
            Swap(slot, best);
            slot = best;
        }
    }

    void Swap(int i, int j)
    {
        (heap[i], heap[j]) = (heap[j], heap[i]);
        map[heap[i].Key] = i;
        map[heap[j].Key] = j;
    }

    void RaiseHeadChangedEvent(V? oldHead, V? newHead)
    {
        if (firstElementChanged != null && !ReferenceEquals(oldHead, newHead))
            firstElementChanged(this, new KeyedPriorityQueueHeadChangedEventArgs<V>(oldHead, newHead));
    }

    readonly record struct HeapNode(K Key, V Value, P Priority);
}
