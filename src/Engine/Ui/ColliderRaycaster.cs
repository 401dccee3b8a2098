namespace Engine;

/// <summary>Lets the camera on the same object find colliders for pointer events.</summary>
public sealed class ColliderRaycaster : Component
{
    [Authored]
    public int Mask { get; set; } = Physics.DefaultMask;
}
