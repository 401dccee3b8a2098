using Engine;
using Scripting;

namespace Client.Tests.Script;

/// <summary>An empty world with a script host, for one test.</summary>
public abstract class ScriptTest : IDisposable
{
    protected readonly string folder = TestRun.NewFolder();
    protected readonly List<string> errors = [];
    protected LuaManager lua;

    protected ScriptTest()
    {
        World.Reset();
        Folders.Persistent = folder;
        Folders.Streaming = folder + "/package";
        Folders.Data = folder + "/data";
        LoggerHelper.OnLog += Keep;
        lua = Start();
    }

    public void Dispose()
    {
        LuaMessenger.Cleanup();
        Messenger.Cleanup();
        LoggerHelper.OnLog -= Keep;
        World.Reset();
        LoggerHelper.CloseFiles();
        TestRun.Delete(folder);
    }

    protected static LuaManager Start() => new GameObject("gameroot").AddComponent<LuaManager>();

    /// <summary>The results of a chunk, separated by spaces.</summary>
    protected string Do(string code) =>
        string.Join(' ', (lua.luaState!.Run(code, "=test") ?? []).Select(r => r switch { null => "nil", bool b => b ? "true" : "false", LuaRef => r.GetType().Name, _ => r }));

    void Keep(string line, LogLevel level)
    {
        if (level == LogLevel.ERROR) errors.Add(line[(line.IndexOf("]: ") + 3)..]);
    }
}
