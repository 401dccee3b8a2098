/// <summary>
/// Keeps an element of a panel, or the renderers of an effect, at their place in the drawing order while the window stack moves panels
/// up and down.
/// </summary>
[LuaVisible("UIDepth"), Authored]
public partial class UIDepth : Component
{
    /// <summary>The sorting order of a panel's first element, relative to the panel's.</summary>
    const int ABOVE_PANEL = 20;

    /// <summary>The extra order that elements with <see cref="isaddordor"/> get, from the next reset on.</summary>
    public static int addorder = 10;

    public int order;

    /// <summary>True for an element with a canvas of its own, false for a group of renderers.</summary>
    public bool isUI = true;
    public bool isaddordor;

    /// <summary>A reused list for <see cref="setorder"/>, which soldiers call in every frame.</summary>
    List<Renderer>? renderers;

    public void updateLayer(int sortingOrder)
    {
        if (KeepsItsOrder)
            return;
        if (GetComponent<Canvas>() == null)
            GameObject.GetOrAdd<GraphicRaycaster>();
        SortElement(sortingOrder + ABOVE_PANEL);
        order = sortingOrder + ABOVE_PANEL + (isaddordor ? addorder : 0);
    }

    /// <summary>Applies <see cref="order"/>.</summary>
    public void setorder()
    {
        if (isUI)
        {
            SortElement(order);
            return;
        }
        GameObject.GetComponentsInChildren(renderers ??= []);
        foreach (var renderer in renderers)
            renderer.SortingOrder = order;
        renderers.Clear();
    }

    /// <summary>Sets <see cref="order"/> to the highest sorting order of the renderers, at least 0.</summary>
    public void showorder() => order = GetComponentsInChildren<Renderer>().Select(r => r.SortingOrder).Append(0).Max();

    /// <summary>Does nothing; kept because scripts call it.</summary>
    public void update() { }

    public void ResetUIOrder()
    {
        if (!KeepsItsOrder && GetComponent<Canvas>() is { OverrideSorting: true })
            SortElement(order);
    }

    protected override void OnStart() => Messenger.AddListener(UIEventType.RESET_ORDERSORT, ResetUIOrder);

    protected override void OnDestroyed() => Messenger.RemoveListener(UIEventType.RESET_ORDERSORT, ResetUIOrder);

    void SortElement(int to)
    {
        GetComponent<kq.ui.ext.UICanvas>()?.sortingOrder = to; // takes the effects beside the element along
        GameObject.GetOrAdd<Canvas>().SortAt(to);
    }

    /// <summary>True while the newcomers' guide has lifted the element above everything.</summary>
    bool KeepsItsOrder => GetComponent<kq.ui.ext.UICanvas>() is { ignore: true };
}
