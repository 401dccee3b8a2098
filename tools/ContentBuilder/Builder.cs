using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Makes bundles of the folders named "*.vaskel" below content/ui and content/res. A file in such a folder is one asset: its name up to
/// the first dot, its kind after it. The same sources give the same bytes.
/// </summary>
public sealed partial class Builder
{
    /// <summary>Sprites are drawn finer than they are shown, for large windows.</summary>
    const int Fineness = 2;
    static readonly DateTimeOffset epoch = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
    static readonly JsonSerializerOptions json = new() { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly string content;
    readonly Palette palette;
    readonly Parts parts;

    /// <summary>Of what any bundle may use: parts, colours, and this program.</summary>
    readonly Lazy<string> partStamp;
    readonly Lazy<string> figureStamp;

    public Builder(string content)
    {
        this.content = content;
        palette = Palette.Read(Path.Combine(content, "palette.txt"));
        parts = new Parts(Path.Combine(content, "parts"), palette);
        partStamp = new(() =>
            typeof(Builder).Assembly.ManifestModule.ModuleVersionId
            + Hash(Files.Below(Path.Combine(content, "parts")).Append(Path.Combine(content, "palette.txt")))
        );
        figureStamp = new(() => Hash(Files.Below(content, "*.figure.xml")));
    }

    /// <summary>
    /// Everything as a developer's client reads it: loose files in its writable folder, which come before packaged ones.
    /// </summary>
    public void BuildLoose(string target)
    {
        BuildRoot("ui", target);
        BuildRoot("res", target);
        string scripts = Path.Combine(target, "lua");
        Files.Copy(Path.Combine(content, "lua"), scripts);
        RemoveStale(scripts, "*.lua", name => File.Exists(Path.Combine(content, "lua", name)));
        Tables.Build(Path.Combine(content, "tables"), Path.Combine(target, "data.db"));
        WriteNew(Path.Combine(target, "custom.cfg"), """{"debuglua":"true","debugres":"true","showlog":"true"}"""u8.ToArray());
        WriteNew(Path.Combine(target, "server.cfg"), "server=127.0.0.1\nport=9101\nzone=1\n"u8.ToArray());
    }

    public SKBitmap Picture(string file) =>
        file.EndsWith(".land.xml") ? new Landscape(palette, Model).Render(file)
        : file.EndsWith(".portrait.xml") ? Portrait(file)
        : new Svg(file, File.ReadAllText(file), palette).Render(Fineness);

    /// <summary>All sprites and figures in one picture, for a look at the style.</summary>
    public byte[] Sheet() => ContentBuilder.Sheet.Draw(content, palette, Picture, Model);

    public BlockModel Model(string name)
    {
        string[] found = Directory.GetFiles(content, name + ".figure.xml", SearchOption.AllDirectories);
        return found.Length == 1
            ? new BlockModel(found[0], palette, Path.Combine(content, "parts"))
            : throw new SourceException(name + ".figure.xml", found.Length == 0 ? "is missing" : "stands in several places");
    }

    /// <summary>Bundles of one root ("ui" or "res") and its manifest. Unchanged ones are left alone.</summary>
    public void BuildRoot(string root, string target)
    {
        string source = Path.Combine(content, root);
        var folders = Directory.Exists(source) ? Directory.GetDirectories(source, "*.vaskel", SearchOption.AllDirectories) : [];
        var names = folders.ToDictionary(f => Path.GetRelativePath(source, f).Replace('\\', '/').ToLowerInvariant(), f => f);
        var built = new SortedDictionary<string, (string Hash, string[] Deps)>(StringComparer.Ordinal);
        Parallel.ForEach(
            names,
            new ParallelOptions { MaxDegreeOfParallelism = 4 },
            pair =>
            {
                var (name, folder) = pair;
                string file = Path.Combine(target, root, name),
                    stampFile = Path.Combine(target, "stamps", root, name + ".txt");
                string stamp = Stamp(folder);
                string[] known = File.Exists(file) && File.Exists(stampFile) ? File.ReadAllLines(stampFile) : [];
                if (known.Length < 2 || known[0] != stamp)
                {
                    var (bytes, deps) = Build(name, folder);
                    Files.Write(file, bytes);
                    known = [stamp, Convert.ToHexStringLower(MD5.HashData(bytes)), .. deps];
                    Files.Write(stampFile, System.Text.Encoding.UTF8.GetBytes(string.Join('\n', known)));
                }
                lock (built)
                    built[name] = (known[1], known[2..]);
            }
        );
        foreach (var (name, (_, deps)) in built)
        foreach (string dep in deps)
            if (!built.ContainsKey(dep))
                throw new SourceException(root + "/" + name, $"refers to \"{dep}\", which does not exist");
        CheckCircles(root, built);
        RemoveStale(Path.Combine(target, root), "*.vaskel", built.ContainsKey);
        Files.Write(Path.Combine(target, root, root), Manifest(root, built));
    }

    static void RemoveStale(string folder, string pattern, Predicate<string> isWanted)
    {
        foreach (string file in Files.Below(folder, pattern))
            if (!isWanted(Path.GetRelativePath(folder, file).Replace('\\', '/')))
                File.Delete(file);
    }

    static void CheckCircles(string root, IReadOnlyDictionary<string, (string Hash, string[] Deps)> bundles)
    {
        var done = new HashSet<string>();
        void Visit(string name, List<string> way)
        {
            if (way.Contains(name))
                throw new SourceException(root, "bundles refer to each other in a circle: " + string.Join(" > ", way.Append(name)));
            if (!done.Add(name))
                return;
            way.Add(name);
            foreach (string dep in bundles[name].Deps)
                Visit(dep, way);
            way.RemoveAt(way.Count - 1);
        }
        foreach (string name in bundles.Keys)
            Visit(name, []);
    }

    /// <summary>What a bundle was made of: its own files, and everything that it may draw from.</summary>
    string Stamp(string folder)
    {
        string[] own = Directory.GetFiles(folder);
        string figures = own.Any(f => f.EndsWith(".land.xml") || f.EndsWith(".portrait.xml")) ? figureStamp.Value : "";
        return partStamp.Value + figures + Hash(own);
    }

    static string Hash(IEnumerable<string> files)
    {
        using var md5 = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        foreach (string f in files.Order(StringComparer.Ordinal))
        {
            md5.AppendData(System.Text.Encoding.UTF8.GetBytes(Path.GetFileName(f)));
            md5.AppendData(File.ReadAllBytes(f));
        }
        return Convert.ToHexStringLower(md5.GetHashAndReset());
    }

    (byte[] Bytes, string[] Deps) Build(string name, string folder)
    {
        var assets = new JsonArray();
        var files = new SortedDictionary<string, byte[]>(StringComparer.Ordinal);
        var deps = new List<string>();
        var sprites = new List<(string Name, SKBitmap Picture, bool Trim, float[] Border)>();

        void Asset(string asset, string kind, string file, byte[] bytes)
        {
            assets.Add(
                new JsonObject
                {
                    ["name"] = asset,
                    ["kind"] = kind,
                    ["file"] = file,
                }
            );
            files[file] = bytes;
        }

        foreach (string file in Directory.GetFiles(folder).Order(StringComparer.Ordinal))
        {
            string full = Path.GetFileName(file);
            int dot = full.IndexOf('.');
            string asset = full[..dot],
                kind = full[(dot + 1)..];
            switch (kind)
            {
                case "template.xml" or "scene.xml" or "material.xml" or "animator.xml":
                    var tree = parts.Expand(file);
                    CollectDeps(tree, name, deps);
                    Asset(asset, kind[..^4], asset + "." + kind, Text(tree));
                    break;
                case "figure.xml":
                    var (template, meshes) = FigureFiles.Make(Model(asset));
                    CollectDeps(template, name, deps);
                    Asset(asset, "template", asset + ".template.xml", Text(template));
                    Asset("blocks", "material", "blocks.material.xml", "<material shader=\"Custom/role\"/>"u8.ToArray());
                    foreach (var (mesh, bytes) in meshes)
                        Asset(mesh, "mesh", mesh + ".mesh", bytes);
                    break;
                case "svg":
                    var svg = new Svg(file, File.ReadAllText(file), palette);
                    sprites.Add((asset, svg.Render(Fineness), svg.Border.All(b => b == 0), svg.Border));
                    break;
                case "portrait.xml":
                    sprites.Add((asset, Portrait(file), true, [0, 0, 0, 0]));
                    break;
                case "texture.svg":
                    var picture = new Svg(file, File.ReadAllText(file), palette);
                    Asset(asset, "texture", asset + ".png", Png(picture.Render(Fineness)));
                    if (picture.Repeats)
                        assets[^1]!["repeat"] = true;
                    break;
                case "land.xml":
                    foreach (var (piece, part) in LandscapePieces.Cut(file, asset, new Landscape(palette, Model).Render(file)))
                        Asset(piece, "texture", piece + ".png", Png(part));
                    break;
                case "sound.txt":
                    Asset(asset, "sound", asset + ".wav", Tune.Render(file));
                    break;
                case "curve.txt":
                    Asset(asset, "curve", asset + ".txt", File.ReadAllBytes(file));
                    break;
                case "motion.txt":
                    Asset(asset, "motion", asset + ".txt", File.ReadAllBytes(file));
                    break;
                case "map.txt":
                    Asset(asset, "text", asset + ".map", MapSource.Compile(file, Path.Combine(content, "parts")));
                    break;
                case "txt":
                    Asset(asset, "text", asset + ".txt", File.ReadAllBytes(file));
                    break;
                case "font.txt":
                    Asset(asset, "font", asset + ".ttf", SystemFont.Read(file));
                    break;
                default:
                    throw new SourceException(file, $"\"{kind}\" is no kind of asset");
            }
        }
        AddSprites(assets, files, sprites);
        var description = new JsonObject
        {
            ["format"] = 1,
            ["name"] = name,
            ["deps"] = new JsonArray([.. deps.Select(d => JsonValue.Create(d))]),
            ["assets"] = assets,
        };
        return (Zip(description, files), deps.ToArray());
    }

    static void AddSprites(
        JsonArray assets,
        SortedDictionary<string, byte[]> files,
        List<(string Name, SKBitmap Picture, bool Trim, float[] Border)> sprites
    )
    {
        if (sprites.Count == 0)
            return;
        var (texture, packed) = Atlas.Pack(sprites.Select(s => (s.Name, s.Picture, s.Trim)).ToList());
        files["0.png"] = Png(texture);
        foreach (var s in packed)
        {
            float[] border = sprites.First(p => p.Name == s.Name).Border;
            assets.Add(
                new JsonObject
                {
                    ["name"] = s.Name,
                    ["kind"] = "sprite",
                    ["file"] = "0.png",
                    ["rect"] = new JsonArray(s.Rect.Left, s.Rect.Top, s.Rect.Width, s.Rect.Height),
                    ["offset"] = new JsonArray(s.Offset.X, s.Offset.Y),
                    ["size"] = new JsonArray(s.Size.Width, s.Size.Height),
                    ["pivot"] = new JsonArray(0.5, 0.5),
                    ["border"] = new JsonArray([.. border.Select(b => JsonValue.Create(b * Fineness))]),
                    ["ppu"] = 100 * Fineness,
                }
            );
        }
    }

    /// <summary>A figure from near, for cards and head icons.</summary>
    SKBitmap Portrait(string file)
    {
        var e = XElement.Load(file);
        var picture = new SKBitmap(
            new SKImageInfo(
                (int)(e.Number("width", 96) * Fineness),
                (int)(e.Number("height", 96) * Fineness),
                SKColorType.Rgba8888,
                SKAlphaType.Premul
            )
        );
        picture.Erase(SKColors.Transparent);
        BlockPainter.Paint(
            picture,
            Model(e.Attribute("name")!.Value),
            e.Number("x", 48) * Fineness,
            e.Number("y", 96) * Fineness,
            e.Number("scale", 60) * Fineness,
            e.Number("yaw", 160),
            e.Number("pitch", 8),
            palette["ink"]
        );
        return picture;
    }

    static void CollectDeps(XElement tree, string own, List<string> deps)
    {
        foreach (var a in tree.DescendantsAndSelf().SelectMany(e => e.Attributes()))
            if (AssetReference().Match(a.Value) is { Success: true } m)
            {
                string dep = m.Groups[1].Value.ToLowerInvariant() + ".vaskel";
                if (dep != own && !deps.Contains(dep))
                    deps.Add(dep);
            }
    }

    static byte[] Zip(JsonObject description, SortedDictionary<string, byte[]> files)
    {
        var stream = new MemoryStream();
        using (var zip = new ZipArchive(stream, ZipArchiveMode.Create, true))
        {
            Add("bundle.json", System.Text.Encoding.UTF8.GetBytes(description.ToJsonString(json)));
            foreach (var (file, bytes) in files)
                Add(file, bytes);

            void Add(string name, byte[] bytes)
            {
                bool packed = name.EndsWith(".png") || name.EndsWith(".ogg") || name.EndsWith(".wav");
                var entry = zip.CreateEntry(name, packed ? CompressionLevel.NoCompression : CompressionLevel.Optimal);
                entry.LastWriteTime = epoch;
                using var s = entry.Open();
                s.Write(bytes);
            }
        }
        return stream.ToArray();
    }

    static byte[] Manifest(string root, SortedDictionary<string, (string Hash, string[] Deps)> bundles)
    {
        var list = new JsonObject();
        foreach (var (name, (hash, deps)) in bundles)
            list[name] = new JsonObject { ["hash"] = hash, ["deps"] = new JsonArray([.. deps.Select(d => JsonValue.Create(d))]) };
        return System.Text.Encoding.UTF8.GetBytes(new JsonObject { ["bundles"] = list }.ToJsonString(json));
    }

    static byte[] Text(XElement tree) => System.Text.Encoding.UTF8.GetBytes(tree.ToString(SaveOptions.DisableFormatting));

    public static byte[] Png(SKBitmap picture) => picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();

    /// <summary>Settings belong to the person once they are there.</summary>
    static void WriteNew(string file, byte[] bytes)
    {
        if (!File.Exists(file))
            Files.Write(file, bytes);
    }

    [GeneratedRegex(@"^@([\w/]+):\w+$")]
    private static partial Regex AssetReference();
}
