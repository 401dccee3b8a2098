/// <summary>One pending call of a timer service.</summary>
public abstract class AbsTimerData
{
    /// <summary>Milliseconds between runs; 0 or less runs once.</summary>
    public int NInterval { get; set; }
    public uint NTimerId { get; set; }

    /// <summary>When the timer is due, in milliseconds on the service's clock.</summary>
    public ulong UnNextTick { get; set; }

    public abstract void DoAction();
    public abstract Delegate? Action { get; set; }
}
