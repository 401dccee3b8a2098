using System.Runtime.CompilerServices;
using Engine;

/// <summary>One folder for everything that the tests of a run write, also for threads that outlive their test.</summary>
static class TestRun
{
    static readonly string Root = Directory.CreateTempSubdirectory("test-run").FullName;
    static int folders;

    public static string NewFolder() => Directory.CreateDirectory($"{Root}/{Interlocked.Increment(ref folders)}").FullName;

    /// <summary>The log's echo on the console is thousands of lines, so it is hidden unless SHOW_LOG=1 is set.</summary>
    [ModuleInitializer]
    internal static void Start()
    {
        Folders.Persistent = Root;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Delete(Root);
        if (Environment.GetEnvironmentVariable("SHOW_LOG") == null)
            Console.SetError(TextWriter.Null);
    }

    /// <summary>Deletes a folder, as far as nobody is still writing there; the end of the run deletes the rest.</summary>
    public static void Delete(string folder)
    {
        try
        {
            Directory.Delete(folder, true);
        }
        catch (IOException) { }
    }
}
