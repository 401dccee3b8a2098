namespace kq.model;

/// <summary>
/// A shake that an effect asks of the cinematic's camera: its duration and that of one swing in seconds, and the range of its height.
/// </summary>
[Authored]
public class CameraShakeData
{
    public float totalTime = 0.4f;
    public float onceTime = 0.1f;
    public float rangeMin = 0.2f;
    public float rangeMax = 0.5f;
}
