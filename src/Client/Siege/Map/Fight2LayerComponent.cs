using kq.city;

/// <summary>A tile layer of the siege map.</summary>
[LuaVisible]
public class Fight2LayerComponent(Fight2LayerInfo layerInfo, Fight2MapManager mapManager) : TileLayer(layerInfo, mapManager)
{
    public readonly Fight2LayerInfo layerInfo = layerInfo;
    public readonly Fight2MapManager mapManager = mapManager;

    public Fight2MapInfo mapInfo => layerInfo.parentMap;

    /// <summary>Shows or hides the layer. When the layer is in that state already, the colours are not reset either.</summary>
    public void setLayerVisible(bool visible, bool resetColorToWhite)
    {
        if (visible == layerInfo.visible)
            return;
        if (resetColorToWhite)
            resetGridsColor();
        layerInfo.visible = visible;
        root.GameObject.SetActive(visible);
    }

    /// <summary>Colours a cell. A cell without a tile is skipped.</summary>
    internal void Paint(int x, int y, Color color) => GetGridObj(x, y)?.GetComponent<SpriteRenderer>()?.Color = color;
}
