/*
 * Ties each kind of bundle entry to its type, a decoder, a finisher and a placeholder. AssetStore
 * picks an entry by type through Fits and CanBecome, lets Decode turn the file into an
 * intermediate object, and passes that to Finish, which may ask the store for further assets. When
 * either step fails, the store turns to Placeholder. A kind missing from the table is read as XML
 * and fills an instance of the class that ComponentRegistry has under that name.
 */
namespace Engine;

/// <summary>
/// The kinds of assets that a bundle may hold. A worker decodes the file, and the main thread makes the asset from the result. A kind that
/// is not listed here names an authored asset class of the game, whose fields the file fills.
/// </summary>
internal static class AssetKinds
{
    /// <summary>
    /// Runs on workers, several at a time, and therefore gets no store. Null means failure, and
    /// AssetStore then skips the finisher.
    /// </summary>
    delegate object? Decoder(byte[] bytes, SourceFile file, AssetEntry entry);
    /// <summary>
    /// Receives just what the decoder of the same kind returned, which is why the finishers can
    /// cast it. Change the two together.
    /// </summary>
    delegate EngineObject? Finisher(object decoded, SourceFile file, AssetEntry entry, AssetStore store);

    /// <summary>
    /// Type is stated separately because Fits must know it before any file is read.
    /// </summary>
    sealed record Kind(Type Type, Decoder Decode, Finisher Finish, Func<EngineObject?> Placeholder);

    /// <summary>
    /// Kinds are matched with their exact case. Two kinds may share a type, as "template" and
    /// "model" do; AssetStore.Find then takes the first fitting entry of that name. Models and
    /// fonts pass their bytes through the decoder, so their real reading happens on the main
    /// thread. Sprites and textures do not reach their finisher through AssetStore.Make, which
    /// works with the decoded page and Cut instead.
    /// </summary>
    static readonly Dictionary<string, Kind> known = new()
    {
        ["template"] = new(
            typeof(GameObject),
            Xml,
            (x, file, _, store) => Templates.Build(file, (XmlNode)x, store.Refer),
            Templates.NewPlaceholder
        ),
        ["model"] = new(
            typeof(GameObject),
            (bytes, _, _) => bytes,
            (bytes, file, e, store) => Named(Models.Read((byte[])bytes, file.Name, store.Pictures), e),
            () => GameObject.NewTemplate("")
        ),
        ["clips"] = new(
            typeof(MotionAsset),
            (bytes, file, _) => new MotionAsset(Models.ReadClips(bytes, file.Name)),
            Ready,
            () => new MotionAsset()
        ),
        ["scene"] = new(typeof(SceneAsset), Xml, (x, file, _, store) => new SceneAsset(file, (XmlNode)x, store.Refer), () => null),
        ["sprite"] = new(typeof(Sprite), Picture, Ready, () => Sprite.Of(Texture2D.Missing)),
        ["texture"] = new(typeof(Texture2D), Picture, Ready, () => Texture2D.Missing),
        ["mesh"] = new(typeof(Mesh), (bytes, _, _) => MeshFile.Read(bytes), Ready, () => new Mesh()),
        ["material"] = new(
            typeof(Material),
            Xml,
            (x, file, _, store) => MaterialFile.Build(file, (XmlNode)x, store.Refer),
            () => new Material(Shader.Find("UI/Default"))
        ),
        ["animator"] = new(
            typeof(AnimatorController),
            Xml,
            (x, file, e, store) => AnimatorFile.Build(file, (XmlNode)x, e.Name, store),
            () => new AnimatorController()
        ),
        ["motion"] = new(
            typeof(MotionAsset),
            (bytes, file, _) => MotionFile.Read(file, Text(bytes)),
            (motion, _, _, store) => MotionFile.Connect((MotionAsset)motion, store.Refer),
            () => new MotionAsset()
        ),
        ["curve"] = new(
            typeof(CurveData),
            (bytes, _, _) =>
                new CurveData
                {
                    cure = ValueReader.ReadCurve(Text(bytes)) ?? throw new InvalidDataException("a curve has lines of two or four numbers"),
                },
            Ready,
            () => new CurveData()
        ),
        ["text"] = new(typeof(TextAsset), (bytes, _, e) => new TextAsset(e.Name, bytes), Ready, () => new TextAsset("", [])),
        ["font"] = new(
            typeof(Font),
            (bytes, _, _) => bytes,
            (bytes, file, e, _) => Named(Font.FromBytes((byte[])bytes, file.Name), e),
            () => Font.Default
        ),
        ["sound"] = new(
            typeof(AudioClip),
            (bytes, file, e) => Named(AudioClip.FromBytes(bytes, file.Name, stream: bytes.Length > StreamedSound), e),
            Ready,
            () => null
        ),
        ["shader"] = new(typeof(Shader), (_, _, _) => "", (_, _, e, _) => Shader.Find(e.Name), () => null),
        ["manifest"] = new(typeof(BundleManifest), (bytes, _, _) => BundleManifest.Read(bytes), Ready, () => null),
    };

    /// <summary>Sound files of more bytes than this are decoded while they play.</summary>
    const int StreamedSound = 1 << 20;

    /// <summary>
    /// A request for a base type also fits. An entry whose kind has no usable type fits nothing.
    /// </summary>
    public static bool Fits(AssetEntry entry, Type type) => TypeOf(entry) is { } own && type.IsAssignableFrom(own);

    /// <summary>Whether the entry can be converted to the type: a whole texture serves as a sprite.</summary>
    public static bool CanBecome(AssetEntry entry, Type type) => entry.Kind == "texture" && type == typeof(Sprite);

