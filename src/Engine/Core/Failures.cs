namespace Engine;

/// <summary>
/// Reports objects that fail in a step of the frame. The step passes such an object over and tries it again in the next frame, so that it
/// works again as soon as it is mended. Each distinct failure is logged once, because a frame comes sixty times a second.
/// </summary>
internal static class Failures
{
    static readonly HashSet<string> reported = [];

    /// <param name="step">What failed, such as "drawing"; for a callback its name.</param>
    public static void Report(EngineObject failed, string step, Exception e)
    {
        string what = $"{step} of {failed.Described}";
        if (reported.Add(what + e.Message))
            Log.Exception(e, what);
    }

    public static void Reset() => reported.Clear();
}
