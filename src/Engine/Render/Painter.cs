using System.Diagnostics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Takes pictures in drawing order and joins neighbours into as few calls as it can. Only drawables use the painter, while they are asked
/// to draw. Positions are world positions; for overlay canvases, logical pixels from the bottom left.
/// </summary>
internal sealed unsafe partial class Painter : IDisposable
{
    const int MaxVertices = 65532;
    const int MaxIndices = MaxVertices / 4 * 6;
    const int MaxRun = MaxVertices / 8 * 4;
    const int StreamBytes = 4 * 1024 * 1024 * 2;
    const int IndexBytes = 4 * 1024 * 1024;

    const int TrianglesPerFlush = 14_000;

    readonly GraphicsDevice device;
    readonly GL gl;
    readonly uint quadArray;
    readonly uint triangleArray;
    readonly uint vertexBuffer;
    readonly uint indexBuffer;
    readonly DrawVertex* vertices;
    readonly ushort* indices;
    readonly Texture?[] slots = new Texture?[GpuProgram.Slots];

    // the batch that is being filled
    Material material = Material.Picture;
    int vertexCount;
    int slotCount;
    int runStart;
    ushort runSlot;
    Texture? runTexture;
    int indexCount = -1; // below 0: only quads so far, whose indices are the same each time
    int vertexOffset;
    int indexOffset;
    int unflushedTriangles;

    public Painter(GraphicsDevice device)
    {
        this.device = device;
        gl = device.Gl;
        vertices = (DrawVertex*)NativeMemory.Alloc(MaxVertices, DrawVertex.Size);
        indices = (ushort*)NativeMemory.Alloc(MaxIndices, sizeof(ushort));
        vertexBuffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        gl.BufferData(BufferTargetARB.ArrayBuffer, StreamBytes, null, BufferUsageARB.StreamDraw);

        ReadOnlySpan<int> cornersOfQuad = [0, 1, 2, 0, 2, 3];
        for (int i = 0; i < MaxIndices; i++)
            indices[i] = (ushort)(i / 6 * 4 + cornersOfQuad[i % 6]);
        quadArray = Layout(gl.GenBuffer());
        gl.BufferData(BufferTargetARB.ElementArrayBuffer, MaxIndices * sizeof(ushort), indices, BufferUsageARB.StaticDraw);
        indexBuffer = gl.GenBuffer();
        triangleArray = Layout(indexBuffer);
        gl.BufferData(BufferTargetARB.ElementArrayBuffer, IndexBytes, null, BufferUsageARB.StreamDraw);
        gl.BindVertexArray(0);
    }

    /// <summary>The camera that is drawing; null for overlay canvases.</summary>
    public Camera? Camera { get; private set; }

    /// <summary>The number of draw calls since the painter was created.</summary>
    public long DrawCalls { get; private set; }

    /// <summary>
    /// Returns the corners of a new quad to fill in: bottom left, top left, top right, bottom right. Valid until the next call.
    /// </summary>
    /// <param name="texture">The texture; null for plain white.</param>
    /// <param name="material">The material; null for the default material of pictures.</param>
    public Span<DrawVertex> Quad(Texture? texture, Material? material = null)
    {
        Prepare(texture, material ?? Material.Picture, 4, 6);
        var corners = new Span<DrawVertex>(vertices + vertexCount, 4);
        if (indexCount >= 0)
            AddQuadIndices(1);
        vertexCount += 4;
        return corners;
    }

    /// <summary>Draws quads of four corners each.</summary>
    public void Quads(ReadOnlySpan<DrawVertex> corners, Texture? texture, Material? material = null)
    {
        for (; corners.Length > MaxRun; corners = corners[MaxRun..])
            Quads(corners[..MaxRun], texture, material);
        if (corners.Length < 4)
            return;
        Prepare(texture, material ?? Material.Picture, corners.Length, corners.Length / 4 * 6);
        corners.CopyTo(new Span<DrawVertex>(vertices + vertexCount, corners.Length));
        if (indexCount >= 0)
            AddQuadIndices(corners.Length / 4);
        vertexCount += corners.Length;
    }

