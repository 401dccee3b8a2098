using kq.res;

/// <summary>
/// Puts sprites of atlas bundles and textures of picture bundles on display elements. A bundle is loaded when it is first needed
/// and given back once nobody has shown any of its pictures for 30 seconds; a sweep every 5 seconds sees to that.
/// </summary>
public sealed class SpritePool
{
    const float REMOVE_DELAY = 30;
    const string REASON = "SpritePool";

    public static readonly SpritePool instance = new();

    uint timeId;

    /// <summary>Opened atlases by their names.</summary>
    public readonly Dictionary<string, SpriteAsset> abDict = [];

    /// <summary>Opened picture bundles by their names.</summary>
    public readonly Dictionary<string, SpriteAsset> texDict = [];

    Sprite? nullSp;

    /// <summary>
    /// Cache of bundle names by category. Combat texts set sprites all the time, and a new name for each would be garbage.
    /// </summary>
    readonly Dictionary<string, string> abNames = [];

    /// <summary>
    /// The frame in which each bundle failed to open. A map asks for its atlas once a cell, and each try would be logged.
    /// </summary>
    readonly Dictionary<string, int> failedIn = [];

    SpritePool() { }

    public static string GetABName(string category) => "atlasnew/" + category + ".vaskel";

    public static string GetABNameOld(string category) => "atlas/" + category + ".vaskel";

    /// <summary>
    /// Shows a sprite on an <see cref="Image"/> or <see cref="SpriteRenderer"/>, the placeholder when there is none of that name. A
    /// callback gets the element and the sprite instead, and the element stays as it is. The sprite of an
    /// image has its size at once; a large page that nobody has read before is seen some frames later.
    /// </summary>
    public void SetSprite(string category, string spriteName, Component target, LuaFunctionRef? callback = null)
    {
        StartSweep();
        if (!abNames.TryGetValue(category, out string? abname))
            abNames[category] = abname = GetABName(category);
        SpriteItem? item = null;
        if (GetAsset(abDict, abname, out bool stale) is { } asset)
        {
            if (!asset.sprites.TryGetValue(spriteName, out item))
            {
                // an icon may appear late, but a piece of a map would leave a hole
                var found = target is Image ? asset.ab!.LoadSpriteSoon(spriteName) : asset.ab!.Load<Sprite>(spriteName);
                asset.sprites[spriteName] = item = new SpriteItem { picture = found ?? getNullSprite() };
            }
            item.imgs[target.InstanceId] = target;
        }
        var sprite = item != null ? item.sp : getNullSprite();
        SetObjSprite(target, sprite, callback);
        if (stale)
            LoggerHelper.Error("failed to load2 " + abname);
        else if (sprite == null)
            LoggerHelper.Error("failed to load sprite " + category + "," + spriteName);
    }

    public void SetObjSprite(Component target, Sprite? sprite, LuaFunctionRef? callback)
    {
        if (callback != null)
            callback.Call(target, sprite);
        else
            SetObjSprite(target, sprite);
    }

    public void SetObjSprite(Component target, Sprite? sprite)
    {
        if (target is Image image)
        {
            if (image.Sprite != sprite)
                image.Sprite = sprite;
        }
        else if (target is SpriteRenderer renderer && renderer.Sprite != sprite)
            renderer.Sprite = sprite;
    }

    /// <param name="category">The path of the bundle without its extension.</param>
    public void SetRawImage(string category, string texName, RawImage image)
    {
        StartSweep();
        string abname = category + ".vaskel";
        if (GetAsset(texDict, abname, out bool stale) is not { } asset)
        {
            image.Texture = null;
            LoggerHelper.Error((stale ? "failed to load2 " : "failed to load ") + abname);
            return;
        }
        if (!asset.sprites.TryGetValue(texName, out var item))
        {
            asset.sprites[texName] = item = new SpriteItem { picture = asset.ab!.Load<Texture2D>(texName) };
            if (item.picture == null)
                LoggerHelper.Error("failed to load tex " + abname + "," + texName);
            LoggerHelper.Debug($"spritepool load tex:{abname}.{texName},count:{texDict.Count},tex:{item.picture}");
        }
        item.imgs[image.InstanceId] = image;
        image.Texture = item.picture as Texture;
    }

    /// <summary>Returns whether the sprite exists, and logs nothing for a missing one: for names that come from other players.</summary>
    internal bool HasSprite(string category, string spriteName)
    {
        string abname = GetABName(category);
        if (!abDict.ContainsKey(abname) && AssetLoader2.Instance?.HasUIFile(abname) != true)
            return false;
        return GetAsset(abDict, abname, out _)?.ab!.Contains(spriteName) == true;
    }

    public bool CheckImage(string category, string spriteName) =>
        AssetLoader2.Instance?.uiLoader?.HasSprite(GetABName(category), spriteName) == true;

    /// <summary>Returns the placeholder that is shown for a missing sprite.</summary>
    public Sprite? getNullSprite()
    {
        if (nullSp == null)
            nullSp = AssetLoader2.Instance?.LoadUIAbSync(GetABName("tongyong"))?.Load<Sprite>("heidi");
        return nullSp;
    }

