using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Flushes files to the disk. The system keeps what is written in memory for a while, and may store a file's new name before its contents:
/// after a power cut such a file is there, and empty or cut short. The calls wait for the disk, and any thread may make them.
/// </summary>
public static class Disk
{
    /// <summary>Flushes the contents of a finished file. Call before the file takes its final name.</summary>
    public static void Flush(string file)
    {
        using var handle = File.OpenHandle(file, FileMode.Open, FileAccess.Write, FileShare.ReadWrite);
        RandomAccess.FlushToDisk(handle);
    }

    /// <summary>Flushes the contents of several finished files, which takes little longer than for one.</summary>
    public static void Flush(IEnumerable<string> files) => Together(files, Flush);

    /// <summary>Flushes the folder entries of several renamed files.</summary>
    public static void FlushNames(IEnumerable<string> files) => Together(files.DistinctBy(Path.GetDirectoryName), FlushName);

    /// <summary>Makes the calls side by side, so that the disk can serve many waiting calls with one write.</summary>
    static void Together(IEnumerable<string> files, Action<string> flush)
    {
        try
        {
            Parallel.ForEach(files, new ParallelOptions { MaxDegreeOfParallelism = 16 }, flush);
        }
        catch (AggregateException e)
        {
            throw e.InnerExceptions[0];
        }
    }

    /// <summary>
    /// Flushes the folder entry of a renamed file. Call before another file refers to the new name. Does nothing where the system cannot
    /// flush a folder.
    /// </summary>
    public static void FlushName(string file)
    {
        const int ReadOnly = 0;
        if (OperatingSystem.IsWindows())
            return;
        int folder = open(Path.GetDirectoryName(Path.GetFullPath(file))!, ReadOnly);
        if (folder < 0)
            return;
        _ = fsync(folder);
        _ = close(folder);
    }

    /// <summary>
    /// Waits until no other program holds this lock file, and holds it until the result is disposed, or the process ends. Returns null when
    /// the time is over. The file stays: if it were deleted, two programs could hold different files of this name.
    /// </summary>
    public static IDisposable? WaitForLock(string lockFile, int seconds = 1)
    {
        const int TriesInSecond = 100;
        for (int i = 0; i < seconds * TriesInSecond; i++)
        {
            if (TryLock(lockFile) is { } held)
                return held;
            Thread.Sleep(1000 / TriesInSecond);
        }
        return null;
    }

    /// <summary>As <see cref="WaitForLock"/>, but returns null at once when another program holds the file.</summary>
    public static IDisposable? TryLock(string lockFile)
    {
        try
        {
            return new FileStream(lockFile, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (IsHeldOpen(e))
        {
            return null;
        }
    }

    /// <summary>
    /// Returns whether the failure means that somebody else holds the file open. The code for that differs between Windows and Linux.
    /// </summary>
    public static bool IsHeldOpen(IOException e) => (e.HResult & 0xFFFF) is 0x20 or 0x0B;

    // .NET cannot open a folder to flush it, so libc is called directly
    [DllImport("libc")]
    static extern int open([MarshalAs(UnmanagedType.LPUTF8Str)] string path, int flags);

    [DllImport("libc")]
    static extern int fsync(int descriptor);

    [DllImport("libc")]
    static extern int close(int descriptor);
}
