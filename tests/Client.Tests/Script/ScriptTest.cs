using Engine;
using Scripting;

namespace Client.Tests.Script;

/// <summary>An empty world with a script host, for one test.</summary>
public abstract class ScriptTest : GameTest
{
    protected LuaManager lua;

    protected ScriptTest()
    {
        Folders.Persistent = Folder;
        Folders.Data = Folder + "/data";
        lua = Start();
    }

    /// <summary>The client's own error lines, without time and level.</summary>
    protected List<string> ErrorTexts => Errors.ConvertAll(line => line[(line.IndexOf("]: ") + 3)..]);

    protected static LuaManager Start() => new GameObject("gameroot").AddComponent<LuaManager>();

    /// <summary>Runs a chunk and returns its results, separated by spaces.</summary>
    protected string Do(string code) =>
        string.Join(
            ' ',
            (lua.luaState!.Run(code, "=test") ?? []).Select(r =>
                r switch
                {
                    null => "nil",
                    bool b => b ? "true" : "false",
                    LuaRef => r.GetType().Name,
                    _ => r,
                }
            )
        );
}
