/*
 * Turns source folders into bundles, a manifest for each root, and the loose files beside them.
 * BuildLoose runs everything; BuildRoot builds the bundles of one root in parallel, skips those
 * whose stamp still fits, checks their references, and writes the manifest last. Within a bundle,
 * AddSource chooses by the file's kind how to convert it, with help from parts, palette and
 * figures, which all bundles share. Because results are recognised by hashes, files and names are
 * sorted wherever their order reaches the output.
 */
using System.Security.Cryptography;
using System.Text.Json.Nodes;
using System.Xml.Linq;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Makes bundles of the folders named "*.vaskel" below content/ui and content/res. A file in such a folder is one asset: its name up to
/// the first dot, its kind after it. The same sources give the same bytes.
/// </summary>
public sealed class Builder
{
    readonly string content;
    readonly Palette palette;
    readonly Parts parts;

    /// <summary>The hash of what any bundle may use: parts, colours, and this program.</summary>
    readonly Lazy<string> partStamp;
    /// <summary>
    /// The hash of the sources of all figures. Lazy works it out once, even when several builds ask
    /// at the same time, so changes made to the sources later need a new Builder.
    /// </summary>
    readonly Lazy<string> figureStamp;

    public FigureLibrary Figures { get; }

    public Builder(string content)
    {
        this.content = content;
        palette = Palette.Read(Path.Combine(content, "palette.txt"));
        parts = new Parts(Path.Combine(content, "parts"), palette);
        Figures = new FigureLibrary(content, palette);
        // The module's version id is part of the stamp, so that a changed program builds all
        // bundles anew even if no source has changed.
        partStamp = new(() =>
            typeof(Builder).Assembly.ManifestModule.ModuleVersionId
            + Hash(Files.Below(Path.Combine(content, "parts")).Append(Path.Combine(content, "palette.txt")))
        );
        figureStamp = new(() => Hash(Figures.Sources));
    }

    /// <summary>
    /// Builds all content as a developer's client reads it: loose files in its writable folder, which come before packaged ones.
    /// </summary>
    public void BuildLoose(string target)
    {
        BuildRoot("ui", target);
        BuildRoot("res", target);
        DrawWebPictures(Path.Combine(target, "web"));
        string scripts = Path.Combine(target, "lua");
        Scripts.CopyChanged(Path.Combine(content, "lua"), scripts);
        // CopyChanged brings scripts over; this takes away those whose source is gone.
        RemoveStale(scripts, "*.lua", name => File.Exists(Path.Combine(content, "lua", name)));
        Tables.Build(Path.Combine(content, "tables"), Path.Combine(target, "data.db"));
        WriteNew(Path.Combine(target, "custom.cfg"), """{"debuglua":"true","debugres":"true","showlog":"true"}"""u8.ToArray());
        WriteNew(Path.Combine(target, "server.cfg"), "server=127.0.0.1\nport=9101\nzone=1\nweb=9180\n"u8.ToArray());
    }

