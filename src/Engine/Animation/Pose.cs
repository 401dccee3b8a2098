/*
 * Binds the tracks of its clips to joints once, in the constructor, and from then on samples and
 * mixes plain arrays. A target's place in the list is also its index in the five value arrays. A
 * frame starts with Begin or BeginWithHeld, may go on with Blend or Cover, and reaches the objects
 * only in Write. Hold copies what Write last applied, so that an interrupted blend can go on from
 * there.
 */
namespace Engine;

/// <summary>
/// All values that a set of clips animates below an object, each with its rest value. A value that the current clip does not animate
/// returns to its rest value.
/// </summary>
internal sealed class Pose
{
    sealed class Target(Transform joint, TrackKind kind, string? property)
    {
        /// <summary>
        /// The object that holds the value, looked up once. For a float, the part of the property
        /// before the first dot names the component: "Panel.size" gives "Panel".
        /// </summary>
        readonly EngineObject? owner = kind switch
        {
            TrackKind.Alpha => Alpha(joint.GameObject),
            TrackKind.Float => joint.GameObject.GetComponent(property!.Split('.')[0]),
            _ => joint,
        };
        AuthoredField? field;

        public Transform Joint => joint;
        public TrackKind Kind => kind;
        public string? Property => property;
        public bool IsLost => owner is { IsDestroyed: true };

        /// <summary>
        /// Resolves the authored field of a float and returns whether the value can be animated. It
        /// must succeed before Read or Write, which use the owner and the field unchecked.
        /// </summary>
        public bool Find()
        {
            if (kind != TrackKind.Float)
                return owner != null;
            field = owner is null ? null : ComponentRegistry.Find(owner.GetType())?.FindField(property![(property!.IndexOf('.') + 1)..]);
            return field?.SetFloat != null;
        }

        public Vector4 Read() =>
            kind switch
            {
                TrackKind.Position => new(joint.LocalPosition, 0),
                TrackKind.Rotation => joint.LocalRotation.AsVector4(),
                TrackKind.Scale => new(joint.LocalScale, 0),
                TrackKind.Float => new((float)field!.Get(owner!)!, 0, 0, 0),
                _ => new(ReadAlpha(), 0, 0, 0),
            };

        public void Write(Vector4 v)
        {
            switch (kind)
            {
                case TrackKind.Position:
                    joint.LocalPosition = v.AsVector3();
                    return;
                case TrackKind.Rotation:
                    joint.LocalRotation = v.AsQuaternion();
                    return;
                case TrackKind.Scale:
                    joint.LocalScale = v.AsVector3();
                    return;
                case TrackKind.Float:
                    field!.SetFloat!(owner!, v.X);
                    break;
                default:
                    WriteAlpha(v.X);
                    break;
            }
            // Reached only for floats and alpha; the transform cases have returned by now.
            joint.GameObject.Tell(Callback.AnimatedProperties);
        }

        float ReadAlpha() =>
            owner switch
            {
                CanvasGroup g => g.Alpha,
                Graphic g => g.Color.A,
                SpriteRenderer r => r.Color.A,
                _ => 1,
            };

        void WriteAlpha(float alpha)
        {
            if (owner is CanvasGroup group)
                group.Alpha = alpha;
            else if (owner is Graphic graphic)
                graphic.Color = graphic.Color.WithAlpha(alpha);
            else if (owner is SpriteRenderer sprite)
                sprite.Color = sprite.Color.WithAlpha(alpha);
        }

        /// <summary>
        /// The first match wins, so a canvas group takes the alpha even where the object also has a
        /// graphic.
        /// </summary>
        static EngineObject? Alpha(GameObject x) =>
            x.GetComponent<CanvasGroup>() ?? (EngineObject?)x.GetComponent<Graphic>() ?? x.GetComponent<SpriteRenderer>();
    }

