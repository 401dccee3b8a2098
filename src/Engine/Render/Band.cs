/*
 * Each point becomes a left and a right vertex, and from the second on a quad joins them to the
 * pair kept from before.
 */
namespace Engine;

/// <summary>Builds a strip of quads that faces the camera, point by point, for lines and trails.</summary>
internal ref struct Band(Painter painter, Material? material)
{
    DrawVertex left;
    DrawVertex right;
    bool begun;

    public void Add(Vector3 at, Vector3 way, float width, float u, float along, Color color)
    {
        var camera = painter.Camera;
        var towards =
            camera == null ? -Vector3.UnitZ
            : camera.Orthographic ? -camera.Transform.Forward
            : camera.Transform.Position - at;
        var side = Vector3.Cross(way, towards);
        // A way that is zero or points straight at the camera gives no side; normalising it would
        // yield NaN, so the strip has no width here.
        side = side.LengthSquared() > 0 ? Vector3.Normalize(side) * (width / 2) : Vector3.Zero;
        uint c = DrawVertex.Pack(color);
        // Expects along from 0 to 1; 0.5 becomes 32767.
        ushort part = (ushort)(along * ushort.MaxValue);
        DrawVertex a = new(at + side, new(u, 0), c) { Along = part };
        DrawVertex b = new(at - side, new(u, 1), c) { Along = part };
        if (begun)
        {
            var q = painter.Quad(material?.MainTexture, material);
            (q[0], q[1], q[2], q[3]) = (left, right, b, a);
        }
        left = a;
        right = b;
        begun = true;
    }
}
