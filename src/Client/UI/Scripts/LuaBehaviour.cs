/// <summary>
/// Ties an object to a script class. The class's table gets the objects that the template names, and its functions are called for the
/// object's lifecycle events, clicks and presses.
/// </summary>
[LuaVisible("LuaBehaviour")]
public sealed partial class LuaBehaviour : Component
{
    /// <summary>The path of the script module; the class is named like the path's last part.</summary>
    [Authored]
    public string luaFile = "";

    /// <summary>
    /// Whether the class's global table is this object's own. Otherwise each object gets a new table, which is passed as the first
    /// argument.
    /// </summary>
    [Authored]
    public bool singleton = true;

    /// <summary>
    /// Whether the script is bound when the object is created. Off for parts whose owner calls <see cref="OnAwake"/> once they are set up.
    /// </summary>
    [Authored]
    public bool instantiate = true;

    [Authored]
    public List<BindItem> bindObjs = [];

    /// <summary>Closes the panel that this object is the root of. The window sets this and the two order callbacks.</summary>
    public Action? closeAct;
    public Action<GameObject>? _AddObjOrder;
    public Action<GameObject>? _AddTopLayerTopOrder;

    string luaClass = "";
    LuaTableRef? self;
    bool inited;

    /// <summary>Whether "OnClose" has run since the object was last shown.</summary>
    bool bClosed;
    string? data;
    Bundle? bundle;

    public LuaTableRef? tb => self;

    /// <summary>True when the script that the template names could not be loaded: the object is only a picture then.</summary>
    internal bool LacksScript => instantiate && luaFile != "" && self == null;

    public LuaTableRef? GetSelf() => self;

    /// <summary>Makes the script's table, once.</summary>
    public void OnAwake()
    {
        if (!instantiate || inited || LuaManager.Instance is not { } scripts)
            return;
        if (luaFile == "")
        {
            LoggerHelper.Error("luaFile is empty");
            return;
        }
        UIBase.ClosePartsOf(luaFile);
        scripts.PrepareFile(luaFile);
        luaClass = TemplatePath.Last(luaFile);
        self = singleton ? scripts.GetObject(luaClass) as LuaTableRef : scripts.CallFunR1<LuaTableRef>(luaClass + ".New");
        if (self == null)
        {
            LoggerHelper.Error("get class failed:" + luaFile);
            return;
        }
        WriteOwn(self);
        self.Set(OWNER, InstanceId);
        Bind(self, bindObjs);
        CallFunction("Awake", [this]);
        inited = true;
    }

    /// <summary>Calls a function of the script; a missing one does nothing, a failing one is logged.</summary>
    public void CallFunction(string func, object?[]? args = null)
    {
        using var function = Find(func);
        if (function == null)
            return;
        try
        {
            if (singleton)
                LuaManager.Instance?.CallLuaFun(function, args);
            else
                LuaManager.Instance?.CallLuaFunSelf(function, self!, args);
        }
        catch (Exception e)
        {
            LogFailure(e);
        }
    }

    /// <summary>
    /// Calls a function of the script like <see cref="CallFunction"/>, and returns all results; null when there are none.
    /// </summary>
    public object?[]? CallMethod(string func, object?[]? args = null)
    {
        using var function = Find(func);
        try
        {
            return function?.Call(singleton ? args ?? [] : [self, .. args ?? []]);
        }
        catch (Exception e)
        {
            LogFailure(e);
            return null;
        }
    }

    // templates wire controls to the following methods
    [Callable]
    public void Call(string MethodName) => CallFunction(MethodName);

    [Callable]
    public void Call(string MethodName, bool bOn) => CallFunction(MethodName, [bOn]);

    [Callable, LuaHidden]
    public void OnClick() => CallFunction("OnClick");

    [Callable, LuaHidden]
    public void OnClickEvent(GameObject go) => CallFunction("OnClick", [go]);

    public void OnShow() => bClosed = false;

    /// <summary>Calls the script's "OnClose", once for each showing.</summary>
    public void OnHide()
    {
        if (bClosed)
            return;
        bClosed = true;
        CallFunction("OnClose");
        Messenger.Broadcast(UIEventType.CLOSE_TIPS_DIALOG);
    }

    public void OnClose() => closeAct?.Invoke();

    public void SetCloseBt(Button button) => button.OnClick.AddListener(OnClose);

    public void AddObjOrder(GameObject obj) => _AddObjOrder?.Invoke(obj);

    public void AddObjTopOrder(GameObject obj) => _AddTopLayerTopOrder?.Invoke(obj);

    /// <summary>Takes over a bundle, which is unloaded when this object is destroyed.</summary>
    public void OnInit(Bundle bundle, string text)
    {
        this.bundle = bundle;
        data = text;
    }

    public GameObject? GetGameObject(string name) => bundle == null ? null : LuaUtil.LoadAsset(bundle, name);

    protected override void OnCreated() => OnAwake();

    protected override void OnStart() => CallFunction("Start");

    protected override void OnDestroyed()
    {
        OnHide();
        if (bundle != null)
            bundle.Unload(true);
        bundle = null;
        ClearClick();
        Unbind();
    }

    /// <summary>Returns the script's function of this name, or null. The caller disposes the function.</summary>
    LuaFunctionRef? Find(string func)
    {
        if (self is not { IsSet: true })
            return null;
        object? found = self.Get(func);
        if (found is LuaFunctionRef function)
            return function;
        (found as LuaRef)?.Dispose();
        if (LoggerHelper.CheckLogLv(LogLevel.DEBUG))
            LoggerHelper.Warning("method not exists:" + luaClass + "." + func);
        return null;
    }

    static void LogFailure(Exception e) => LoggerHelper.Error("call method error:" + e, true);
}
