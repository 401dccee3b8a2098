namespace kq.skill;

/// <summary>Advances the combat clocks, before the battle reads them.</summary>
public class CombatTimeRunner : Component
{
    public override int UpdateOrder => FrameOrder.CombatClock;

    protected override void OnUpdate() => CombatTime.Update(Time.Delta, Time.UnscaledDelta);
}
