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

/// <summary>Another name for <see cref="Timer1Runner"/>: never beside it, or the timers run at double speed.</summary>
public partial class TimerRunner : Component
{
    public override int UpdateOrder => FrameOrder.IdTimers;

    protected override void OnUpdate() => TimerManager.Tick();
}
