/*
 * Compiles a text map in two steps. Read goes through the lines, follows "use" into a part, and
 * collects the rows of the drawing and the layer lines. Build then checks the drawing and turns
 * the layer lines into layers, in order, because tile ids run on from one to the next. Nothing is
 * built before all lines are read, so settings may also stand after the layers that they affect.
 * An instance holds the state of a single map, so Compile and PicturesOf both start with a new
 * one.
 */
using System.Buffers.Binary;
using System.Text.RegularExpressions;
using CommonLib.zlib;
using ztmap;

namespace ContentBuilder;

/// <summary>
/// Makes a tile-map file of a "*.map.txt": one drawing of characters, and for each layer a legend that says what the characters
/// mean there. docs/maps.md has the grammar.
/// </summary>
public sealed partial class MapSource
{
    /// <summary>
    /// Needs no legend, since it counts as explained from the start. A layer may still give it a
    /// meaning.
    /// </summary>
    const char Blank = '.';
    /// <summary>
    /// In a legend, stands for the signs that have no entry of their own in that layer, blanks
    /// included.
    /// </summary>
    const char Everywhere = '*';
    const int ImageLayer = 1;
    const int TileLayer = 2;

    /// <summary>
    /// A line without its comment and outer spaces, and for a row also without the "|". It keeps
    /// its file and number, so that faults found long after reading still name the right place.
    /// </summary>
    readonly record struct Line(string File, int Number, string Text)
    {
        public string[] Words => Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);

        public string Place => $"{File}({Number})";

