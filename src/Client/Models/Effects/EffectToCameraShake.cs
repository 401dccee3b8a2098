using kq.model;

namespace kq.service;

/// <summary>Asks the cinematic's camera for shakes at chosen moments. The schedule starts each time the object is shown.</summary>
public partial class EffectToCameraShake : Component
{
    [Authored]
    public List<EffectToCameraShakeData> effectToCameraShakeData = [];

    /// <summary>The shakes that are still to come.</summary>
    readonly List<EffectToCameraShakeData> listShakeData = [];
    float shownAt;

    protected override void OnEnabled()
    {
        shownAt = Time.Now;
        listShakeData.Clear();
        listShakeData.AddRange(effectToCameraShakeData);
    }

    protected override void OnUpdate()
    {
        for (int i = 0; i < listShakeData.Count; i++)
        {
            var shake = listShakeData[i];
            if (Time.Now < shownAt + shake.shakeTimePoint)
                continue;
            listShakeData.RemoveAt(i--);
            Messenger.Broadcast(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, shake.cameraShakeData);
        }
    }
}
