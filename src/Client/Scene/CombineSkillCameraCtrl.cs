using kq.model;

/// <summary>
/// Swings the camera of a skill's cinematic up and down when an effect asks for it. The camera stays where the last swing left it.
/// </summary>
public partial class CombineSkillCameraCtrl : Component
{
    int shakeDir = 1;

    /// <summary>The height of a half swing, which takes <see cref="shakeOnceTime"/> seconds.</summary>
    float shakeStep;
    float shakeOnceTime;

    /// <summary>The time at which the shake ends; <see cref="curTime"/> is the time of its next turn.</summary>
    float shakeTotalTime;
    float curTime;

    protected override void OnStart() => Messenger.AddListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, Shake);

    protected override void OnDestroyed() => Messenger.RemoveListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, Shake);

    protected override void OnUpdate()
    {
        if (Time.Now >= shakeTotalTime)
            return;
        if (Time.Now < curTime)
        {
            Transform.Position += new Vector3(0, shakeStep * shakeDir / shakeOnceTime * Time.Delta, 0);
            return;
        }
        curTime = Time.Now + shakeOnceTime;
        shakeDir = -shakeDir;
    }

    void Shake(CameraShakeData data)
    {
        shakeStep = Rng.Range(data.rangeMin, data.rangeMax);
        shakeTotalTime = Time.Now + data.totalTime;
        shakeOnceTime = data.onceTime;
        curTime = Time.Now + data.onceTime;
    }
}
