/// <summary>
/// Adds mesh vertices with the texture coordinates that they would have if a sprite filled the given rectangle. An atlas holds the sprite
/// without its empty rim, so vertices are clamped to the packed part: beyond it they would show neighbouring sprites.
/// </summary>
readonly struct SpriteCutout
{
    readonly UiMesh mesh;
    readonly Color color;

    /// <summary>The lower left corner of the packed part in the element's space; <see cref="max"/> is the upper right one.</summary>
    readonly Vector2 min;
    readonly Vector2 max;
    readonly Vector2 uvMin;
    readonly Vector2 uvPerUnit;

    public SpriteCutout(UiMesh mesh, Sprite? sprite, Rect place, Color color)
    {
        this.mesh = mesh;
        this.color = color;
        min = place.Position;
        max = place.Position + place.Size;
        if (sprite == null || place.Width <= 0 || place.Height <= 0)
            return;
        var unitsPerPixel = place.Size / sprite.Size;
        min += sprite.TextureOffset * unitsPerPixel;
        max = min + sprite.TextureRect.Size * unitsPerPixel;
        uvMin = sprite.OuterUv.AsVector2();
        uvPerUnit = (new Vector2(sprite.OuterUv.Z, sprite.OuterUv.W) - uvMin) / (max - min);
    }

    public void AddVertex(Vector2 point)
    {
        point = Vector2.Min(Vector2.Max(point, min), max);
        mesh.AddVertex(new Vector3(point, 0), color, uvMin + (point - min) * uvPerUnit);
    }
}
