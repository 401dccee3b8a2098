using System.Text.RegularExpressions;

/// <summary>Makes the eight-digit colour tags of a label follow its own opacity, so that a fading text fades as a whole.</summary>
public partial class RichTextAlphaUpdater : Component
{
    const int ColorMax = 255;

    /// <summary>The label to update: that of the same object, unless the template names another.</summary>
    [Authored]
    public Text? Txt;

    protected override void OnEnabled()
    {
        if (Txt == null)
            Txt = GetComponent<Text>();
        if (Txt == null)
            return;
        Txt.VerticesDirty += OnVerticesDirty;
        Txt.MarkVerticesDirty();
    }

    protected override void OnDisabled()
    {
        if (Txt is not null)
            Txt.VerticesDirty -= OnVerticesDirty;
    }

    /// <summary>
    /// Writes the alpha into the colour tags without marking the label dirty: its mesh is about to be built anyway, and its layout stays.
    /// </summary>
    void OnVerticesDirty()
    {
        int alpha = Math.Clamp((int)(Txt!.Color.A * ColorMax), 0, ColorMax);
        Txt.SetContentSilently(AlphaDigits().Replace(Txt.text, alpha.ToString("x2")));
    }

    [GeneratedRegex("(?<=<color=#[a-f0-9]{6})[a-f0-9]{2}(?=>)", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex AlphaDigits();
}
