/// <summary>
/// Carries an effect along at a fixed velocity, on the game's clock; a paused effect stands. The component lives on the effect's container.
/// </summary>
public class EffectTraceToDir : Component
{
    /// <summary>Seconds after which the effect is removed.</summary>
    public const float MAX_FLY_TIME = 30;

    /// <summary>The effect in flight; otherwise null.</summary>
    EffectItem? effect;
    Vector3 velocity;
    float flown;

    /// <summary>Starts the flight. Does nothing for an effect that is gone.</summary>
    public void Begin(int effectIndex, Vector3 velocity)
    {
        if (EffectManager.GetInst().GetEffectItem(effectIndex) is not { } found || found.m_obj == null)
            return;
        effect = found;
        this.velocity = velocity;
    }

    /// <summary>Ends the flight; the effect stays where it is.</summary>
    public void Stop() => effect = null;

    protected override void OnUpdate()
    {
        if (effect is not { paused: false })
            return;
        flown += Time.Delta;
        if (flown <= MAX_FLY_TIME)
        {
            Transform.Position += velocity * Time.Delta;
            return;
        }
        EffectManager.GetInst().RemoveEffect(effect.handle);
        Stop();
    }
}
