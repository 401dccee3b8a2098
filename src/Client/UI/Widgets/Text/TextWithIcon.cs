namespace uiext;

/// <summary>
/// A label with links and small pictures between its words: <c>&lt;quad img=category.sprite size=28 /&gt;</c>. Each picture is a child
/// image that stands on its placeholder; the label's children are these images and nothing else.
/// </summary>
[LuaVisible("TextWithIcon")]
public class TextWithIcon : Text, IPointerClickHandler
{
    public const int TEXT_TYPE_NORMAL = 0;
    public const int TEXT_TYPE_BIGICON = 1;

    const string PlaceholderTag = "<quad ";

    /// <summary>The most pictures in one label: texts come from other players, and each picture is an object.</summary>
    const int MostIcons = 512;

    /// <summary>
    /// The height of the band at the bottom of a link's box, as a part of the font size. The underline's stroke lies in the band's middle.
    /// </summary>
    const float UnderlineBand = 0.2f;
    const float UnderlineStroke = 0.07f;

    /// <summary>The atlas of pictures whose tag names none.</summary>
    public static string? DefaultSpriteCat;

    readonly LinkMarkup markup = new();
    readonly List<IconItem> icons = [];
    bool isCreated;

    public override string text
    {
        get => base.text;
        set
        {
            if (base.text == (value ?? ""))
                return;
            base.text = value!;
            if (isCreated)
                PrepareIcons();
        }
    }

    [Authored]
    public bool hasUnderLine
    {
        get;
        set
        {
            field = value;
            MarkVerticesDirty();
        }
    }

    /// <summary>Reports the name of a clicked link.</summary>
    [Authored]
    public Signal<string> onHrefClick { get; set; } = new();

    /// <summary>The type of the text, decided by the last picture: a big one gives the label its natural size.</summary>
    public int textType => BigIcon != null ? TEXT_TYPE_BIGICON : TEXT_TYPE_NORMAL;
    public float preferredWidth => PreferredWidth;
    public float preferredHeight => PreferredHeight;
    public override float PreferredWidth => BigIcon?.PreferredWidth ?? base.PreferredWidth;
    public override float PreferredHeight => BigIcon?.PreferredHeight ?? base.PreferredHeight;

    public Image? GetImage(int index) => index >= 0 && index < icons.Count ? icons[index].img : null;

    public void OnPointerClick(PointerEventData e)
    {
        if (markup.LinkAt(Rect, e) is { } link)
            onHrefClick.Raise(link.name);
    }

    protected override bool HasLinks => true;
    protected override string ShownText => markup.Read(text);

    protected override void OnCreated() => isCreated = true;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PrepareIcons();
    }

    protected override void OnDestroyed() => onHrefClick.RemoveAllListeners();

    protected override void PopulateMesh(UiMesh mesh)
    {
        base.PopulateMesh(mesh);
        markup.Place(Layout);
        foreach (var icon in icons)
            icon.Place(Layout, Rect.Rect.Center);
        if (hasUnderLine)
            AddUnderlines(mesh);
    }

    Image? BigIcon => icons is [.., { IsBig: true } last] && last.img != null ? last.img : null;

    /// <summary>Gives each placeholder the child image of its number, and destroys the children that are left over.</summary>
    void PrepareIcons()
    {
        string shown = ShownText;
        int count = 0;
        int from = 0;
        bool isWhole = true;
        // a tag ends at the first '>', as in the text layout
        while (shown.IndexOf(PlaceholderTag, from, StringComparison.Ordinal) is >= 0 and var start)
        {
            from = shown.IndexOf('>', start) + 1;
            if (from == 0)
                break;
            if (shown[from - 2] != '/')
                continue;
            isWhole &= count < MostIcons && IconOf(count++).Show(shown.AsSpan(start..from), start);
        }
        if (!isWhole)
            Excess.Report(this, $"its text names pictures that are not there, or more than {MostIcons}");
        icons.RemoveRange(count, icons.Count - count);
        while (Transform.ChildCount > count)
            Discard(Transform.GetChild(count).GameObject);
    }

    IconItem IconOf(int index)
    {
        if (index == Transform.ChildCount)
            GameObject.NewElement("subimg", Transform).Layer = GameObject.Layer;
        var image = Transform.GetChild(index).GameObject.GetOrAdd<Image>();
        if (index == icons.Count)
            icons.Add(new IconItem(image));
        else if (icons[index].img != image)
            icons[index] = new IconItem(image);
        return icons[index];
    }

    /// <summary>
    /// Destroys a child and detaches it at once: another text in the same frame must not take an image that is about to die.
    /// </summary>
    static void Discard(GameObject child)
    {
        child.SetActive(false);
        child.Transform.SetParent(null, false);
        Destroy(child);
    }

    void AddUnderlines(UiMesh mesh)
    {
        var solid = Layout.UnderlineUv;
        var uv = new Vector4(solid.X, solid.Y, solid.XMax, solid.YMax);
        float pixels = Canvas?.Root.PixelsPerUnit ?? 1;
        float stroke = Math.Max(1, MathF.Round(UnderlineStroke * FontSize * pixels)) / pixels; // whole pixels: all lines look alike
        float rise = (UnderlineBand * FontSize - stroke) / 2;
        for (int i = 0; i < markup.Links.Count; i++)
            foreach (var box in markup.Links[i].boxes)
                mesh.AddQuad(new Rect(box.X, box.Y + rise, box.Width, stroke), uv, Color.Black.WithAlpha(Color.A));
    }
}
