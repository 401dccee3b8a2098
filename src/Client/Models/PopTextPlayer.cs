using kq.res;

namespace kq.anim;

/// <summary>
/// Shows the numbers and words over the units of a hero battle, and the running total of a skill. A text is a pair: an anchor with a
/// <see cref="PopTextNew"/> below it. Pairs are pooled for the whole run, and the pool never shrinks. Main thread only.
/// </summary>
public partial class PopTextPlayer : Component, IPopTextPlayer
{
    const string TEXT_BUNDLE = "prefab/common/poptextnew.vaskel";
    const string ANCHOR_BUNDLE = "effect/E_UI_zhandou_xuecao.vaskel";
    const int PRELOADED = 10;
    const float FADE_SECONDS = 0.5f;

    // each newer text pushes the older ones up, and those of one font type also to the right
    const int STACK_STEP_Y = 20;
    const int STACK_STEP_X = 5;
    const int SLANTED_FONT_TYPE = 1;

    /// <summary>Every pooled text, under the number that is the name of its pair.</summary>
    public readonly Dictionary<int, PopTextNew> listPopText = [];

    /// <summary>The texts that are shown, by unit and font type, the oldest first.</summary>
    readonly Dictionary<uint, Dictionary<int, List<PopTextNew>>> unitTextDic = [];

    GameObject? prefab;
    GameObject? effect;
    Camera? main;
    Camera? uiCamera;
    int mark;
    int battleType;

    /// <summary>The parent of the pairs that wait in the pool.</summary>
    public Transform poolroot { get; private set; }

    /// <summary>The parent of the pairs that are shown over units.</summary>
    public Transform poproot => Transform;
    public PopTextNew? totalDamagePopText { get; private set; }

    public Action<Transform> ReleaseCallback
    {
        set => throw new NotImplementedException("floating texts are not handed back to their callers");
    }

    /// <summary>Does nothing: texts in the colours of the colour table are not displayed.</summary>
    public void AddUIPopText(string txt, Vector3 pos, bool isAdd) { }

    /// <inheritdoc cref="AddUIPopText"/>
    public void AddPopText(string txt, Vector3 pos, ColorTableConfig? cfg) { }

    public void AddPopTextNew(uint id, uint side, string txt, Vector3 pos, FightFloatingFontConfig? cfg)
    {
        if (battleType == model.eCallBattleType.CALLBATTLETYPE_SHOW || txt == "0" || cfg == null || !LoadTemplates())
            return;
        var text = TakeParked() ?? NewPooledPair();
        Show(text, poproot, id, cfg);
        text.AddPopText(
            cfg.id,
            txt,
            cfg.fontSize,
            pos,
            main,
            uiCamera,
            _needChange: true,
            _playEffect: true,
            PopTextNew.ALIGN_CENTER,
            _numPlayEffect: false,
            _playAlpha: true,
            FADE_SECONDS
        );
        Stack(text);
    }

    public void AddTotalDamagePopText(Transform? _parent, uint id, string txt, Vector3 pos, FightFloatingFontConfig? cfg)
    {
        if (txt == "0" || cfg == null || !LoadTemplates())
            return;
        if (totalDamagePopText is not { IsStaying: true })
            totalDamagePopText = NewPair(OnDisoposeTotalDamagePopText);
        Show(totalDamagePopText, _parent, id, cfg);
        totalDamagePopText.AddPopText(
            cfg.id,
            txt,
            cfg.fontSize,
            pos,
            main,
            uiCamera,
            _needChange: false,
            _playEffect: false,
            PopTextNew.ALIGN_LEFT,
            _numPlayEffect: true,
            _playAlpha: true,
            FADE_SECONDS
        );
    }

    public void RemoveTotalDamagePopText()
    {
        if (totalDamagePopText != null)
            Destroy(PairOf(totalDamagePopText).GameObject);
        totalDamagePopText = null;
    }

    public void DisposeAllText()
    {
        foreach (var text in listPopText.Values)
        {
            RemovePopText(text.unitId, text);
            text.disposeHandler?.Invoke(text);
        }
    }

    /// <summary>Only notes the pause: texts go on rising and fading.</summary>
    public void OnPause(bool pause)
    {
        foreach (var text in listPopText.Values)
            text.m_bPause = pause;
    }

    public void PreloadPopText()
    {
        if (listPopText.Count > 0 || !LoadTemplates())
            return;
        for (int i = 0; i < PRELOADED; i++)
            OnDisopose(NewPooledPair());
    }

    public void SetBattleType(int tp) => battleType = tp;

