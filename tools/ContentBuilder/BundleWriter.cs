using System.IO.Compression;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using System.Xml.Linq;

namespace ContentBuilder;

/// <summary>Gathers the assets of one bundle and the bundles that they refer to, and writes the zip file.</summary>
public sealed partial class BundleWriter(string name)
{
    const string AtlasFile = "0.png";
    static readonly DateTimeOffset epoch = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
    static readonly JsonSerializerOptions json = new() { Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    readonly JsonArray assets = [];
    readonly SortedDictionary<string, byte[]> files = new(StringComparer.Ordinal);
    readonly List<SpriteSource> sprites = [];
    readonly List<string> dependencies = [];

    /// <summary>The names of the bundles that this bundle refers to, in order of first use.</summary>
    public IReadOnlyList<string> Dependencies => dependencies;

    /// <summary>Whether templates can refer to a bundle of this name, and version lists can hold it.</summary>
    public static bool IsName(string bundle) => BundleName().IsMatch(bundle);

    public bool HasFile(string file) => files.ContainsKey(file);

    /// <summary>Adds an asset and returns its entry in the list, for further settings.</summary>
    public JsonObject Add(string asset, string kind, string file, byte[] bytes)
    {
        if (!files.TryAdd(file, bytes))
            throw new SourceException(name, $"two sources make {file}");
        if (kind == "motion") // its events may name assets
            Array.ForEach(System.Text.Encoding.UTF8.GetString(bytes).Split((char[]?)null), Refer);
        return AddFromFile(asset, kind, file);
    }

    /// <summary>Adds an asset that is read from a file of the bundle, perhaps beside another one of the same file.</summary>
    public JsonObject AddFromFile(string asset, string kind, string file)
    {
        var entry = new JsonObject
        {
            ["name"] = asset,
            ["kind"] = kind,
            ["file"] = file,
        };
        assets.Add(entry);
        return entry;
    }

    /// <summary>Adds an XML asset; the bundles of its references become dependencies.</summary>
    public void Add(string asset, string kind, string file, XElement tree)
    {
        foreach (var attribute in tree.DescendantsAndSelf().Attributes())
            Refer(attribute.Value);
        Add(asset, kind, file, Xml.Pack(tree));
    }

    public void AddSprite(SpriteSource sprite)
    {
        if (sprites.Exists(other => other.Name.Equals(sprite.Name, StringComparison.OrdinalIgnoreCase)))
            throw new SourceException(name, $"two sprites are named {sprite.Name}");
        sprites.Add(sprite);
    }

    public byte[] Finish()
    {
        if (sprites.Count > 0)
            PackSprites();
        var description = new JsonObject
        {
            ["format"] = 1,
            ["name"] = name,
            ["deps"] = new JsonArray([.. dependencies.Select(d => JsonValue.Create(d))]),
            ["assets"] = assets,
        };
        var stream = new MemoryStream();
        using (var zip = new ZipArchive(stream, ZipArchiveMode.Create, true))
        {
            Write(zip, "bundle.json", Json(description));
            foreach (var (file, bytes) in files)
                Write(zip, file, bytes);
        }
        return stream.ToArray();
    }

    public static byte[] Json(JsonObject value) => System.Text.Encoding.UTF8.GetBytes(value.ToJsonString(json));

    /// <summary>Makes the bundle of an asset reference a dependency; any other text is ignored.</summary>
    void Refer(string text)
    {
        if (AssetReference().Match(text) is not { Success: true } reference)
            return;
        string bundle = reference.Groups[1].Value.ToLowerInvariant() + ".vaskel";
        if (bundle != name && !dependencies.Contains(bundle))
            dependencies.Add(bundle);
    }

    void PackSprites()
    {
        var (texture, packed) = Atlas.Pack([.. sprites.Select(s => (s.Name, s.Picture, s.Trim))]);
        if (!files.TryAdd(AtlasFile, Builder.Png(texture)))
            throw new SourceException(name, $"{AtlasFile} is the name of the page for sprites: name the picture differently");
        foreach (var place in packed)
        {
            var sprite = sprites.First(s => s.Name == place.Name);
            assets.Add(
                new JsonObject
                {
                    ["name"] = sprite.Name,
                    ["kind"] = "sprite",
                    ["file"] = AtlasFile,
                    ["rect"] = new JsonArray(place.Rect.Left, place.Rect.Top, place.Rect.Width, place.Rect.Height),
                    ["offset"] = new JsonArray(place.Offset.X, place.Offset.Y),
                    ["size"] = new JsonArray(place.Size.Width, place.Size.Height),
                    ["pivot"] = new JsonArray(sprite.Pivot.X, sprite.Pivot.Y),
                    ["border"] = new JsonArray([.. sprite.Border.Select(b => JsonValue.Create(b * SpriteSource.Fineness))]),
                    ["ppu"] = 100 * SpriteSource.Fineness,
                }
            );
        }
    }

    static void Write(ZipArchive zip, string file, byte[] bytes)
    {
        bool packed = Path.GetExtension(file) is ".png" or ".ogg" or ".wav";
        var entry = zip.CreateEntry(file, packed ? CompressionLevel.NoCompression : CompressionLevel.Optimal);
        entry.LastWriteTime = epoch;
        using var stream = entry.Open();
        stream.Write(bytes);
    }

    [GeneratedRegex(@"^[\w/ -]+\.vaskel$")]
    private static partial Regex BundleName();

    /// <summary>Matches an asset reference, "@bundle:asset"; a clip of a motion file is "@bundle:asset/clip".</summary>
    [GeneratedRegex(@"^@([\w/ -]+):[^\s:][^:]*$")]
    private static partial Regex AssetReference();
}
