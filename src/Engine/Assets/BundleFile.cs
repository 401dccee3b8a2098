using System.IO.Compression;
using System.IO.Hashing;
using System.Text.Json;

namespace Engine;

/// <summary>What a bundle says of one of its assets. Sprites lie on a page that they share.</summary>
internal sealed record AssetEntry(string Name, string Kind, string File)
{
    public Rect Rect { get; init; }
    public Vector2 Offset { get; init; }
    public Vector2 Size { get; init; }
    public Vector2 Pivot { get; init; }
    public Vector4 Border { get; init; }
    public float PixelsPerUnit { get; init; }

    /// <summary>Whether the texture repeats beyond its edges.</summary>
    public bool Repeats { get; init; }
}

/// <summary>
/// An opened bundle file: a zip whose "bundle.json" lists the assets, or the plain list of all bundles of a root. Only listed entries
/// are ever read, each with its size and checksum proven. Any thread may read.
/// </summary>
internal sealed class BundleFile : IDisposable
{
    public const int MaxEntry = 64 << 20;
    public const int MaxEntries = 4096;
    const string Description = "bundle.json";

    readonly Lock gate = new();
    readonly FileStream stream;
    readonly ZipArchive? zip;

    public string Name { get; private set; }
    public string Path { get; }
    public long Size { get; }
    public string[] Dependencies { get; private set; } = [];
    public AssetEntry[] Assets { get; private set; } = [];

    /// <summary>
    /// Opens the file. Throws <see cref="IOException"/> or <see cref="InvalidDataException"/> with a message that is meant to follow the
    /// file's name.
    /// </summary>
    public BundleFile(string path)
    {
        Name = Path = path;
        // an update may replace or delete the file while it is open
        stream = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        try
        {
            Size = stream.Length;
            if (IsManifest())
            {
                Assets = [new AssetEntry("", "manifest", "")];
                return;
            }
            zip = new ZipArchive(stream, ZipArchiveMode.Read);
            if (zip.Entries.Count > MaxEntries)
                throw new InvalidDataException($"has {zip.Entries.Count} entries, allowed are {MaxEntries}");
            Describe(Read(Description));
        }
        catch (Exception e)
        {
            Dispose();
            throw e is JsonException or KeyNotFoundException or InvalidOperationException or FormatException
                ? new InvalidDataException($"{Description} is damaged: {e.Message}")
                : e;
        }
    }

    /// <summary>Whether an exception means that the file is missing, unreadable or damaged.</summary>
    public static bool IsDamage(Exception e) =>
        e is IOException or InvalidDataException or UnauthorizedAccessException or ArgumentException or NotSupportedException;

    public byte[] Read(string file)
    {
        lock (gate)
        {
            if (zip == null)
                return ReadAll();
            var entry = zip.GetEntry(file) ?? throw new InvalidDataException($"has no entry {file}");
            // a length of 2^63 or more comes as a negative one
            if (entry.Length is < 0 or > MaxEntry)
                throw new InvalidDataException($"entry {file} has {(ulong)entry.Length >> 20} MB, allowed are {MaxEntry >> 20}");
            var bytes = new byte[entry.Length];
            using var content = entry.Open();
            int read = content.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false);
            // the zip reader does not compare checksums
            if (read < bytes.Length || content.ReadByte() >= 0 || Crc32.HashToUInt32(bytes) != entry.Crc32)
                throw new InvalidDataException($"entry {file} is damaged");
            return bytes;
        }
    }

    /// <summary>Reads the first bytes of an entry, fewer when it is shorter. Their checksum is not proven.</summary>
    public byte[] ReadStart(string file, int count)
    {
        lock (gate)
        {
            using var content = (zip?.GetEntry(file) ?? throw new InvalidDataException($"has no entry {file}")).Open();
            var bytes = new byte[count];
            return bytes[..content.ReadAtLeast(bytes, count, throwOnEndOfStream: false)];
        }
    }

    /// <summary>Reads an entry even after the file was closed, for pictures that outlive their bundle.</summary>
    public byte[] ReadAnytime(string file)
    {
        try
        {
            return Read(file);
        }
        catch (ObjectDisposedException)
        {
            using var again = new BundleFile(Path);
            return again.Read(file);
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            zip?.Dispose();
            stream.Dispose();
        }
    }

    bool IsManifest()
    {
        int first = stream.ReadByte();
        stream.Position = 0;
        return first == '{';
    }

    byte[] ReadAll()
    {
        if (stream.Length > MaxEntry)
            throw new InvalidDataException("is too large for a list of bundles");
        var bytes = new byte[stream.Length];
        stream.Position = 0;
        stream.ReadExactly(bytes);
        return bytes;
    }

    void Describe(byte[] json)
    {
        using var document = JsonDocument.Parse(json);
        var root = document.RootElement;
        int format = root.GetProperty("format").GetInt32();
        if (format != 1)
            throw new InvalidDataException($"has format {format}, known is 1");
        Name = Text(root.GetProperty("name"));
        Dependencies = [.. root.GetProperty("deps").EnumerateArray().Select(Text)];
        Assets = [.. root.GetProperty("assets").EnumerateArray().Select(ReadEntry)];
        foreach (var asset in Assets)
            if (asset.File != "" && zip!.GetEntry(asset.File) == null)
                throw new InvalidDataException($"asset {asset.Name} names {asset.File}, which is not there");
    }

    static AssetEntry ReadEntry(JsonElement e)
    {
        var entry = new AssetEntry(
            Text(e.GetProperty("name")),
            Text(e.GetProperty("kind")),
            e.TryGetProperty("file", out var file) ? Text(file) : ""
        );
        if (entry.Kind == "texture")
            return entry with { Repeats = e.TryGetProperty("repeat", out var repeat) && repeat.GetBoolean() };
        if (entry.Kind != "sprite")
            return entry;
        var rect = Numbers(e, "rect", 4)!;
        var offset = Numbers(e, "offset", 2) ?? [0, 0];
        var size = Numbers(e, "size", 2) ?? [rect[2], rect[3]];
        var pivot = Numbers(e, "pivot", 2) ?? [0.5f, 0.5f];
        var border = Numbers(e, "border", 4) ?? [0, 0, 0, 0];
        return entry with
        {
            Rect = new(rect[0], rect[1], rect[2], rect[3]),
            Offset = new(offset[0], offset[1]),
            Size = new(size[0], size[1]),
            Pivot = new(pivot[0], pivot[1]),
            Border = new(border[0], border[1], border[2], border[3]),
            PixelsPerUnit = e.TryGetProperty("ppu", out var ppu) ? ppu.GetSingle() : 100,
        };
    }

    static string Text(JsonElement e) => e.GetString() ?? throw new FormatException("a text is missing");

    static float[]? Numbers(JsonElement e, string name, int count)
    {
        if (!e.TryGetProperty(name, out var list))
            return name == "rect" ? throw new FormatException("a sprite has no rect") : null;
        float[] numbers = [.. list.EnumerateArray().Select(n => n.GetSingle())];
        return numbers.Length == count ? numbers : throw new FormatException($"{name} wants {count} numbers");
    }
}
