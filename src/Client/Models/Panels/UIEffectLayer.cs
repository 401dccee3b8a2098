using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace uiext;

/// <summary>
/// Effects and small models on panel elements, by id. An effect is a child of its element and is drawn just above its panel; with an
/// up-layer element, that element is lifted and the effect lies directly below or above it. The layer owns the script functions that it is
/// given. Main thread only.
/// </summary>
[LuaVisible("UIEffectLayer")]
public sealed class UIEffectLayer : Component, IEffectContainer
{
    public const string SHOW_EFFECT = "showuieffect";

    static UIEffectLayer? _instance;
    static uint seq;

    readonly PanelEffects items = new();
    readonly ImageDissolves dissolves = new();
    readonly RageBannerHolder banner = new();
    Transform? trans;

    /// <summary>
    /// A child without size, far outside the view, below which stubs wait while their element's place is hidden or covered. They stay active: their
    /// switch belongs to scripts, and a burst of light that was switched off would begin anew.
    /// </summary>
    Transform? wings;
    int layer = Layers.UI;

    /// <summary>After the rows of lists, which may change at the end of a frame.</summary>
    public override int UpdateOrder => 2;

    /// <summary>The scene's layer. Until that awakes, a stand-in without an object is returned, which gets no updates.</summary>
    public static UIEffectLayer instance => _instance != null ? _instance : _instance = new();

    /// <summary>The number of effects with an up-layer element, counted when the last of them was added.</summary>
    public int existeffect { get; private set; }

    /// <summary>Returns the effect's id, or 0 without a target.</summary>
    /// <param name="onload">Gets the target, the effect's object and the up-layer element; perhaps before the call returns.</param>
    public uint Add(string prefab, GameObject? target, Vector3 offset, Vector3 scale, Quaternion rot, LuaFunctionRef? onload = null) =>
        Add(prefab, target, offset, scale, rot, onload, false);

    /// <param name="haseffectlayer">The effect's renderers keep their orders among each other.</param>
    public uint Add(
        string prefab,
        GameObject? target,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload,
        bool haseffectlayer
    ) =>
        CanAdd(prefab, target, onload)
            ? Load(prefab, new(++seq, prefab, target, new(offset, scale, rot), onload) { HasEffectOrder = haseffectlayer })
            : 0;

    /// <summary>Adds an effect that is drawn directly below <paramref name="upLayer"/>.</summary>
    public uint Add(
        string prefab,
        GameObject? target,
        GameObject? upLayer,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload = null
    ) => AddBeside(prefab, target, upLayer, PanelEffect.BELOW, new(offset, scale, rot), onload, false);

    public uint Add(
        string prefab,
        GameObject? target,
        GameObject? upLayer,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload,
        bool haseffectlayer
    ) => AddBeside(prefab, target, upLayer, PanelEffect.BELOW, new(offset, scale, rot), onload, haseffectlayer);

    /// <param name="_upOrdown">1 draws the effect above <paramref name="upLayer"/>, 2 below it.</param>
    public uint AddNew(
        string prefab,
        GameObject? target,
        GameObject? upLayer,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload,
        int _upOrdown
    ) => AddBeside(prefab, target, upLayer, _upOrdown, new(offset, scale, rot), onload, false);

    /// <summary>Adds a character to an element, with weapons as <see cref="ModelManager.LoadWeapon"/> names them.</summary>
    public uint AddRole(
        string body,
        string? weapon,
        GameObject? target,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload = null
    )
    {
        if (!CanAdd(body, target, onload))
            return 0;
        var item = new PanelEffect(++seq, body, target, new(offset, scale, rot), onload);
        items.Load(item, body, layer, onLoadBody);
        return item.Id;

        void onLoadBody(GameObject model)
        {
            OnLoad(item, model);
            if (item.Object != null && !string.IsNullOrEmpty(weapon))
                ModelManager.GetInst().LoadWeapon(model, weapon);
        }
    }

    /// <summary>
    /// Adds an empty object above all panels that follows the element, for the caller's effects. While the panel is hidden or below a
    /// full-screen dialog, the object stays active but out of sight; "OnBlur" switches it off until "OnFocus".
    /// </summary>
    public GameObject AddStub(GameObject target, Vector3 offset, Vector3 scale, Quaternion rot)
    {
        ArgumentNullException.ThrowIfNull(target);
        var stub = new GameObject("stub") { Layer = layer };
        var item = new PanelEffect(++seq, "", target, new(offset, scale, rot), null);
        item.Placement.PutUnder(trans, stub);
        item.Hold(stub);
        items.Add(item);
        UIEffectFollow.Attach(stub, target, offset, this).Follow();
        return stub;
    }

    /// <summary>Shows the rage banner, and returns 0. Only the request that loads the banner places it and gets its callback.</summary>
    /// <param name="npcId">The hero's unit type.</param>
    /// <param name="hejiId">The second hero of a joint skill, or 0.</param>
    public uint CreateSkillShan(
        string heroid,
        string skillid,
        string heroName,
        int npcId,
        GameObject? target,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload,
        int hejiId
    )
    {
        var item = RageBannerHolder.NewItem(++seq, target!, new(offset, scale, rot), onload);
        banner.Show(new(item, ReadId(heroid), ReadId(skillid), heroName, npcId, hejiId), layer);
        return 0;
    }

