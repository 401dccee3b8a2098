using System.Collections;
using Engine;
using Scripting;

namespace Walks;

/// <summary>Finds leaks: counts what the game holds, and compares that with a later count in the same situation.</summary>
sealed class Census
{
    // parts of the host's heap
    const int OldGeneration = 2;
    const int LargeObjects = 3;

    /// <summary>Slack is growth that is no leak: the capacity of lists, or a large picture that has not been unloaded yet.</summary>
    static readonly (string Name, Func<long> Count, long Slack)[] Stocks =
    [
        ("objects", () => Everything<Transform>(), 0),
        ("components", () => Everything<Component>(), 0),
        ("timers", () => TimerManager.Count + TimerManager2.Count, 0),
        ("tweens", () => Tweens.Count, 0),
        ("host objects held by scripts", () => Scripts.ObjectCount, 0),
        ("script values held by the host", () => Scripts.HandleCount, 0),
        ("KB of script memory", ScriptMemory, 16),
        ("KB of small host objects", () => HostMemory(OldGeneration), 512),
        ("KB of large host objects", () => HostMemory(LargeObjects), 8192),
    ];

    long[]? before;

    static LuaHost Scripts => LuaManager.Instance?.luaState ?? throw new WalkFailure("no scripts are running");

    /// <summary>census</summary>
    public IEnumerator Take(Command c)
    {
        yield return CollectBothHeaps();
        before = CountAll();
    }

    /// <summary>steady: nothing has grown since the census.</summary>
    public IEnumerator Compare(Command c)
    {
        if (before == null)
            throw new WalkFailure("there was no census");
        yield return CollectBothHeaps();
        long[] now = CountAll();
        for (int i = 0; i < Stocks.Length; i++)
            if (now[i] > before[i] + Stocks[i].Slack)
                throw new WalkFailure($"{now[i]} {Stocks[i].Name}, after {before[i]}");
    }

    /// <summary>What one side lets go of is free on the other a frame later, and may hold more of the first.</summary>
    static IEnumerator CollectBothHeaps()
    {
        for (int round = 0; round < 3; round++)
        {
            Scripts.Collect();
            GC.Collect();
            GC.WaitForPendingFinalizers();
            yield return null;
        }
        Scripts.Collect();
    }

    static long[] CountAll()
    {
        long[] counts = [.. Stocks.Select(stock => stock.Count())];
        Console.WriteLine(string.Join(", ", Stocks.Select((stock, i) => $"{counts[i]} {stock.Name}")));
        return counts;
    }

    static long Everything<T>()
        where T : class => Scenes.Roots.Sum(root => root.GetComponentsInChildren<T>(includeInactive: true).Length);

    /// <summary>Without compiled code, which grows for a long time.</summary>
    static long ScriptMemory() => Convert.ToInt64(Checks.RunLua("jit.flush() collectgarbage() return collectgarbage('count')")[0]);

    static long HostMemory(int part)
    {
        GC.Collect();
        var heap = GC.GetGCMemoryInfo(GCKind.FullBlocking).GenerationInfo[part];
        return (heap.SizeAfterBytes - heap.FragmentationAfterBytes) / 1024;
    }
}
