/// <summary>
/// Head icons for scripts: those that players have uploaded, looked up one at a time with the latest request first, and the fixed ones of
/// computer-controlled players. Every request is answered once with user id, zone, picture, sprite and "true" or "false".
/// </summary>
public class HandIconLoader : Component
{
    /// <summary>Seconds for which an icon is answered from memory without a look-up.</summary>
    public const float UPDATE_TIME_MAX = 60;
    const float TIMEOUT = 10;

    /// <summary>The longest side of a kept icon, in pixels: players upload photos at full size.</summary>
    const int KEPT_SIDE = 512;

    /// <summary>
    /// The pixel limit of all icons in memory: 128 MB, or 128 icons of the largest size. Older icons are read from the disk again.
    /// </summary>
    const int MOST_PIXELS = 32 << 20;

    static HandIconLoader? instance;

    readonly Dictionary<(bool Npc, string Zone, string Id), HandIconItem> dic = [];

    /// <summary>The icons to look up, the latest request last: it is served first, since the player may have scrolled past the others.</summary>
    readonly List<HandIconItem> waiting = [];
    PictureCache cache;
    bool loading;

    public static HandIconLoader? Instance
    {
        get
        {
            if (instance == null)
                Log.Error("HandIconLoader is  null");
            return instance;
        }
    }

    public static string rootPath => Folders.Persistent;

    /// <summary>The folder of the kept icons, and of the photos that the player has chosen.</summary>
    internal static string Folder => rootPath + "/headIcon";

    public void GetTexture(string userid, string zone, LuaFunctionRef? callback, bool force, string myid)
    {
        if (!dic.TryGetValue((false, zone, userid), out var item))
        {
            string query = $"?userid={Uri.EscapeDataString(userid)}&zoneid={Uri.EscapeDataString(zone)}&myid={Uri.EscapeDataString(myid)}";
            dic[(false, zone, userid)] = item = new HandIconItem
            {
                userid = userid,
                zone = zone,
                msg = query,
            };
        }
        item.callbacks.Enqueue(callback);
        if (item.img != null && !force && Math.Abs(Time.UnscaledNow - item.updateTm) < UPDATE_TIME_MAX)
        {
            Answer(item, true);
            return;
        }
        waiting.Remove(item);
        waiting.Add(item);
        if (!loading)
            StartTask(WorkQueue());
    }

    public void GetTexture_npc(string userid, LuaFunctionRef? callback)
    {
        if (dic.TryGetValue((true, "", userid), out var item) && item.img != null)
        {
            item.callbacks.Enqueue(callback);
            Answer(item, true);
            return;
        }
        dic[(true, "", userid)] = item = new HandIconItem { msg = $"head_img/roboot_img/{Uri.EscapeDataString(userid)}.png" };
        item.callbacks.Enqueue(callback);
        StartTask(GetImage(item, EntryOf(item, item.msg, ""), GameConfig.RobothandIconReportUrl + item.msg));
    }

    protected override void OnCreated()
    {
        instance = this;
        cache = new PictureCache(
            Folder + "/img/",
            Folder + "/FileNams.txt",
            ParseIndex,
            entry => $"{entry.msg},{entry.fileName},{entry.tm}\n"
        );
        Messenger.AddListener<LuaTableRef>(UILayerEvent.GET_HANDICON, OnRequest);
        Messenger.AddListener<LuaTableRef>(UILayerEvent.GET_HANDICON_NPC, OnNpcRequest);
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener<LuaTableRef>(UILayerEvent.GET_HANDICON, OnRequest);
        Messenger.RemoveListener<LuaTableRef>(UILayerEvent.GET_HANDICON_NPC, OnNpcRequest);
        foreach (var callback in dic.Values.SelectMany(item => item.callbacks))
            callback?.Dispose();
        if (instance == this)
            instance = null;
    }

    static IEnumerable<IconCofng> ParseIndex(string index) =>
        from line in index.Split('\n')
        let fields = line.TrimEnd('\r').Split(',')
        where fields.Length >= 3
        select new IconCofng(fields[0], fields[1], fields[2]);

