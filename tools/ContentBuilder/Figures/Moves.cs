using System.Numerics;
using System.Text;
using Engine;

namespace ContentBuilder;

/// <summary>A set of clips that are written as poses. The client gets them baked: as plain tracks of a motion file.</summary>
public sealed class Moves(Rig rig, IReadOnlyList<MoveClip> clips)
{
    const int SamplesPerSecond = 60;

    /// <summary>The largest error of the client's linear blend between two keys: in units, or half the angle in radians.</summary>
    const float Tolerance = 0.004f;

    public IReadOnlyList<MoveClip> Clips => clips;

    /// <summary>
    /// Fits a pose to a figure of another build. As in the client, a joint keeps its own position and scale unless the clip changes them.
    /// </summary>
    public Dictionary<string, Placement> Fit(Dictionary<string, Placement> pose, Rig other)
    {
        var fitted = new Dictionary<string, Placement>();
        foreach (var (name, placement) in pose)
        {
            if (other.Find(name)?.Rest is not { } own)
                continue;
            var rest = rig.Find(name)!.Rest;
            fitted[name] = new(
                placement.Position == rest.Position ? own.Position : placement.Position,
                placement.Rotation,
                placement.Scale == rest.Scale ? own.Scale : placement.Scale
            );
        }
        return fitted;
    }

    public byte[] Bake()
    {
        var text = new StringBuilder();
        foreach (var clip in clips)
        {
            text.Append($"clip {clip.Name} {clip.Length}{(clip.Loops ? " loop" : "")}\n");
            foreach (string line in clip.Events)
                text.Append($"event {line}\n");
            int steps = (int)MathF.Ceiling(clip.Length * SamplesPerSecond);
            var poses = Enumerable.Range(0, steps + 1).Select(i => clip.Pose(i / (float)steps)).ToArray();
            foreach (var joint in rig.Joints.Where(joint => poses[0].ContainsKey(joint.Name)))
                AppendTracks(text, joint, Array.ConvertAll(poses, pose => pose[joint.Name]), clip.Length / steps);
        }
        return Encoding.UTF8.GetBytes(text.ToString());
    }

    static void AppendTracks(StringBuilder text, Joint joint, Placement[] samples, float step)
    {
        void Track(string kind, Func<Placement, Vector4> value, Func<Placement, Vector3> written)
        {
            if (samples.All(sample => value(sample) == value(joint.Rest)))
                return;
            var keys = KeysOf(Array.ConvertAll(samples, sample => value(sample)), kind == "rot")
                .Select(i => (Time: i * step, Value: written(samples[i])))
                .Select(key => $"{key.Time:0.####} {key.Value.X:0.###},{key.Value.Y:0.###},{key.Value.Z:0.###}");
            text.Append($"{kind} {joint.Name}: {string.Join(" | ", keys)}\n");
        }
        Track("pos", p => new(p.Position, 0), p => p.Position);
        Track("rot", p => p.Rotation.AsVector4(), p => Rotations.ToEuler(p.Rotation));
        Track("scale", p => new(p.Scale), p => new(p.Scale));
    }

    /// <summary>
    /// Returns the indices of the samples to keep as keys: each key reaches as far as the linear blend stays near the samples in between.
    /// </summary>
    static List<int> KeysOf(Vector4[] values, bool rotations)
    {
        // q and -q are the same rotation: take the one that is nearer to the previous sample
        for (int i = 1; rotations && i < values.Length; i++)
            if (Vector4.Dot(values[i - 1], values[i]) < 0)
                values[i] = -values[i];

        bool Strays(int from, int to, int i)
        {
            var blend = Vector4.Lerp(values[from], values[to], (i - from) / (float)(to - from));
            return Vector4.Distance(rotations ? Vector4.Normalize(blend) : blend, values[i]) > Tolerance;
        }

        var keys = new List<int> { 0 };
        for (int end = 2; end < values.Length; end++)
            if (Enumerable.Range(keys[^1], end - keys[^1]).Any(i => Strays(keys[^1], end, i)))
                keys.Add(end - 1);
        if (values.Any(value => value != values[0]))
            keys.Add(values.Length - 1);
        return keys;
    }
}
