/// <summary>Runs its callbacks when <see cref="TouchCount"/> fingers have rested on the screen for a while.</summary>
[Authored]
[LuaVisible("TouchContinue")]
public partial class TouchContinue : Component
{
    /// <summary>The seconds for which the fingers must rest.</summary>
    public float ContinueTime = 5;
    /// <summary>
    /// The count must match exactly: with 5, a sixth finger stops the timing just as a lifted one
    /// does.
    /// </summary>
    public int TouchCount = 5;

    Action? callback;
    Action<string>? debugLogCallback;
    LuaFunctionRef? luaCallback;
    LuaFunctionRef? luaSelfCallback;
    LuaTableRef? luaSelf;

    /// <summary>The real time at which the fingers came down; null while their number is wrong.</summary>
    float? startTime;

    /// <summary>
    /// True while the component watches for touches, whether or not any finger is down.
    /// </summary>
    public bool IsBegin { get; private set; }

    public void Begin()
    {
        IsBegin = true;
        DebugLog("Touch Begin");
    }

    public void End()
    {
        _End();
        DebugLog("Touch End");
    }

    /// <summary>
    /// Stops watching without a log line, for End and for OnUpdate, which write different ones.
    /// </summary>
    public void _End()
    {
        IsBegin = false;
        startTime = null;
    }

    /// <summary>
    /// Replaces the former action; there is one slot, not a list.
    /// </summary>
    public void AddCallback(Action action) => callback = action;

    public void AddDebugLogCallback(Action<string> action) => debugLogCallback = action;

    public void AddLuaCallback(LuaFunctionRef? function) => Held.Replace(ref luaCallback, function);

    /// <summary>
    /// The function runs only with a table, so the two are set and released together.
    /// </summary>
    public void AddLuaSelfCallback(LuaFunctionRef? function, LuaTableRef? table)
    {
        Held.Replace(ref luaSelfCallback, function);
        Held.Replace(ref luaSelf, table);
    }

    /// <summary>
    /// Drops the callbacks but leaves the watch running; _End or End stops that.
    /// </summary>
    public void Clear()
    {
        callback = null;
        debugLogCallback = null;
        AddLuaCallback(null);
        AddLuaSelfCallback(null, null);
    }

    protected override void OnDestroyed() => Clear();

    /// <summary>
    /// Times the touch from frame to frame. With ContinueTime 5 and the right count first seen at
    /// 100.0, the callbacks run in the first frame at or after 105.0, if no frame between saw
    /// another count.
    /// </summary>
    protected override void OnUpdate()
    {
        if (!IsBegin)
            return;
        float now = Time.RealNow;
        if (Input.TouchCount != TouchCount)
        {
            if (startTime != null)
                DebugLog("Touch Stop:" + now);
            // A wrong count discards the time gathered, so the fingers have to rest for the full
            // span again.
            startTime = null;
        }
        else if (startTime == null)
        {
            startTime = now;
            DebugLog("Touch Start:" + now);
        }
        else if (now - startTime >= ContinueTime)
        {
            // Stops before the callbacks run, so that they fire once per Begin, and so that a
            // callback may call Begin again without having it undone here.
            _End();
            OnCallback();
            DebugLog("Touch Callback:" + now);
        }
    }

    public void OnCallback()
    {
        callback?.Invoke();
        luaCallback?.Call();
        if (luaSelf != null)
            luaSelfCallback?.Call(luaSelf);
    }

    public void DebugLog(string text) => debugLogCallback?.Invoke(text);
}
