using Engine;
using kq.config;

/// <summary>A game test with everything logged, and a clock that only the test moves.</summary>
public abstract class CommonTest : GameTest
{
    protected readonly HandClock clock = new();

    /// <summary>What the client logged, without the time.</summary>
    protected readonly List<string> log = [];

    protected CommonTest()
    {
        LoggerHelper.CloseFiles();
        Folders.Persistent = Folder;
        LoggerHelper.CurrentLogLevels = (LogLevel)63;
        LoggerHelper.testDebugLog = Keep;
        TimerClock.Source = clock;
        ConfigAsset.Instance.Dispose();
    }

    public override void Dispose()
    {
        LoggerHelper.testDebugLog = null;
        LoggerHelper.CloseFiles();
        TimerClock.Source = TimeProvider.System;
        ConfigAsset.Instance.Dispose();
        base.Dispose();
    }

    /// <summary>First lines of the errors.</summary>
    protected List<string> ErrorTexts
    {
        get
        {
            lock (log)
                return log.FindAll(line => line.StartsWith(" [ERROR]: ")).ConvertAll(line => line[10..line.IndexOf('\n')]);
        }
    }

    /// <summary>Time goes by for timers and for the world, a step a frame.</summary>
    protected void Pass(float seconds, float step = 1)
    {
        for (float passed = 0; passed < seconds; passed += step)
        {
            clock.Advance((int)MathF.Round(step * 1000));
            World.Step(step);
        }
    }

    void Keep(string line, LogLevel level)
    {
        lock (log)
            log.Add(line[23..]);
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
