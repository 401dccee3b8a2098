using BUILD;

namespace kq.city;

/// <summary>
/// One layer of a city or siege map on the screen: a pooled sprite for each cell that has been drawn, sorted by row. The layer classes of
/// both maps derive from it, and scripts reach its members through them.
/// </summary>
public class TileLayer
{
    /// <summary>The image of an image layer that names none.</summary>
    const string DefaultImage = "di";

    public readonly Transform root;

    /// <summary>The drawn tiles by cell index, x + y * the map's width.</summary>
    public readonly Dictionary<int, GameObject> tileObjs = [];

    readonly ByteLayerRecord layer;
    readonly ITileMap map;

    public TileLayer(ByteLayerRecord layer, ITileMap map)
    {
        this.layer = layer;
        this.map = map;
        root = CreateRoot(layer.name, map.GetLayerParent());
    }

    public TilesetInfo tilesetInfo => layer.tilesetInfo;

    /// <summary>Creates the object below which a tile or object layer keeps what it shows.</summary>
    [LuaHidden]
    public static Transform CreateRoot(string layerName, Transform? parent)
    {
        var root = new GameObject("layer_" + layerName) { Layer = Layers.SlgMap }.Transform;
        root.SetParent(parent, false);
        return root;
    }

    public string getLayerName() => layer.name;

    /// <summary>Whether the cell lies on the map and is not empty.</summary>
    public bool getGridIsAvailable(int gridX, int gridY) => layer.CellAt(gridX, gridY) != 0;

    public GameObject? GetGridObj(int gridX, int gridY) =>
        layer.Map.Contains(gridX, gridY) ? tileObjs.GetValueOrDefault(IndexOf(gridX, gridY)) : null;

    public void UpdateLayer()
    {
        for (int x = 0; x < layer.Map.width; x++)
        for (int y = 0; y < layer.Map.height; y++)
            UpdateTile(x, y);
    }

    /// <summary>Draws a cell with the image that its value names, in the place of the sprite that it had.</summary>
    public void UpdateTile(int gridX, int gridY) => Draw(gridX, gridY, null);

    /// <summary>Gives the cell's sprite back to the pool.</summary>
    public void ReleaseTile(int gridX, int gridY)
    {
        if (layer.Map.Contains(gridX, gridY) && tileObjs.Remove(IndexOf(gridX, gridY), out var tile))
            TileSprites.GiveBack(tile, map.GetTilePoolParent());
    }

    public void resetGridsColor()
    {
        foreach (var tile in tileObjs.Values)
            tile.GetComponent<SpriteRenderer>()?.Color = Color.White;
    }

    /// <summary>Gives all sprites back and destroys the root.</summary>
    [LuaHidden]
    public void Destroy()
    {
        foreach (var tile in tileObjs.Values)
            TileSprites.GiveBack(tile, map.GetTilePoolParent());
        tileObjs.Clear();
        EngineObject.Destroy(root.GameObject);
    }

    /// <summary>
    /// Draws a cell. A cell whose value has no image gets a blank sprite, even when <paramref name="otherImage"/> is given.
    /// </summary>
    protected void Draw(int x, int y, string? otherImage)
    {
        ReleaseTile(x, y);
        int value = layer.CellAt(x, y);
        if (value == 0)
            return;
        var renderer = TileSprites.Take(map.GetTilePoolParent());
        renderer.Name = $"{x}-{y}";
        renderer.SortingOrder = y + layer.layerIndex;
        renderer.Transform.SetParent(root, false);
        tileObjs[IndexOf(x, y)] = renderer.GameObject;
        if (ImageOf(value) is not { } image)
            return;
        BuildMapTool.ShowTile(otherImage ?? image, renderer);
        var offset = TileSprites.OffsetInCell(renderer.Sprite, layer.Map, map.SpriteScale);
        renderer.Transform.LocalPosition = new Vector3(map.Grid.CentreOf(x, y) + offset, 0);
    }

    string? ImageOf(int value)
    {
        if (layer.type != LayerRecord.ImageType)
            return tilesetInfo.tileIDMap?.GetValueOrDefault(value);
        return string.IsNullOrEmpty(tilesetInfo.sourceImage) ? DefaultImage : tilesetInfo.sourceImage;
    }

    int IndexOf(int x, int y) => x + y * layer.Map.width;
}
