namespace Engine;

/// <summary>What a task may yield besides null, another task or iterator, and an <see cref="AsyncOp"/>.</summary>
public static class Wait
{
    public static object Seconds(float seconds) => new Pause(PauseKind.Scaled, seconds);

    public static object RealSeconds(float seconds) => new Pause(PauseKind.Real, seconds);

    public static object Until(Func<bool> condition) => new Pause(PauseKind.Condition, 0, condition);

    /// <summary>Waits until the frame is drawn and not yet presented.</summary>
    public static object EndOfFrame { get; } = new Pause(PauseKind.EndOfFrame);
    public static object FixedStep { get; } = new Pause(PauseKind.FixedStep);

    internal enum PauseKind
    {
        Scaled,
        Real,
        Condition,
        EndOfFrame,
        FixedStep,
    }

    internal sealed record Pause(PauseKind Kind, float Seconds = 0, Func<bool>? Condition = null);
}
