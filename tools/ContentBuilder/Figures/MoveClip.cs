using System.Numerics;
using Engine;
using static ContentBuilder.Channel;

namespace ContentBuilder;

/// <summary>A clip as key poses. Between them every value runs on a smooth curve; arms and legs follow their hands and feet.</summary>
public sealed class MoveClip
{
    /// <summary>The scale of a hidden joint: a little above zero, so that its matrix can still be inverted.</summary>
    const float SmallestSize = 0.001f;

    readonly Dictionary<Channel, Curve[]> curves = [];

    public string Name { get; }
    public float Length { get; }
    public bool Loops { get; }

    /// <summary>The clip's events as a motion file has them: time, method and argument.</summary>
    public IReadOnlyList<string> Events { get; }

    internal MoveClip(
        string name,
        float length,
        bool loops,
        List<string> events,
        List<(float Time, Dictionary<Channel, Vector3> Pose)> keys
    )
    {
        Name = name;
        Length = length;
        Loops = loops;
        Events = events;
        if (loops)
            keys = [.. keys, (length, keys[0].Pose)];
        float[] times = [.. keys.Select(key => key.Time)];
        foreach (var channel in keys.SelectMany(key => key.Pose.Keys).Distinct())
        {
            var values = keys.ConvertAll(key => key.Pose.GetValueOrDefault(channel, channel.Default));
            curves[channel] = [.. Enumerable.Range(0, 3).Select(axis => Smooth(times, [.. values.Select(v => v[axis])], loops))];
        }
    }

    /// <summary>Returns the placements of the joints that the clip moves, after a part of its length from 0 to 1.</summary>
    public Dictionary<string, Placement> Pose(float part)
    {
        var pose = new Dictionary<string, Placement>();
        float time = part * Length;
        // channels apply in the order of their kinds: the trunk must be placed before a limb reaches, and the arm before its hand aims
        foreach (var ((joint, kind), axes) in curves.OrderBy(pair => pair.Key.Kind))
        {
            var value = new Vector3(axes[0].Evaluate(time), axes[1].Evaluate(time), axes[2].Evaluate(time));
            var now = joint.In(pose);
            if (kind == Kinds.At)
                Reach(pose, joint, value);
            else
                pose[joint.Name] = kind switch
                {
                    Kinds.Move => now with { Position = joint.Rest.Position + value },
                    Kinds.Turn => now with { Rotation = joint.Rest.Rotation * Rotations.Euler(value) },
                    Kinds.Size => now with { Scale = MathF.Max(value.X, SmallestSize) },
                    _ => now with { Rotation = Quaternion.Inverse(RotationOf(joint.Parent!, pose)) * Rotations.Euler(value) },
                };
        }
        return pose;
    }

    /// <summary>
    /// Two-bone inverse kinematics, for limbs that hang straight down at rest. A target out of reach stretches the limb towards it.
    /// </summary>
    static void Reach(Dictionary<string, Placement> pose, Joint end, Vector3 target)
    {
        var middle = end.Parent!;
        var upper = middle.Parent!;
        float upperLength = middle.Rest.Position.Length();
        float lowerLength = end.Rest.Position.Length();
        Matrix4x4.Invert(upper.Parent!.ToCarrier(pose), out var toTrunk);
        var toTarget = Vector3.Transform(target, toTrunk) - upper.Rest.Position;
        float distance = Math.Clamp(toTarget.Length(), MathF.Abs(upperLength - lowerLength) + 0.02f, upperLength + lowerLength);

        // the straight limb, pointing at the target with its hinge along x
        float side = end.Bend.Z < 0 ? -1 : 1;
        var up = -Vector3.Normalize(toTarget);
        var hinge = Vector3.Normalize(Vector3.Cross(up, end.Bend * side));
        var forward = Vector3.Cross(hinge, up);
        var straight = Quaternion.CreateFromRotationMatrix(
            new(hinge.X, hinge.Y, hinge.Z, 0, up.X, up.Y, up.Z, 0, forward.X, forward.Y, forward.Z, 0, 0, 0, 0, 1)
        );

        float lift = Angle(upperLength, distance, lowerLength);
        float fold = MathF.PI - Angle(upperLength, lowerLength, distance);
        pose[upper.Name] = upper.Rest with { Rotation = straight * Quaternion.CreateFromAxisAngle(Vector3.UnitX, -side * lift) };
        pose[middle.Name] = middle.Rest with { Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, side * fold) };
    }

    /// <summary>The angle between the sides a and b of a triangle.</summary>
    static float Angle(float a, float b, float opposite) =>
        MathF.Acos(Math.Clamp((a * a + b * b - opposite * opposite) / (2 * a * b), -1, 1));

    static Quaternion RotationOf(Joint? joint, Dictionary<string, Placement> pose) =>
        joint is null or { Carries: true } ? Quaternion.Identity : RotationOf(joint.Parent, pose) * joint.In(pose).Rotation;

    /// <summary>
    /// Returns a monotone curve through the keys: it never overshoots, so a foot that two keys leave in one place stays there.
    /// </summary>
    static Curve Smooth(float[] times, float[] values, bool loops)
    {
        int spans = times.Length - 1;
        float Slope(int span)
        {
            span = loops ? (span + spans) % spans : span;
            return span < 0 || span >= spans ? 0 : (values[span + 1] - values[span]) / (times[span + 1] - times[span]);
        }
        var curve = new Curve();
        for (int i = 0; i < times.Length; i++)
        {
            float before = Slope(i - 1);
            float after = Slope(i);
            float tangent = before * after > 0 ? 2 * before * after / (before + after) : 0;
            curve.Add(new CurveKey(times[i], values[i], tangent, tangent));
        }
        return curve;
    }
}
