using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine;

/// <summary>
/// A picture of everything that the client keeps in static fields, and in the plain objects behind them. Values stand as they are,
/// collections as their count, scene objects as there or not.
/// </summary>
static class StaticState
{
    const int Depth = 3;
    const BindingFlags Declared = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>The paths that are meant to outlive a restart, or to differ from run to run.</summary>
    public static readonly string[] Survivors =
    [
        // the publisher's services start once a process
        "Messenger.eventTable[sdk.init.ready",
        // the load profiler lists what the whole process has opened
        "AssetsProfiler.LoadList",
        // reports stay queued until the address to send them to is known
        "ReportBIToolsUtil.post",
        "LoggerHelper.post",
        // the emptied model pool: copies that are still out come back to it
        "ModelManager.inst.battle1Model",
        "ModelManager.inst.pool.root",
        "ModelManager.inst.pool.gcTime",
        "ModelManager.inst.pool.on",
        // counters that tell old requests from new ones, and clocks
        "EffectManager.instance.effectIndex",
        "UIEffectLayer.seq",
        "SubModelImage.seq",
        "CommonPool.run",
        "LoadedAssetBundle.walk",
        "LoggerHelper.index",
        "TimerManager.queue.nextTimerId",
        "TimerManager.queue.tick",
        "TimerManager.queue.started",
        "TimerManager2.queue.nextTimerId",
        "TimerManager2.queue.tick",
        "TimerManager2.queue.started",
        // a heap keeps its capacity; its size is compared
        "TimerManager.queue.queue.heap",
        "TimerManager2.queue.queue.heap",
        // log lines, which a worker writes when it gets to it
        "LogWriter.handedOver",
        "UILayer.log",
    ];

    static readonly Assembly Client = typeof(ClientState).Assembly;

    /// <summary>
    /// Returns the static state by path, such as "SpritePool.instance.abDict". What is null, dead, empty or zero is left out.
    /// </summary>
    public static Dictionary<string, string> Take()
    {
        var picture = new Dictionary<string, string>();
        foreach (var type in Client.GetTypes().Where(IsWrittenByHand))
        {
            foreach (var field in type.GetFields(Declared | BindingFlags.Static).Where(f => !f.IsLiteral))
                Add(picture, $"{type.Name}.{NameOf(field)}", field.GetValue(null), Depth);
        }
        return picture;
    }

    /// <summary>Returns a line for each path that differs, unless the path begins with one of <paramref name="except"/>.</summary>
    public static IEnumerable<string> Differences(Dictionary<string, string> before, Dictionary<string, string> after, string[] except) =>
        from path in before.Keys.Union(after.Keys).Order()
        let was = before.GetValueOrDefault(path, "nothing")
        let now = after.GetValueOrDefault(path, "nothing")
        where was != now && !except.Any(path.StartsWith)
        select $"{path}: {was}, then {now}";

    static bool IsWrittenByHand(Type type) =>
        !type.ContainsGenericParameters
        && !type.IsDefined(typeof(CompilerGeneratedAttribute))
        && !type.FullName!.Contains('<')
        && type.Namespace != "Scripting.Bindings";

    static void Add(Dictionary<string, string> picture, string path, object? value, int depth)
    {
        if (value is Dictionary<string, Delegate?> listeners)
        {
            foreach (var (name, handlers) in listeners)
                Add(picture, $"{path}[{name}]", handlers, 0);
            return;
        }
        string? shown = value switch
        {
            null or Pointer => null,
            string text => text,
            EngineObject thing => thing != null ? "there" : null,
            Delegate handlers => $"{handlers.GetInvocationList().Length} handlers",
            IEnumerable when value.GetType().GetProperty("Count")?.GetValue(value) is int count => count > 0 ? $"{count} items" : null,
            ValueType => value.Equals(Activator.CreateInstance(value.GetType())) ? null : value.ToString(),
            _ => null,
        };
        if (!string.IsNullOrEmpty(shown))
            picture[path] = shown;
        if (depth == 0 || value is null or ValueType or Delegate or EngineObject || value.GetType().Assembly != Client)
            return;
        foreach (var field in value.GetType().GetFields(Declared | BindingFlags.Instance))
            Add(picture, $"{path}.{NameOf(field)}", field.GetValue(value), depth - 1);
    }

    /// <summary>The field behind a property is called "&lt;Name&gt;k__BackingField".</summary>
    static string NameOf(FieldInfo field) => field.Name.StartsWith('<') ? field.Name[1..field.Name.IndexOf('>')] : field.Name;
}
