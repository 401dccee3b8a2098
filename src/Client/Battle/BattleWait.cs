namespace kq;

static class BattleWait
{
    /// <summary>A fraction of any frame: sums of frame times miss a whole number of seconds by less.</summary>
    const float HAIR = 0.0001f;

    /// <summary>For tasks of a unit: waits for seconds of game time, without the time in which the unit may not go on.</summary>
    public static IEnumerator Seconds(float seconds, Func<bool> goesOn)
    {
        while (seconds > HAIR)
        {
            yield return null;
            if (goesOn())
                seconds -= Time.Delta;
        }
    }
}
