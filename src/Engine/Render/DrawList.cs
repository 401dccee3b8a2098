using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Something that has entries in a camera's sorted list.</summary>
internal interface IDrawable
{
    /// <summary>Draws one entry of the list with the painter; called in drawing order.</summary>
    void Draw(Painter painter, int part);
}

/// <summary>A vertex of a picture: world position, texture coordinates and colour.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct DrawVertex(Vector3 position, Vector2 uv, uint color)
{
    public const int Size = 28;
    public Vector3 Position = position;
    public Vector2 Uv = uv;

    /// <summary>The packed colour: red in the lowest byte, alpha in the highest.</summary>
    public uint Color = color;

    /// <summary>The position along a line, from 0 at its start to <see cref="ushort.MaxValue"/> at its end.</summary>
    public ushort Along;

    /// <summary>The texture slot of the vertex; written by the painter.</summary>
    internal ushort Slot;

    public static uint Pack(in Color c) => Byte(c.R) | Byte(c.G) << 8 | Byte(c.B) << 16 | Byte(c.A) << 24;

    static uint Byte(float x) => (uint)(Math.Clamp(x, 0, 1) * 255 + 0.5f);
}

/// <summary>
/// All that one camera draws, in one order: sorting layer, sorting order, queue, depth. Entries that are equal in all of that keep
/// the order in which they were added.
/// </summary>
internal sealed class DrawList
{
    /// <summary>The render queue of sprites and canvases.</summary>
    public const int Transparent = 3000;
    const int LastSolidQueue = 2500;

    /// <summary>The bits of a key from here upwards hold the sorting order and the sorting layer.</summary>
    const int OrderShift = 40;

    ulong[] keys = new ulong[256];
    ulong[] otherKeys = new ulong[256];
    int[] order = new int[256];
    int[] otherOrder = new int[256];
    Entry[] entries = new Entry[256];
    ulong differing; // bits in which keys differ from the first one

    enum Kind : byte
    {
        Picture,
        Canvas,
        Model,
    }

    readonly record struct Entry(IDrawable Drawable, int Part, Kind Kind = Kind.Picture, float Nearest = 0, float Farthest = 0);

    /// <summary>The camera that the list is made for; null for the canvases that lie over the whole screen.</summary>
    public Camera? Camera { get; private set; }
    public int Count { get; private set; }

    public void Begin(Camera? camera)
    {
        Array.Clear(entries, 0, Count);
        Camera = camera;
        Count = 0;
        differing = 0;
    }

    /// <summary>Adds a canvas, or a nested one with an order of its own. Add canvases in tree order.</summary>
    public void AddCanvas(IDrawable canvas, int part, int sortingLayer, int sortingOrder) =>
        Add(Key(sortingLayer, sortingOrder, Transparent, 0), new(canvas, part, Kind.Canvas));

    /// <param name="depth">Distance along the camera's axis.</param>
    public void Add(IDrawable drawable, int part, int sortingLayer, int sortingOrder, int queue, float depth) =>
        Add(Key(sortingLayer, sortingOrder, queue, depth), new(drawable, part));

    /// <summary>Adds a model, which the painter draws as meshes.</summary>
    public void AddModel(IDrawable drawable, int part, int sortingLayer, int sortingOrder, int queue, float depth, float radius) =>
        Add(Key(sortingLayer, sortingOrder, queue, depth), new(drawable, part, Kind.Model, depth - radius, depth + radius));

    public void Draw(Painter painter)
    {
        Sort();
        int unitEnd = 0;
        for (int i = 0; i < Count; i++)
        {
            ref readonly Entry e = ref entries[order[i]];
            if (e.Kind != Kind.Model)
                painter.SetFlat(e.Kind == Kind.Canvas);
            else if (i >= unitEnd)
                unitEnd = BeginUnit(painter, i);
            e.Drawable.Draw(painter, e.Part);
        }
        painter.Flush();
    }

    void Add(ulong key, in Entry entry)
    {
        if (Count == keys.Length)
            Grow();
        keys[Count] = key;
        differing |= key ^ keys[0];
        entries[Count++] = entry;
    }

    /// <summary>
    /// Begins a unit: consecutive models of one sorting order, such as a rider with horse and weapons. Returns the index after the unit.
    /// </summary>
    int BeginUnit(Painter painter, int first)
    {
        float nearest = float.MaxValue;
        float farthest = float.MinValue;
        int i = first;
        for (; i < Count && keys[i] >> OrderShift == keys[first] >> OrderShift; i++)
        {
            ref readonly Entry e = ref entries[order[i]];
            if (e.Kind != Kind.Model)
                break;
            (nearest, farthest) = (Math.Min(nearest, e.Nearest), Math.Max(farthest, e.Farthest));
        }
        painter.BeginUnit(nearest, farthest);
        return i;
    }

    /// <summary>Returns the sort key: layer 8, order 16, queue 13, depth 27 bits. Solid things sort near first, others far first.</summary>
    static ulong Key(int layer, int order, int queue, float depth)
    {
        uint d = BitConverter.SingleToUInt32Bits(Math.Max(depth, 0)) >> 4;
        if (queue > LastSolidQueue)
            d = 0x7FFFFFF - d;
        return (ulong)(byte)(layer + 128) << 56
            | (ulong)(ushort)(Math.Clamp(order, short.MinValue, short.MaxValue) + 32768) << OrderShift
            | (ulong)(uint)Math.Clamp(queue, 0, 8191) << 27
            | d;
    }

    /// <summary>
    /// A radix sort, byte by byte from the lowest, which keeps equal keys in order; bytes that all keys share are skipped.
    /// </summary>
    void Sort()
    {
        int n = Count;
        for (int i = 0; i < n; i++)
            order[i] = i;
        if (n < 2)
            return;
        Span<int> start = stackalloc int[256];
        for (int shift = 0; shift < 64; shift += 8)
        {
            if ((byte)(differing >> shift) == 0)
                continue;
            start.Clear();
            for (int i = 0; i < n; i++)
                start[(byte)(keys[i] >> shift)]++;
            int sum = 0;
            for (int i = 0; i < 256; i++)
            {
                int keysWithByte = start[i];
                start[i] = sum;
                sum += keysWithByte;
            }
            for (int i = 0; i < n; i++)
            {
                int at = start[(byte)(keys[i] >> shift)]++;
                otherKeys[at] = keys[i];
                otherOrder[at] = order[i];
            }
            (keys, otherKeys) = (otherKeys, keys);
            (order, otherOrder) = (otherOrder, order);
        }
    }

    void Grow()
    {
        int size = keys.Length * 2;
        Array.Resize(ref keys, size);
        Array.Resize(ref otherKeys, size);
        Array.Resize(ref order, size);
        Array.Resize(ref otherOrder, size);
        Array.Resize(ref entries, size);
    }
}
