/// <summary>
/// Names the camera shake event for its sender and listeners.
/// </summary>
public static class EffectEvent
{
    public const string EFFECT_EVENT_CAMERA_SHAKE = "effect.evt.camera.shake";
}
