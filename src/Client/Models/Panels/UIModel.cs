using kq.res;

/// <summary>
/// Models that stand straight on a canvas, as children of this element, and are drawn above their panel by sorting order. Each has an id,
/// counted from 0. Load callbacks get the id, the path and the model's transform; the component owns them.
/// </summary>
[LuaVisible("UIModel")]
public sealed class UIModel : Component
{
    /// <summary>The seconds without a call after which a missing model is asked for again.</summary>
    const float Pause = 3;

    /// <summary>The offset that is added to the canvas's sorting order.</summary>
    [Authored]
    public int sortOffset = 1;

    /// <summary>Hides the models while another dialog covers the panel.</summary>
    [Authored]
    public bool autoHide = true;

    readonly List<SubItem> items = [];
    GameObject? panelRootGo;
    bool blur;
    int curid;

    /// <summary>When <see cref="ShowByPos"/> was last called.</summary>
    float lastCall;

    /// <summary>The local position of the first model; <see cref="rot"/> and <see cref="scale"/> are the first model's too.</summary>
    public Vector3 pos
    {
        get => FirstPlacement.Position;
        set
        {
            First?.Placement = First.Placement with { Position = value };
            First?.Model?.LocalPosition = value;
        }
    }

    public Quaternion rot
    {
        get => FirstPlacement.Rotation;
        set
        {
            First?.Placement = First.Placement with { Rotation = value };
            First?.Model?.LocalRotation = value;
        }
    }

    public Vector3 scale
    {
        get => FirstPlacement.Scale;
        set
        {
            First?.Placement = First.Placement with { Scale = value };
            First?.Model?.LocalScale = value;
        }
    }

    /// <summary>
    /// Shows one model and removes those of other paths. A repeated call only moves the model, and calls back at once with id 0. A model
    /// that could not be had is asked for again after a while: its bundle may have been downloaded since.
    /// </summary>
    public int ShowByPos(string prefab, Vector3 pos, Vector3 scale, Quaternion rot, LuaFunctionRef? onload = null)
    {
        var placement = new Placement(pos, scale, rot);
        // a script that turns a model calls in every frame, and would fail as often
        bool triesAgain = Time.UnscaledNow - lastCall > Pause;
        lastCall = Time.UnscaledNow;
        RemoveAll(item => item.Prefab != prefab || (item.HasFailed && triesAgain) || item.Use is { IsOver: true });
        if (items is not [.., var same])
            return Load(prefab, prefab, placement, onload);
        same.Placement = placement;
        if (same.Model is { } model)
        {
            placement.ApplyTo(model);
            model.GameObject.SetActive(true);
            onload.Report(0, prefab, model);
        }
        else
            onload.Report(0, "");
        onload?.Dispose();
        return same.Id;
    }

    /// <summary>
    /// Shows one model like <see cref="ShowByPos"/>, but at the element's origin: position, scale and rotation are ignored.
    /// </summary>
    public void Show(string prefab, Vector3 pos, Vector3 scale, Quaternion rot, LuaFunctionRef? onload = null) =>
        ShowByPos(prefab, Vector3.Zero, Vector3.One, Quaternion.Identity, onload);

    /// <summary>Shows a general at the scale of its table row, in place of all models.</summary>
    public int ShowByPos2(string prefab, Vector3 pos, Vector3 scale, Quaternion rot, LuaFunctionRef? onload = null)
    {
        RemoveAll(_ => true);
        return Load(prefab, prefab, new Placement(pos, scale, rot).WithTableScale(prefab), onload);
    }

    /// <summary>Shows a horse, by its name, in place of all models.</summary>
    public int ShowHorseByPos2(string prefab, Vector3 pos, Vector3 scale, Quaternion rot, LuaFunctionRef? onload = null)
    {
        RemoveAll(_ => true);
        return Load("horse/" + prefab, prefab, new(pos, scale, rot), onload);
    }

    /// <summary>
    /// Adds a model, one sorting order below those of the show methods, with weapons as <see cref="ModelManager.LoadWeapon"/> names them.
    /// </summary>
    public int AddByPos(string prefab, string? weapon, Vector3 pos, Vector3 scale, Quaternion rot, LuaFunctionRef? onload = null)
    {
        var item = NewItem("", new(pos, scale, rot), onload);
        ModelManager.GetInst().LoadModel(prefab, GameObject.Layer, (model, _) => OnAddLoad(item, weapon, model as GameObject));
        return item.Id;
    }

    public Transform? GetById(int id) => items.Find(item => item.Id == id)?.Model;

    /// <param name="index">An index among the models, in the order of their requests.</param>
    public GameObject? GetModelGo(int index) => items.ElementAtOrDefault(index)?.Model?.GameObject;

