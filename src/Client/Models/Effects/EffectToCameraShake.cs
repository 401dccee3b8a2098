using kq.model;

namespace kq.service;

/// <summary>Asks the cinematic's camera for shakes at chosen moments. The schedule starts each time the object is shown.</summary>
public partial class EffectToCameraShake : Component
{
    [Authored]
    public List<EffectToCameraShakeData> effectToCameraShakeData = [];

    /// <summary>The shakes that are still to come.</summary>
    readonly List<EffectToCameraShakeData> m_listShakeData = [];
    float shownAt;

    protected override void OnEnabled()
    {
        shownAt = Time.Now;
        m_listShakeData.Clear();
        m_listShakeData.AddRange(effectToCameraShakeData);
    }

    protected override void OnUpdate()
    {
        for (int i = 0; i < m_listShakeData.Count; i++)
        {
            var shake = m_listShakeData[i];
            if (Time.Now < shownAt + shake.shakeTimePoint)
                continue;
            m_listShakeData.RemoveAt(i--);
            Messenger.Broadcast(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, shake.cameraShakeData);
        }
    }
}