    /// <summary>
    /// Makes a cache entry. Commas and line breaks in the service's answer are replaced, since they would break the index.
    /// </summary>
    static IconCofng EntryOf(HandIconItem item, string path, string updateTime) =>
        new(item.msg, PictureCache.FileNameOf(path).Replace(',', '_'), updateTime.ReplaceLineEndings("_").Replace(',', '_'));

    void OnRequest(LuaTableRef request)
    {
        if (request.Get("force") is not bool force)
            throw new ArgumentException("get_handicon needs \"force\" as true or false");
        string userid = request.OptionalText("userid") ?? "";
        string zone = request.OptionalText("zone") ?? "";
        GetTexture(userid, zone, request.Get("callback") as LuaFunctionRef, force, request.OptionalText("myid") ?? "");
    }

    void OnNpcRequest(LuaTableRef request) =>
        GetTexture_npc(request.OptionalText("userid") ?? "", request.Get("callback") as LuaFunctionRef);

    IEnumerator WorkQueue()
    {
        loading = true;
        while (waiting.Count > 0)
        {
            var latest = waiting[^1];
            waiting.RemoveAt(waiting.Count - 1);
            yield return LookUp(latest);
        }
        loading = false;
    }

    IEnumerator LookUp(HandIconItem item)
    {
        string address = $"{GameConfig.handIconReportUrl}get_head_img.php{item.msg}&?tm={Time.UnscaledNow}";
        LoggerHelper.Debug($"GET URL {GameConfig.handIconReportUrl}get_head_img.php");
        var fetch = Http.Get(address, TIMEOUT, mostBytes: PictureCache.MOST_LOOKUP_BYTES);
        yield return fetch;
        if (fetch.Error != null)
            LoggerHelper.Error($"load headicon error {fetch.Error} url {address}");
        if (fetch.Error != null || LookupAnswer.Read(fetch.Result!.Text, address) is not { } found)
        {
            Answer(item, false);
            yield break;
        }
        string path = found["IMG_PATH"]?.ToString() ?? "";
        var wanted = EntryOf(item, path, found["UPDATE_TIME"]?.ToString() ?? "");
        if (item.img != null && item.shown == wanted)
            Answer(item, true);
        else
            yield return GetImage(item, wanted, found["HTPHOST"] + path);
    }

    IEnumerator GetImage(HandIconItem item, IconCofng wanted, string address)
    {
        LoggerHelper.Debug($"hand icon GetImage {address}");
        var result = new PictureCache.Result();
        yield return cache.Load(wanted, address, result, KEPT_SIDE);
        if (result.Picture != null)
        {
            item.img = result.Picture;
            item.sp = Sprite.Of(result.Picture, Vector2.Zero);
            item.shown = wanted;
        }
        else
            LoggerHelper.Error($"unload img url: {address} eroor:{result.Error}");
        Answer(item, result.Picture != null);
        ForgetOldest();
    }

    /// <summary>
    /// Drops the least recently used icons beyond the limit. Their pictures are not destroyed: a panel may still show them.
    /// </summary>
    void ForgetOldest()
    {
        long pixels = 0;
        foreach (var item in dic.Values.Where(item => item.img != null).OrderByDescending(item => item.updateTm))
        {
            pixels += item.img!.Width * item.img.Height;
            if (pixels <= MOST_PIXELS)
                continue;
            item.img = null;
            item.sp = null;
            item.shown = null;
        }
    }

    /// <summary>Calls all waiting callbacks. A request made from inside a callback waits for an answer of its own.</summary>
    static void Answer(HandIconItem item, bool success)
    {
        LuaFunctionRef?[] waiting = [.. item.callbacks];
        item.callbacks.Clear();
        if (success)
            item.updateTm = Time.UnscaledNow;
        foreach (var callback in waiting)
        {
            callback.Report(item.userid, item.zone, item.img, item.sp, success ? "true" : "false");
            callback?.Dispose();
        }
    }
}
