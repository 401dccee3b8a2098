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

    public bool OnClick(int gridX, int gridY) => getGridIsAvailable(gridX, gridY);

    /// <summary>Shows or hides the layer. The root is left alone when the layer's record already has that visibility.</summary>
    public void setLayerVisible(bool isVisible, bool resetColorToWhite)
    {
        if (resetColorToWhite)
            resetGridsColor();
        if (isVisible == layerInfo.visible)
            return;
        layerInfo.visible = isVisible;
        root.GameObject.SetActive(isVisible);
    }

    public void setGridShow(int gridX, int gridY, bool show) => GetGridObj(gridX, gridY)?.SetActive(show);

    /// <summary>Shows the cells of a square, drawing those that have no sprite yet.</summary>
    internal void ShowSquare(int gridX, int gridY, int side)
    {
        for (int x = gridX; x < gridX + side; x++)
        for (int y = gridY; y < gridY + side; y++)
            if (GetGridObj(x, y) is { } tile)
                tile.SetActive(true);
            else
                UpdateTile(x, y);
    }

    internal void HideAllCells()
    {
        foreach (var tile in tileObjs.Values)
            tile.SetActive(false);
    }

    /// <summary>Fades all cells to an alpha. A running fade is killed, because it would undo this one if it ended later.</summary>
    internal void FadeAllCells(float alpha, float seconds)
    {
        foreach (var tile in tileObjs.Values)
        {
            if (tile.GetComponent<SpriteRenderer>() is not { } sprite)
                continue;
            Tween.KillAll(sprite);
            if (sprite.Color.A != alpha)
                Tween.Alpha(sprite, alpha, seconds);
        }
    }
}
