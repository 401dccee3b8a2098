using System.Numerics;

namespace ContentBuilder;

/// <summary>Where a joint stands in the space of its parent.</summary>
public readonly record struct Placement(Vector3 Position, Quaternion Rotation, float Scale)
{
    public Matrix4x4 Matrix =>
        Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Rotation) * Matrix4x4.CreateTranslation(Position);
}
