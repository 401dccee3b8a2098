namespace kq.model;

/// <summary>One shake of an effect's schedule.</summary>
[Authored]
public class EffectToCameraShakeData
{
    /// <summary>Seconds after the effect is shown.</summary>
    public float shakeTimePoint;
    public CameraShakeData cameraShakeData = new();
}
