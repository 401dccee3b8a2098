namespace Engine;

/// <summary>The volume that a camera sees, for quick culling tests.</summary>
internal readonly struct CameraView
{
    readonly Vector3 position;
    readonly Vector3 right;
    readonly Vector3 up;
    readonly Vector3 forward;

    // half the width or height of the view is slope * distance + reach
    readonly float slopeX;
    readonly float slopeY;
    readonly float reachX;
    readonly float reachY;

    readonly bool everything;

    public CameraView(Camera camera)
    {
        var m = camera.Transform;
        var turn = m.Rotation;
        position = m.Position;
        right = Vector3.Transform(Vector3.UnitX, turn);
        up = Vector3.Transform(Vector3.UnitY, turn);
        forward = Vector3.Transform(Vector3.UnitZ, turn);
        var p = camera.Projection;
        everything = p.M21 != 0 || p.M12 != 0 || p.M31 != 0 || p.M32 != 0 || p.M11 == 0 || p.M22 == 0;
        if (everything)
            return;
        float x = 1 / MathF.Abs(p.M11);
        float y = 1 / MathF.Abs(p.M22);
        bool perspective = p.M34 != 0;
        if (perspective)
            (slopeX, slopeY) = (x, y);
        else
            (reachX, reachY) = (x, y);
    }

    /// <param name="depth">Distance along the camera's axis.</param>
    public bool Sees(Vector3 centre, float radius, out float depth)
    {
        var to = centre - position;
        depth = Vector3.Dot(to, forward);
        if (everything)
            return true;
        if (slopeX > 0 && depth < -radius)
            return false;
        // a perspective view has slanted sides, so a sphere can touch a side while its centre is more than a radius away in x or y
        float room = slopeX > 0 ? radius * (1 + Math.Max(slopeX, slopeY)) : radius;
        float far = Math.Max(depth, 0);
        return MathF.Abs(Vector3.Dot(to, right)) <= slopeX * far + reachX + room
            && MathF.Abs(Vector3.Dot(to, up)) <= slopeY * far + reachY + room;
    }
}
