/// <summary>Carries an effect along at a fixed velocity, on the game's clock. The component lives on the effect's container.</summary>
public class EffectTraceToDir : Component
{
    /// <summary>Seconds after which the effect is removed.</summary>
    public const float MAX_FLY_TIME = 30;

    GameObject? objEffect;
    Vector3 speed;
    int effectIndex;
    float startTm;

    /// <summary>Starts the flight. Does nothing for an effect that is gone.</summary>
    public void Begin(int effectIndex, Vector3 velocity)
    {
        if (EffectManager.GetInst().GetEffectItem(effectIndex) is not { } effect || effect.m_obj == null)
            return;
        objEffect = effect.m_obj;
        this.effectIndex = effectIndex;
        speed = velocity;
    }

    /// <summary>Ends the flight; the effect stays where it is.</summary>
    public void Stop() => objEffect = null;

    protected override void OnStart() => startTm = Time.Now;

    protected override void OnUpdate()
    {
        if (objEffect == null)
            return;
        if (Time.Now - startTm <= MAX_FLY_TIME)
        {
            objEffect.Transform.Position += speed * Time.Delta;
            return;
        }
        Stop();
        EffectManager.GetInst().RemoveEffect(effectIndex);
    }
}
