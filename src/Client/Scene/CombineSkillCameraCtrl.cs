using kq.model;

/// <summary>
/// Swings the camera of a skill's cinematic up and down when an effect asks for it. The camera stays where the last swing left it.
/// </summary>
public partial class CombineSkillCameraCtrl : Component
{
    int direction = 1;

    /// <summary>The height of a half swing, which takes <see cref="halfSwing"/> seconds.</summary>
    float height;
    float halfSwing;

    /// <summary>The time at which the shake ends; <see cref="nextTurn"/> is the time of its next turn.</summary>
    float endTime;
    float nextTurn;

    protected override void OnStart() => Messenger.AddListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, Shake);

    protected override void OnDestroyed() => Messenger.RemoveListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, Shake);

    protected override void OnUpdate()
    {
        if (Time.Now >= endTime)
            return;
        if (Time.Now < nextTurn)
        {
            Transform.Position += new Vector3(0, height * direction / halfSwing * Time.Delta, 0);
            return;
        }
        nextTurn = Time.Now + halfSwing;
        direction = -direction;
    }

    void Shake(CameraShakeData data)
    {
        height = Rng.Range(data.rangeMin, data.rangeMax);
        endTime = Time.Now + data.totalTime;
        halfSwing = data.onceTime;
        nextTurn = Time.Now + data.onceTime;
    }
}
