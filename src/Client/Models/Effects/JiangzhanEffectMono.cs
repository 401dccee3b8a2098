/// <summary>
/// Sorts the canvases that lie under an effect just below the effect's renderer, for an effect between the canvases of a panel.
/// </summary>
[LuaVisible("JiangzhanEffectMono"), Authored]
public partial class JiangzhanEffectMono : Component
{
    public Renderer? upRenderer;
    public List<Canvas?>? downCanvases;

    [Callable]
    public void SetCanvasSortOrder()
    {
        if (downCanvases == null || upRenderer == null)
            return;
        foreach (var canvas in downCanvases)
            canvas?.SortingOrder = upRenderer.SortingOrder - 1;
    }
}
