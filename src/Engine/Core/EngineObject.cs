namespace Engine;

/// <summary>
/// Base of scene objects, components and assets. A destroyed one compares equal to null; <c>is null</c>, <c>?.</c> and generic
/// code do not see that and do no harm: a dead object is cut off, not emptied.
/// </summary>
public abstract class EngineObject : HostObject
{
    static int lastId;

    /// <summary>Unique, never used again in a run.</summary>
    public int InstanceId { get; } = Interlocked.Increment(ref lastId);

    /// <summary>Components and transforms share the name of their object.</summary>
    public virtual string Name { get; set; } = "";

    /// <summary>The death-aware test for <c>object</c>, interfaces and generic code.</summary>
    public static bool Alive(object? x) => x is EngineObject e ? !e.IsDead : x is not null;

    /// <summary>Neither dead nor about to die at the end of this frame: what a pool may still hand out.</summary>
    public bool IsStaying => !IsDead && !IsMuted;

    /// <summary>Takes effect after the frame's updates, before layout and drawing.</summary>
    public static void Destroy(EngineObject? x, float delay = 0)
    {
        if (x is not null && !x.IsDead)
            Graveyard.Add(x, delay);
    }

    public static void DestroyImmediate(EngineObject? x)
    {
        if (x is not null && !x.IsDead)
            x.Die();
    }

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b))
            return true;
        if (a is null)
            return b!.IsDead;
        return b is null && a.IsDead;
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => InstanceId;

    public override string ToString() => Name;

    [Flags]
    internal enum Fate : byte
    {
        /// <summary>Somebody asked for its destruction.</summary>
        Doomed = 1,

        /// <summary>It, or an object above, is doomed: no starts, updates, tasks, calls or tweens.</summary>
        Muted = 2,
        Dead = 4,
    }

    internal Fate ObjectFate;

    /// <summary>Those that move it or belong to it; ended ones may still be among them.</summary>
    internal List<TweenHandle>? OwnTweens;
    internal bool IsDead => (ObjectFate & Fate.Dead) != 0;
    internal bool IsDoomed => (ObjectFate & Fate.Doomed) != 0;
    internal bool IsMuted => (ObjectFate & Fate.Muted) != 0;

    /// <summary>The request to destroy, whose turn comes in the destruction pass.</summary>
    internal virtual void Doom() => ObjectFate |= Fate.Doomed | Fate.Muted;

    /// <summary>Destroys now.</summary>
    internal virtual void Die() => End();

    /// <summary>The last step: from here on it equals null.</summary>
    internal void End()
    {
        if (IsDead)
            return;
        ObjectFate |= Fate.Doomed | Fate.Muted | Fate.Dead;
        OnDeath();
        LuaHost.Forget(this);
    }

    /// <summary>Assets give their resources back.</summary>
    private protected virtual void OnDeath() { }
}