    public void SkillShanClose(string heroid) => banner.Close(ReadId(heroid));

    /// <param name="idx">An odd one puts the effect on the interface's render layer, an even one on the second layer for effects.</param>
    public void UpdatePos(uint id, float x, float y, float z, uint idx)
    {
        if (Find(id) is not { } item)
            return;
        item.Placement = item.Placement with { Position = new(x, y, z) };
        if (item.Object is not { } effect)
            return;
        effect.Transform.LocalPosition = item.Placement.Position;
        Layers.SetTree(effect, idx % 2 == 1 ? Layers.UI : Layers.UIEffect);
    }

    /// <summary>The pointer's position in the rectangle of the canvas on this object.</summary>
    public Vector2 UpdateRectPos(GameObject go)
    {
        var canvas = go.GetComponent<Canvas>() ?? throw new ArgumentException("no canvas on " + go.Name);
        go.Rect!.ScreenPointToLocal(Input.MousePosition, canvas.Camera, out var local);
        return local;
    }

    public void Remove(uint id) => items.Remove(Find(id));

    public void RemoveByInstanceId(int instanceId) => items.RemoveByInstanceId(instanceId);

    /// <summary>The effect's object, once it is loaded.</summary>
    public GameObject? ItemGo(uint id) => Find(id)?.Object;

    public void playEffect(GameObject go) => go.GetOrAdd<ParticleAndAnimation>().PlayOnce();

    /// <summary>Does nothing; scripts still call this method. Effects on panels are never paused.</summary>
    public void PauseEffectItem(uint id) { }

    /// <summary>Does nothing; scripts still call this method. Effects on panels are never paused.</summary>
    public void ContinueEffectItem(uint id) { }

    /// <summary>
    /// Lets an image appear within <paramref name="tm"/> seconds, or with type 2 burns it away. Afterwards the image is whole again.
    /// </summary>
    /// <param name="onload">Called at the end, unless the image is gone.</param>
    public void PlayUIImageDisSolve(Graphic img, int type, float tm, LuaFunctionRef? onload = null) =>
        dissolves.Start(img, type, tm, onload);

    internal int Count => items.Count;

    /// <summary>Removes all effects, for a restart. The layer of the scene stays, and ids go on counting.</summary>
    internal static void Reset()
    {
        _instance?.Clear();
        if (_instance?.trans == null)
            _instance = null;
    }

    protected override void OnCreated()
    {
        _instance = this;
        trans = Transform;
        layer = GameObject.Layer;
        wings = new GameObject("wings").Transform;
        wings.SetParent(trans, false);
        (wings.LocalPosition, wings.LocalScale) = (new(-9999), Vector3.Zero);
    }

    protected override void OnUpdate()
    {
        items.RemoveOrphans();
        dissolves.Update();
    }

    protected override void OnLateUpdate()
    {
        MoveStubs(trans!, wings!, inSight: false);
        MoveStubs(wings!, trans!, inSight: true);
    }

    protected override void OnDestroyed() => Clear();

    /// <summary>Moves those stubs whose element's place is shown, or those whose place is hidden. Trails must not draw the way.</summary>
    static void MoveStubs(Transform from, Transform to, bool inSight)
    {
        for (int i = from.ChildCount - 1; i >= 0; i--)
        {
            var stub = from.GetChild(i).GameObject.GetComponent<UIEffectFollow>();
            if (stub == null || stub.target == null || stub.IsPlaceShown != inSight)
                continue;
            stub.Transform.SetParent(to, false);
            stub.Follow();
            foreach (var trail in stub.GetComponentsInChildren<TrailRenderer>())
                trail.Clear();
        }
    }

    static int ReadId(string text) => int.Parse(text, CultureInfo.InvariantCulture);

    static bool CanAdd(string prefab, [NotNullWhen(true)] GameObject? target, LuaFunctionRef? onload)
    {
        if (target != null)
            return true;
        LoggerHelper.Error("failed to add effect prefab:" + prefab);
        onload?.Dispose();
        return false;
    }

    PanelEffect? Find(uint id) => items.Find(item => item.Id == id);

    uint AddBeside(
        string prefab,
        GameObject? target,
        GameObject? upLayer,
        int side,
        Placement placement,
        LuaFunctionRef? onload,
        bool hasEffectOrder
    )
    {
        if (!CanAdd(prefab, target, onload))
            return 0;
        items.RemoveOrphans();
        existeffect = items.CountWithUpLayer;
        return Load(
            prefab,
            new(++seq, prefab, target, placement, onload)
            {
                UpLayer = upLayer,
                UpOrDown = side,
                HasEffectOrder = hasEffectOrder,
            }
        );
    }

    uint Load(string prefab, PanelEffect item)
    {
        item.FindSort();
        items.Load(item, prefab, layer, effect => OnLoad(item, effect));
        return item.Id;
    }

    void OnLoad(PanelEffect item, GameObject effect)
    {
        item.Place(effect);
        // the next window must open above the lifted element and its effects
        if (item.Sort(effect) is { } lifted)
            UILayer.AddEffectLayers = existeffect + lifted.Layers + 1;
        item.OnLoad.Report(item.Target, effect, item.UpLayer);
    }

    void Clear()
    {
        items.Clear();
        dissolves.Clear();
        banner.Clear();
        existeffect = 0;
    }
}
