namespace Engine;

/// <summary>
/// Reports objects that fail in a step of the frame. The step passes such an object over and tries it again in the next frame, so that it
/// works again as soon as it is mended. A frame comes sixty times a second, so each failure is logged once.
/// </summary>
internal static class Failures
{
    static readonly HashSet<string> reported = [];

    /// <param name="step">What failed, such as "drawing"; for a callback its name.</param>
    public static void Report(EngineObject failed, string step, Exception e)
    {
        string what = $"{step} of {failed.Described}";
        if (reported.Add(what + e.GetType() + e.StackTrace)) // the place tells failures apart: a text may count in each frame
            Log.Exception(e, what);
    }

    public static void Reset() => reported.Clear();
}
