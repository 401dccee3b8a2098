namespace Engine;

public abstract class Collider : Component
{
    /// <summary>Where a local ray enters, in lengths of its direction; negative for a miss.</summary>
    internal abstract float Cast(Ray ray);

    protected override void OnEnabled() => Physics.Add(this);

    protected override void OnDisabled() => Physics.Remove(this);
}
