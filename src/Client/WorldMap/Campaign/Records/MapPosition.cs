/*
 * Reads the records' position texts alike under any system language.
 */
using System.Globalization;

namespace kq.bigmap;

static class MapPosition
{
    /// <summary>
    /// Parts after the second are ignored: "3,4.5,9" gives (3, 4.5).
    /// </summary>
    public static (float X, float Y) Parse(string? text) =>
        text?.Split(',') is [var x, var y, ..]
            ? (float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture))
            : throw new FormatException($"a position is written \"x,y\", not \"{text}\"");
}
