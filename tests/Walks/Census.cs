using System.Collections;
using Engine;
using Scripting;

namespace Walks;

/// <summary>Finds leaks: counts what the game holds, and compares that with a later count in the same situation.</summary>
sealed class Census
{
    /// <summary>The generations of the host's heap. A collection may leave old objects in a young one.</summary>
    static readonly Range SmallObjects = 0..3;
    static readonly Range LargeObjects = 3..4;

    /// <summary>
    /// The things that are counted. Slack is growth that is no leak: the runtime's buffer pools, or large pictures that have not been
    /// unloaded yet.
    /// </summary>
    static readonly (string Name, Func<long> Count, long Slack)[] Stocks =
    [
        ("objects", () => Everything<Transform>().Count(), 0),
        ("components", () => Everything<Component>().Count(), 0),
        ("textures on the card", () => GraphicsDevice.Current!.TextureCount, 0),
        ("threads of our own", OwnThreads, 0),
        ("timers", () => TimerManager.Count + TimerManager2.Count, 0),
        ("tweens", () => Tweens.Count, 0),
        ("host objects held by scripts", () => Scripts.ObjectCount, 0),
        ("script values held by the host", () => Scripts.HandleCount, 0),
        ("KB of script memory", ScriptMemory, 32),
        ("KB of small host objects", () => HostMemory(SmallObjects), 3072),
        ("KB of large host objects", () => HostMemory(LargeObjects), 16384),
    ];

    long[]? before;
    Dictionary<string, int> inventory = [];

    static LuaHost Scripts => LuaManager.Instance?.luaState ?? throw new WalkFailure("no scripts are running");

    /// <summary>census: counts what the game holds, for a later "steady".</summary>
    public IEnumerator Take(Command c)
    {
        yield return CollectBothHeaps();
        before = CountAll();
        inventory = Inventory();
    }

    /// <summary>steady [SWING]: nothing has grown since the census, or by no more than SWING.</summary>
    public IEnumerator Compare(Command c)
    {
        if (before == null)
            throw new WalkFailure("there was no census");
        yield return CollectBothHeaps();
        long[] now = CountAll();
        foreach (var (path, count) in Inventory())
            if (count > inventory.GetValueOrDefault(path))
                Console.WriteLine($"  more of {path}: {count}, after {inventory.GetValueOrDefault(path)}");
        for (int i = 0; i < Stocks.Length; i++)
            if (now[i] > before[i] + Stocks[i].Slack + c.Number(0, 0))
                throw new WalkFailure($"{now[i]} {Stocks[i].Name}, after {before[i]}");
    }

    /// <summary>
    /// Collects the garbage of host and scripts in several rounds: what one heap releases is freed in the other a frame later, and may hold
    /// more objects of the first.
    /// </summary>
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

    /// <summary>
    /// Counts the objects below each root and each of its children, and the components of each class: where to look for a leak.
    /// </summary>
    static Dictionary<string, int> Inventory()
    {
        static string Top(Transform t) =>
            t.Parent == null ? t.Name
            : t.Parent.Parent == null ? $"{t.Parent.Name}/{t.Name}"
            : Top(t.Parent);
        var byClass = Everything<Component>().CountBy(component => "class " + component.GetType().Name);
        return Everything<Transform>().CountBy(Top).Concat(byClass).ToDictionary();
    }

    static IEnumerable<T> Everything<T>()
        where T : class => Scenes.Roots.SelectMany(root => root.GetComponentsInChildren<T>(includeInactive: true));

    /// <summary>Counts the threads without those of the runtime, which come and go with the load and are known by their names.</summary>
    static long OwnThreads()
    {
        const string Threads = "/proc/self/task";
        return Directory.Exists(Threads) ? Directory.GetDirectories(Threads).Count(IsOurs) : 0;

        static bool IsOurs(string thread)
        {
            try
            {
                return !File.ReadAllText(thread + "/comm").StartsWith(".NET");
            }
            catch (IOException)
            {
                return false; // the thread has just ended
            }
        }
    }

    /// <summary>Returns the scripts' memory in KB, without compiled code, which grows for a long time.</summary>
    static long ScriptMemory() => Convert.ToInt64(Checks.RunLua("jit.flush() collectgarbage() return collectgarbage('count')")[0]);

    static long HostMemory(Range generations)
    {
        GC.Collect();
        long bytes = 0;
        foreach (var heap in GC.GetGCMemoryInfo(GCKind.FullBlocking).GenerationInfo[generations])
            bytes += heap.SizeAfterBytes - heap.FragmentationAfterBytes;
        return bytes / 1024;
    }
}
