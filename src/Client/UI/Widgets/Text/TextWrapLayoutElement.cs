namespace uiext;

/// <summary>Makes the label beside it as wide as its words, up to a greatest width at which it wraps. Link tags take no room.</summary>
public class TextWrapLayoutElement : LayoutElement
{
    /// <summary>The layout priority, above that of the label itself and of a plain layout element.</summary>
    const int Priority = 2;

    [Authored]
    public float maxWidth;

    readonly LinkMarkup markup = new();
    Text? txt;

    public TextWrapLayoutElement() => LayoutPriority = Priority;

    public override void CalculateInputHorizontal()
    {
        if (txt != null)
            PreferredWidth = Math.Min(txt.Measure(markup.Read(txt.text)).X, maxWidth);
    }

    public override void CalculateInputVertical()
    {
        if (txt != null)
            PreferredHeight = txt.Measure(markup.Read(txt.text), txt.Rect.Size.X).Y;
    }

    protected override void OnCreated() => txt = GetComponent<Text>();
}
