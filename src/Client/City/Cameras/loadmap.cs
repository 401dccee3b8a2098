/// <summary>
/// The city's background: a grid of square pieces, each loaded when its centre first comes near the screen and kept until the player
/// leaves. The camera asks for a check whenever the view has changed.
/// </summary>
[LuaVisible, Authored]
public class loadmap : Component
{
    const float PixelsPerUnit = 100;

    /// <summary>The overlap of neighbouring pieces: one pixel, so that no seam shows.</summary>
    const float Overlap = 0.01f;

    /// <summary>The template of a piece: an object with a sprite renderer.</summary>
    public GameObject? ChildSprite;
    public Camera? cam;

    /// <summary>
    /// The loading range: a piece loads when its centre's screen position lies between -screen size / this value and screen size * this
    /// value.
    /// </summary>
    public float screenRadio;

    /// <summary>Kept for scripts: the pieces always lie in one bundle.</summary>
    public string assetBundleName = "";

    /// <summary>What the names of the pieces begin with.</summary>
    public string assetName = "";

    /// <summary>The number of rows.</summary>
    public int wNum;

    /// <summary>The number of columns.</summary>
    public int hNum;

    // the grid's top left corner lies this far to the left of and above the object
    public float mapWidth = 12.345f;
    public float mapHeight = 7.981f;

    /// <summary>The side of a piece in pixels.</summary>
    public float mapSize = 1024;

    Vector2 screenSize;
    bool init;
    bool inmap;

    public List<mapitem> maplist { get; set; } = [];

    /// <summary>The pieces that are not shown yet. A piece that is shown leaves a null entry.</summary>
    public List<mapitem?> loadList { get; set; } = [];

    /// <summary>Setting this to true shows the pieces in reach.</summary>
    public bool DoCheck
    {
        set
        {
            if (value)
                ShowPiecesInReach();
        }
    }

    public void initMapData()
    {
        float side = mapSize / PixelsPerUnit;
        var first = new Vector2(-mapWidth + side / 2, mapHeight - side / 2);
        for (int row = 0; row < wNum; row++)
        for (int column = 0; column < hNum; column++)
        {
            var centre = first + new Vector2(column, -row) * (side - Overlap);
            var piece = new mapitem
            {
                i = row,
                j = column,
                index = row * hNum + column,
                loadname = $"{assetName}_{row + 1}_{column + 1}",
                pos = Transform.TransformPoint(new Vector3(centre, 0)).AsVector2(),
                root = Transform,
                ChildSprite = ChildSprite,
            };
            maplist.Add(piece);
            loadList.Add(piece);
        }
        screenSize = new(Screen.Width, Screen.Height);
        init = true;
    }

    /// <summary>Enters the map. The first call only builds the grid; pieces appear with the next check.</summary>
    public void enterMap()
    {
        if (!init)
            initMapData();
        else if (!inmap)
            ShowPiecesInReach();
        inmap = true;
    }

    public void outmap()
    {
        clean();
        inmap = false;
    }

    /// <summary>Releases all sprites. The pieces' objects stay for the next visit.</summary>
    public void clean()
    {
        foreach (var piece in maplist)
            piece.Release();
        loadList.Clear();
        loadList.AddRange(maplist);
    }

    // scripts still call the next three methods
    public void ShowAllMapItem() { }

    public void ClearAllMapItem() { }

    public void Update() { }

    protected override void OnDestroyed() => clean();

    void ShowPiecesInReach()
    {
        if (!init || cam == null)
            return;
        var from = -screenSize / screenRadio;
        var to = screenSize * screenRadio;
        for (int i = 0; i < loadList.Count; i++)
        {
            if (loadList[i] is not { } piece)
                continue;
            var point = cam.WorldToScreen(new Vector3(piece.pos, 0)).AsVector2();
            if (!Vector2.GreaterThanAll(point, from) || !Vector2.LessThanAll(point, to))
                continue;
            loadList[i] = null;
            piece.Show();
        }
    }
}
