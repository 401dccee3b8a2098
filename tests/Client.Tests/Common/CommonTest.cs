using Engine;
using kq.config;

/// <summary>A game test with everything logged.</summary>
public abstract class CommonTest : GameTest
{
    /// <summary>What the client logged, without the time.</summary>
    protected readonly List<string> log = [];

    protected CommonTest()
    {
        LoggerHelper.CloseFiles();
        Folders.Persistent = Folder;
        LoggerHelper.CurrentLogLevels = (LogLevel)63;
        LoggerHelper.testDebugLog = Keep;
        ConfigAsset.Instance.Dispose();
    }

    public override void Dispose()
    {
        LoggerHelper.testDebugLog = null;
        LoggerHelper.CloseFiles();
        ConfigAsset.Instance.Dispose();
        base.Dispose();
    }

    /// <summary>The first line of each error that was logged.</summary>
    protected List<string> ErrorTexts
    {
        get
        {
            lock (log)
                return log.FindAll(line => line.StartsWith(" [ERROR]: ")).ConvertAll(line => line[10..line.IndexOf('\n')]);
        }
    }

    void Keep(string line, LogLevel level)
    {
        lock (log)
            log.Add(line[23..]);
    }
}
