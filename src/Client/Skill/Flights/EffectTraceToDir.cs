/// <summary>Carries an effect along at a fixed velocity, on the game's clock. The component lives on the effect's container.</summary>
public class EffectTraceToDir : Component
{
    /// <summary>Seconds after which the effect is removed.</summary>
    public const float MAX_FLY_TIME = 30;

    GameObject? m_objEffect;
    Vector3 m_fSpeed;
    int m_nEffectIndex;
    float m_startTm;

    /// <summary>Starts the flight. Does nothing for an effect that is gone.</summary>
    public void Begin(int effectIndex, Vector3 velocity)
    {
        if (EffectManager.GetInst().GetEffectItem(effectIndex) is not { } effect || effect.m_obj == null)
            return;
        m_objEffect = effect.m_obj;
        m_nEffectIndex = effectIndex;
        m_fSpeed = velocity;
    }

    /// <summary>Ends the flight; the effect stays where it is.</summary>
    public void Stop() => m_objEffect = null;

    protected override void OnStart() => m_startTm = Time.Now;

    protected override void OnUpdate()
    {
        if (m_objEffect == null)
            return;
        if (Time.Now - m_startTm <= MAX_FLY_TIME)
        {
            m_objEffect.Transform.Position += m_fSpeed * Time.Delta;
            return;
        }
        Stop();
        EffectManager.GetInst().RemoveEffect(m_nEffectIndex);
    }
}
