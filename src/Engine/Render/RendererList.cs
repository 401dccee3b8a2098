using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// All enabled renderers, oldest first, so that equal entries keep their order. A renderer that is switched off leaves its slot empty and
/// takes the same slot when it is switched on again, so a pooled renderer comes and goes for one binary search.
/// </summary>
internal static class RendererList
{
    /// <summary>Up to this many empty slots are not worth closing, however short the list.</summary>
    const int SpareSlots = 256;

    // the slots: instance ids in rising order, and beside each its renderer or null
    static readonly List<int> ids = [];
    static readonly List<Renderer?> renderers = [];
    static int emptySlots;

    /// <summary>Added renderers that need a new slot in the middle of the list; they are inserted later, all at once.</summary>
    static readonly List<Renderer> latecomers = [];

    public static void Add(Renderer renderer)
    {
        if (ids.Count == 0 || renderer.InstanceId > ids[^1])
        {
            ids.Add(renderer.InstanceId);
            renderers.Add(renderer);
            return;
        }
        int slot = ids.BinarySearch(renderer.InstanceId);
        if (slot < 0)
            latecomers.Add(renderer);
        else
        {
            renderers[slot] = renderer;
            emptySlots--;
        }
    }

    public static void Remove(Renderer renderer)
    {
        int slot = ids.BinarySearch(renderer.InstanceId);
        if (slot < 0)
        {
            MergeLatecomers();
            slot = ids.BinarySearch(renderer.InstanceId);
        }
        if (slot < 0 || renderers[slot] is null)
            return;
        renderers[slot] = null;
        emptySlots++;
        if (emptySlots > SpareSlots && emptySlots > ids.Count / 2)
            CloseEmptySlots();
    }

    public static void Collect(DrawList list, Camera camera)
    {
        int mask = camera.CullingMask;
        if (mask == 0)
            return;
        MergeLatecomers();
        var view = new CameraView(camera);
        foreach (var renderer in CollectionsMarshal.AsSpan(renderers))
            if (renderer is not null && (mask >> renderer.GameObject.Layer & 1) != 0)
                Collect(renderer, list, view);
    }

    static void Collect(Renderer renderer, DrawList list, in CameraView view)
    {
        try
        {
            renderer.Collect(list, view);
        }
        catch (Exception e)
        {
            Failures.Report(renderer, "drawing", e);
        }
    }

    public static void Reset()
    {
        ids.Clear();
        renderers.Clear();
        latecomers.Clear();
        emptySlots = 0;
    }

    /// <summary>Merges the latecomers in from the end, so that each slot moves once at most.</summary>
    static void MergeLatecomers()
    {
        if (latecomers.Count == 0)
            return;
        latecomers.Sort(static (a, b) => a.InstanceId.CompareTo(b.InstanceId));
        int unmoved = ids.Count;
        Resize(unmoved + latecomers.Count);
        var allIds = CollectionsMarshal.AsSpan(ids);
        var all = CollectionsMarshal.AsSpan(renderers);
        for (int i = latecomers.Count - 1; i >= 0; i--)
        {
            var renderer = latecomers[i];
            int younger = ~allIds[..unmoved].BinarySearch(renderer.InstanceId);
            int slot = younger + i;
            allIds[younger..unmoved].CopyTo(allIds[(slot + 1)..]);
            all[younger..unmoved].CopyTo(all[(slot + 1)..]);
            allIds[slot] = renderer.InstanceId;
            all[slot] = renderer;
            unmoved = younger;
        }
        latecomers.Clear();
    }

    static void CloseEmptySlots()
    {
        MergeLatecomers(); // merge first: closing slots could leave the last slot's id below a latecomer's
        int kept = 0;
        for (int i = 0; i < ids.Count; i++)
        {
            if (renderers[i] is null)
                continue;
            ids[kept] = ids[i];
            renderers[kept++] = renderers[i];
        }
        Resize(kept);
        emptySlots = 0;
    }

    static void Resize(int slots)
    {
        CollectionsMarshal.SetCount(ids, slots);
        CollectionsMarshal.SetCount(renderers, slots);
    }
}
