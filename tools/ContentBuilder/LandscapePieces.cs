using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Cuts a landscape into the square pieces that maps load one by one: <c>pieces="512"</c> on its root element. The pieces are numbered from
/// the top left, row by row: "trail_2_3" for row 2 and column 3, or "map1_06" with <c>numbers="running"</c>.
/// </summary>
public static class LandscapePieces
{
    /// <summary>The pixels by which neighbouring pieces overlap when they are numbered by row and column.</summary>
    const int GridOverlap = 1;

    /// <summary>Returns the pieces with their names. A landscape that names no size of pieces stays whole.</summary>
    public static IEnumerable<(string Name, SKBitmap Picture)> Cut(string file, string name, SKBitmap whole)
    {
        var root = XElement.Load(file, LoadOptions.SetLineInfo);
        if (root.Attribute("pieces") == null)
            return [(name, whole)];
        int side = (int)root.Number("pieces");
        if (side <= GridOverlap || whole.Width % side != 0 || whole.Height % side != 0)
            throw root.Fault(file, $"a picture of {whole.Width} x {whole.Height} cannot be cut into whole pieces of {side}");
        bool running = root.Text("numbers", "grid") switch
        {
            "grid" => false,
            "running" => true,
            var other => throw root.Fault(file, $"numbers=\"{other}\" is neither \"grid\" nor \"running\""),
        };

        int step = running ? side : side - GridOverlap;
        var pieces = new List<(string, SKBitmap)>();
        for (int row = 0; row < whole.Height / side; row++)
        for (int column = 0; column < whole.Width / side; column++)
        {
            var piece = new SKBitmap();
            whole.ExtractSubset(piece, SKRectI.Create(column * step, row * step, side, side));
            pieces.Add((running ? $"{name}_{pieces.Count + 1:00}" : $"{name}_{row + 1}_{column + 1}", piece));
        }
        return pieces;
    }
}
