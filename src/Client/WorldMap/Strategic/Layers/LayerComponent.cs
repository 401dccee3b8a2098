using kq.city;

namespace SLG;

/// <summary>
/// Draws one tile layer of all pieces of the world map: a pooled sprite for each cell that the view has asked for. Cell coordinates are
/// those of the whole map.
/// </summary>
public class LayerComponent
{
    /// <summary>The side, in cells, of the square that <see cref="UpdateLayer"/> draws.</summary>
    const int CornerSide = 80;

    public readonly Transform root;

    /// <summary>Tiles with a value above this one are reported to the scripts' tile callback.</summary>
    public int luaTileIndex;

    /// <summary>All tiles get the layer's sorting base, whatever their row.</summary>
    public bool isFixedSortLayer;

    readonly MapManager mapManager;

    /// <summary>Tiles face the camera instead of lying on the ground.</summary>
    readonly bool isLayerNeedAngle;

    /// <summary>The placed sprites by cell index, x + y * the whole map's width.</summary>
    readonly Dictionary<int, SpriteRenderer> tileObjs = [];

    /// <summary>The records that are drawn, one for each piece: the normal ones, or those of a zoom slot.</summary>
    LayerInfo[] layerInfo;
    LayerInfo[] layerInfoNormolLevel;
    LayerInfo[][] layerInfoMoreLevel;
    MapInfo mapInfo;
    Vector3 scaleVec = Vector3.One;

    public LayerComponent(LayerInfo[] records, LayerInfo[][] zoomSlots, MapManager view)
    {
        SetComponent(records, zoomSlots);
        mapManager = view;
        root = TileLayer.CreateRoot(records[0].name, view.GetLayerParent());
        isLayerNeedAngle = !view.isLayerNotNeedAngle(records[0].layerIndex);
    }

    /// <summary>Sets the layer's records. Placed tiles stay as they are, as at every other change of the records.</summary>
    public void SetComponent(LayerInfo[] records, LayerInfo[][] zoomSlots)
    {
        layerInfo = layerInfoNormolLevel = records;
        layerInfoMoreLevel = zoomSlots;
        mapInfo = records[0].parentMap;
    }

    /// <summary>Leaves the layer without records, so that it places no tiles.</summary>
    public void SetNoComponent()
    {
        layerInfo = layerInfoNormolLevel = [];
        layerInfoMoreLevel =
        [
            [],
            [],
            [],
        ];
    }

    public void SetNormolLayer() => layerInfo = layerInfoNormolLevel;

    public void SetShowLayer(int slot) => layerInfo = layerInfoMoreLevel[slot];

    /// <summary>Places the cell's tile, replacing the one that the cell had.</summary>
    public void UpdateTile(int x, int y)
    {
        if (RecordAt(x, y, out var local) is not { } record)
            return;
        GiveBackSprite(x, y);
        int value = record.CellAt(local.X, local.Y);
        if (value <= 0 || record.tilesetInfo?.tileInfoMap?.GetValueOrDefault(value) is not { } image)
            return;
        if (value > luaTileIndex)
            mapManager.SetLuaTile(x, y, value, record.layerIndex, true);

        var sprite = tileObjs[IndexOf(x, y)] = mapManager.GetSprite();
        SlgMapTool.LoadTileSprite(image.abName, image.assetName, sprite);
        sprite.SortingOrder = isFixedSortLayer ? record.layerIndex : mapManager.SortingOrderAt(record.layerIndex, x, y);

        var tile = sprite.Transform;
        tile.SetParent(root, false);
        tile.LocalScale = scaleVec;
        if (isLayerNeedAngle)
            tile.LocalEulerAngles = mapManager.GetSCameraAngel();
        else if (image.angle != 0)
            tile.LocalEulerAngles = new Vector3(0, 0, image.angle);
        var shift = record.offsetDic?.GetValueOrDefault(value - record.tilesetInfo.firstGid);
        tile.LocalPosition = mapManager.PositionOf(x, y) + new Vector3(mapManager.OffsetInCell(sprite.Sprite, shift), 0);
    }

    /// <summary>Removes the cell's tile. The cell's value decides whether scripts are told, even when no tile was placed.</summary>
    public void ReleaseTile(int x, int y)
    {
        if (RecordAt(x, y, out var local) is not { } record)
            return;
        int value = record.CellAt(local.X, local.Y);
        if (value > luaTileIndex)
            mapManager.SetLuaTile(x, y, value, record.layerIndex, false);
        GiveBackSprite(x, y);
    }

    /// <summary>Sets the cell's value; the change shows when the cell is next placed.</summary>
    public void SetTileIndex(int x, int y, byte value)
    {
        if (RecordAt(x, y, out var local) is { } record)
            record.SetCell(local.X, local.Y, value);
    }

    public SpriteRenderer? GetGridObj(int x, int y) => RecordAt(x, y, out _) != null ? tileObjs.GetValueOrDefault(IndexOf(x, y)) : null;

    /// <summary>Tiles never take a click.</summary>
    public bool OnClick(int x, int y) => false;

    public void SetLayerActive(bool isShown) => root.GameObject.SetActive(isShown);

    public bool GetLayerActive() => root.GameObject.ActiveSelf;

    /// <summary>Sets the scale of tiles that are placed from now on; 0 counts as 1.</summary>
    public void SetLayerScale(float scale) => scaleVec = scale == 0 ? Vector3.One : new Vector3(scale, scale, 1);

    /// <summary>Gives the layer's scale to the tiles that are placed already.</summary>
    public void UpdateLayerScale()
    {
        foreach (var sprite in tileObjs.Values)
            sprite.Transform.LocalScale = scaleVec;
    }

    /// <summary>Places the tiles of a square at the map's top corner, wherever the view is.</summary>
    public void UpdateLayer()
    {
        for (int x = 0; x < CornerSide; x++)
        for (int y = 0; y < CornerSide; y++)
            UpdateTile(x, y);
    }

    LayerInfo? RecordAt(int x, int y, out Cell local) => WorldPieces.Locate(layerInfo, mapInfo, x, y, out local);

    int IndexOf(int x, int y) => x + y * mapInfo.allWidth;

    void GiveBackSprite(int x, int y)
    {
        if (tileObjs.Remove(IndexOf(x, y), out var sprite))
            mapManager.ReleaseSprite(sprite);
    }
}
