using ztmap;

namespace kq.city;

/// <summary>The size limits for one kind of map; they differ because a cell costs more in some kinds than in others.</summary>
/// <param name="MostCells">
/// The most cells in all layers together. A file without layers counts as one layer, since the views have tables of their own.
/// </param>
public sealed record MapLimits(int MostSide, int MostCells)
{
    public const int MostLayers = 64;

    /// <summary>The limits of city and siege maps, where every cell of every layer may become a sprite at once.</summary>
    public static readonly MapLimits CityAndSiege = new(2048, 110_000);

    /// <summary>The limits of exploration maps, where every cell becomes an object and a file has at least six layers.</summary>
    public static readonly MapLimits Exploration = new(4096, 2_000_000);

    /// <summary>The limits of each of the world map's up to nine pieces: two bytes a cell, and sprites only near the screen.</summary>
    public static readonly MapLimits WorldPiece = new(2048, 6_500_000);

    /// <summary>Fails with an InvalidDataException for a map beyond the limits.</summary>
    public void Check(Map map)
    {
        int layers = map.layers.Count;
        int leastSide = layers > 0 ? 1 : 0;
        string size = $"map \"{map.name}\" has {map.width} x {map.height} cells and {layers} layers";
        if (Math.Min(map.width, map.height) < leastSide || Math.Max(map.width, map.height) > MostSide)
            throw new InvalidDataException($"{size}; each side needs 1 to {MostSide}");
        if (layers > MostLayers || map.width * map.height * Math.Max(1, layers) > MostCells)
            throw new InvalidDataException($"{size}; allowed are {MostLayers} layers with {MostCells} cells in all");
    }
}
