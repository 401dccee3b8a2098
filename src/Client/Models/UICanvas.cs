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

    /// <summary>How far <see cref="LiftAbove"/> has lifted the element.</summary>
    int lift;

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
            if (ca is not { } canvas || (value == canvas.SortingOrder && !listchange))
                return;
            canvas.SortingOrder = sort = value;
            UpdateLayer();
            listchange = false;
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

    /// <summary>
    /// Gives the element the orders that it needs above a panel. An element that counts as its own panel, since the effect's target lies in
    /// it, is lifted from where it stood at first: it would rise with each effect.
    /// </summary>
    internal void LiftAbove(Canvas? panel)
    {
        int from = (panel?.SortingOrder ?? 0) - (panel == ca ? lift : 0);
        lift = Layers;
        sortingOrder = from + lift;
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
    /// component are then destroyed.
    /// </summary>
    public bool claen(GameObject obj)
    {
        UpList.Remove(obj);
        DownList.Remove(obj);
        if (UpList.Count > 0 || DownList.Count > 0)
            return false;
        var canvas = GetComponent<Canvas>();
        DestroyImmediate(GetComponent<GraphicRaycaster>());
        DestroyImmediate(this);
        DestroyImmediate(canvas);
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

    static void Sort(List<GameObject> objects, int order, int layer)
    {
        foreach (var obj in objects)
            if (obj != null)
                GameObjectUtil.ChangeObjSorting(obj, order, layer);
    }
}
