namespace Engine;

/// <summary>
/// The assets of one bundle, or the built-in assets. A loaded asset is cached until <see cref="Relax"/>, then only as long as somebody
/// refers to it. Workers read and decode the files of asynchronous requests; all else happens on the main thread.
/// </summary>
internal sealed class AssetStore(
    string label,
    IReadOnlyList<AssetEntry> entries,
    Func<string, byte[]> read,
    Func<string, Bundle?> findBundle
)
{
    readonly ILookup<string, AssetEntry> byName = entries.ToLookup(e => e.Name, StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<AssetEntry, Held> held = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<string, Held> pages = [];
    readonly Dictionary<AssetEntry, Task<object?>> underway = new(ReferenceEqualityComparer.Instance);
    readonly HashSet<AssetEntry> entered = new(ReferenceEqualityComparer.Instance);
    bool closed;

    /// <summary>Whether an entry of the file has failed its check. Workers set this flag too.</summary>
    volatile bool damaged;

    /// <summary>The store of another copy of the file, which has taken over. Pending requests continue in that store.</summary>
    AssetStore? successor;

    /// <summary>The callback that provides a successor store. Called once, after the first damaged entry.</summary>
    public Func<AssetStore?>? Replace { private get; set; }

    /// <summary>Reads a file even after the bundle was closed. Null when the files can always be read.</summary>
    public Func<string, byte[]>? ReadAnytime { private get; init; }

    /// <summary>Reads the first bytes of a file. Without this callback, no picture comes later than its sprite.</summary>
    public Func<string, int, byte[]>? ReadStart { private get; init; }

    public string Label => label;
    public PictureBudget Pictures { get; } = new(label);
    public string[] Names { get; } = [.. entries.Select(e => e.Name)];

    public EngineObject? Get(string name, Type type)
    {
        var asset = GetSoon(name, type);
        Complete(asset);
        return asset;
    }

    /// <summary>Returns a sprite at once. When it lies on a large picture that was not read yet, a worker starts to decode that.</summary>
    public Sprite? GetSpriteSoon(string name)
    {
        if (successor != null)
            return successor.GetSpriteSoon(name);
        if (!closed && Find(name, typeof(Sprite)) is { } entry && !IsRead(entry) && !underway.ContainsKey(PreparedAs(entry)))
            StartPage(PreparedAs(entry));
        return GetSoon(name, typeof(Sprite)) as Sprite;
    }

    public T[] GetAll<T>(Type type)
        where T : EngineObject
    {
        if (closed)
            return [];
        T[] all = [.. entries.Where(e => AssetKinds.Fits(e, type)).Select(Get).OfType<T>()];
        Array.ForEach(all, Complete);
        return FindSuccessor()?.GetAll<T>(type) ?? all;
    }

    public AssetEntry? Find(string name, Type type)
    {
        AssetEntry? other = null;
        foreach (var e in byName[name])
            if (AssetKinds.Fits(e, type))
                return e;
            else if (AssetKinds.CanBecome(e, type))
                other ??= e;
        if (other == null && type == typeof(AnimationClip) && name.LastIndexOf('/') is > 0 and var cut)
            return Find(name[..cut], typeof(MotionAsset));
        return other;
    }

    public AsyncOp<T> GetAsync<T>(string name, Type type)
        where T : EngineObject
    {
        var op = new AsyncOp<T>();
        var entry = closed ? null : Find(name, type);
        if (entry == null)
        {
            string fault = closed ? $"{label} is closed" : $"{label} has no {type.Name} '{name}'";
            Log.Warning(fault);
            op.Finish(null, fault);
            return op;
        }
        var arrival = ArrivalOf(entry);
        if (IsRead(entry) && arrival == null)
        {
            op.Finish(Get(name, type) as T);
            return op;
        }
        (arrival ?? Prepare(entry)).ContinueWith(_ => MainThread.Post(PutTogether));
        return op;

        void PutTogether()
        {
            // the assets that this one refers to are decoded by workers too
            var more = new List<Task>();
            PrepareReferences(entry, new(ReferenceEqualityComparer.Instance), more);
            if (more.Count > 0)
                Task.WhenAll(more).ContinueWith(_ => MainThread.Post(PutTogether));
            else if (closed)
                op.Deliver(null, $"{label} was closed");
            else
                op.Deliver(Get(name, type) as T, null);
        }
    }

    /// <summary>Weakens the cache: from now on each loaded asset stays only while somebody refers to it.</summary>
    public void Relax()
    {
        foreach (var h in held.Values)
            h.Strong = null;
        foreach (var h in pages.Values)
            h.Strong = null;
    }

    /// <summary>Weakens the cache for one asset, which then stays only while somebody refers to it.</summary>
    public void Relax(EngineObject asset)
    {
        foreach (var h in held.Values.Concat(pages.Values))
            if (ReferenceEquals(h.Strong, asset))
                h.Strong = null;
    }

    public void DestroyAll()
    {
        foreach (var h in held.Values.Concat(pages.Values))
            if (h.Alive is { } asset && !AssetKinds.IsShared(asset))
                EngineObject.DestroyImmediate(asset);
    }

    public void Close()
    {
        closed = true;
        foreach (var h in held.Values)
            (h.Alive as Material)?.IsUnloaded = true;
        Assets.NoteLetGo(pages.Values.Sum(h => h.Alive is Texture2D page ? 4L * page.Width * page.Height : 0));
        held.Clear();
        pages.Clear();
        underway.Clear();
    }

    /// <summary>
    /// Returns the asset of a reference such as "@atlasnew/tongyong:btn_red". A reference without a bundle name means this bundle.
    /// </summary>
    public EngineObject? Refer(string reference, Type type)
    {
        if (Target(reference, out string name) is { } store)
            return store.Get(name, type);
        Log.Error($"{label}: the bundle of {reference} is not open, it stays empty");
        return null;
    }

    AssetStore? FindSuccessor()
    {
        if (damaged && !closed && Replace is { } replace)
        {
            Replace = null;
            successor = replace();
        }
        return successor;
    }

    byte[] ReadFile(string file, Func<string, byte[]> read)
    {
        try
        {
            return read(file);
        }
        catch (Exception e) when (BundleFile.IsDamage(e))
        {
            damaged = true;
            throw;
        }
    }

    AssetStore? Target(string reference, out string name)
    {
        int colon = reference.IndexOf(':');
        name = reference[(colon + 1)..];
        return colon <= 1 ? this : findBundle(reference[1..colon].ToLowerInvariant() + ".vaskel")?.Store;
    }

    /// <summary>Returns the asset; its picture may still be with a worker.</summary>
    EngineObject? GetSoon(string name, Type type)
    {
        if (closed)
            return null;
        if (successor != null)
            return successor.GetSoon(name, type);
        if (Find(name, type) is { } entry)
        {
            var asset = Get(entry);
            return FindSuccessor() is { } next ? next.GetSoon(name, type) : Shape(asset, name, type);
        }
        Log.Warning($"{label} has no {type.Name} '{name}'");
        return null;
    }

    /// <summary>Waits for the worker that decodes the asset's picture, if there is one.</summary>
    static void Complete(EngineObject? asset) => ((asset as Sprite)?.Texture as Texture2D ?? asset as Texture2D)?.Complete();

    /// <summary>Whether the asset is available without reading the file; a sprite needs only its page.</summary>
    bool IsRead(AssetEntry entry) =>
        (held.TryGetValue(entry, out var h) && h.Alive != null) || (pages.TryGetValue(entry.File, out var page) && page.Alive != null);

    /// <summary>Returns the decoding of the entry's page, when the page was handed out before it was there.</summary>
    Task? ArrivalOf(AssetEntry entry) => pages.TryGetValue(entry.File, out var page) ? (page.Alive as Texture2D)?.Arrival : null;

    EngineObject? Get(AssetEntry entry)
    {
        if (held.TryGetValue(entry, out var known) && known.Alive is { } alive)
        {
            known.Strong = alive;
            return alive;
        }
        if (!entered.Add(entry))
        {
            Log.Error($"{label}: {entry.Name} refers to itself in a circle");
            return null;
        }
        EngineObject? made = null;
        try
        {
            made = Make(entry);
        }
        catch (Exception e)
        {
            Log.Error($"{label}, {entry.File}: {entry.Name} cannot be read: {e.Message}");
        }
        entered.Remove(entry);
        made ??= AssetKinds.Placeholder(entry);
        if (made == null)
            return null;
        held[entry] = new Held(made);
        return made;
    }

    EngineObject? Make(AssetEntry entry)
    {
        if (IsPicture(entry))
        {
            var page = Page(entry);
            return entry.Kind == "texture" ? page : AssetKinds.Cut(entry, page);
        }
        object? prepared = Take(entry);
        if (prepared is XmlNode root)
            DecodePictures(root);
        return prepared == null ? null : AssetKinds.Finish(entry, prepared, this);
    }

    Texture2D Page(AssetEntry entry)
    {
        if (pages.TryGetValue(entry.File, out var known) && known.Alive is Texture2D alive)
        {
            known.Strong = alive;
            return alive;
        }
        return KeepPage(entry, Take(entry));
    }

    Texture2D KeepPage(AssetEntry entry, object? decoded)
    {
        var page = decoded as Texture2D;
        page?.GiveUpPixels(PageSource(PreparedAs(entry)));
        page ??= Texture2D.Missing;
        pages[entry.File] = new Held(page);
        return page;
    }

    /// <summary>
    /// Decodes all pictures that a file names, itself or by the templates and materials that it refers to, on all processors. One after
    /// another, while the file is built, they would take this thread several times as long.
    /// </summary>
    void DecodePictures(XmlNode root)
    {
        var seen = new HashSet<(AssetStore, string File)>();
        var missing = new List<(AssetStore Store, AssetEntry Page)>();
        Collect(this, root);
        if (missing.Count < 2)
            return;
        var decoded = new object?[missing.Count];
        Parallel.For(0, decoded.Length, i => decoded[i] = missing[i].Store.Decode(missing[i].Page));
        for (int i = 0; i < decoded.Length; i++)
            missing[i].Store.KeepPage(missing[i].Page, decoded[i]);

        void Collect(AssetStore owner, XmlNode node)
        {
            foreach (var (_, text) in node.Attributes)
                if (text.StartsWith('@') && owner.Target(text, out string name) is { closed: false } store)
                    foreach (var entry in (store.successor ?? store).byName[name])
                        Add(store.successor ?? store, entry);
            foreach (var child in node.Children)
                Collect(owner, child);
        }

        void Add(AssetStore store, AssetEntry entry)
        {
            if (!seen.Add((store, entry.File)) || store.IsRead(entry))
                return;
            entry = store.PreparedAs(entry);
            if (entry.Kind is "template" or "material")
                CollectFrom(store, entry);
            else if (IsPicture(entry) && !store.underway.ContainsKey(entry))
                missing.Add((store, entry));
        }

        void CollectFrom(AssetStore store, AssetEntry entry)
        {
            if (store.entered.Contains(entry))
                return; // this file refers to one that waits for it
            if (!store.underway.TryGetValue(entry, out var work))
                store.underway[entry] = work = Task.FromResult(store.Decode(entry)); // its own turn takes it from there
            if (work.Result is XmlNode other)
                Collect(store, other);
        }
    }

    /// <summary>
    /// Lets a worker decode a page, if that takes long. The file's start tells the size, which the texture coordinates of the page's sprites
    /// need.
    /// </summary>
    void StartPage(AssetEntry entry)
    {
        const int LeastPixels = 512 * 512;
        if (SizeOf(entry) is not var (width, height) || Math.Min(width, height) < 1 || Math.Max(width, height) > Texture2D.MaxSide)
            return;
        if (width * height < LeastPixels)
            return;
        var decoding = Task.Run(() => Decode(entry, ReadAnytime ?? read));
        var page = Texture2D.Arriving(width, height, decoding, PageSource(entry, decoding));
        AssetKinds.Describe(page, entry);
        pages[entry.File] = new Held(page);
    }

    (int Width, int Height)? SizeOf(AssetEntry entry)
    {
        try
        {
            return PictureFile.SizeOfPng(ReadStart?.Invoke(entry.File, PictureFile.SizeEnd));
        }
        catch (Exception e) when (BundleFile.IsDamage(e))
        {
            return null; // whoever reads the whole file reports the damage
        }
    }

    /// <summary>
    /// Returns the callback that decodes a page again when its pixels are wanted after the upload. The first call takes the result of a
    /// worker, if there is one.
    /// </summary>
    Func<Texture2D?> PageSource(AssetEntry entry, Task<object?>? decoding = null) =>
        () =>
        {
            object? decoded =
                decoding != null ? decoding.Result
                : successor == null ? Decode(entry, ReadAnytime ?? read)
                : null;
            decoding = null;
            return decoded as Texture2D ?? FindSuccessor()?.DecodePage(entry.File);
        };

    Texture2D? DecodePage(string file) =>
        entries.FirstOrDefault(e => IsPicture(e) && e.File == file) is { } entry ? PageSource(entry)() : null;

    /// <summary>Returns the decoded file: a worker's result, waiting for it if necessary, or else decodes on this thread.</summary>
    object? Take(AssetEntry entry) => underway.Remove(PreparedAs(entry), out var work) ? work.Result : Decode(entry);

    Task<object?> Prepare(AssetEntry entry)
    {
        entry = PreparedAs(entry);
        if (!underway.TryGetValue(entry, out var work))
            underway[entry] = work = Task.Run(() => Decode(entry));
        return work;
    }

    /// <summary>Returns the entry under which a file is decoded: all pictures on one page share the first entry of that page.</summary>
    AssetEntry PreparedAs(AssetEntry entry) => IsPicture(entry) ? entries.First(e => IsPicture(e) && e.File == entry.File) : entry;

    static bool IsPicture(AssetEntry entry) => entry.Kind is "sprite" or "texture";

    object? Decode(AssetEntry entry) => Decode(entry, read);

    object? Decode(AssetEntry entry, Func<string, byte[]> read)
    {
        try
        {
            if (!IsPicture(entry))
                return AssetKinds.Decode(entry, file => ReadFile(file, read), label);
            byte[] file = ReadFile(entry.File, read);
            return Pictures.Allows(entry.File, file) ? AssetKinds.Decode(entry, _ => file, label) : null;
        }
        catch (ObjectDisposedException)
        {
            return null; // the bundle was closed meanwhile: nobody waits for the asset any more
        }
        catch (Exception e)
        {
            Log.Error($"{label}, {entry.File}: {e.Message}");
            return null;
        }
    }

    /// <summary>Starts decoding every asset that a decoded file refers to, recursively. Unfinished tasks are added to the list.</summary>
    void PrepareReferences(AssetEntry entry, HashSet<AssetEntry> seen, List<Task> more)
    {
        entry = PreparedAs(entry);
        if (!seen.Add(entry) || !underway.TryGetValue(entry, out var work))
            return;
        if (!work.IsCompleted)
            more.Add(work);
        else if (work.Result is XmlNode root)
            Collect(root);

        void Collect(XmlNode node)
        {
            foreach (var (_, text) in node.Attributes)
                if (text.StartsWith('@') && Target(text, out string name) is { } store)
                    store.PrepareNamed(name, seen, more);
            foreach (var child in node.Children)
                Collect(child);
        }
    }

    /// <summary>Starts decoding all assets of a name, whatever their kinds: assets of one name belong together.</summary>
    void PrepareNamed(string name, HashSet<AssetEntry> seen, List<Task> more)
    {
        foreach (var entry in byName[name])
        {
            if (ArrivalOf(entry) is { IsCompleted: false } arrival)
                more.Add(arrival);
            if (IsRead(entry))
                continue;
            Prepare(entry);
            PrepareReferences(entry, seen, more);
        }
    }

    /// <summary>Converts an asset to the wanted type: a texture to a sprite, a motion asset to one of its clips.</summary>
    static EngineObject? Shape(EngineObject? asset, string name, Type type) =>
        asset switch
        {
            Texture2D picture when type == typeof(Sprite) => Sprite.Of(picture),
            MotionAsset motions when type == typeof(AnimationClip) => motions.Clips.Find(c => name.EndsWith("/" + c.Name))
                ?? motions.Clips.FirstOrDefault(),
            _ => asset,
        };

    sealed class Held(EngineObject asset)
    {
        readonly WeakReference<EngineObject> weak = new(asset);
        public EngineObject? Strong = asset;
        public EngineObject? Alive => weak.TryGetTarget(out var a) && !a.IsDestroyed ? a : null;
    }
}
