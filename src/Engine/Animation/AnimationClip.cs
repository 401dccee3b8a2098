namespace Engine;

/// <summary>A motion of named joints below the animator's object, with events.</summary>
public sealed class AnimationClip : EngineObject
{
    /// <summary>Rounds of a looping clip whose events one step may call.</summary>
    const int MostRounds = 256;

    bool reportedRounds;

    public float Length { get; set; }
    public bool Loop { get; set; }
    public List<ClipTrack> Tracks { get; } = [];

    /// <summary>Callable methods of the components beside the player; without such a method nothing happens.</summary>
    public List<ClipEvent> Events { get; } = [];

    /// <summary>Calls what lies between two moments, which may be several rounds apart.</summary>
    internal void FireEvents(Component player, double from, double to, bool loops)
    {
        if (Events.Count == 0 || to <= from || Length <= 0 || (!loops && from >= Length))
            return;
        if (!loops && to >= Length)
            to = double.PositiveInfinity; // what lies on the very end belongs to it
        double first = loops ? Math.Floor(from / Length) : 0;
        double moreRounds = loops ? Math.Floor(to / Length) - first : 0;
        if (moreRounds is not <= MostRounds) // or no number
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
                if (time >= from && time < to && player is { IsLive: true, IsMuted: false })
                    player.GameObject.SendMessage(e.Method, e.Argument);
            }
    }
}

public sealed record ClipEvent(float Time, string Method, object? Argument = null);
