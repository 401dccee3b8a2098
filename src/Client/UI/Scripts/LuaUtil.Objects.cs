using kq.anim;

/// <summary>Objects and components. Paths begin below the node; what is not there is nil.</summary>
public static partial class LuaUtil
{
    /// <summary>The player of floating texts; looked up when it is first needed.</summary>
    public static IPopTextPlayer? popTxt { get; set; }

    public static GameObject? Child(GameObject? go, string subnode) => Child(go?.Transform, subnode);

    public static GameObject? Child(Transform? go, string subnode) => go?.Find(subnode)?.GameObject;

    public static GameObject Child(Transform go, int index) => go.GetChild(index).GameObject;

    /// <summary>Returns a sibling of the object, or something below a sibling.</summary>
    public static GameObject? Peer(GameObject go, string subnode) => Peer(go.Transform, subnode);

    public static GameObject? Peer(Transform go, string subnode) => go.Parent!.Find(subnode)?.GameObject;

    public static T? Get<T>(GameObject? go, string subnode)
        where T : class => Get<T>(go?.Transform, subnode);

    public static T? Get<T>(Transform? go, string subnode)
        where T : class => go?.Find(subnode)?.GameObject.GetComponent<T>();

    public static T? Get<T>(Component go, string subnode)
        where T : class => go.Transform.Find(subnode)!.GameObject.GetComponent<T>();

    // the overloads for scripts, which pass the class as the last argument
    public static SceneMember? Get(GameObject? go, string subnode, Type type) => Get(go?.Transform, subnode, type);

    public static SceneMember? Get(Transform? go, string subnode, Type type) => go?.Find(subnode)?.GetComponent(type);

    public static SceneMember? Get(Component go, string subnode, Type type) => go.Transform.Find(subnode)!.GetComponent(type);

    /// <summary>Adds a component in place of all existing ones of its type.</summary>
    public static T? Add<T>(GameObject? go)
        where T : Component, new()
    {
        if (go == null)
            return null;
        foreach (var old in go.GetComponents<T>())
            EngineObject.Destroy(old);
        return go.AddComponent<T>();
    }

    public static T? Add<T>(Transform go)
        where T : Component, new() => Add<T>(go.GameObject);

    public static SceneMember? Add(Transform go, Type type) => Add(go.GameObject, type);

    public static SceneMember? Add(GameObject? go, Type type)
    {
        if (go == null)
            return null;
        foreach (var old in go.GetComponents<Component>())
            if (type.IsInstanceOfType(old))
                EngineObject.Destroy(old);
        return AddComponent(go, type.FullName!);
    }

    public static SceneMember? GetOrCreate(GameObject go, Type type) => GameObjectUtil.GetOrAddComponent(type, go, false);

    public static void RemoveComponent(GameObject? go, Type type) => EngineObject.Destroy(go?.GetComponent(type));

    // AddComponent finds classes of the client only, whatever assembly is named
    public static SceneMember AddComponent(GameObject go, string assembly, string classname) =>
        AddComponent(go, assembly + "." + classname);

    public static SceneMember AddComponent(GameObject go, string classname) =>
        go.AddComponent(classname) ?? throw new ArgumentException("no component class " + classname);

    public static GameObject NewGameObject() => new();

    public static void ClearChild(Transform? go)
    {
        for (int i = go?.ChildCount - 1 ?? -1; i >= 0; i--)
            EngineObject.Destroy(go!.GetChild(i).GameObject);
    }

    /// <summary>Returns the behaviour of the object, or of the part that its stub stands for.</summary>
    public static LuaBehaviour? GetLuaBehaviour(Transform go)
    {
        if (go.GameObject.GetComponent<LuaBehaviour>() is { } own)
            return own;
        return go.GameObject.GetComponent<uiext.PrefabStub>() != null && go.ChildCount > 0
            ? go.GetChild(0).GameObject.GetComponent<LuaBehaviour>()
            : null;
    }

    /// <summary>Calls "module.func" and returns all results; null when there are none. Failures reach the caller.</summary>
    /// <param name="module">The name of the module, or of a copied object: "(Clone)" is dropped.</param>
    public static object?[]? CallMethod(string module, string func, object?[]? args = null)
    {
        if (LuaManager.Instance is not { } scripts)
            return null;
        LoggerHelper.Debug($"CallMethod module {module}");
        return scripts.CallFunction((module + "." + func).Replace("(Clone)", ""), args);
    }

    public static UIBase createPanel(string name, string resName) => new LuaUIBase(name, resName);

    public static bool isLogin() => Scenes.Current == "login";

    public static bool isMain() => Scenes.Current == "main";

    public static bool isFight() => Scenes.Current == "fight";

    public static void FadeOnGameObject(GameObject go, float time) => go.GetOrAdd<CanvasFade>().FadeOn(time);

    public static void FadeOffGameObject(GameObject go, float time) => go.GetOrAdd<CanvasFade>().FadeOff(time);

    public static void FadeOfftoZeroGameObject(GameObject go, float time) => go.GetOrAdd<CanvasFade>().FadeOfftozero(time);

    /// <summary>Makes the object practically invisible, or visible again. The pointer hits it either way.</summary>
    public static void SetGray(GameObject go, bool gray) => go.GetOrAdd<CanvasGroup>().Alpha = gray ? 0.0009f : 1;

    public static void ContinueEff(GameObject go) => TellEffects(go, "OnFocus");

    public static void HideEff(GameObject go) => TellEffects(go, "OnBlur");

    public static void SetAnimtionWarp(ClipPlayer animation, int wrap) => animation.Wrap = (ClipWrap)wrap;

    public static void SetButtonAnimation(GameObject go)
    {
        if (go.GetComponent<Button>() is { } button)
            button.Transition = ButtonTransition.Animation;
        go.GetOrAdd<Animator>().Controller = Assets.BuiltIn<AnimatorController>("sfbutton");
    }

    public static void ShowUIPopText(string txt, Vector3 pos, bool isAdd)
    {
        if (!EngineObject.Alive(popTxt))
            popTxt = GameObject.Find("poptexroot")?.GetComponent<PopTextPlayer>();
        popTxt?.AddUIPopText(txt, pos with { Z = 0 }, isAdd);
    }

    static void TellEffects(GameObject go, string message)
    {
        if (go.GetComponent<UIEffectTarget>() != null)
            go.SendMessage(message);
    }
}
