using Scripting.Bindings;

namespace Scripting.Tests;

/// <summary>A script host with the test classes, for one test.</summary>
public abstract class HostTest : IDisposable
{
    protected LuaHost host = Start();

    protected static LuaHost Start()
    {
        var host = new LuaHost();
        Scripting_TestsBindings.RegisterAll(host);
        return host;
    }

    public void Dispose() => host.Dispose();

    /// <summary>Runs a chunk and returns its results, separated by spaces.</summary>
    protected string Do(string code)
    {
        var results = host.Run(code, "=test") ?? [];
        return string.Join(
            ' ',
            results.Select(r =>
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

    protected LuaException Fails(string code) => Assert.Throws<LuaException>(() => Do(code));

    /// <summary>Runs the garbage collectors of host and scripts until nothing more can go.</summary>
    protected void CollectAll()
    {
        for (int i = 0; i < 6; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            host.Drain();
            host.Collect();
        }
    }
}
