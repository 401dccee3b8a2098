namespace Engine;

public enum RectAxis { Horizontal, Vertical }
public enum RectEdge { Left, Right, Top, Bottom }

/// <summary>The transform of an interface element: a rectangle hung on anchors of its parent.</summary>
public sealed class RectTransform : Transform
{
    internal RectTransform() { }

    public Vector2 AnchorMin { get; set; }
    public Vector2 AnchorMax { get; set; }
    /// <summary>The content stays in place when the pivot moves.</summary>
    public Vector2 Pivot { get; set; }
    public Vector2 AnchoredPosition { get; set; }
    public Vector3 AnchoredPosition3D { get; set; }
    public Vector2 SizeDelta { get; set; }
    public Vector2 OffsetMin { get; set; }
    public Vector2 OffsetMax { get; set; }
    /// <summary>Around the pivot, in local units.</summary>
    public Rect Rect => throw new NotImplementedException();
    public Vector2 Size => Rect.Size;

    /// <summary>Keeps the anchors.</summary>
    public void SetSize(RectAxis axis, float size) => throw new NotImplementedException();
    /// <summary>Moves the anchors to the edge.</summary>
    public void SetInset(RectEdge edge, float inset, float size) => throw new NotImplementedException();
    /// <summary>Fills the parent: anchors (0,0) to (1,1), offsets 0.</summary>
    public void Stretch() => throw new NotImplementedException();

    /// <summary>Bottom left, top left, top right, bottom right.</summary>
    public void GetWorldCorners(Span<Vector3> into) => throw new NotImplementedException();
    public void GetLocalCorners(Span<Vector3> into) => throw new NotImplementedException();
    /// <summary>Through a camera, or none for an overlay canvas.</summary>
    public bool ScreenPointToLocal(Vector2 screen, Camera? camera, out Vector2 local) => throw new NotImplementedException();
    public bool ScreenPointToWorld(Vector2 screen, Camera? camera, out Vector3 world) => throw new NotImplementedException();
    public bool ContainsScreenPoint(Vector2 screen, Camera? camera) => throw new NotImplementedException();
}
