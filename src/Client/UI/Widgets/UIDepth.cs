/// <summary>
/// Keeps an element of a panel, or the renderers of an effect, at their place in the drawing order while the window stack moves panels
/// up and down.
/// </summary>
[LuaVisible("UIDepth"), Authored]
public partial class UIDepth : Component
{
    /// <summary>Elements start this far above their panel.</summary>
    const int ABOVE_PANEL = 20;

    /// <summary>What flagged elements get on top, from the next reset on.</summary>
    public static int addorder = 10;

    public int order;

    /// <summary>An element with a canvas of its own; else a group of renderers.</summary>
    public bool isUI = true;
    public bool isaddordor;

    /// <summary>Room for <see cref="setorder"/>, which soldiers call in every frame.</summary>
    List<Renderer>? renderers;

    public void updateLayer(int sortingOrder)
    {
        if (KeepsItsOrder)
            return;
        if (GetComponent<Canvas>() == null)
            GameObject.GetOrAdd<GraphicRaycaster>();
        GameObject.GetOrAdd<Canvas>().SortAt(sortingOrder + ABOVE_PANEL);
        order = sortingOrder + ABOVE_PANEL + (isaddordor ? addorder : 0);
    }

    /// <summary>Applies <see cref="order"/>.</summary>
    public void setorder()
    {
        if (isUI)
        {
            GameObject.GetOrAdd<Canvas>().SortAt(order);
            return;
        }
        GameObject.GetComponentsInChildren(renderers ??= []);
        foreach (var renderer in renderers)
            renderer.SortingOrder = order;
        renderers.Clear();
    }

    /// <summary>Reads the highest order of the renderers; 0 when none lies above it.</summary>
    public void showorder() => order = GetComponentsInChildren<Renderer>().Select(r => r.SortingOrder).Append(0).Max();

    /// <summary>Scripts still call it.</summary>
    public void update() { }

    public void ResetUIOrder()
    {
        if (!KeepsItsOrder && GetComponent<Canvas>() is { OverrideSorting: true } canvas)
            canvas.SortingOrder = order;
    }

    protected override void OnStart() => Messenger.AddListener(UIEventType.RESET_ORDERSORT, ResetUIOrder);

    protected override void OnDestroyed() => Messenger.RemoveListener(UIEventType.RESET_ORDERSORT, ResetUIOrder);

    /// <summary>The newcomers' guide has lifted it above everything.</summary>
    bool KeepsItsOrder => GetComponent<kq.ui.ext.UICanvas>() is { ignore: true };
}