    /// <summary>Takes a text out of its stack; the others stay where they are until the next one comes.</summary>
    public void RemovePopText(uint unitId, PopTextNew text) =>
        unitTextDic.GetValueOrDefault(unitId)?.GetValueOrDefault(text.type)?.Remove(text);

    /// <summary>
    /// Destroys all texts at a restart. The player outlives a run, but the texts' pictures come from bundles that have been unloaded.
    /// </summary>
    [Callable]
    public void OnRestart()
    {
        RemoveTotalDamagePopText();
        foreach (var text in listPopText.Values)
            DestroyImmediate(PairOf(text).GameObject);
        listPopText.Clear();
        unitTextDic.Clear();
        prefab = null;
        effect = null;
    }

    protected override void OnCreated()
    {
        poolroot = new GameObject("poolroot").Transform;
        GameObject.DontDestroyOnLoad(poolroot.GameObject);
        poolroot.LocalPosition = new Vector3(100000, 1000000, 10000);
    }

    /// <summary>
    /// Finds the cameras early: the first text may come in a cinematic, when the main camera is switched off and cannot be found.
    /// </summary>
    protected override void OnStart() => FindCameras();

    protected override void OnDestroyed() => Destroy(poolroot.GameObject);

    static Transform PairOf(PopTextNew text) => text.Transform.Parent!.Parent!;

    void FindCameras()
    {
        if (main == null)
            main = Camera.Main;
        if (uiCamera == null)
            uiCamera = GameObjectUtil.getUiCamera();
    }

    /// <summary>Loads the templates of text and anchor. Returns whether both are there.</summary>
    bool LoadTemplates()
    {
        var loader = AssetLoader2.Instance;
        if (prefab == null)
            prefab = loader?.loadUIObject(TEXT_BUNDLE, "PopTextNew", typeof(GameObject)) as GameObject;
        if (effect == null)
            effect = loader?.LoadAssetSync(ANCHOR_BUNDLE, "E_UI_zhandou_xuecao", typeof(GameObject)) as GameObject;
        return prefab != null && effect != null;
    }

    PopTextNew NewPair(Action<PopTextNew> disposeHandler)
    {
        var anchor = GameObject.Instantiate(effect!).GetComponent<BattleText>()!;
        var text = GameObject.Instantiate(prefab!).GetComponent<PopTextNew>()!;
        text.Transform.SetParent(anchor.text_pos, false);
        anchor.root.Name = mark.ToString();
        text.disposeHandler = disposeHandler;
        return text;
    }

    PopTextNew NewPooledPair()
    {
        var text = NewPair(OnDisopose);
        listPopText[mark++] = text;
        return text;
    }

    PopTextNew? TakeParked() => poolroot.ChildCount > 0 ? listPopText[int.Parse(poolroot.GetChild(0).Name)] : null;

    void Show(PopTextNew text, Transform? parent, uint unitId, FightFloatingFontConfig font)
    {
        FindCameras();
        var pair = PairOf(text);
        pair.SetParent(parent, false);
        pair.LocalPosition = Vector3.Zero;
        pair.LocalScale = Vector3.One;
        pair.GameObject.SetActive(true);
        text.m_bPause = false;
        text.type = font.fontType;
        text.popTextPlayer = this;
        text.unitId = unitId;
    }

    /// <summary>Adds a text to its unit's stack. The newest text stands at its anchor point and pushes the older ones up.</summary>
    void Stack(PopTextNew newest)
    {
        if (!unitTextDic.TryGetValue(newest.unitId, out var stacks))
            unitTextDic[newest.unitId] = stacks = [];
        if (!stacks.TryGetValue(newest.type, out var stack))
            stacks[newest.type] = stack = [];
        stack.Add(newest);
        int stepX = newest.type == SLANTED_FONT_TYPE ? STACK_STEP_X : 0;
        for (int i = 0; i < stack.Count; i++)
        {
            int newer = stack.Count - 1 - i;
            stack[i].SetOffset(stepX * newer, STACK_STEP_Y * newer);
        }
    }

    /// <summary>Hides a text's pair and puts it back into the pool.</summary>
    void OnDisopose(PopTextNew text)
    {
        if (!text.IsStaying)
            return;
        var pair = PairOf(text);
        pair.GameObject.SetActive(false);
        pair.SetParent(poolroot, false);
    }

    static void OnDisoposeTotalDamagePopText(PopTextNew text)
    {
        if (text.IsStaying)
            PairOf(text).GameObject.SetActive(false);
    }
}
