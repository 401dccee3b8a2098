namespace Engine;

public enum TextAlignment { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }
public enum HorizontalOverflow { Wrap, Overflow }
public enum VerticalOverflow { Truncate, Overflow }

/// <summary>A face with all its sizes; glyphs are drawn when they are first needed.</summary>
public sealed class Font : EngineObject
{
    internal Font() { }
    /// <summary>The system's face, until the game's own is there.</summary>
    public static Font Default { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    public static Font? FromBytes(byte[] file, string name) => throw new NotImplementedException();
    /// <summary>The pages of glyphs were laid out anew.</summary>
    public static event Action<Font>? TextureRebuilt { add => throw new NotImplementedException(); remove => throw new NotImplementedException(); }
    public void RequestCharacters(string characters, int size, bool bold = false) => throw new NotImplementedException();
}

public readonly record struct GlyphBox(int CharacterIndex, int Line, Rect Box, bool Visible);

/// <summary>Where each character of a laid out text stands, in the label's own space.</summary>
public sealed class TextLayout
{
    public IReadOnlyList<GlyphBox> Glyphs => throw new NotImplementedException();
    public int LineCount => throw new NotImplementedException();
    public Vector2 Size => throw new NotImplementedException();
    /// <summary>The boxes of a stretch of characters, one a line.</summary>
    public void GetBoxes(int start, int end, List<Rect> into) => throw new NotImplementedException();
    public int CharacterAt(Vector2 local) => throw new NotImplementedException();
    /// <summary>Texture coordinates of the "_" glyph, for underlines.</summary>
    public Rect UnderlineUv => throw new NotImplementedException();
}

/// <summary>Text with tags: color, size, b, i, quad. Malformed tags print as text.</summary>
public class Text : Graphic, ILayoutElement
{
    [Authored] public string text { get => Content; set => Content = value; }
    public string Content { get; set; } = "";
    [Authored] public Font? Font { get; set; }
    [Authored] public int FontSize { get; set; } = 20;
    [Authored] public bool RichText { get; set; } = true;
    [Authored] public TextAlignment Alignment { get; set; }
    [Authored] public float LineSpacing { get; set; } = 1;
    [Authored] public bool Bold { get; set; }
    [Authored] public bool Italic { get; set; }
    [Authored] public HorizontalOverflow HorizontalOverflow { get; set; }
    [Authored] public VerticalOverflow VerticalOverflow { get; set; } = VerticalOverflow.Overflow;
    [Authored] public bool BestFit { get; set; }
    [Authored] public int BestFitMinSize { get; set; } = 10;
    /// <summary>The layout that is on the screen now.</summary>
    public TextLayout Layout => throw new NotImplementedException();
    /// <summary>Changes the stored text alone; nothing is marked for rebuilding.</summary>
    public void SetContentSilently(string value) => throw new NotImplementedException();
    /// <summary>Size that a text would take in this label's settings.</summary>
    public Vector2 Measure(string value, float width = float.PositiveInfinity) => throw new NotImplementedException();

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => throw new NotImplementedException();
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;
    public virtual float PreferredHeight => throw new NotImplementedException();
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;
}

/// <summary>A rim around the glyphs of the text beside it, or shifted copies around any other graphic.</summary>
public class Outline : Component
{
    [Authored] public Color EffectColor { get; set; } = new(0, 0, 0, 0.5f);
    [Authored] public Vector2 EffectDistance { get; set; } = new(1, -1);
    [Authored] public bool UseGraphicAlpha { get; set; } = true;
}

/// <summary>One shifted copy below the graphic beside it.</summary>
public class Shadow : Component
{
    [Authored] public Color EffectColor { get; set; } = new(0, 0, 0, 0.5f);
    [Authored] public Vector2 EffectDistance { get; set; } = new(1, -1);
    [Authored] public bool UseGraphicAlpha { get; set; } = true;
}
