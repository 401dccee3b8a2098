using System.Diagnostics;
using Microsoft.Win32.SafeHandles;

/// <summary>
/// Knows whether any other thread of the process has work. It asks the system, so no worker has to report: a thread that is handed a
/// task, or bytes over the loopback address, counts as running from that moment, however long it has to wait for a processor.
/// </summary>
sealed class Workers : IDisposable
{
    const string ThreadFolder = "/proc/self/task";

    /// <summary>
    /// The longest wait for other threads. Longer work counts as background work: frames go on beside it, at their real pace.
    /// </summary>
    static readonly TimeSpan LongestWait = TimeSpan.FromSeconds(10);
    static readonly TimeSpan RealFrame = TimeSpan.FromSeconds(1 / 30.0);

    /// <summary>Threads whose work the game never waits for; the system cuts names off after 15 letters.</summary>
    static readonly string[] Bystanders = ["llvmpipe", "log writer", ".NET Tiered", ".NET TP Gate"];

    readonly bool systemTells = Directory.Exists(ThreadFolder);

    /// <summary>Each thread's state file by its folder; null for a thread that does not count.</summary>
    readonly Dictionary<string, SafeFileHandle?> states = new() { [$"{ThreadFolder}/{Environment.ProcessId}"] = null };
    bool gaveUp;

    /// <summary>Blocks until no other thread has work, or until the longest wait is over. Call it on the main thread.</summary>
    public void WaitUntilIdle()
    {
        if (!systemTells)
            Thread.Sleep(5); // time for the sockets
        long start = Stopwatch.GetTimestamp();
        // asked twice: while one round goes through the list, work may pass to a thread that it has seen already
        while (IsBusy() || IsBusy())
        {
            if (Stopwatch.GetElapsedTime(start) > (gaveUp ? RealFrame : LongestWait))
            {
                gaveUp = true;
                return;
            }
            Thread.Sleep(1);
        }
        gaveUp = false;
    }

    public void Dispose()
    {
        foreach (var state in states.Values)
            state?.Dispose();
    }

    bool IsBusy() => IsPoolBusy() || (systemTells && Directory.EnumerateDirectories(ThreadFolder).Any(IsRunning));

    /// <summary>Returns whether the thread pool has work; a worker that sleeps before its next try counts too.</summary>
    static bool IsPoolBusy()
    {
        ThreadPool.GetMaxThreads(out int all, out _);
        ThreadPool.GetAvailableThreads(out int free, out _);
        return free < all || ThreadPool.PendingWorkItemCount > 0;
    }

    bool IsRunning(string thread)
    {
        try
        {
            if (!states.TryGetValue(thread, out var state))
                states[thread] = state = File.OpenHandle(thread + "/stat");
            if (state == null)
                return false;
            Span<byte> start = stackalloc byte[40];
            string line = System.Text.Encoding.Latin1.GetString(start[..RandomAccess.Read(state, start, 0)]); // "id (name) state …"
            if (!Array.Exists(Bystanders, line.Contains))
                return line[line.LastIndexOf(')') + 2] is 'R' or 'D'; // running, or waiting for the disk
            state.Dispose();
            states[thread] = null;
            return false;
        }
        catch (IOException)
        {
            // the thread ended this very moment, and may have left work for another one
            if (states.Remove(thread, out var state))
                state?.Dispose();
            return true;
        }
    }
}
