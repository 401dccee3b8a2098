/// <summary>Runs its callbacks when <see cref="TouchCount"/> fingers have rested on the screen for a while.</summary>
[Authored]
[LuaVisible("TouchContinue")]
public partial class TouchContinue : Component
{
    /// <summary>The seconds for which the fingers must rest.</summary>
    public float ContinueTime = 5;
    public int TouchCount = 5;

    Action? mCallback;
    Action<string>? mDebugLogCallback;
    LuaFunctionRef? mLuaCallback;
    LuaFunctionRef? mLuaSelfCallback;
    LuaTableRef? mLuaSelf;

    /// <summary>The real time at which the fingers came down; null while their number is wrong.</summary>
    float? startTime;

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

    public void _End()
    {
        IsBegin = false;
        startTime = null;
    }

    public void AddCallback(Action action) => mCallback = action;

    public void AddDebugLogCallback(Action<string> action) => mDebugLogCallback = action;

    public void AddLuaCallback(LuaFunctionRef? function) => Held.Replace(ref mLuaCallback, function);

    public void AddLuaSelfCallback(LuaFunctionRef? function, LuaTableRef? table)
    {
        Held.Replace(ref mLuaSelfCallback, function);
        Held.Replace(ref mLuaSelf, table);
    }

    public void Clear()
    {
        mCallback = null;
        mDebugLogCallback = null;
        AddLuaCallback(null);
        AddLuaSelfCallback(null, null);
    }

    protected override void OnDestroyed() => Clear();

    protected override void OnUpdate()
    {
        if (!IsBegin)
            return;
        float now = Time.RealNow;
        if (Input.TouchCount != TouchCount)
        {
            if (startTime != null)
                DebugLog("Touch Stop:" + now);
            startTime = null;
        }
        else if (startTime == null)
        {
            startTime = now;
            DebugLog("Touch Start:" + now);
        }
        else if (now - startTime >= ContinueTime)
        {
            _End();
            OnCallback();
            DebugLog("Touch Callback:" + now);
        }
    }

    public void OnCallback()
    {
        mCallback?.Invoke();
        mLuaCallback?.Call();
        if (mLuaSelf != null)
            mLuaSelfCallback?.Call(mLuaSelf);
    }

    public void DebugLog(string text) => mDebugLogCallback?.Invoke(text);
}
