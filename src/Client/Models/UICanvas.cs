namespace kq.ui.ext;

/// <summary>
/// Gives an element a sorting order of its own, and draws effects and models one order below or above it: so a spark can stand between
/// a panel's background and its foreground.
/// </summary>
public sealed class UICanvas : Component
{
    /// <summary>The number of sorting orders that an element needs with no objects below it: its own, and one on either side.</summary>
    const int OWN_LAYERS = 3;

    /// <summary>
    /// True when the canvas keeps its order as panels are ordered anew, and does not count towards a panel's highest order.
    /// </summary>
    [Authored]
    public bool ignore;

    /// <summary>The last order set through <see cref="sortingOrder"/>.</summary>
    [Authored]
    public int sort;

    /// <summary>The canvas, for inspection; <see cref="test"/> fills the field.</summary>
    [Authored]
    public Canvas? showCanvas;

    readonly List<GameObject> UpList = [];
    readonly List<GameObject> DownList = [];
    Canvas? _ca;
    bool isOverrideSort;

    /// <summary>True when a list has changed since the orders were last applied.</summary>
    bool listchange;

    /// <summary>What the element had before effects came to lie beside it, and keeps when they are gone; null without effects.</summary>
    Belongings? own;

    /// <summary>The order to which effects have lifted the element. When it has another one, somebody else has ordered it since.</summary>
    int? liftedTo;

    public Canvas? ca
    {
        get
        {
            if (_ca == null)
                _ca = GetComponent<Canvas>();
            if (_ca == null)
                Log.Error("UICanvas ca is null");
            return _ca;
        }
    }

    /// <summary>
    /// Whether the canvas has a sorting order of its own. When switched off, the override comes on again in the next frame.
    /// </summary>
    public bool overrideSorting
    {
        get => ca is { OverrideSorting: true };
        set
        {
            isOverrideSort = value;
            ca?.OverrideSorting = value;
        }
    }

    /// <summary>The canvas's sorting order. The setter also sorts the objects above and below the canvas.</summary>
    public int sortingOrder
    {
        get => ca?.SortingOrder ?? 0;
        set
        {
            liftedTo = null;
            SetOrder(value);
        }
    }

    /// <summary>How many sorting orders the element needs.</summary>
    public int Layers => DownList.Count + OWN_LAYERS;

    /// <summary>Returns the element's component, adding it with a canvas when there is none. Works on hidden elements too.</summary>
    public static UICanvas On(GameObject element)
    {
        element.GetOrAdd<Canvas>();
        return element.GetOrAdd<UICanvas>();
    }

    /// <summary>Returns the component of an element that gets an effect beside it. The last effect leaves the element as it was.</summary>
    internal static UICanvas ForEffects(GameObject element)
    {
        var sorting = element.GetComponent<UICanvas>();
        if (sorting is { own: not null })
            return sorting;
        var own = Belongings.Of(element);
        if (sorting == null)
        {
            sorting = On(element);
            element.GetOrAdd<GraphicRaycaster>();
        }
        sorting.own = own;
        sorting.liftedTo = sorting.sortingOrder;
        return sorting;
    }

    /// <summary>
    /// Lifts the element above a panel's order as far as the objects below it need, or above its own order when that is higher and
    /// <paramref name="keepsPlace"/> is set. An order above those of all panels stays.
    /// </summary>
    internal void LiftAbove(int panelOrder, bool keepsPlace)
    {
        overrideSorting = true;
        if (sortingOrder > PanelSorting.HIGHEST_PANEL_ORDER)
        {
            if (!ignore) // else the element comes down again, and the effects would stay above all panels
                UpdateLayer();
            return;
        }
        NoteOwnOrder();
        int from = keepsPlace && own is { HasOrder: true } ? Math.Max(own.Order, panelOrder) : panelOrder;
        SetOrder(from + Layers);
        liftedTo = sortingOrder;
    }

    /// <summary>Shifts the element's order together with its panel's.</summary>
    internal void MoveWithPanel(int shift)
    {
        ca?.SortingOrder += shift;
        liftedTo += shift;
        if (own != null)
            own = own with { Order = own.Order + shift };
    }

    public void AddUp(GameObject obj)
    {
        UpList.Add(obj);
        listchange = true;
    }

    public void AddDown(GameObject obj)
    {
        DownList.Add(obj);
        listchange = true;
    }

    public void UpdateLayer()
    {
        if (ca is not { } canvas)
            return;
        Sort(DownList, canvas.SortingOrder - 1, canvas.SortingLayer);
        Sort(UpList, canvas.SortingOrder + 1, canvas.SortingLayer);
    }

    /// <summary>
    /// Removes an object from those sorted above and below the canvas. Returns true when none is left; the raycaster, the canvas and this
    /// component are then destroyed, unless the element had them before.
    /// </summary>
    public bool claen(GameObject obj)
    {
        UpList.Remove(obj);
        DownList.Remove(obj);
        if (UpList.Count > 0 || DownList.Count > 0)
            return false;
        if (!ignore) // else somebody has lifted the element above all panels meanwhile, and lowers it again
            LeaveElement();
        return true;
    }

    [Callable]
    public void test() => showCanvas = ca;

    protected override void OnCreated() => GameObject.GetOrAdd<Canvas>();

    protected override void OnEnabled() => overrideSorting = true;

    protected override void OnStart() => overrideSorting = true;

    protected override void OnUpdate()
    {
        if (!isOverrideSort && ca is { Enabled: true })
            overrideSorting = true;
    }

    void SetOrder(int order)
    {
        if (ca is not { } canvas || (order == canvas.SortingOrder && !listchange))
            return;
        canvas.SortingOrder = sort = order;
        UpdateLayer();
        listchange = false;
    }

    /// <summary>Takes an order that somebody else has given the element since the last effect for its own.</summary>
    void NoteOwnOrder()
    {
        if (own != null && sortingOrder != liftedTo)
            own = Belongings.Of(GameObject);
    }

    void LeaveElement()
    {
        NoteOwnOrder();
        var canvas = GetComponent<Canvas>();
        if (canvas != null && own != null)
        {
            canvas.SortingOrder = own.Order;
            canvas.OverrideSorting = own.HasOrder;
        }
        var kept = own?.Parts ?? [];
        own = null;
        foreach (var part in new Component?[] { GetComponent<GraphicRaycaster>(), this, canvas })
            if (part != null && !kept.Contains(part))
                DestroyImmediate(part);
    }

    static void Sort(List<GameObject> objects, int order, int layer)
    {
        foreach (var obj in objects)
            if (obj != null)
                GameObjectUtil.ChangeObjSorting(obj, order, layer);
    }

    /// <param name="HasOrder">Whether the element is sorted by an order of its own, instead of its panel's.</param>
    sealed record Belongings(Component[] Parts, int Order, bool HasOrder)
    {
        public static Belongings Of(GameObject element)
        {
            var canvas = element.GetComponent<Canvas>();
            return new(element.GetComponents<Component>(), canvas?.SortingOrder ?? 0, canvas is { OverrideSorting: true });
        }
    }
}
