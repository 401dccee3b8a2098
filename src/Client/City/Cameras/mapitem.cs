using kq.res;

/// <summary>A piece of the city's background. It holds the pieces' bundle for as long as it has its sprite.</summary>
[LuaVisible]
public class mapitem
{
    const string Bundle = "under5.vaskel";

    public string loadname = "";
    public int index;

    /// <summary>The piece's row.</summary>
    public int i;

    /// <summary>The piece's column.</summary>
    public int j;

    /// <summary>The world position of the piece's centre.</summary>
    public Vector2 pos;
    public Transform? root;
    public GameObject? ChildSprite;
    public GameObject? go;
    public SpriteRenderer? renderer;
    public Sprite? texture;

    /// <summary>Whether a load was tried. A sprite that the bundle lacks is asked for again only after a release.</summary>
    public bool laoded;
    public bool isshow;

    internal void Show()
    {
        if (isshow)
            return;
        if (!laoded)
            Load();
        go?.SetActive(true);
        isshow = true;
    }

    internal void Release()
    {
        if (texture is not null)
            AssetLoader2.Instance?.UnloadUIAssetBundle(Bundle, loadname);
        renderer?.Sprite = null;
        texture = null;
        laoded = false;
        isshow = false;
    }

    void Load()
    {
        laoded = true;
        texture = AssetLoader2.Instance?.loadUIObject(Bundle, loadname, typeof(Sprite)) as Sprite;
        if (texture is not null)
            AssetLoader2.Instance!.AddAssetBundleUIRef(Bundle, loadname);
        if (go == null && ChildSprite != null)
        {
            go = GameObject.Instantiate(ChildSprite);
            go.Name = loadname;
            go.Transform.AttachTo(root);
            go.Transform.Position = new Vector3(pos, 0);
            renderer = go.GetComponent<SpriteRenderer>();
        }
        renderer?.Sprite = texture;
    }
}
