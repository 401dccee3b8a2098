/// <summary>Pumps <see cref="TimerManager"/>; the application root has one.</summary>
public partial class Timer1Runner : Component
{
    public override int UpdateOrder => FrameOrder.IdTimers;

    protected override void OnUpdate() => TimerManager.Tick();
}

/// <summary>Pumps <see cref="TimerManager2"/>.</summary>
public partial class Timer2Runner : Component
{
    public override int UpdateOrder => FrameOrder.HandlerTimers;

    protected override void OnUpdate() => TimerManager2.Tick();
}

/// <summary>
/// Pumps <see cref="TimerManager"/> under a second name. Nothing here uses it; <see cref="Timer1Runner"/> does the job. Never add both, or
/// the timers are pumped twice a frame.
/// </summary>
public partial class TimerRunner : Component
{
    public override int UpdateOrder => FrameOrder.IdTimers;

    protected override void OnUpdate() => TimerManager.Tick();
}
