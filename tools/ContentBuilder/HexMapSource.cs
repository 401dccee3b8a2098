namespace ContentBuilder;

/// <summary>
/// A hexagonal map as a square drawing. A legend line gives a character its ground picture and its walk level, <c>~ 3 1</c>; a row of the
/// drawing begins with "|". The source becomes the ground file and the path file.
/// </summary>
public static class HexMapSource
{
    /// <param name="pictures">Gets the ground pictures that the legend names, each with its file and line.</param>
    public static (byte[] Ground, byte[] Path) Compile(string file, List<(string Picture, string Place)>? pictures = null)
    {
        var legend = new Dictionary<char, (ushort Ground, byte Level)>();
        var rows = new List<(string Cells, string Place)>();
        foreach (var (index, line) in Files.ReadLines(file).Index())
        {
            string place = $"{file}({index + 1})";
            string[] words = line.Split("//")[0].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (line.StartsWith('|'))
                rows.Add((line[1..], place));
            else if (
                words is [[var sign], var first, var second]
                && ushort.TryParse(first, out ushort id)
                && byte.TryParse(second, out byte level)
            )
            {
                legend[sign] = (id, level);
                if (id != 0) // nothing is drawn
                    pictures?.Add((first, place));
            }
            else if (words.Length > 0)
                throw new SourceException(place, "expected a character, its ground picture and its walk level");
        }

        using BinaryWriter ground = Begin(rows.Count);
        using BinaryWriter path = Begin(rows.Count);
        foreach (var (cells, place) in rows)
        {
            if (cells.Length != rows.Count)
                throw new SourceException(place, $"the map is square: a row has {rows.Count} cells, this one {cells.Length}");
            foreach (char sign in cells)
            {
                if (!legend.TryGetValue(sign, out var cell))
                    throw new SourceException(place, $"\"{sign}\" is not in the legend");
                ground.Write(cell.Ground);
                path.Write(cell.Level);
            }
        }
        return (((MemoryStream)ground.BaseStream).ToArray(), ((MemoryStream)path.BaseStream).ToArray());
    }

    static BinaryWriter Begin(int side)
    {
        var writer = new BinaryWriter(new MemoryStream());
        writer.Write((ushort)side);
        writer.Write((ushort)side);
        return writer;
    }
}
