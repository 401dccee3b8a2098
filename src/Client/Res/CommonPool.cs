namespace kq.pool;

public interface IDisposable
{
    void Dispose();
}

public interface IRefObject : IDisposable
{
    /// <summary>When the last holder released the object; 0 while it is held.</summary>
    float idleTime { get; }
    void addref();
    void release();
    int refCount { get; }
}

/// <summary>
/// A cache of plain objects by key. An object that nobody replaced, or held, for <see cref="gcTm"/> seconds is disposed. Nothing here uses
/// it; scene objects are pooled by <see cref="CommonObjectPool"/>.
/// </summary>
public class CommonPool : IDisposable
{
    readonly record struct PoolItem(object data, float tm);

    static int run = 1;

    Dictionary<object, PoolItem>? dict = [];
    readonly List<object> toDelObjs = [];
    float _gcTm = 60;
    int startedIn;

    /// <summary>Makes the result of <see cref="getData"/> for keys that are not stored.</summary>
    public Func<object>? proto;
    public float gcTm
    {
        set => _gcTm = value;
    }
    bool isSweeping => startedIn == run;

    /// <summary>
    /// Tells the pools that a restart has dropped all timers: each pool restarts its sweep timer when the next object is added.
    /// </summary>
    public static void OnTimersReset() => run++;

    public void add(object key, object obj)
    {
        dict ??= [];
        dict[key] = new PoolItem(obj, Time.Now);
        if (!isSweeping)
            startGC();
    }

    public object? getData(object key) => dict != null && dict.TryGetValue(key, out var item) ? item.data : proto?.Invoke();

    public void startGC()
    {
        startedIn = run;
        TimerManager2.AddTimer(5000, 5000, CheckGC);
    }

    public void Dispose()
    {
        StopGC();
        if (dict == null)
            return;
        foreach (var item in dict.Values)
            DisposeItem(item);
        dict = null;
    }

    void StopGC()
    {
        TimerManager2.DelTimer(CheckGC);
        startedIn = 0;
    }

    void CheckGC()
    {
        if (dict is not { Count: > 0 })
        {
            StopGC();
            return;
        }
        foreach (var (key, item) in dict)
            if (IsIdle(item))
                toDelObjs.Add(key);
        foreach (object key in toDelObjs)
            if (dict.Remove(key, out var item))
                DisposeItem(item);
        toDelObjs.Clear();
    }

    bool IsIdle(PoolItem item) =>
        item.data is IRefObject held ? held.refCount == 0 && Time.Now - held.idleTime > _gcTm : Time.Now - item.tm > _gcTm;

    static void DisposeItem(PoolItem item) => (item.data as IDisposable)?.Dispose();
}
