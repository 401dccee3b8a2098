using Engine;
using kq.config;

/// <summary>An empty world with a folder of its own and a clock that only the test moves.</summary>
public abstract class CommonTest : IDisposable
{
    protected readonly HandClock clock = new();
    /// <summary>What the client logged, without the time.</summary>
    protected readonly List<string> log = [];
    protected readonly string folder = Directory.CreateTempSubdirectory("client-common").FullName;

    protected CommonTest()
    {
        World.Reset();
        ResetServices();
        TimerClock.Source = clock;
        LoggerHelper.CloseFiles();
        Folders.Persistent = folder;
        LoggerHelper.testDebugLog = Keep;
    }

    public virtual void Dispose()
    {
        LoggerHelper.testDebugLog = null;
        LoggerHelper.CloseFiles();
        TimerClock.Source = TimeProvider.System;
        ResetServices();
        World.Reset();
        Directory.Delete(folder, true);
    }

    protected List<string> Errors => log.FindAll(line => line.StartsWith(" [ERROR]: ")).ConvertAll(line => line[10..line.IndexOf('\n')]);

    static void ResetServices()
    {
        Messenger.Cleanup();
        Messenger.luaCallback = null;
        TimerManager.Reset();
        TimerManager2.Reset();
        ConfigAsset.Instance.Dispose();
    }

    void Keep(string line, LogLevel level)
    {
        lock (log) log.Add(line[23..]);
    }
}

/// <summary>Stands still until it is moved.</summary>
public sealed class HandClock : TimeProvider
{
    long now = 1;

    public override long TimestampFrequency => 1000;
    public override long GetTimestamp() => Interlocked.Read(ref now);
    public void Advance(int milliseconds) => Interlocked.Add(ref now, milliseconds);
}