    /// <summary>Sets a model's local position. Does nothing before the model has loaded.</summary>
    public void SetPos(int id, Vector3 pos) => GetById(id)?.LocalPosition = pos;

    /// <summary>Sets a model's local rotation. Does nothing before the model has loaded.</summary>
    public void SetRotation(int id, Quaternion rot) => GetById(id)?.LocalRotation = rot;

    public void Remove(int id) => RemoveAll(item => item.Id == id);

    /// <summary>Makes the show methods sort from this object's canvas, instead of the nearest one.</summary>
    public void SetPanelRootGo(GameObject? go) => panelRootGo = go;

    [Callable]
    public void OnBlur() => SetBlur(true);

    [Callable]
    public void OnFocus() => SetBlur(false);

    /// <summary>Removes all models when the element goes back to a pool, such as a list's.</summary>
    [Callable, LuaHidden]
    public void OnDespawn()
    {
        RemoveAll(_ => true);
        blur = false;
    }

    protected override void OnDestroyed() => RemoveAll(_ => true);

    SubItem? First => items.FirstOrDefault();

    Placement FirstPlacement => First?.Model is { } model ? Placement.Of(model) : First?.Placement ?? Placement.Neutral;

    SubItem NewItem(string prefab, Placement placement, LuaFunctionRef? onload)
    {
        var item = new SubItem(curid++, prefab, onload) { Placement = placement };
        items.Add(item);
        return item;
    }

    int Load(string path, string prefab, Placement placement, LuaFunctionRef? onload)
    {
        var item = NewItem(prefab, placement, onload);
        ModelManager.GetInst().LoadModel(path, GameObject.Layer, (model, _) => OnLoad(item, model as GameObject));
        return item.Id;
    }

    void OnLoad(SubItem item, GameObject? model)
    {
        var canvas = PanelSorting.CanvasOf(Transform);
        if (model == null || this == null || canvas == null || First != item)
        {
            item.HasFailed = true;
            Refuse(model, "DisposeGameObject");
            return;
        }
        if (panelRootGo != null)
            canvas = panelRootGo.GetComponent<Canvas>() ?? canvas;
        Place(item, model, canvas.SortingOrder + sortOffset + 1);
        Announce(item, model);
    }

    void OnAddLoad(SubItem item, string? weapon, GameObject? model)
    {
        if (model == null || this == null || !items.Contains(item))
        {
            Refuse(model, "DisposeGameObject");
            return;
        }
        if (PanelSorting.CanvasOf(Transform) is not { } canvas)
        {
            Refuse(model, "trans:null");
            return;
        }
        AssetLoader2.Instance?.ReplaceShader(model, "Custom/role_battle", "Custom/role");
        Place(item, model, canvas.SortingOrder + sortOffset);
        if (!string.IsNullOrEmpty(weapon))
            ModelManager.GetInst().LoadWeapon(model, weapon);
        Announce(item, model);
    }

    static void Refuse(GameObject? model, string reason)
    {
        LoggerHelper.Debug($"UIModel.onLoad   {reason}");
        GameObjectUtil.DisposeGameObject(model);
    }

    void Place(SubItem item, GameObject model, int order)
    {
        foreach (var renderer in model.GetComponentsInChildren<Renderer>())
            renderer.SortingOrder = order;
        item.Use = new ModelUse(model);
        item.Placement.PutUnder(Transform, model);
    }

    void Announce(SubItem item, GameObject model)
    {
        if (autoHide && blur)
            model.SetActive(false);
        item.OnLoad.Report(item.Id, item.Prefab, model.Transform);
    }

    void SetBlur(bool covered)
    {
        blur = covered;
        if (autoHide)
            items.ForEach(item => item.Model?.GameObject.SetActive(!covered));
    }

    void RemoveAll(Predicate<SubItem> unwanted)
    {
        foreach (var item in items.FindAll(unwanted))
        {
            items.Remove(item);
            item.Use?.GiveBack();
            item.OnLoad?.Dispose();
        }
    }

    sealed class SubItem(int id, string prefab, LuaFunctionRef? onload)
    {
        public int Id => id;

        /// <summary>The path or name that a show method was given; empty for a model of <see cref="AddByPos"/>.</summary>
        public string Prefab => prefab;
        public LuaFunctionRef? OnLoad => onload;
        public Placement Placement { get; set; }

        /// <summary>The use of the model; null until the model has arrived.</summary>
        public ModelUse? Use { get; set; }

        /// <summary>Whether the load has ended without a model to show.</summary>
        public bool HasFailed { get; set; }
        public Transform? Model => Use?.Model?.Transform;
    }
}