    public static object? Decode(AssetEntry entry, Func<string, byte[]> read, string label)
    {
        var decode = known.TryGetValue(entry.Kind, out var kind) ? kind.Decode : Xml;
        // A shader may have no file, so nothing is read for it; its decoder returns "" because
        // null would count as failure. The read callback need not touch the bundle: for pictures
        // AssetStore passes one that returns bytes it has already read.
        return decode(entry.File == "" && entry.Kind == "shader" ? [] : read(entry.File), Source(entry, label), entry);
    }

    public static EngineObject? Finish(AssetEntry entry, object decoded, AssetStore store)
    {
        var file = Source(entry, store.Label);
        var made = known.TryGetValue(entry.Kind, out var kind)
            ? kind.Finish(decoded, file, entry, store)
            : Authored(entry, (XmlNode)decoded, file, store);
        // An asset that was already named, by its reader or by Named, keeps that name.
        if (made is not null && made.Name == "")
            made.Name = entry.Name;
        return made;
    }

    /// <summary>Returns the stand-in for a damaged asset; null for kinds that have none.</summary>
    public static EngineObject? Placeholder(AssetEntry entry)
    {
        // An unlisted kind gets an instance of its class with no fields filled from the file.
        // AssetStore caches a placeholder like the real asset, so the damaged file is not read
        // again while it is held; where this returns null, the next request tries anew.
        var made = known.TryGetValue(entry.Kind, out var kind)
            ? kind.Placeholder()
            : ComponentRegistry.Find(entry.Kind)?.Create?.Invoke() as EngineObject;
        if (made is not null && made.Name == "")
            made.Name = entry.Name;
        return made;
    }

    /// <summary>Whether the asset is a shader or a placeholder that all bundles share, and so outlives every bundle.</summary>
    public static bool IsShared(EngineObject asset) =>
        ReferenceEquals(asset, Texture2D.Missing) || ReferenceEquals(asset, Font.Default) || asset is Shader;

    /// <summary>
    /// The entry's rectangle, border and offset were measured on the real page and would not match
    /// the missing picture, so the sprite then shows that picture whole. It keeps the entry's
    /// pivot, name and size.
    /// </summary>
    public static Sprite Cut(AssetEntry e, Texture2D page) =>
        ReferenceEquals(page, Texture2D.Missing)
            ? new Sprite(page, new(0, 0, page.Width, page.Height), e.Pivot, e.PixelsPerUnit) { Name = e.Name, Size = e.Size }
            : new Sprite(page, e.Rect, e.Pivot, e.PixelsPerUnit, e.Border)
            {
                Name = e.Name,
                Size = e.Size,
                TextureOffset = e.Offset,
            };

    static Type? TypeOf(AssetEntry entry)
    {
        if (known.TryGetValue(entry.Kind, out var kind))
            return kind.Type;
        // For an unregistered kind the type is null, IsAssignableFrom(null) is false, and the
        // result is null. Component classes are excluded even though the registry has them.
        var type = ComponentRegistry.Find(entry.Kind)?.Type;
        return typeof(EngineObject).IsAssignableFrom(type) && !typeof(Component).IsAssignableFrom(type) ? type : null;
    }

    static SourceFile Source(AssetEntry entry, string label) => new($"{label}, {entry.File}");

    /// <summary>
    /// StreamReader assumes UTF-8 and drops a byte order mark, which would otherwise stand before
    /// the first word of the text.
    /// </summary>
    static string Text(byte[] bytes) => new StreamReader(new MemoryStream(bytes)).ReadToEnd();

    /// <summary>
    /// AssetStore recognises an XmlNode result and searches its attributes for references to decode
    /// in advance. A kind decoded to something else, such as "motion", does not get this head
    /// start.
    /// </summary>
    static object? Xml(byte[] bytes, SourceFile file, AssetEntry entry) => XmlNode.Read(file, bytes);

    static object? Picture(byte[] bytes, SourceFile file, AssetEntry entry)
    {
        var picture = Texture2D.Decode(bytes, file.Name);
        if (picture is null)
            return null;
        Describe(picture, entry);
        return picture;
    }

    /// <summary>Gives a picture what the bundle's list says of it.</summary>
    public static void Describe(Texture2D picture, AssetEntry entry)
    {
        // A page can hold many sprites and is decoded under its first entry, so it is named after
        // the file and not after that one sprite.
        picture.Name = entry.Kind == "texture" ? entry.Name : entry.File;
        if (entry.Repeats)
            picture.Wrap = TextureWrap.Repeat;
    }

    /// <summary>Gives an asset its own name. The reader got that of the file, for its error lines.</summary>
    static T? Named<T>(T? asset, AssetEntry entry)
        where T : EngineObject
    {
        // A reader's null passes through unchanged, so the caller still sees the failure.
        asset?.Name = entry.Name;
        return asset;
    }

    /// <summary>
    /// Serves the kinds whose decoder already makes the finished asset.
    /// </summary>
    static EngineObject? Ready(object decoded, SourceFile file, AssetEntry entry, AssetStore store) => (EngineObject)decoded;

    static EngineObject? Authored(AssetEntry entry, XmlNode root, SourceFile file, AssetStore store)
    {
        // A kind without a registered way to create it, or one that does not create an
        // EngineObject, gives null.
        if (ComponentRegistry.Find(entry.Kind) is not { Create: { } create } type || create() is not EngineObject asset)
            return null;
        new RecordReader(file, Refer).Fill(asset, type, root);
        return asset;

        // Text without a leading '@' is not looked up and becomes a fault. So does an asset whose
        // references lead back to itself, because AssetStore.Get returns null for an entry it is
        // still making.
        EngineObject? Refer(string reference, Type wanted, out string? fault)
        {
            var found = reference.StartsWith('@') ? store.Refer(reference, wanted) : null;
            fault = found is null ? $"there is no {wanted.Name} {reference}" : null;
            return found;
        }
    }
}