        public SourceException Fault(string message) => new(Place, message);
    }

    readonly string parts;
    readonly Map map;
    /// <summary>
    /// Shared with the parts that a map uses: a value set before "use" fills the part's
    /// placeholders, and one set in the part holds for the lines after it.
    /// </summary>
    readonly Dictionary<string, string> placeholders = [];
    readonly List<Line> layers = [];
    readonly List<Line> rows = [];

    /// <summary>Each picture that a legend names, with the place to name in a fault.</summary>
    readonly List<(string Picture, string Place)> pictures = [];
    /// <summary>
    /// Signs that have an entry in at least one layer; Build checks the drawing against them.
    /// </summary>
    readonly HashSet<char> explained = [Blank];
    int bytesPerCell = 1;

    /// <summary>The next free tile id. Ids run on from layer to layer: the trail looks tiles up in the whole map.</summary>
    int nextId = 1;

    MapSource(string name, string parts)
    {
        this.parts = parts;
        map = new Map { version = 1, name = name };
    }

    /// <param name="parts">The folder in which "use" finds other map sources.</param>
    public static byte[] Compile(string file, string parts)
    {
        // The name ends at the first dot: "trail.map.txt" gives "trail".
        var source = new MapSource(Path.GetFileName(file).Split('.')[0], parts);
        return Bytes(source.Build(file));
    }

    /// <summary>Returns the pictures that a map draws, each with the file and line that names it.</summary>
    public static List<(string Picture, string Place)> PicturesOf(string file, string parts)
    {
        var source = new MapSource("", parts);
        // Runs the whole build, because pictures are only collected while legends are read; a
        // faulty map therefore throws here too.
        source.Build(file);
        return source.pictures;
    }

    /// <summary>Encodes a map message as the bytes of a map file.</summary>
    public static byte[] Bytes(Map map)
    {
        const int RoomForAnEntry = 1024;
        // Write needs a buffer that is large enough beforehand, so this estimates generously: the
        // cell data plus 1024 bytes for each layer, each tile and the map itself. One layer with
        // 200 bytes of data and 3 tiles gets 200 + 4 * 1024 + 1024 = 5320. The result is cut to
        // the length that Write returns.
        int room = map.layers.Sum(layer => (layer.data?.Length ?? 0) + RoomForAnEntry * (1 + (layer.tileset?.tiles.Count ?? 0)));
        byte[] buffer = new byte[room + RoomForAnEntry];
        return buffer[..map.Write(buffer)];
    }

    void Read(string file, bool usedByAnother)
    {
        int number = 0;
        foreach (string text in Files.ReadLines(file))
        {
            var line = new Line(file, ++number, text.Split("//")[0].Trim());
            // Rows skip the placeholders, so braces in a drawing are ordinary signs. The rows of a
            // part join the same drawing, at the place of its "use".
            if (line.Text.StartsWith('|'))
                rows.Add(line with { Text = line.Text[1..] });
            else if (line.Text != "")
                ReadStatement(FillPlaceholders(line), usedByAnother);
        }
    }

    void ReadStatement(Line line, bool usedByAnother)
    {
        switch (line.Words)
        {
            case ["tile", var size] when size.Split('x') is [var width, var height]:
                map.tilewidth = Number(line, width);
                map.tileheight = Number(line, height);
                break;
            case ["bytes", "1" or "2"]:
                bytesPerCell = Number(line, line.Words[1]);
                break;
            case ["set", var name, var value]:
                // A later "set" replaces the value for the lines that follow; lines already read
                // keep what was filled in.
                placeholders[name] = value;
                break;
            // A part cannot use another part: the guard sends such a line to the fault below,
            // which also rules out endless loops.
            case ["use", var name] when !usedByAnother:
                string part = Path.Combine(parts, name + ".map.txt");
                Read(File.Exists(part) ? part : throw line.Fault($"there is no part \"{name}.map.txt\""), usedByAnother: true);
                break;
            case ["layer", _, "tiles", ..] or ["layer", _, "image", _, ..]:
                // Only stored, since a layer needs the size of the finished drawing.
                layers.Add(line);
                break;
            default:
                throw line.Fault($"\"{line.Text}\" is no statement of a map");
        }
    }

    /// <summary>
    /// Filled text is not searched again, but a "set" line passes through here as well, so a value
    /// can be made from earlier ones.
    /// </summary>
    Line FillPlaceholders(Line line) =>
        line with
        {
            Text = Placeholder()
                .Replace(line.Text, m => placeholders.GetValueOrDefault(m.Groups[1].Value) ?? throw line.Fault($"nothing sets {m.Value}")),
        };

    Map Build(string file)
    {
        Read(file, usedByAnother: false);
        if (rows.Count == 0 || map.tilewidth <= 0 || map.tileheight <= 0)
            throw new SourceException(file, "a map needs a tile size and a drawing");
        // The folder in the path decides this, so the same source can pass in one place and be
        // refused in another.
        bool isWorld = file.Replace('\\', '/').Contains("/slgmap/");
        if (isWorld && bytesPerCell != 2)
            throw rows[0].Fault("a map of the world has 2 bytes a cell: write \"bytes 2\" before its drawing");
        map.width = rows[0].Text.Length;
        map.height = rows.Count;
        foreach (var row in rows)
            if (row.Text.Length != map.width)
                throw row.Fault($"this row has {row.Text.Length} cells, the first has {map.width}");
        // Select is lazy, so layers are built one by one while they are added. BuildLayer takes
        // the tileset id from the number of layers in the map; collecting them in a list first
        // would make each id 0.
        map.layers.AddRange(layers.Select(BuildLayer));
        // Has to follow the layers, which fill the set of explained signs. A sign that only "*"
        // covers still counts as unexplained.
        foreach (var row in rows)
        foreach (char sign in row.Text)
            if (!explained.Contains(sign))
                throw row.Fault($"no legend explains '{sign}'");
        return map;
    }

    Layer BuildLayer(Line line)
    {
        string[] words = line.Words;
        bool isImage = words[2] == "image";
        var layer = new Layer
        {
            name = words[1],
            type = isImage ? ImageLayer : TileLayer,
            visible = true,
            width = map.width,
            height = map.height,
            bytes_per_data = bytesPerCell,
            tileset = new Tileset
            {
                id = map.layers.Count,
                firstgid = nextId,
                tilewidth = map.tilewidth,
                tileheight = map.tileheight,
            },
        };
        if (isImage)
        {
            pictures.Add((words[3], line.Place));
            layer.tileset.imagepath = words[3];
            layer.tileset.imagewidth = map.tilewidth;
            layer.tileset.imageheight = map.tileheight;
        }

        var legend = new Dictionary<char, int[]>();
        // The legend starts after "tiles", or after the picture of an image layer.
        foreach (string word in words.Skip(isImage ? 4 : 3))
            ReadLegendEntry(line, word, layer, legend);
        // Counts from firstgid, which "first" may have changed: 100 with 2 tiles leads to 102. An
        // image layer has no tiles but still takes one id.
        nextId = layer.tileset.firstgid + Math.Max(1, layer.tileset.tiles.Count);
        explained.UnionWith(legend.Keys);
        layer.data = ZlibUtil.Compress(Cells(line, legend));
        return layer;
    }

    void ReadLegendEntry(Line line, string word, Layer layer, Dictionary<char, int[]> legend)
    {
        switch (word.Split('='))
        {
            case ["hidden"]:
                layer.visible = false;
                break;
            // Allowed only before the first sign, because tile ids are counted from firstgid as
            // soon as pictures are named.
            case ["first", var id] when legend.Count == 0:
                layer.tileset!.firstgid = Number(line, id);
                break;
            case [var signs, var meanings]:
                // Meanings are plain numbers in an image layer and pictures in a tile layer. With
                // "ab=x.png,y.png" both signs share the two values; a later entry for a sign
                // replaces the earlier one.
                int[] values =
                [
                    .. meanings.Split(',').Select(m => layer.type == ImageLayer ? Number(line, m) : TileId(line, m, layer.tileset!)),
                ];
                foreach (char sign in signs)
                    legend[sign] = values;
                break;
            default:
                throw line.Fault($"\"{word}\" is no entry of a legend");
        }
    }

    /// <summary>
    /// Returns the tile id of a picture: "road.png", or "road.png@90" for a rotated one. A picture is added to the tileset when it is first
    /// named.
    /// </summary>
    int TileId(Line line, string picture, Tileset tileset)
    {
        string[] halves = picture.Split('@');
        // No angle means 0, so "road.png" and "road.png@0" are the same tile, while "road.png@90"
        // gets an id of its own. The search covers this layer's tileset only.
        int angle = halves.Length > 1 ? Number(line, halves[1]) : 0;
        if (tileset.tiles.Find(tile => tile.imagepath == halves[0] && tile.Roteate == angle) is { } known)
            return known.id;
        if (!halves[0].EndsWith(".png"))
            throw line.Fault($"\"{picture}\" is no picture: the name ends in .png");
        pictures.Add((halves[0], line.Place));
        int id = tileset.firstgid + tileset.tiles.Count;
        tileset.tiles.Add(
            new Tiles
            {
                id = id,
                imagepath = halves[0],
                Roteate = angle,
            }
        );
        return id;
    }

    /// <summary>
    /// Writes the cells row by row from the top left, with one or two bytes each. A cell stays 0 if
    /// neither its sign nor "*" has an entry.
    /// </summary>
    byte[] Cells(Line line, Dictionary<char, int[]> legend)
    {
        // Two-byte cells are written as signed numbers, hence 32767 as the limit. The whole legend
        // is checked, even signs that the drawing lacks, so the casts below lose nothing.
        int most = bytesPerCell == 1 ? byte.MaxValue : short.MaxValue;
        foreach (int value in legend.Values.SelectMany(values => values))
            if (value < 0 || value > most)
                throw line.Fault($"a cell holds 0 to {most}, not {value}");

        byte[] cells = new byte[map.width * map.height * bytesPerCell];
        for (int y = 0; y < map.height; y++)
        for (int x = 0; x < map.width; x++)
        {
            if ((legend.GetValueOrDefault(rows[y].Text[x]) ?? legend.GetValueOrDefault(Everywhere)) is not { } values)
                continue;
            int value = values[(x + y) % values.Length]; // several values take turns, as on a chessboard
            // With a width of 10, x 3 and y 2 give index 23, which is byte 46 when a cell has two
            // bytes.
            int index = x + y * map.width;
            if (bytesPerCell == 1)
                cells[index] = (byte)value;
            else
                BinaryPrimitives.WriteInt16LittleEndian(cells.AsSpan(2 * index), (short)value);
        }
        return cells;
    }

    /// <summary>
    /// Lets negative numbers through; Build refuses them for the tile size and Cells for the
    /// values.
    /// </summary>
    static int Number(Line line, string text) =>
        int.TryParse(text, out int number) ? number : throw line.Fault($"\"{text}\" is no whole number");

    [GeneratedRegex(@"\{(\w+)\}")]
    private static partial Regex Placeholder();
}
