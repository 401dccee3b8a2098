namespace Engine;

public abstract class Collider : Component
{
    /// <summary>Returns where a ray in local space enters the collider, in lengths of the ray's direction; negative for a miss.</summary>
    internal abstract float Cast(Ray ray);

    protected override void OnEnabled() => Physics.Add(this);

    protected override void OnDisabled() => Physics.Remove(this);
}
