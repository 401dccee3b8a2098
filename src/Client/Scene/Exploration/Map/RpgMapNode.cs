using ztmap;

namespace rpg;

/// <summary>A cell of the exploration map. The map's top left corner is the origin of the map layer, and rows count downwards.</summary>
[LuaVisible("rpg.RpgMapNode")]
public class RpgMapNode
{
    public const int WALKABLE = 0;
    public const int BLOCKED = 1;
    const float MarkerDepth = -5;

    /// <summary>The marker; cells of a flat map have none, except for debugging.</summary>
    public GameObject? go;
    public SpriteRenderer? renderer;
    public int gridX;
    public int gridY;

    /// <summary>With <see cref="posY"/>, the cell's centre in the map layer.</summary>
    public float posX;
    public float posY;

    /// <summary>The cell's index, counted row by row.</summary>
    public int index;
    public int type;

    // the bounds, on the absolute values of x and y
    public float min_x;
    public float max_x;
    public float min_y;
    public float max_y;

    /// <summary>Where the marker stands in the map layer; only on 3D maps.</summary>
    public Vector3 MapLayerPos;
    public Tiles? res;

    public RpgMapNode(GameObject? marker, int gridX, int gridY, float gridW, float gridH, int type, int num, Tiles? res)
    {
        this.gridX = gridX;
        this.gridY = gridY;
        this.type = type;
        this.res = res;
        index = num;
        posX = gridX * gridW + gridW / 2;
        posY = -(gridY * gridH + gridH / 2);
        // a shared edge is computed the same way in both cells, so that rounding leaves no gap between them
        min_x = gridX * gridW;
        max_x = (gridX + 1) * gridW;
        min_y = gridY * gridH;
        max_y = (gridY + 1) * gridH;
        go = marker;
        marker?.Transform.LocalPosition = new Vector3(pos, MarkerDepth);
        renderer = marker?.GetComponent<SpriteRenderer>();
        rest();
    }

    public int GridX => gridX;
    public int GridY => gridY;
    public bool can => type == WALKABLE;
    public Vector2 pos => new(posX, posY);

    /// <summary>Gives the marker the colour of the cell's type.</summary>
    public void rest()
    {
        if (go == null)
            return;
        renderer?.Material?.Color = can ? new Color(0, 0, 0, 0.5f) : new Color(1, 0, 0);
        if (!can)
            go.GetComponent<Collider>()?.Enabled = false;
    }

    /// <summary>Whether the cell contains a point, edges included. A point left of the map or above it is mirrored into the map.</summary>
    public bool Contains(Vector2 point)
    {
        var mirrored = Vector2.Abs(point);
        return mirrored.X >= min_x && mirrored.X <= max_x && mirrored.Y >= min_y && mirrored.Y <= max_y;
    }

    public override string ToString() => gridX + "_" + gridY;
}
