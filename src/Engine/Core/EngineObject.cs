namespace Engine;

/// <summary>
/// The base of scene objects, components and assets. A destroyed object compares equal to null. <c>is null</c>, <c>?.</c> and generic code
/// still see the object, which is harmless: a destroyed object is detached but keeps its fields.
/// </summary>
public abstract class EngineObject : HostObject
{
    static int lastId;

    /// <summary>A unique id that is never reused within a run.</summary>
    public int InstanceId { get; } = Interlocked.Increment(ref lastId);

    /// <summary>The object's name; components and transforms share the name of their scene object.</summary>
    public virtual string Name { get; set; } = "";

    /// <summary>Whether the value is neither null nor destroyed; for <c>object</c>, interfaces and generic code.</summary>
    public static bool Alive(object? x) => x is EngineObject e ? !e.IsDestroyed : x is not null;

    /// <summary>
    /// Whether the object is neither destroyed nor due for destruction at the end of this frame, so that a pool may hand it out.
    /// </summary>
    public bool IsStaying => !IsDestroyed && !IsDestroyPending;

    /// <summary>Destroys the object after the frame's updates, before layout and drawing.</summary>
    public static void Destroy(EngineObject? x, float delay = 0)
    {
        if (x is not null && !x.IsDestroyed)
            DestroyQueue.Add(x, delay);
    }

    public static void DestroyImmediate(EngineObject? x)
    {
        if (x is not null && !x.IsDestroyed)
            x.DestroyNow();
    }

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b))
            return true;
        if (a is null)
            return b!.IsDestroyed;
        return b is null && a.IsDestroyed;
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => InstanceId;

    public override string ToString() => Name;

    /// <summary>What a message needs to name the object: for a scene object its path and template, for a component its class as well.</summary>
    internal virtual string Described => $"'{Name}'";

    [Flags]
    internal enum Destruction : byte
    {
        /// <summary>The destruction of this object itself was requested.</summary>
        Requested = 1,

        /// <summary>The destruction of the object or of an ancestor was requested: no starts, updates, tasks, calls or tweens run.</summary>
        Pending = 2,
        Done = 4,
    }

    internal Destruction DestroyState;

    /// <summary>The tweens that target this object or are owned by it; finished ones may still be in the list.</summary>
    internal List<TweenHandle>? OwnTweens;
    internal bool IsDestroyed => (DestroyState & Destruction.Done) != 0;
    internal bool IsDestroyRequested => (DestroyState & Destruction.Requested) != 0;
    internal bool IsDestroyPending => (DestroyState & Destruction.Pending) != 0;

    /// <summary>Marks the object for destruction, which follows in the destruction pass.</summary>
    internal virtual void RequestDestroy() => DestroyState |= Destruction.Requested | Destruction.Pending;

    /// <summary>Destroys the object at once.</summary>
    internal virtual void DestroyNow() => End();

    /// <summary>The last step of destruction: from here on the object equals null.</summary>
    internal void End()
    {
        if (IsDestroyed)
            return;
        DestroyState |= Destruction.Requested | Destruction.Pending | Destruction.Done;
        OnDestroyDone();
        LuaHost.Forget(this);
    }

    /// <summary>Called once at the end of destruction; assets release their resources here.</summary>
    private protected virtual void OnDestroyDone() { }
}
