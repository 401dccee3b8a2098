using System.Runtime.InteropServices;

namespace kq.ui.view;

/// <summary>The cells that objects block for walking. A cell is blocked for as long as any object blocks it.</summary>
sealed class BlockedCells
{
    readonly Dictionary<int, int> counts = [];
    readonly Dictionary<object, HashSet<int>> byOwner = [];

    public bool Contains(int x, int y) => counts.ContainsKey(KeyOf(x, y));

    public void Add(object owner, int x, int y)
    {
        if (!byOwner.TryGetValue(owner, out var own))
            byOwner[owner] = own = [];
        if (own.Add(KeyOf(x, y)))
            CollectionsMarshal.GetValueRefOrAddDefault(counts, KeyOf(x, y), out _)++;
    }

    /// <summary>Unblocks all cells that the owner has added.</summary>
    public void Release(object owner)
    {
        if (!byOwner.Remove(owner, out var own))
            return;
        foreach (int key in own)
            if (--counts[key] == 0)
                counts.Remove(key);
    }

    /// <summary>A cell's key has room beyond the grid: the ring of a town at the rim must not wrap around to the other side.</summary>
    static int KeyOf(int x, int y) => (x << 16) + y;
}
