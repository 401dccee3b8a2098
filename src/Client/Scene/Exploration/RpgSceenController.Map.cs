using ztmap;

namespace rpg;

// The backdrop and the cells.
public partial class RpgSceenController
{
    /// <summary>The most cells of a map with markers: each marker is an object with a material of its own.</summary>
    const int MostMarkers = 256 * 256;

    /// <summary>The loaded map; null until the map is built.</summary>
    public RpgMapInfo? mapdata;

    /// <summary>The cells by column and row.</summary>
    internal RpgMapNode[,] MapNodes { get; private set; } = new RpgMapNode[0, 0];

    /// <summary>The walkable cells, row by row.</summary>
    readonly List<RpgMapNode> canNode = [];

    /// <summary>The cells that searches have closed: a trace for debugging.</summary>
    readonly HashSet<RpgMapNode> old = [];
    RpgAStarTools? AStar;

    /// <summary>Builds the map of the configuration: a 3D one at once, a flat one when its backdrop has arrived.</summary>
    public void initRpgMapRes()
    {
        if (
            mapcfg?.OptionalText("resid") is not { } name
            || mapcfg.OptionalText("lengthw") is not { } pieces
            || mapcfg.OptionalText("hw") is not { } pixels
        )
            LoggerHelper.Error("the configuration of an exploration map needs \"resid\", \"lengthw\" and \"hw\"");
        else if (is3DScene)
            BuildAndReport();
        else if (RpgBackdrop.Parse(name, pieces, pixels) is { } backdrop)
            backdrop.Load(map!, ChildSprite!, BuildAndReport);
        else
            LoggerHelper.Error($"backdrop {name}: \"{pieces}\" and \"{pixels}\" must be two numbers each");
    }

    /// <summary>
    /// Builds cells and path finder. Returns false and logs one error when the map file is missing, damaged or too large.
    /// </summary>
    public bool initRpgMap()
    {
        string name = mapcfg?.OptionalText("dataid") ?? "";
        if (RpgMapTools.LoadMap(name) is not { } loaded || RpgCells.Read(loaded, name) is not { } cells)
            return false;
        if (HasMarkers && loaded.width * loaded.height > MostMarkers)
        {
            LoggerHelper.Error(
                $"exploration map {name}: it has {loaded.width} x {loaded.height} cells, with markers {MostMarkers} are allowed"
            );
            return false;
        }
        mapdata = loaded;
        map?.Transform.LocalPosition = new Vector3(map.Size.X / 2, -map.Size.Y / 2, 0);
        canNode.Clear();
        old.Clear();
        MapNodes = new RpgMapNode[loaded.width, loaded.height];
        int[,] grid = new int[loaded.width, loaded.height];
        for (int y = 0; y < loaded.height; y++)
        for (int x = 0; x < loaded.width; x++)
        {
            int index = x + loaded.width * y;
            grid[x, y] = cells.IsBlocked(index) ? RpgMapNode.BLOCKED : RpgMapNode.WALKABLE;
            MapNodes[x, y] = AddMapObj(x, y, loaded.tileWidth, loaded.tileHeight, grid[x, y], index, cells.TileAt(index));
            if (MapNodes[x, y].can)
                canNode.Add(MapNodes[x, y]);
        }
        AStar = new RpgAStarTools(grid) { setNodeColor = (x, y, _) => old.Add(MapNodes[x, y]) };
        return true;
    }

    /// <summary>Makes a cell, with a marker where the map has them.</summary>
    public RpgMapNode AddMapObj(int gridX, int gridY, float gridW, float gridH, int type, int num, Tiles? res)
    {
        var marker = HasMarkers ? NewMarker($"{(is3DScene ? "grid:" : "")}{gridX}_{gridY}") : null;
        var node = new RpgMapNode(marker, gridX, gridY, gridW, gridH, type, num, res);
        if (is3DScene)
            node.MapLayerPos = marker!.Transform.LocalPosition;
        return node;
    }

    /// <summary>Returns a cell. Outside the grid, returns null and logs an error.</summary>
    public RpgMapNode? getNode(int x, int y)
    {
        if (IsInGrid(x, y))
            return MapNodes[x, y];
        LoggerHelper.Error($"the exploration map has no cell {x},{y}");
        return null;
    }

    /// <summary>The cell that contains a point of the map layer, or null. An edge belongs to the upper or the left cell.</summary>
    public RpgMapNode? checkInMapNode(Vector2 point)
    {
        if (mapdata == null)
            return null;
        int column = (int)(Math.Abs(point.X) / mapdata.tileWidth);
        int row = (int)(Math.Abs(point.Y) / mapdata.tileHeight);
        if (column > mapdata.width || row > mapdata.height)
            return null;
        // on an edge, the division may come out on either side
        for (int y = row - 1; y <= row + 1; y++)
        for (int x = column - 1; x <= column + 1; x++)
            if (IsInGrid(x, y) && MapNodes[x, y].Contains(point))
                return MapNodes[x, y];
        return null;
    }

    /// <summary>Returns a random walkable cell; null when there is none.</summary>
    public RpgMapNode? getRandom() => canNode.Count > 0 ? canNode[Rng.Range(0, canNode.Count)] : null;

    /// <summary>
    /// The centre of the walkable cell nearest to a point of a 3D map's layer; the point itself when no cell is walkable.
    /// </summary>
    public Vector3 get3DTouchToGridPos(Vector3 point)
    {
        if (canNode.Count == 0)
            return point;
        var nearest = canNode[Math.Min(1, canNode.Count - 1)]; // among equally near cells, the second wins over the first
        foreach (var node in canNode)
            if (Distance(node) < Distance(nearest))
                nearest = node;
        return new Vector3(nearest.pos, 0);

        float Distance(RpgMapNode node) => Vector2.DistanceSquared(node.MapLayerPos.AsVector2(), point.AsVector2());
    }

    /// <summary>
    /// Joins pictures row by row from the top left. The last column is set against the right edge, the last row on the bottom.
    /// </summary>
    public Texture2D MergeImage(Texture2D[] textures, int hValue, int vValue, int width, int height)
    {
        var merged = new Texture2D(width, height);
        for (int row = 0; row < vValue; row++)
        for (int column = 0; column < hValue; column++)
        {
            var piece = textures[row * hValue + column];
            int x = column == hValue - 1 ? width - piece.Width : column * piece.Width;
            int y = row == vValue - 1 ? 0 : height - (row + 1) * piece.Height;
            merged.SetPixels(x, y, piece.Width, piece.Height, piece.GetPixels(0, 0, piece.Width, piece.Height));
        }
        merged.Apply();
        return merged;
    }

    bool HasMarkers => is3DScene || RpgDebug;

    bool IsInGrid(int x, int y) => x >= 0 && x < MapNodes.GetLength(0) && y >= 0 && y < MapNodes.GetLength(1);

    void BuildAndReport()
    {
        if (!initRpgMap())
            return;
        using var ready = luaMapRoot?.ReadFunction("onMapready");
        ready.Report();
    }

    /// <summary>Creates a cell's marker, which shows nothing until a script gives it a sprite.</summary>
    GameObject NewMarker(string name)
    {
        var marker = new GameObject(name) { Layer = MapLayer.GameObject.Layer };
        marker.Transform.SetParent(MapLayer, false);
        marker.AddComponent<SpriteRenderer>().SharedMaterial = MarkerMaterial;
        return marker;
    }

    Material MarkerMaterial => field ??= new Material(Shader.Find("Unlit/Transparent"));
}
