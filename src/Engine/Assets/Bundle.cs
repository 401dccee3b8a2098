namespace Engine;

/// <summary>
/// A file of assets, for the main thread only. Whoever opens a bundle unloads it. Asynchronous requests finish in a later frame.
/// </summary>
public sealed class Bundle : EngineObject
{
    static readonly List<Bundle> open = [];
    BundleFile file;

    Bundle(BundleFile file)
    {
        this.file = file;
        Name = file.Name;
        Store = NewStore();
        open.Add(this);
    }

    /// <summary>Opens a bundle. Returns null and logs one line when the file is missing or damaged.</summary>
    public static Bundle? Open(string file) => OpenFile(file) is { } opened ? new Bundle(opened) : null;

    public static AsyncOp<Bundle> OpenAsync(string file)
    {
        var op = new AsyncOp<Bundle>(late => late.Unload());
        ThreadPool.QueueUserWorkItem(_ =>
        {
            BundleFile? opened = null;
            string? fault = null;
            try
            {
                opened = new BundleFile(file);
            }
            catch (Exception e) // whatever it is: on this thread it would end the program
            {
                fault = Describe(file, e);
                // a cancelled open logs no fault, because the caller may have deleted the file after cancelling
                if (!op.Cancelled)
                    Log.Error(fault);
            }
            MainThread.Post(() => op.Deliver(opened == null ? null : new Bundle(opened), fault));
        });
        return op;
    }

    /// <summary>
    /// The callback that finds an open bundle by name to resolve references; set by the asset service. The first argument is the asking
    /// bundle, since two roots may hold bundles of one name. Without a resolver, any open bundle of that name serves.
    /// </summary>
    public static Func<Bundle, string, Bundle?>? Resolver { get; set; }

    /// <summary>
    /// The callback that gets the path of the bundle's file when an entry has failed its check, once for each file. The callback may return
    /// the path of another copy, which then serves this request and all later ones.
    /// </summary>
    public Func<string, string?>? FindSubstitute { get; set; }

    /// <summary>The size of the file on the disk, in bytes.</summary>
    public long FileSize => file.Size;

    public IReadOnlyList<string> AssetNames => Store.Names;

    /// <summary>Bundles that this one refers to, in order of first use.</summary>
    public IReadOnlyList<string> Dependencies => file.Dependencies;

    /// <summary>
    /// Returns the asset of a name, ignoring case; the kind follows from T. A damaged asset gives one log line and a placeholder.
    /// </summary>
    public T? Load<T>(string asset)
        where T : EngineObject => Store.Get(asset, typeof(T)) as T;

    /// <summary>
    /// Returns a sprite without waiting for a large picture: a worker decodes it, and until then the sprite draws as nothing. Size, border
    /// and pivot are right at once.
    /// </summary>
    public Sprite? LoadSpriteSoon(string asset) => Store.GetSpriteSoon(asset);

    /// <summary>
    /// Returns the asset of a name and a kind that is known at run time only; <see cref="EngineObject"/> matches any kind.
    /// </summary>
    public EngineObject? Load(string asset, Type kind) => Store.Get(asset, kind);

    /// <summary>Reads, unpacks and decodes an asset and its references on another thread.</summary>
    public AsyncOp<T> LoadAsync<T>(string asset)
        where T : EngineObject => Store.GetAsync<T>(asset, typeof(T));

    public AsyncOp<EngineObject> LoadAsync(string asset, Type kind) => Store.GetAsync<EngineObject>(asset, kind);

    public T[] LoadAll<T>()
        where T : EngineObject => Store.GetAll<T>(typeof(T));

    public EngineObject[] LoadAll(Type kind) => Store.GetAll<EngineObject>(kind);

    public bool Contains(string asset) => Store.Find(asset, typeof(EngineObject)) != null;

    /// <summary>Closes the bundle. Assets already read stay usable unless <paramref name="withAssets"/> is set.</summary>
    public void Unload(bool withAssets = false)
    {
        if (withAssets)
            Store.DestroyAll();
        DestroyImmediate(this);
    }

    internal AssetStore Store { get; private set; }

    /// <summary>The open bundles, latest first.</summary>
    internal static IEnumerable<Bundle> Opened => open.AsEnumerable().Reverse();

    internal static void Reset()
    {
        while (open.Count > 0)
            open[^1].Unload();
        Resolver = null;
    }

    private protected override void OnDestroyDone()
    {
        open.Remove(this);
        Store.Close();
        file.Dispose();
    }

    static BundleFile? OpenFile(string path)
    {
        try
        {
            return new BundleFile(path);
        }
        catch (Exception e) when (BundleFile.IsDamage(e))
        {
            Log.Error(Describe(path, e));
            return null;
        }
    }

    AssetStore NewStore() =>
        new("Bundle " + file.Name, file.Assets, file.Read, FindBundle)
        {
            Replace = ChangeToSubstitute,
            ReadAnytime = file.ReadAnytime,
            ReadStart = file.ReadStart,
        };

    AssetStore? ChangeToSubstitute()
    {
        if (FindSubstitute?.Invoke(file.Path) is not { } path || OpenFile(path) is not { } substitute)
            return null;
        file.Dispose();
        file = substitute;
        return Store = NewStore();
    }

    Bundle? FindBundle(string name)
    {
        if (name == "" || name == Name)
            return this;
        return Resolver != null ? Resolver(this, name) : open.FindLast(b => b.Name == name);
    }

    static string Describe(string file, Exception e) => $"Bundle {file}: {e.Message}";
}
