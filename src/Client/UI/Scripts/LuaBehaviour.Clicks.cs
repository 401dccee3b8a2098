using uiext;

public sealed partial class LuaBehaviour
{
    const int SLOW_CLICK = 50;

    /// <summary>
    /// A script function with its arguments. Without arguments the function gets the clicked object. Without a function nothing is called.
    /// </summary>
    /// <param name="self">The table of a method, which gets it as its first argument.</param>
    sealed class ClickInfo(LuaFunctionRef? luafunc, object?[]? param, LuaTableRef? self)
    {
        public readonly LuaFunctionRef? func = luafunc;
        public Action? unwire;
        public bool HasParams => param is { Length: > 0 };

        public bool Check(LuaFunctionRef other, object?[]? _param, LuaTableRef? _self) =>
            other.Equals(func) && ReferenceEquals(param, _param) && Equals(self, _self);

        public void Run(params object?[] instead)
        {
            if (func is { IsSet: true })
                LuaManager.Instance?.CallLuaFun(func, HasParams ? param : instead);
        }

        public void RunWith(bool pressed)
        {
            if (func is { IsSet: true })
                LuaManager.Instance?.CallLuaFun(func, HasParams ? [.. param!, pressed] : [pressed]);
        }

        public void Clean()
        {
            unwire?.Invoke();
            func?.Dispose();
            self?.Dispose();
            foreach (object? value in param ?? [])
                (value as LuaRef)?.Dispose();
        }
    }

    /// <summary>What a callback was registered for. A later one for the same object and purpose takes its place.</summary>
    enum Purpose
    {
        /// <summary>A click, by <see cref="AddClick"/> or <see cref="AddSelfClick"/>.</summary>
        Click,

        /// <summary>A click, by <see cref="AddClick2"/>: a button calls both.</summary>
        PlainClick,
        Press,
        Hover,
        Exit,
    }

    /// <summary>The callbacks that were registered through this behaviour, by the object's instance id.</summary>
    readonly Dictionary<(int Id, Purpose), ClickInfo> callbacks = [];

    /// <summary>
    /// Sets the object's click callback in place of every earlier one. The function gets the parameters, or the object when there are none.
    /// </summary>
    public void AddClick(GameObject? go, LuaFunctionRef? luafunc, object?[]? param = null)
    {
        if (RegisterClick(go, luafunc, param) is not { } click)
            return;
        if (go!.GetComponent<Button>() is not { } button)
        {
            go.GetOrAdd<ClickListener>().onClick = target => click.Run(target);
            return;
        }
        button.OnClick.RemoveAllListeners();
        button.OnClick.AddListener(() => RunButton(click, go));
    }

    public void AddClick2(GameObject? go, LuaFunctionRef? luafunc, object?[]? param = null)
    {
        if (Register(go, luafunc, param, Purpose.PlainClick) is { } click)
            go!.GetOrAdd<ClickListener>().onClick = _ => click.Run();
    }

    /// <summary>Sets a method as the click callback: the function gets its table and the object.</summary>
    public void AddSelfClick(GameObject? go, LuaFunctionRef? luafunc, LuaTableRef? self)
    {
        if (RegisterClick(go, luafunc, null, self) is not { } click)
            return;
        if (go!.GetComponent<Button>() is not { } button)
        {
            go.GetOrAdd<ClickListener>().onClick = target => click.Run(self, target);
            return;
        }
        button.OnClick.AddListener(OnButton);
        click.unwire = () => button.OnClick.RemoveListener(OnButton);

        void OnButton()
        {
            click.Run(self, go);
            if (GameConfig.isOpenAllClickRecord)
                Messenger.Broadcast(ClientEventType.RECORD_PLAYER_CLICK, go, 1);
        }
    }

    /// <summary>Sets the press callback. The function gets the parameters, then true for the press and false for the release.</summary>
    public void AddPress(GameObject? go, LuaFunctionRef? luafunc, object?[]? param = null)
    {
        if (Register(go, luafunc, param, Purpose.Press) is { } press)
            go!.GetOrAdd<PressListener>().onPress = (_, pressed) => press.RunWith(pressed);
    }

    public void AddHover(GameObject? go, LuaFunctionRef? luafunc, object?[]? param = null)
    {
        if (Register(go, luafunc, param, Purpose.Hover) is { } hover)
            go!.GetOrAdd<ClickListener>().onHover = target => hover.Run(target);
    }

    public void AddExit(GameObject? go, LuaFunctionRef? luafunc, object?[]? param = null)
    {
        if (Register(go, luafunc, param, Purpose.Exit) is { } exit)
            go!.GetOrAdd<ClickListener>().onExit = target => exit.Run(target);
    }

    public void RemoveClick(GameObject? go, LuaFunctionRef? fun)
    {
        fun?.Dispose();
        if (go == null || !callbacks.Remove((go.InstanceId, Purpose.Click), out var click))
            return;
        if (go.GetComponent<Button>() is { } button)
            button.OnClick.RemoveAllListeners();
        else if (go.GetComponent<ClickListener>() is { } listener)
            listener.onClick = null;
        click.Clean();
    }

    public void ClearClick()
    {
        foreach (var callback in callbacks.Values)
            callback.Clean();
        callbacks.Clear();
    }

    /// <summary>
    /// Registers a callback. Returns null without an object. A missing function is logged, and takes the former one's place all the same: a row
    /// that shows an entry without an action must not keep that of the entry before.
    /// </summary>
    ClickInfo? Register(GameObject? go, LuaFunctionRef? luafunc, object?[]? param, Purpose purpose, LuaTableRef? self = null)
    {
        luafunc.IsMissing(go); // logs it
        var callback = new ClickInfo(luafunc, param, self);
        if (go == null)
        {
            callback.Clean();
            return null;
        }
        if (callbacks.TryGetValue((go.InstanceId, purpose), out var former))
            former.Clean();
        return callbacks[(go.InstanceId, purpose)] = callback;
    }

    /// <summary>
    /// Registers a click. Returns null also when the same click is there already: it stays, with whatever else listens to the button.
    /// </summary>
    ClickInfo? RegisterClick(GameObject? go, LuaFunctionRef? luafunc, object?[]? param, LuaTableRef? self = null)
    {
        bool isThere =
            go != null
            && luafunc != null
            && callbacks.TryGetValue((go.InstanceId, Purpose.Click), out var former)
            && former.Check(luafunc, param, self);
        if (!isThere)
            return Register(go, luafunc, param, Purpose.Click, self);
        luafunc!.Dispose();
        self?.Dispose();
        return null;
    }

    static void RunButton(ClickInfo click, GameObject go)
    {
        if (GameObjectUtil.testFlag != "1")
        {
            click.Run(go);
            return;
        }
        long begin = LuaUtil.GetTime();
        click.Run(go);
        if (LuaUtil.GetTime() - begin is >= SLOW_CLICK and var time && go != null)
            LoggerHelper.Warning($"slow click: {time} ms, {GameObjectUtil.GetObjALLPath(go.Transform)}");
    }
}
