using System.Numerics;

namespace ContentBuilder;

/// <summary>A named point that blocks and other joints hang on. The root of a figure is the joint without name and parent.</summary>
public sealed class Joint(string name, Joint? parent)
{
    public string Name => name;
    public Joint? Parent => parent;

    /// <summary>The short name that blocks and moves may use.</summary>
    public string? Alias { get; set; }
    public Placement Rest { get; set; } = new(default, Quaternion.Identity, 1);

    /// <summary>On a hand or foot: the direction in which its elbow or knee points.</summary>
    public Vector3 Bend { get; set; }

    /// <summary>
    /// Whether the targets of hands and feet are given in this joint's space, so that they follow when the joint jumps, spins or falls.
    /// </summary>
    public bool Carries { get; init; }

    public List<BlockFace> Faces { get; } = [];

    /// <summary>Returns the matrix from the joint's space to the figure's. Joints that the pose does not list are at rest.</summary>
    public Matrix4x4 ToFigure(IReadOnlyDictionary<string, Placement>? pose = null) =>
        parent == null ? Matrix4x4.Identity : In(pose).Matrix * parent.ToFigure(pose);

    /// <summary>Returns the matrix from the joint's space to that of the joint that <see cref="Carries"/> it.</summary>
    public Matrix4x4 ToCarrier(IReadOnlyDictionary<string, Placement>? pose = null) =>
        parent == null || Carries ? Matrix4x4.Identity : In(pose).Matrix * parent.ToCarrier(pose);

    public Placement In(IReadOnlyDictionary<string, Placement>? pose) => pose?.GetValueOrDefault(name, Rest) ?? Rest;
}
