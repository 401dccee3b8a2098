using ProtoCmd;

namespace SampleServer;

/// <summary>Plays a recorded battle to one player.</summary>
public sealed class Playback(Battle battle, Action<BaseCmd> send, TimeProvider clock) : IDisposable
{
    readonly Lock gate = new();
    ITimer? alone;

    /// <summary>The index of the step at which the playback waits.</summary>
    int at = -1;

    /// <summary>The time of the last message that was sent.</summary>
    long sentUntil;

    public void Start() => GoOn(-1);

    /// <summary>Reports an action of the player; the action counts only where the battle waits for it.</summary>
    public void Reach(string mark)
    {
        lock (gate)
            if (at < battle.Steps.Count && battle.Steps[at].Mark == mark)
                GoOn(at);
    }

    public void Dispose()
    {
        lock (gate)
        {
            alone?.Dispose();
            at = battle.Steps.Count;
        }
    }

    void GoOn(int from)
    {
        lock (gate)
        {
            if (from != at)
                return; // the player has acted before the timer fired
            alone?.Dispose();
            long playedUntil = sentUntil;
            while (++at < battle.Steps.Count && battle.Steps[at].Message is { } message)
            {
                send(message);
                sentUntil = Math.Max(sentUntil, message.timestampVal);
            }
            int mark = at;
            if (at < battle.Steps.Count && battle.Steps[at].AutoMs is > 0 and var ms)
                alone = clock.After((int)(sentUntil - playedUntil) + ms, () => GoOn(mark));
        }
    }
}
