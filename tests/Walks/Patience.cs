using System.Collections;
using Engine;

namespace Walks;

/// <summary>Waiting, in seconds of the unscaled clock: a game that is paused or sped up does not change the waits.</summary>
static class Patience
{
    /// <summary>Seconds that a command waits unless it names its own.</summary>
    public const float Usual = 5;

    /// <summary>Asks once a frame what is still wrong, until nothing is; fails with the last answer when the time is up.</summary>
    public static IEnumerator Until(Func<string?> complaint, float seconds)
    {
        float end = Time.UnscaledNow + seconds;
        while (complaint() is { } wrong)
        {
            if (Time.UnscaledNow >= end)
                throw new WalkFailure(seconds > 0 ? $"{wrong} after {seconds} s" : wrong);
            yield return null;
        }
    }

    public static IEnumerator Pause(float seconds)
    {
        // the pause ends a little early, or rounding would add a frame now and then
        for (float end = Time.UnscaledNow + seconds - 0.002f; Time.UnscaledNow < end; )
            yield return null;
    }

    public static IEnumerator Frames(int count)
    {
        for (int i = 0; i < count; i++)
            yield return null;
    }
}