    public void setNullSprite(Image image) => image.Sprite = getNullSprite();

    /// <summary>Preloads all sprites of an atlas. The next sweep drops the sprites that no element shows.</summary>
    public void cacheAllSprite(string category)
    {
        string abname = GetABName(category);
        if (abDict.ContainsKey(abname) || GetAsset(abDict, abname, out _) is not { } asset)
            return;
        foreach (var sprite in asset.ab!.LoadAll<Sprite>())
            asset.sprites[sprite.Name] = new SpriteItem { picture = sprite };
    }

    /// <summary>Loads sprites of an atlas ahead. The names are separated by commas; an empty one repeats the name before it.</summary>
    public void preloadBattleSprite(string category, string names)
    {
        StartSweep();
        string abname = AssetLoader2.Instance?.CheckInUI(GetABName(category)) == true ? GetABName(category) : GetABNameOld(category);
        if (GetAsset(abDict, abname, out bool stale) is not { } asset)
        {
            LoggerHelper.Error((stale ? "failed to load2 " : "failed to load ") + abname);
            return;
        }
        string name = "";
        foreach (string piece in names.Split(','))
        {
            if (piece != "")
                name = piece;
            asset.sprites[name] = new SpriteItem { picture = asset.ab!.Load<Sprite>(name) };
        }
    }

    /// <summary>Releases every bundle.</summary>
    public void Clear()
    {
        foreach (var asset in abDict.Values.Concat(texDict.Values))
            Release(asset);
        abDict.Clear();
        texDict.Clear();
        abNames.Clear();
        failedIn.Clear();
    }

    /// <summary>Empties the pool for a restart, before the asset service goes. The next picture starts the sweep anew.</summary>
    public void Reset()
    {
        Clear();
        TimerManager2.DelTimer(TimerFun);
        timeId = 0;
        nullSp = null;
    }

    void StartSweep()
    {
        if (timeId == 0)
            timeId = TimerManager2.AddTimer(0, 5000, TimerFun);
    }

    void TimerFun()
    {
        Sweep(abDict);
        Sweep(texDict);
        failedIn.Clear();
    }

    void Sweep(Dictionary<string, SpriteAsset> assets)
    {
        foreach (var (abname, asset) in assets)
        {
            int before = asset.sprites.Count;
            foreach (var (name, item) in asset.sprites)
                if (item.IsUnused())
                    asset.sprites.Remove(name);
            if (before == 0 || asset.sprites.Count > 0)
                continue;
            Release(asset);
            assets.Remove(abname);
        }
    }

    static void Release(SpriteAsset asset)
    {
        LoggerHelper.Debug($"spritepool remove ab ref:{asset.abname}");
        AssetLoader2.Instance?.ReleaseUIAssetRef(asset.abname);
        AssetLoader2.Instance?.UnloadUIAssetBundle(asset.abname, REASON);
    }

    /// <summary>
    /// Returns the opened bundle, held by two references, or null. <paramref name="stale"/> is true when a known bundle cannot be opened
    /// again.
    /// </summary>
    SpriteAsset? GetAsset(Dictionary<string, SpriteAsset> assets, string abname, out bool stale)
    {
        stale = assets.TryGetValue(abname, out var asset);
        if (asset != null && asset.ab != null)
            stale = false;
        else
        {
            if (failedIn.TryGetValue(abname, out int frame) && frame == Time.FrameCount)
                return null;
            if (AssetLoader2.Instance?.LoadUIAbSync(abname) is not { } ab)
            {
                failedIn[abname] = Time.FrameCount;
                return null;
            }
            stale = false;
            AssetLoader2.Instance.AddUIAssetRef(abname);
            AssetLoader2.Instance.AddAssetBundleUIRef(abname, REASON);
            asset ??= assets[abname] = new SpriteAsset(abname);
            asset.ab = ab;
        }
        return asset;
    }

    /// <summary>A bundle, and the pictures that were taken from it.</summary>
    public sealed class SpriteAsset(string abname)
    {
        /// <summary>The bundle; equals null once the asset service has closed it.</summary>
        public Bundle? ab;
        public readonly string abname = abname;
        public readonly Dictionary<string, SpriteItem> sprites = [];
    }

    public sealed class SpriteItem
    {
        public EngineObject? picture;
        public Sprite? sp => picture as Sprite;
        float removeTm;

        /// <summary>The elements that were given the picture, by instance id.</summary>
        public readonly Dictionary<int, Component> imgs = [];

        /// <summary>
        /// Returns true 30 seconds after a sweep has found no user left that still shows the picture. Each sweep calls this once.
        /// </summary>
        public bool IsUnused()
        {
            if (imgs.Count == 0)
                return Time.Now > removeTm;
            foreach (var (id, user) in imgs)
                if (user == null || !Shows(user)) // a row of a list shows another picture with each turn
                    imgs.Remove(id);
            if (imgs.Count == 0)
                removeTm = Time.Now + REMOVE_DELAY;
            return false;
        }

        bool Shows(Component user) =>
            user switch
            {
                Image image => image.Sprite == picture,
                SpriteRenderer renderer => renderer.Sprite == picture,
                RawImage image => image.Texture == picture,
                _ => false,
            };
    }
}