    /// <summary>Draws quads of four corners each, given in an object's space and faded by <paramref name="alpha"/>.</summary>
    /// <param name="page">The page number that the u coordinates carry as an offset; it is subtracted.</param>
    public void Quads(
        ReadOnlySpan<DrawVertex> corners,
        in Matrix4x4 place,
        Texture? texture,
        Material? material,
        float alpha = 1,
        int page = 0
    )
    {
        for (; corners.Length > MaxRun; corners = corners[MaxRun..])
            Quads(corners[..MaxRun], place, texture, material, alpha, page);
        if (corners.Length < 4)
            return;
        Prepare(texture, material ?? Material.Picture, corners.Length, corners.Length / 4 * 6);
        var to = vertices + vertexCount;
        for (int i = 0; i < corners.Length; i++, to++)
        {
            ref readonly var from = ref corners[i];
            to->Position = Vector3.Transform(from.Position, place);
            to->Uv = new(from.Uv.X - page, from.Uv.Y);
            to->Color = alpha >= 1 ? from.Color : from.Color & 0xFFFFFF | (uint)((from.Color >> 24) * alpha + 0.5f) << 24;
        }
        if (indexCount >= 0)
            AddQuadIndices(corners.Length / 4);
        vertexCount += corners.Length;
    }

    /// <summary>Draws indexed triangles; nothing is drawn for more than 65,532 vertices.</summary>
    public void Triangles(ReadOnlySpan<DrawVertex> vertices, ReadOnlySpan<ushort> indices, Texture? texture, Material? material = null)
    {
        if (indices.Length < 3 || vertices.Length > MaxVertices || indices.Length > MaxIndices)
            return;
        Prepare(texture, material ?? Material.Picture, vertices.Length, indices.Length);
        if (indexCount < 0)
        {
            indexCount = 0;
            int quads = vertexCount / 4;
            vertexCount = 0;
            for (int i = 0; i < quads; i++, vertexCount += 4)
                AddQuadIndices(1);
            if (indexCount + indices.Length > MaxIndices)
            {
                Flush();
                Prepare(texture, material ?? Material.Picture, vertices.Length, indices.Length);
                indexCount = 0;
            }
        }
        vertices.CopyTo(new Span<DrawVertex>(this.vertices + vertexCount, vertices.Length));
        for (int i = 0; i < indices.Length; i++)
            this.indices[indexCount + i] = (ushort)(vertexCount + indices[i]);
        indexCount += indices.Length;
        vertexCount += vertices.Length;
    }

    /// <summary>Draws the gathered batch. Needed only before something other than pictures is drawn.</summary>
    public void Flush()
    {
        if (vertexCount == 0)
            return;
        EndRun();
        long began = Stopwatch.GetTimestamp();
        int bytes = vertexCount * DrawVertex.Size;
        gl.BindVertexArray(indexCount < 0 ? quadArray : triangleArray);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        Append(BufferTargetARB.ArrayBuffer, StreamBytes, ref vertexOffset, vertices, bytes);
        nint firstIndex = 0;
        if (indexCount >= 0)
        {
            Append(BufferTargetARB.ElementArrayBuffer, IndexBytes, ref indexOffset, indices, indexCount * sizeof(ushort));
            firstIndex = indexOffset - indexCount * sizeof(ushort);
        }

        // rounding the slot count up to a power of two keeps the shader variants few, and their choice among textures short
        int programSlots = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(1, slotCount));
        var program = device.Program(material.Effect, new(Geometry.Stream, material.KeywordBits, Pass, programSlots, Mask: WritesMask));
        program.Use(device, material, null, view, Time.Now);
        for (int i = 0; i < slotCount; i++)
            device.BindTexture(i, slots[i] ?? Texture2D.White);
        SetState(material.Effect, testsDepth && !flat, false);
        int drawnIndices = indexCount < 0 ? vertexCount / 4 * 6 : indexCount;
        gl.DrawElementsBaseVertex(
            PrimitiveType.Triangles,
            (uint)drawnIndices,
            DrawElementsType.UnsignedShort,
            (void*)firstIndex,
            (vertexOffset - bytes) / DrawVertex.Size
        );
        EndCall(drawnIndices / 3, began);

