namespace Engine;

public enum TextAlignment
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
}

public enum HorizontalOverflow
{
    Wrap,
    Overflow,
}

public enum VerticalOverflow
{
    Truncate,
    Overflow,
}

/// <summary>
/// Text with tags: color, size, b, i, quad. Malformed tags print as text. The text is measured in canvas units and drawn at the size that
/// it has on the screen.
/// </summary>
public class Text : Graphic, ILayoutElement
{
    [Authored]
    public virtual string text
    {
        get => content;
        set
        {
            if (content != (value ??= ""))
                Set(ref content, value);
        }
    }
    public string Content
    {
        get => text;
        set => text = value;
    }

    /// <summary>The label's font; null means <see cref="Font.Default"/>.</summary>
    [Authored]
    public Font? Font
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public int FontSize
    {
        get;
        set => Set(ref field, Math.Clamp(value, Engine.RichText.MinSize, Engine.RichText.MaxSize));
    } = 20;

    [Authored]
    public bool RichText
    {
        get;
        set => Set(ref field, value);
    } = true;

    [Authored]
    public TextAlignment Alignment
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public float LineSpacing
    {
        get;
        set => Set(ref field, value);
    } = 1;

    [Authored]
    public bool Bold
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public bool Italic
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public HorizontalOverflow HorizontalOverflow
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public VerticalOverflow VerticalOverflow
    {
        get;
        set => Set(ref field, value);
    } = VerticalOverflow.Overflow;

    /// <summary>The layout that is on the screen now.</summary>
    public TextLayout Layout { get; } = new();

    /// <summary>Changes the stored text alone; nothing is marked for rebuilding.</summary>
    public void SetContentSilently(string value) => content = value ?? "";

    /// <summary>Size that a text would take in this label's settings.</summary>
    public Vector2 Measure(string value, float width = float.PositiveInfinity)
    {
        measuring.Build(
            value,
            Settings() with
            {
                Truncate = false,
                Wrap = float.IsFinite(width) && HorizontalOverflow == HorizontalOverflow.Wrap,
            },
            new(0, 0, width, float.PositiveInfinity)
        );
        return measuring.Size;
    }

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => natural.Get(this, float.PositiveInfinity).X;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;

    /// <summary>The height that the text needs at the label's current width.</summary>
    public virtual float PreferredHeight => wrapped.Get(this, Rect.Size.X).Y;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    /// <summary>The text that is laid out and measured. A label with markup of its own returns its text without that markup.</summary>
    protected virtual string ShownText => content;

    /// <summary>Whether the label's own markup has links, <c>&lt;a href=name&gt;words&lt;/a&gt;</c>: their tags are typed whole.</summary>
    protected internal virtual bool HasLinks => false;

    protected override void PopulateMesh(UiMesh mesh)
    {
        UpdateLayout();
        if (pixels == 0)
            pixels = Canvas?.Root.PixelsPerUnit ?? 1;
        Outline? outline = null;
        foreach (var c in GameObject.Components)
            if (c is Outline { IsActive: true } found)
                outline ??= found;
        if (!Layout.AddGlyphs(mesh, pixels, Color, outline))
            CanvasFrame.FinishNextFrame(this);
    }

    /// <summary>Updates <see cref="Layout"/> now, for callers that need glyph positions before the next drawing.</summary>
    internal void UpdateLayout() => Layout.Build(ShownText, Settings(), Rect.Rect);

    /// <summary>
    /// Lays out another text in this label's rectangle, also the lines that it has no room for. The result is valid until any label is
    /// measured again.
    /// </summary>
    internal TextLayout LayOut(string other)
    {
        measuring.Build(other, Settings() with { Truncate = false }, Rect.Rect);
        return measuring;
    }

    internal Font FontInUse => Font != null ? Font : Font.Default;
    internal override bool HasPages => true;

    /// <summary>
    /// Snaps the label to whole pixels. A label that stays at another size than its glyphs were drawn for is rebuilt; while it grows or
    /// shrinks it is stretched.
    /// </summary>
    internal void BeforeDrawing(Canvas root, ref Matrix4x4 place)
    {
        var rootPlace = root.Transform.LocalToWorld;
        float unit = Height(rootPlace);
        float now = unit > 0 ? root.PixelsPerUnit * Height(place) / unit : 0;
        if (now <= 0)
            return;
        if (Math.Abs(now / pixels - 1) > 0.01f)
        {
            if (now == lastPixels)
            {
                pixels = now;
                MarkVerticesDirty();
            }
            lastPixels = now;
            return;
        }
        lastPixels = now;
        if (!root.IsFlat || Math.Abs(place.M12 * rootPlace.M11 - place.M11 * rootPlace.M12) > 1e-5f * unit * unit)
            return;
        var origin = root.Transform.InverseTransformPoint(place.Translation);
        float x = root.PixelOrigin.X + origin.X * root.PixelsPerUnit;
        float y = root.PixelOrigin.Y + origin.Y * root.PixelsPerUnit;
        var shift = new Vector3(MathF.Round(x) - x, MathF.Round(y) - y, 0) / root.PixelsPerUnit;
        place.Translation += Vector3.TransformNormal(shift, rootPlace);

        static float Height(in Matrix4x4 m) => MathF.Sqrt(m.M21 * m.M21 + m.M22 * m.M22 + m.M23 * m.M23);
    }

    static readonly TextLayout measuring = new();
    string content = "";

    /// <summary>The real pixels for one unit that the glyphs are drawn for.</summary>
    float pixels;

    /// <summary>The real pixels for one unit at which the screen last showed the label.</summary>
    float lastPixels;
    int settingsVersion;
    Measured natural;
    Measured wrapped;

    /// <summary>A measured size, cached while text, settings and width stay the same.</summary>
    struct Measured
    {
        string? text;
        Font? font;
        int version;
        float width;
        Vector2 size;

        public Vector2 Get(Text label, float width)
        {
            var used = label.FontInUse;
            if (text == label.content && ReferenceEquals(font, used) && version == label.settingsVersion && this.width == width)
                return size;
            text = label.content;
            font = used;
            version = label.settingsVersion;
            this.width = width;
            return size = label.Measure(label.ShownText, width);
        }
    }

    TextSettings Settings() =>
        new(
            FontInUse,
            FontSize,
            (Bold ? GlyphStyle.Bold : 0) | (Italic ? GlyphStyle.Italic : 0),
            RichText,
            Alignment,
            LineSpacing,
            HorizontalOverflow == HorizontalOverflow.Wrap,
            VerticalOverflow == VerticalOverflow.Truncate
        );

    void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        settingsVersion++;
        MarkVerticesDirty();
        MarkLayoutDirty();
    }
}
