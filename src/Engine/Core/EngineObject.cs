namespace Engine;

/// <summary>
/// Base of scene objects, components and assets. A destroyed one compares equal to null; <c>is null</c>, <c>?.</c> and generic
/// code do not see that and do no harm: a dead object is cut off, not emptied.
/// </summary>
public abstract class EngineObject : HostObject
{
    /// <summary>Unique, never used again in a run.</summary>
    public int InstanceId => throw new NotImplementedException();
    public string Name { get; set; } = "";

    /// <summary>The death-aware test for <c>object</c>, interfaces and generic code.</summary>
    public static bool Alive(object? x) => throw new NotImplementedException();

    /// <summary>Takes effect after the frame's updates, before layout and drawing.</summary>
    public static void Destroy(EngineObject? x, float delay = 0) => throw new NotImplementedException();
    public static void DestroyImmediate(EngineObject? x) => throw new NotImplementedException();

    public static bool operator ==(EngineObject? a, EngineObject? b) => throw new NotImplementedException();
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);
    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);
    public sealed override int GetHashCode() => base.GetHashCode();
    public override string ToString() => Name;
}
