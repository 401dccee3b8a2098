using kq.model;

/// <summary>
/// Swings the camera of a skill's cinematic up and down when an effect asks for it. The camera stays where the last swing left it.
/// </summary>
public partial class CombineSkillCameraCtrl : Component
{
    int m_nShakeDir = 1;

    /// <summary>The height of a half swing, which takes <see cref="m_fShakeOnceTime"/> seconds.</summary>
    float m_fShakeStep;
    float m_fShakeOnceTime;

    /// <summary>The time at which the shake ends; <see cref="m_fCurTime"/> is the time of its next turn.</summary>
    float m_fShakeTotalTime;
    float m_fCurTime;

    protected override void OnStart() => Messenger.AddListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, Shake);

    protected override void OnDestroyed() => Messenger.RemoveListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, Shake);

    protected override void OnUpdate()
    {
        if (Time.Now >= m_fShakeTotalTime)
            return;
        if (Time.Now < m_fCurTime)
        {
            Transform.Position += new Vector3(0, m_fShakeStep * m_nShakeDir / m_fShakeOnceTime * Time.Delta, 0);
            return;
        }
        m_fCurTime = Time.Now + m_fShakeOnceTime;
        m_nShakeDir = -m_nShakeDir;
    }

    void Shake(CameraShakeData data)
    {
        m_fShakeStep = Rng.Range(data.rangeMin, data.rangeMax);
        m_fShakeTotalTime = Time.Now + data.totalTime;
        m_fShakeOnceTime = data.onceTime;
        m_fCurTime = Time.Now + data.onceTime;
    }
}