    /// <summary>Draws the pictures that the sample server hands out: they lie in no bundle.</summary>
    void DrawWebPictures(string target)
    {
        string sources = Path.Combine(content, "web");
        foreach (string source in Directory.Exists(sources) ? Files.Below(sources) : [])
        {
            string file = Path.Combine(target, NameOf(source) + ".png");
            // A picture that does not exist yet has a time in the year 1601, so it counts as older
            // and is drawn.
            if (File.GetLastWriteTimeUtc(file) > File.GetLastWriteTimeUtc(source))
                continue;
            // Picture makes a new bitmap, which the caller has to dispose.
            using var picture = Picture(source);
            Files.Write(file, picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
        }
    }

    /// <summary>Draws a source as one picture: a landscape, a texture, or the first sprite that the source makes.</summary>
    public SKBitmap Picture(string file) =>
        KindOf(file) switch
        {
            "land.xml" => new Landscape(palette, Model).Render(file),
            "texture.svg" => new Svg(file, Files.ReadText(file), palette).Render(SpriteSource.Fineness),
            _ => Sprites(file).FirstOrDefault()?.Picture ?? throw new SourceException(file, "is no picture"),
        };

    /// <summary>Returns the sprites that a source makes; none for other kinds of sources.</summary>
    public IEnumerable<SpriteSource> Sprites(string file) =>
        KindOf(file) switch
        {
            "svg" => [new Svg(file, Files.ReadText(file), palette).AsSprite(NameOf(file))],
            "portrait.xml" => [new(NameOf(file), Portrait(file))],
            "frames.xml" => new Frames(file, Figures).Sprites,
            "glyphs.xml" => Glyphs.Read(file, content, palette),
            _ => [],
        };

    public BlockModel Model(string name) => Figures.Find(name);

    /// <summary>Builds the bundles of one root ("ui" or "res") and its manifest. Unchanged bundles are left alone.</summary>
    public void BuildRoot(string root, string target)
    {
        string source = Path.Combine(content, root);
        var folders = Directory.Exists(source) ? Directory.GetDirectories(source, "*.vaskel", SearchOption.AllDirectories) : [];
        // A bundle is named by its path below the root, in lower case and with forward slashes,
        // for example "shop/cards.vaskel". Two folders that differ only in case make ToDictionary
        // throw.
        var names = folders.ToDictionary(f => Path.GetRelativePath(source, f).Replace('\\', '/').ToLowerInvariant(), f => f);
        foreach (var (name, folder) in names)
            if (!BundleWriter.IsName(name))
                throw new SourceException(folder, "a bundle's name has letters, digits, blanks, _ and - only");
        // Sorted, so that the manifest does not depend on which build finishes first.
        var built = new SortedDictionary<string, (string Hash, string[] Deps)>(StringComparer.Ordinal);
        // An exception from one of these builds reaches the caller inside an AggregateException.
        Parallel.ForEach(
            names,
            new ParallelOptions { MaxDegreeOfParallelism = 4 },
            pair =>
            {
                var (name, folder) = pair;
                string file = Path.Combine(target, root, name);
                string stampFile = Path.Combine(target, "stamps", root, name + ".txt");
                string stamp = Stamp(folder);
                // A stamp file holds the hash of the sources, the checksum of the bundle, and then
                // one dependency per line.
                string[] known = File.Exists(file) && File.Exists(stampFile) ? File.ReadAllLines(stampFile) : [];
                // The second comparison notices a bundle that was changed or damaged after it was
                // built. If both fit, the dependencies come from the stamp file and nothing is
                // drawn.
                if (known.Length < 2 || known[0] != stamp || known[1] != Checksum(File.ReadAllBytes(file)))
                {
                    var (bytes, deps) = Build(name, folder);
                    Files.Write(file, bytes);
                    known = [stamp, Checksum(bytes), .. deps];
                    // Written after the bundle: a run broken off in between leaves the old stamp
                    // or none, and at worst the bundle is built again.
                    Files.Write(stampFile, System.Text.Encoding.UTF8.GetBytes(string.Join('\n', known)));
                }
                // SortedDictionary does not allow writes from several threads.
                lock (built)
                    built[name] = (known[1], known[2..]);
            }
        );
        // Waits until all bundles are known, since they finish in any order. It covers unchanged
        // bundles too, whose target may have been removed, and must precede CheckCircles, which
        // looks up each dependency without asking whether it exists.
        foreach (var (name, (_, deps)) in built)
        foreach (string dep in deps)
            if (!built.ContainsKey(dep))
                throw new SourceException(root + "/" + name, $"refers to \"{dep}\", which does not exist");
        CheckCircles(root, built);
        // The pattern spares the manifest, which lies in the same folder without that ending.
        RemoveStale(Path.Combine(target, root), "*.vaskel", built.ContainsKey);
        // Comes after all checks, so that a failed build leaves the previous manifest as it was.
        Files.Write(Path.Combine(target, root, root), Manifest(root, built));
    }

    /// <summary>
    /// Deletes the files that match the pattern and are no longer wanted. The predicate gets paths
    /// relative to the folder, with forward slashes like the names of bundles.
    /// </summary>
    static void RemoveStale(string folder, string pattern, Predicate<string> isWanted)
    {
        foreach (string file in Files.Below(folder, pattern))
            if (!isWanted(Path.GetRelativePath(folder, file).Replace('\\', '/')))
                File.Delete(file);
    }

    static void CheckCircles(string root, IReadOnlyDictionary<string, (string Hash, string[] Deps)> bundles)
    {
        var done = new HashSet<string>();
        // Walks the references depth first; way holds the bundles from the start down to here.
        void Visit(string name, List<string> way)
        {
            // Must come before the look at done, which already holds every bundle on the way. If a
            // refers to b and b to a, the message ends in "a > b > a".
            if (way.Contains(name))
                throw new SourceException(root, "bundles refer to each other in a circle: " + string.Join(" > ", way.Append(name)));
            // A bundle visited earlier without an error leads into no circle, so it need not be
            // walked again.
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

    /// <summary>Returns the hash of what a bundle is made of: its own files, and everything that it may draw from.</summary>
    string Stamp(string folder)
    {
        // Files directly in the folder only: a bundle nested below it has its own stamp.
        string[] own = Directory.GetFiles(folder);
        // Only XML files and moves can draw on figures, so a changed figure leaves bundles of
        // plain pictures, sounds or texts alone.
        string figures = own.Any(f => f.EndsWith(".xml") || f.EndsWith(".moves.txt")) ? figureStamp.Value : "";
        return partStamp.Value + figures + Hash(own);
    }

    static string Checksum(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    static string Hash(IEnumerable<string> files)
    {
        using var md5 = IncrementalHash.CreateHash(HashAlgorithmName.MD5);
        // The order in which a file system lists files is not fixed, so they are sorted first.
        foreach (string f in files.Order(StringComparer.Ordinal))
        {
            // The name counts as well as the bytes, because renaming a file renames its asset. The
            // folder is left out, so the stamp does not depend on where the content lies.
            md5.AppendData(System.Text.Encoding.UTF8.GetBytes(Path.GetFileName(f)));
            md5.AppendData(File.ReadAllBytes(f));
        }
        return Convert.ToHexStringLower(md5.GetHashAndReset());
    }

    (byte[] Bytes, string[] Deps) Build(string name, string folder)
    {
        var bundle = new BundleWriter(name);
        var figures = new FigureTemplates(Figures, parts, bundle);
        // Sorted, so that assets enter the bundle in the same order on every machine.
        foreach (string file in Directory.GetFiles(folder).Order(StringComparer.Ordinal))
        {
            try
            {
                AddSource(bundle, figures, file);
            }
            catch (Exception e) when (e is FormatException or System.Xml.XmlException)
            {
                // Gives errors of format and XML the name of the source they arose in; other
                // exceptions pass unchanged.
                throw new SourceException(file, e.Message);
            }
        }
        return (bundle.Finish(), [.. bundle.Dependencies]);
    }

    void AddSource(BundleWriter bundle, FigureTemplates figures, string file)
    {
        string asset = NameOf(file);
        string kind = KindOf(file);
        // XML assets keep the name of their source, which the client reports with an error
        string source = Path.GetFileName(file);
        void AddAsItIs(string assetKind) => bundle.Add(asset, assetKind, source, File.ReadAllBytes(file));
        switch (kind)
        {
            case "template.xml" or "scene.xml":
                var tree = parts.Expand(file);
                // Figures and animations are filled into the same tree, one after the other, once
                // its parts are expanded.
                figures.Insert(tree);
                Frames.FillAnimations(tree, Path.GetDirectoryName(file)!, Figures);
                // Cuts off ".xml", so "scene.xml" becomes the kind "scene". The text kinds below
                // lose ".txt" in the same way.
                bundle.Add(asset, kind[..^4], source, tree);
                break;
            case "material.xml":
                bundle.Add(asset, "material", source, parts.Expand(file));
                break;
            case "animator.xml":
                bundle.Add(asset, "animator", source, Animator(file));
                break;
            case "asset.xml":
                var record = parts.Expand(file);
                // Here the root element of the XML names the kind of the asset.
                bundle.Add(asset, record.Name.LocalName, source, record);
                break;
            case "figure.xml":
                // The figure is found by the name of the file, not by what is in it.
                bundle.Add(asset, "template", source, figures.TemplateOf(asset));
                break;
            case "svg" or "portrait.xml" or "glyphs.xml":
                foreach (var sprite in Sprites(file))
                    bundle.AddSprite(sprite);
                break;
            case "frames.xml":
                new Frames(file, Figures).AddTo(bundle);
                break;
            case "texture.svg":
                var picture = new Svg(file, Files.ReadText(file), palette);
                // Rendered to a PNG, so the asset's file name changes its ending too.
                var entry = bundle.Add(asset, "texture", asset + ".png", Png(picture.Render(SpriteSource.Fineness)));
                if (picture.Repeats)
                    entry["repeat"] = true;
                break;
            case "land.xml":
                // One landscape becomes several textures, each under the name that Cut gives it.
                foreach (var (piece, part) in LandscapePieces.Cut(file, asset, new Landscape(palette, Model).Render(file)))
                    bundle.Add(piece, "texture", piece + ".png", Png(part));
                break;
            case "sound.txt":
                bundle.Add(asset, "sound", asset + ".wav", Tune.Render(file));
                break;
            case "curve.txt" or "motion.txt":
                bundle.Add(asset, kind[..^4], source, File.ReadAllBytes(file));
                break;
            case "moves.txt":
                bundle.Add(asset, "motion", asset + ".motion.txt", Figures.FindMoves(asset)!.Bake());
                break;
            case "map.txt":
                bundle.Add(asset, "text", asset + ".map", MapSource.Compile(file, Path.Combine(content, "parts")));
                break;
            case "hexmap.txt":
                var (ground, path) = HexMapSource.Compile(file);
                // One source makes two assets: the ground under the file's own name, the path
                // always under "path".
                bundle.Add(asset, "text", asset + ".ground", ground);
                bundle.Add("path", "text", asset + ".path", path);
                break;
            case "txt":
                bundle.Add(asset, "text", asset + ".txt", File.ReadAllBytes(file));
                break;
            case "font.txt":
                bundle.Add(asset, "font", asset + ".ttf", SystemFont.Read(file));
                break;
            case "png" or "jpg" or "jpeg" or "webp" or "bmp":
                AddAsItIs("texture");
                break;
            case "wav" or "ogg":
                AddAsItIs("sound");
                break;
            case "ttf" or "otf":
                AddAsItIs("font");
                break;
            case "mesh":
                AddAsItIs("mesh");
                break;
            case "glb":
                AddAsItIs("model");
                // A model with animations is entered a second time, as clips, under the same name
                // and source.
                if (HasAnimations(file))
                    bundle.AddFromFile(asset, "clips", source);
                break;
            default:
                // A file without a dot has an empty kind and ends up here too, so stray files in a
                // bundle's folder stop the build.
                throw new SourceException(file, $"\"{kind}\" is no kind of asset; the kind is all that follows the first dot");
        }
    }

    /// <summary>Whether a binary glTF file has animations. Its first chunk, after 20 bytes, is a JSON text that lists them.</summary>
    static bool HasAnimations(string file)
    {
        const int Start = 20;
        byte[] bytes = File.ReadAllBytes(file);
        // Bytes 12 to 15 hold the length of the first chunk. A file too short for that gets -1 and
        // is refused below, as is a length that runs past the end of the file.
        int length = bytes.Length < Start ? -1 : BitConverter.ToInt32(bytes, Start - 8);
        if (length < 0 || length > bytes.Length - Start || !bytes.AsSpan().StartsWith("glTF"u8))
            throw new SourceException(file, "is no binary glTF file");
        // A missing list and an empty one both count as no animations.
        return JsonNode.Parse(bytes.AsSpan(Start, length))?["animations"] is JsonArray { Count: > 0 };
    }

    /// <summary>
    /// For "hero.frames.xml" the name is "hero" and KindOf gives "frames.xml". The name keeps its
    /// case; the kind is lowered, so "PNG" and "png" are the same.
    /// </summary>
    static string NameOf(string file) => Path.GetFileName(file).Split('.')[0];

    static string KindOf(string file) => Path.GetFileName(file).Split('.', 2) is [_, var kind] ? kind.ToLowerInvariant() : "";

    /// <summary>
    /// Reads an animator. An animator that is <c>like</c> another in its folder has that one's graph, and clips of its own.
    /// </summary>
    XElement Animator(string file)
    {
        var own = parts.Expand(file);
        if (own.Attribute("like")?.Value is not { } like)
            return own;
        string other = Path.Combine(Path.GetDirectoryName(file)!, like + ".animator.xml");
        // The other animator is only expanded, not passed through this method, so a "like" of its
        // own is not followed.
        var graph = File.Exists(other) ? parts.Expand(other) : throw own.Fault($"there is no animator \"{like}\" beside it");
        // Without motions of its own the attribute is removed, as a null value does in LINQ to
        // XML; the other's motions are not inherited.
        graph.SetAttributeValue("motions", own.Attribute("motions")?.Value);
        return graph;
    }

    /// <summary>Draws a close-up of a figure, for cards and head icons.</summary>
    SKBitmap Portrait(string file)
    {
        // Sizes in the source are in units of the finished picture; all lengths are multiplied by
        // this, while the angles are not.
        const int fineness = SpriteSource.Fineness;
        var e = Xml.Load(file);
        var model = Figures.Find(e, "name");
        var picture = SpriteSource.Blank(e.Number("width", 96) * fineness, e.Number("height", 96) * fineness);
        // By default the figure's origin stands at the middle of the lower edge (48, 96), and at
        // scale 60 the 96 units of height show 1.6 units of the model.
        BlockPainter.Paint(
            picture,
            model.Faces(model.PoseFor(e, e.Number("from"))),
            e.Number("x", 48) * fineness,
            e.Number("y", 96) * fineness,
            e.Number("scale", 60) * fineness,
            e.Number("yaw", 160),
            e.Number("pitch", 8),
            palette["ink"]
        );
        return picture;
    }

    static byte[] Manifest(string root, SortedDictionary<string, (string Hash, string[] Deps)> bundles)
    {
        var list = new JsonObject();
        // Takes the bundles in the sorted order of their names, so that equal bundles give an
        // equal manifest.
        foreach (var (name, (hash, deps)) in bundles)
            list[name] = new JsonObject { ["hash"] = hash, ["deps"] = new JsonArray([.. deps.Select(d => JsonValue.Create(d))]) };
        return BundleWriter.Json(new JsonObject { ["bundles"] = list });
    }

    /// <summary>
    /// Leaves the picture to the caller, who still has to dispose it.
    /// </summary>
    public static byte[] Png(SKBitmap picture) => picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();

    /// <summary>Writes a settings file unless it exists: the user may have edited it.</summary>
    static void WriteNew(string file, byte[] bytes)
    {
        if (!File.Exists(file))
            Files.Write(file, bytes);
    }
}
