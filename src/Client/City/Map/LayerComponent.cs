using kq.city;

namespace BUILD;

/// <summary>A tile layer of the city map.</summary>
[LuaVisible]
public class LayerComponent(LayerInfo layerInfo, BuildMapManager mapManager) : TileLayer(layerInfo, mapManager)
{
    public readonly LayerInfo layerInfo = layerInfo;
    public readonly BuildMapManager mapManager = mapManager;

    public BuildMapInfo mapInfo => layerInfo.parentMap;

    public void UpdateTileWithFlieName(int gridX, int gridY, string fileName) => Draw(gridX, gridY, fileName);

    public bool OnClick(int gridX, int gridY) => NotBuilt.Answer<bool>();

    public void setLayerVisible(bool isVisible, bool resetColorToWhite) => NotBuilt.Log();

    public void setGridShow(int gridX, int gridY, bool show) => NotBuilt.Log();
}