    readonly List<Target> targets = [];
    /// <summary>
    /// For each clip, the target index of each of its tracks, in track order; -1 marks a track that
    /// is bound to nothing.
    /// </summary>
    readonly Dictionary<AnimationClip, int[]> tracks = [];
    readonly Vector4[] rest;
    readonly Vector4[] values;
    readonly Vector4[] other;
    readonly Vector4[] written;
    readonly Vector4[] held;

    public Pose(Transform root, IEnumerable<AnimationClip> clips)
    {
        foreach (var clip in clips.Distinct())
            tracks[clip] = [.. clip.Tracks.Select(t => Bind(root, t))];
        // Rest is whatever the objects hold at this moment, so an earlier pose must have gone back
        // to rest first, as Animator sees to.
        rest = [.. targets.Select(t => t.Read())];
        values = new Vector4[rest.Length];
        other = new Vector4[rest.Length];
        written = [.. rest];
        held = [.. rest];
    }

    public bool HasLostJoints => targets.Exists(t => t.IsLost);

    /// <summary>Starts a new pose from the clip alone.</summary>
    public void Begin(AnimationClip? clip, float time)
    {
        rest.CopyTo(values, 0);
        Sample(clip, time, values);
    }

    /// <summary>Keeps the pose that was written last.</summary>
    public void Hold() => written.CopyTo(held, 0);

    /// <summary>Starts a new pose from the one that <see cref="Hold"/> kept.</summary>
    public void BeginWithHeld() => held.CopyTo(values, 0);

    /// <summary>Blends the pose towards that of another clip; <paramref name="part"/> runs from 0 to 1.</summary>
    public void Blend(AnimationClip? clip, float time, float part)
    {
        // Starting from rest makes values that only the former clip animates blend back to their
        // rest value.
        rest.CopyTo(other, 0);
        Sample(clip, time, other);
        for (int i = 0; i < values.Length; i++)
            values[i] = ClipTrack.Mix(targets[i].Kind, values[i], other[i], part);
    }

    /// <summary>Lays the values of a clip over the pose.</summary>
    public void Cover(AnimationClip? clip, float time) => Sample(clip, time, values);

    public void Write()
    {
        for (int i = 0; i < values.Length; i++)
        {
            // a value that stays at rest is not written, so that game code may change what no clip animates
            if (values[i] == written[i] && values[i] == rest[i])
                continue;
            written[i] = values[i];
            targets[i].Write(values[i]);
        }
    }

    /// <summary>Restores all values to what they were before the first clip.</summary>
    public void GoToRest()
    {
        rest.CopyTo(values, 0);
        Write();
    }

    void Sample(AnimationClip? clip, float time, Vector4[] into)
    {
        if (clip is null || !tracks.TryGetValue(clip, out var to))
            return;
        // Pairs indices with tracks by position, so a clip's tracks must keep their order once
        // bound. Of two tracks for the same value, the later one wins.
        for (int i = 0; i < to.Length; i++)
            if (to[i] >= 0)
                into[to[i]] = clip.Tracks[i].At(time);
    }

    int Bind(Transform root, ClipTrack track)
    {
        // an empty path means the object itself
        if (track.Times.Length == 0 || (track.Path == "" ? root : root.Find(track.Path) ?? FindBelow(root, track.Path)) is not { } joint)
            return -1;
        // Tracks that animate the same value share one target, even across clips or with
        // differently written paths. This lets Blend mix two clips index by index.
        int known = targets.FindIndex(t => ReferenceEquals(t.Joint, joint) && t.Kind == track.Kind && t.Property == track.Property);
        if (known >= 0)
            return known;
        var target = new Target(joint, track.Kind, track.Property);
        if (!target.Find())
            return -1;
        targets.Add(target);
        return targets.Count - 1;
    }

    /// <summary>
    /// Searches depth first: a match deep below the first child comes before a second child of that
    /// name.
    /// </summary>
    static Transform? FindBelow(Transform root, string name)
    {
        for (int i = 0; i < root.ChildCount; i++)
        {
            var child = root.GetChild(i);
            if (child.Name == name)
                return child;
            if (FindBelow(child, name) is { } found)
                return found;
        }
        return null;
    }
}
