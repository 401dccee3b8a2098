namespace Engine;

/// <summary>A motion of named joints below the animator's object, with events.</summary>
public sealed class AnimationClip : EngineObject
{
    /// <summary>The most rounds of a looping clip whose events one step may fire.</summary>
    const int MostRounds = 256;

    bool reportedRounds;

    public float Length { get; set; }
    public bool Loop { get; set; }
    public List<ClipTrack> Tracks { get; } = [];

    /// <summary>Events that name a callable method of the components on the player's object; a missing method is ignored.</summary>
    public List<ClipEvent> Events { get; } = [];

    /// <summary>Fires the events between two times of the clip, which may be several rounds apart.</summary>
    internal void FireEvents(Component player, double from, double to, bool loops)
    {
        if (Events.Count == 0 || to <= from || Length <= 0 || (!loops && from >= Length))
            return;
        if (!loops && to >= Length)
            to = double.PositiveInfinity; // an event on the very end of the clip fires too
        double first = loops ? Math.Floor(from / Length) : 0;
        double moreRounds = loops ? Math.Floor(to / Length) - first : 0;
        if (moreRounds is not <= MostRounds) // also true for NaN
        {
            if (!reportedRounds)
                Excess.Report(player, $"clip '{Name}' of {Length} s loops too often in one frame, its events are left out");
            reportedRounds = true;
            return;
        }
        for (int round = 0; round <= moreRounds; round++)
            foreach (var e in Events)
            {
                double time = e.Time + (first + round) * Length;
                if (time >= from && time < to && player is { IsLive: true, IsDestroyPending: false })
                    player.GameObject.SendMessage(e.Method, e.Argument);
            }
    }
}

public sealed record ClipEvent(float Time, string Method, object? Argument = null);
