/// <summary>
/// The two tables of the combat font, read once a run: how a text is put together, and which sprite shows a sign or digit.
/// </summary>
static class FightFont
{
    public const string ATLAS = "fightfont";

    static readonly Dictionary<int, Layout> layouts = [];
    static readonly Dictionary<string, string> sprites = [];
    static readonly Dictionary<(int ImageType, int Digit), string> digitSigns = [];

    /// <summary>Returns the layout of a row of <see cref="FightFloatingFontConfig"/>; null for an unknown row.</summary>
    public static Layout? LayoutOf(int id)
    {
        if (layouts.TryGetValue(id, out var known))
            return known;
        if (ConfigAsset.Instance.GetById<FightFloatingFontConfig>(id) is not { } row)
            return null;
        Part[] parts = [.. (row.name ?? "").Split('#', StringSplitOptions.RemoveEmptyEntries).Select(ReadPart)];
        return layouts[id] = new Layout(parts, row.fontSize / 100f, row.fontSpace);
    }

    public static string? SpriteOf(string? sign)
    {
        ReadGlyphs();
        return sign != null ? sprites.GetValueOrDefault(sign) : null;
    }

    public static string? SignOfDigit(int imageType, int digit)
    {
        ReadGlyphs();
        return digitSigns.GetValueOrDefault((imageType, digit));
    }

    /// <summary>The digits of a whole number of any length, without sign and leading zeros; none for any other text.</summary>
    public static ReadOnlySpan<char> DigitsOf(string? text)
    {
        var number = text.AsSpan().Trim();
        if (number is ['+' or '-', ..])
            number = number[1..];
        if (number.IsEmpty || !number.TrimStart("0123456789").IsEmpty)
            return [];
        var digits = number.TrimStart('0');
        return digits.IsEmpty ? "0" : digits;
    }

    public static void Reset()
    {
        layouts.Clear();
        sprites.Clear();
        digitSigns.Clear();
    }

    /// <summary>Parses one part of a layout: "{2}" stands for the number, in the digits of image type 2; anything else is a sign.</summary>
    static Part ReadPart(string text) =>
        text.Contains('{') ? new Part(null, int.Parse(text.Replace("{", "").Replace("}", ""))) : new Part(text, 0);

    /// <summary>Reads the glyph table once. When several rows name one glyph, the first counts.</summary>
    static void ReadGlyphs()
    {
        if (sprites.Count > 0)
            return;
        foreach (var row in ConfigAsset.Instance.GetAll<FightFontImageConfig>().Where(row => row.sign != null))
        {
            sprites.TryAdd(row.sign, row.image ?? "");
            digitSigns.TryAdd((row.imageType, row.signType), row.sign);
        }
    }

    /// <param name="Space">The gap between glyphs, in interface units.</param>
    public sealed record Layout(Part[] Parts, float Scale, int Space);

    /// <summary>One part of a layout: a sign, or the text's number when the sign is null.</summary>
    public readonly record struct Part(string? Sign, int ImageType);
}
