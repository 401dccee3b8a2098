/*
 * Collects assets and file contents through chained Add calls, and Write then packs them into a
 * zip archive whose "bundle.json" lists name, format, dependencies and assets. The list and the
 * contents are kept apart, so an asset can name an entry that is not there, and several sprites
 * can share one picture.
 */
using System.IO.Compression;
using System.Text;
using System.Text.Json;

namespace Engine.Tests;

/// <summary>Writes bundles as the content builder does, and spoils them on demand.</summary>
public sealed class BundleMaker(string name, params string[] dependencies)
{
    readonly List<object> assets = [];
    readonly Dictionary<string, byte[]> files = [];

    public int Format { get; init; } = 1;

    public BundleMaker Add(string asset, string kind, string file, byte[]? content = null)
    {
        assets.Add(
            new
            {
                name = asset,
                kind,
                file,
            }
        );
        // Without content the asset is listed but its file is not written, which makes a bundle
        // that names an absent entry.
        if (content != null)
            files[file] = content;
        return this;
    }

    public BundleMaker Add(string asset, string kind, string text) => Add(asset, kind, $"{asset}.{kind}.xml", Encoding.UTF8.GetBytes(text));

    /// <summary>Adds sprites: squares of 4 x 4 pixels side by side, red and jade, with a gap of one pixel.</summary>
    public BundleMaker AddSprites(params string[] names)
    {
        files["0.png"] = Picture();
        // Each square starts 5 pixels after the last: x = 0, then x = 5. The picture is 9 pixels
        // wide, so only two names fit.
        for (int i = 0; i < names.Length; i++)
            assets.Add(
                new
                {
                    name = names[i],
                    kind = "sprite",
                    file = "0.png",
                    rect = new[] { i * 5, 0, 4, 4 },
                    offset = new[] { 1, 2 },
                    size = new[] { 8, 9 },
                    pivot = new[] { 0.5, 0 },
                    border = new[] { 1, 1, 1, 1 },
                    ppu = 200,
                }
            );
        return this;
    }

    public static byte[] Picture()
    {
        var t = new Texture2D(9, 4);
        for (int i = 0; i < 36; i++)
            t.SetPixel(
                i % 9,
                i / 9,
                i % 9 < 4 ? Color.Red
                    : i % 9 > 4 ? new(0, 1, 0)
                    : Color.Clear
            );
        return t.EncodePng();
    }

    public string Write(string folder)
    {
        // The file lies directly in the folder, while "bundle.json" keeps the name with its
        // slashes.
        string path = Path.Combine(folder, name.Replace('/', '_'));
        // The archive's directory is written when this is disposed, so the file is complete only
        // after Write returns. Create mode throws if the file exists.
        using var zip = ZipFile.Open(path, ZipArchiveMode.Create);
        Entry(
            "bundle.json",
            JsonSerializer.SerializeToUtf8Bytes(
                new
                {
                    format = Format,
                    name,
                    deps = dependencies,
                    assets,
                }
            )
        );
        foreach (var (file, content) in files)
            Entry(file, content);
        return path;

        void Entry(string file, byte[] content)
        {
            // A ".png" entry is stored as it is, so a test can find its bytes in the finished file
            // and change them.
            var entry = zip.CreateEntry(file, file.EndsWith(".png") ? CompressionLevel.NoCompression : CompressionLevel.Optimal);
            entry.LastWriteTime = new DateTime(2000, 1, 1); // equal contents have equal checksums, whenever they are written
            // Must be closed before the next entry is opened, as an archive being created allows
            // one open entry at a time.
            using var s = entry.Open();
            s.Write(content);
        }
    }
}
