/*
 * Lets any thread hand calls to the one that calls Run, which swaps the two lists under the lock
 * and makes the calls outside it, so that a call posted meanwhile waits for the next Run.
 */
namespace Engine;

public static class MainThread
{
    static readonly Lock gate = new();
    static List<Action> posted = [];
    static List<Action> running = [];
    static int thread;

    public static bool IsCurrent => Environment.CurrentManagedThreadId == thread;

    /// <summary>Queues a call from any thread; the call runs before the update pass of the next frame.</summary>
    public static void Post(Action call)
    {
        lock (gate)
            posted.Add(call);
    }

    internal static void Claim() => thread = Environment.CurrentManagedThreadId;

    internal static void Run()
    {
        lock (gate)
            (posted, running) = (running, posted);
        foreach (var call in running)
        {
            try
            {
                call();
            }
            catch (Exception e)
            {
                // A failing call is logged, and the rest of the batch still runs.
                Log.Exception(e, "a posted call");
            }
        }
        // Must be empty before the next swap, which makes it the list that Post fills.
        running.Clear();
    }

    internal static void Reset()
    {
        lock (gate)
            posted.Clear();
    }
}
