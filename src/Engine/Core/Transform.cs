namespace Engine;

/// <summary>
/// Position, rotation and scale of an object, and its links to parent and children. Euler angles are degrees: roll, then pitch, then yaw.
/// </summary>
public partial class Transform : SceneMember
{
    Vector3 localPosition;
    Quaternion localRotation = Quaternion.Identity;
    Vector3 localScale = Vector3.One;
    Matrix4x4 world;
    bool stale = true;

    internal Transform() { }

    public GameObject GameObject { get; private set; } = null!;
    internal override string Described => GameObject.Described;
    private protected sealed override GameObject Owner => GameObject;
    public sealed override string Name
    {
        get => GameObject.Name;
        set => GameObject.Name = value;
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent is { } p ? p.InverseTransformPoint(value) : value;
    }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (value == localPosition || !IsPossible(value, "position"))
                return;
            localPosition = value;
            OnMoved();
            Invalidate();
        }
    }

    public Quaternion Rotation
    {
        get
        {
            var q = localRotation;
            for (var t = Parent; t is not null; t = t.Parent)
                q = t.localRotation * q;
            return q;
        }
        set => LocalRotation = Parent is { } p ? Quaternion.Conjugate(p.Rotation) * value : value;
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            float length = value.LengthSquared();
            value = length is > 0 and < float.PositiveInfinity ? value * (1 / MathF.Sqrt(length)) : Quaternion.Identity;
            if (value == localRotation)
                return;
            localRotation = value;
            Invalidate();
        }
    }

    public Vector3 EulerAngles
    {
        get => Rotations.ToEuler(Rotation);
        set => Rotation = Rotations.Euler(value);
    }
    public Vector3 LocalEulerAngles
    {
        get => Rotations.ToEuler(localRotation);
        set => LocalRotation = Rotations.Euler(value);
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (value == localScale || !IsPossible(value, "scale"))
                return;
            localScale = value;
            Invalidate();
        }
    }

    /// <summary>The scale in world space, along the object's own axes.</summary>
    public Vector3 LossyScale
    {
        get
        {
            if (Parent is null)
                return localScale;
            var m = LocalToWorld;
            var q = Rotation;
            return new(
                Vector3.Dot(new(m.M11, m.M12, m.M13), Vector3.Transform(Vector3.UnitX, q)),
                Vector3.Dot(new(m.M21, m.M22, m.M23), Vector3.Transform(Vector3.UnitY, q)),
                Vector3.Dot(new(m.M31, m.M32, m.M33), Vector3.Transform(Vector3.UnitZ, q))
            );
        }
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Rotations.Look(value);
    }
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set => Rotation = Rotations.FromTo(Vector3.UnitY, value);
    }

    /// <summary>The matrix from local to world space, for row vectors: world = local * matrix.</summary>
    public Matrix4x4 LocalToWorld
    {
        get
        {
            if (stale)
                Compute();
            return world;
        }
    }

    public Matrix4x4 WorldToLocal
    {
        get
        {
            var o = InverseTransformPoint(Vector3.Zero);
            var x = InverseTransformPoint(Vector3.UnitX) - o;
            var y = InverseTransformPoint(Vector3.UnitY) - o;
            var z = InverseTransformPoint(Vector3.UnitZ) - o;
            return new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, o.X, o.Y, o.Z, 1);
        }
    }

    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    /// <summary>Converts a point from world to local space. An axis with scale 0 gives 0.</summary>
    public Vector3 InverseTransformPoint(Vector3 world) => PointFrom(null, world);

    /// <summary>
    /// Converts a local point into another object's space by way of the nearest object above both. What lies higher does not count, so
    /// the result is right even while the window around both has scale 0.
    /// </summary>
    public Vector3 PointIn(Transform space, Vector3 local)
    {
        var t = this;
        while (t is not null && !space.IsChildOf(t))
        {
            local = t.localPosition + Vector3.Transform(local * t.localScale, t.localRotation);
            t = t.Parent;
        }
        return space.PointFrom(t, local);
    }

    /// <summary>Converts a vector from world to local space: rotation and scale apply, position does not.</summary>
    internal Vector3 InverseTransformVector(Vector3 world)
    {
        var v = Parent is { } parent ? parent.InverseTransformVector(world) : world;
        v = Vector3.Transform(v, Quaternion.Conjugate(localRotation));
        return new(Divide(v.X, localScale.X), Divide(v.Y, localScale.Y), Divide(v.Z, localScale.Z));
    }

    /// <summary>Converts a direction from local to world space: only the rotation applies.</summary>
    public Vector3 TransformDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    public Vector3 InverseTransformDirection(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    public void LookAt(Vector3 target, Vector3? up = null)
    {
        var way = target - Position;
        if (way != Vector3.Zero)
            Rotation = Rotations.Look(way, up);
    }

    /// <summary>Turns about the object's own axes by Euler degrees.</summary>
    public void Rotate(Vector3 eulerAngles) => LocalRotation = localRotation * Rotations.Euler(eulerAngles);

    public void Translate(Vector3 offset, bool world = false) => Position += world ? offset : TransformDirection(offset);

    /// <summary>Sets the local position to zero, the rotation to identity and the scale to one.</summary>
    public void ResetLocal()
    {
        LocalPosition = Vector3.Zero;
        LocalRotation = Quaternion.Identity;
        LocalScale = Vector3.One;
    }

    /// <summary>Grows whenever the world matrix may have changed.</summary>
    internal int Version { get; private set; }

    internal void Attach(GameObject to) => GameObject = to;

    internal virtual void CopyPlace(Transform from)
    {
        LocalRotation = from.localRotation;
        LocalScale = from.localScale;
        LocalPosition = from.localPosition;
    }

    internal override void RequestDestroy() => Log.Warning($"the transform of '{Name}' lives and dies with its object: destroy that");

    internal override void DestroyNow() => RequestDestroy();

    /// <summary>Called when the local position was set, so that a rectangle can update its anchored position.</summary>
    private protected virtual void OnMoved() { }

    private protected void SetLocalPosition(Vector3 value)
    {
        if (value == localPosition || !IsPossible(value, "position"))
            return;
        localPosition = value;
        Invalidate();
    }

    /// <summary>
    /// Returns whether a value is made of finite numbers, and reports one that is not. Scripts divide by zero, and an object with such a
    /// place would be lost for good: every later step starts from the place before it.
    /// </summary>
    private protected bool IsPossible(Vector3 value, string what)
    {
        if (float.IsFinite(value.X + value.Y + value.Z))
            return true;
        Excess.Report($"the {what} of {Described} would be no finite number, and stays as it is");
        return false;
    }

    /// <summary>Invalidates the world matrices here and below, even when this transform knows already that its own is out of date.</summary>
    void ForceInvalidate()
    {
        stale = false;
        Invalidate();
    }

    void Invalidate()
    {
        if (stale)
            return;
        stale = true;
        Version++;
        if (children == null)
            return;
        foreach (var child in children)
            child.Invalidate();
    }

    /// <summary>Converts a point to local space from that of an object above; null stands for the world.</summary>
    Vector3 PointFrom(Transform? above, Vector3 point)
    {
        if (ReferenceEquals(this, above))
            return point;
        var p = Parent is { } parent ? parent.PointFrom(above, point) : point;
        p = Vector3.Transform(p - localPosition, Quaternion.Conjugate(localRotation));
        return new(Divide(p.X, localScale.X), Divide(p.Y, localScale.Y), Divide(p.Z, localScale.Z));
    }

    void Compute()
    {
        var m = Matrix4x4.CreateFromQuaternion(localRotation);
        m.X *= localScale.X;
        m.Y *= localScale.Y;
        m.Z *= localScale.Z;
        m.W = new(localPosition, 1);
        world = Parent is { } parent ? m * parent.LocalToWorld : m;
        stale = false;
    }

    static float Divide(float a, float b) => b == 0 ? 0 : a / b;
}