        Array.Clear(slots, 0, slotCount);
        vertexCount = 0;
        slotCount = 0;
        runStart = 0;
        indexCount = -1;
        runTexture = null;
    }

    public void Dispose()
    {
        NativeMemory.Free(vertices);
        NativeMemory.Free(indices);
    }

    /// <summary>
    /// Counts a draw call. A software renderer works on vertices in the calling thread, and on pixels in others that begin only when the
    /// driver is flushed. A flush now and then lets both go on side by side.
    /// </summary>
    void EndCall(int triangles, long began)
    {
        DrawCalls++;
        unflushedTriangles += triangles;
        if (device.IsSoftware && unflushedTriangles >= TrianglesPerFlush)
        {
            gl.Flush();
            unflushedTriangles = 0;
        }
        device.CountDriver(began);
    }

    /// <summary>
    /// Makes room for more vertices with this texture and material. Vertices get their texture slot when a run of one texture ends.
    /// </summary>
    void Prepare(Texture? texture, Material material, int moreVertices, int moreIndices)
    {
        if (!ReferenceEquals(material, this.material) || vertexCount + moreVertices > MaxVertices || indexCount + moreIndices > MaxIndices)
        {
            Flush();
            this.material = material;
        }
        if (slotCount > 0 && ReferenceEquals(texture, runTexture))
            return;
        EndRun();
        int slot = 0;
        while (slot < slotCount && !ReferenceEquals(slots[slot], texture))
            slot++;
        if (slot == GpuProgram.Slots)
        {
            Flush();
            slot = 0;
        }
        if (slot == slotCount)
            slots[slotCount++] = texture;
        runTexture = texture;
        runSlot = (ushort)slot;
    }

    void EndRun()
    {
        for (int i = runStart; i < vertexCount; i++)
            vertices[i].Slot = runSlot;
        runStart = vertexCount;
    }

    void AddQuadIndices(int quads)
    {
        for (int i = 0; i < quads; i++)
        {
            var p = indices + indexCount;
            int v = vertexCount + i * 4;
            p[0] = (ushort)v;
            p[1] = (ushort)(v + 1);
            p[2] = (ushort)(v + 2);
            p[3] = (ushort)v;
            p[4] = (ushort)(v + 2);
            p[5] = (ushort)(v + 3);
            indexCount += 6;
        }
    }

    /// <summary>
    /// Appends data to a buffer, after the part that the graphics card may still be reading. A full buffer is replaced by a fresh one.
    /// </summary>
    void Append(BufferTargetARB target, int size, ref int offset, void* data, int bytes)
    {
        if (offset + bytes > size)
        {
            gl.BufferData(target, (nuint)size, null, BufferUsageARB.StreamDraw);
            offset = 0;
        }
        void* to = gl.MapBufferRange(
            target,
            offset,
            (nuint)bytes,
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.UnsynchronizedBit
        );
        System.Buffer.MemoryCopy(data, to, bytes, bytes);
        gl.UnmapBuffer(target);
        offset += bytes;
    }

    uint Layout(uint elements)
    {
        uint array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, elements);
        for (uint i = 0; i < 5; i++)
            gl.EnableVertexAttribArray(i);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, DrawVertex.Size, (void*)0);
        gl.VertexAttribPointer(1, 2, VertexAttribPointerType.Float, false, DrawVertex.Size, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, DrawVertex.Size, (void*)20);
        gl.VertexAttribPointer(3, 1, VertexAttribPointerType.UnsignedShort, true, DrawVertex.Size, (void*)24);
        gl.VertexAttribIPointer(4, 1, VertexAttribIType.UnsignedShort, DrawVertex.Size, (void*)26);
        return array;
    }
}
