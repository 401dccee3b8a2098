namespace Engine;

/// <summary>
/// Takes pictures in drawing order and joins neighbours into as few calls as it can. Only drawables use it, while they are asked
/// to draw. Positions are world positions; for overlay canvases, logical pixels from the bottom left.
/// </summary>
internal sealed class Painter
{
    /// <summary>The camera that draws; null for overlay canvases.</summary>
    public Camera? Camera { get; private set; }

    /// <summary>Corners of a new quad to fill in: bottom left, top left, top right, bottom right. Valid until the next call.</summary>
    /// <param name="texture">Null is plain white.</param>
    /// <param name="material">Null is the ordinary one for pictures.</param>
    public Span<DrawVertex> Quad(Texture? texture, Material? material = null) => throw new NotImplementedException();

    /// <summary>Four corners a quad.</summary>
    public void Quads(ReadOnlySpan<DrawVertex> corners, Texture? texture, Material? material = null) => throw new NotImplementedException();

    public void Triangles(ReadOnlySpan<DrawVertex> vertices, ReadOnlySpan<ushort> indices, Texture? texture, Material? material = null) =>
        throw new NotImplementedException();

    /// <summary>Draws only inside this rectangle, as seen by the camera, until <see cref="PopClip"/>. Nested ones meet.</summary>
    /// <param name="corners">Four corners in the world.</param>
    public void PushClip(ReadOnlySpan<Vector3> corners) => throw new NotImplementedException();
    public void PopClip() => throw new NotImplementedException();

    /// <summary>What is drawn from here on is a shape that clips, and not seen itself.</summary>
    public void BeginMask() => throw new NotImplementedException();
    /// <summary>The shape is complete: what follows is drawn only inside it, until <see cref="PopMask"/>.</summary>
    public void UseMask() => throw new NotImplementedException();
    public void PopMask() => throw new NotImplementedException();
}
