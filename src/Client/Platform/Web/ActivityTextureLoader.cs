/// <summary>
/// Fetches the pictures that the server-list service announces for a zone. Each run ends in one event for the scripts:
/// "display.texture" with the pictures that could be had, or "NOTHAS_ADVERTISEMENT_VIEW".
/// </summary>
public class ActivityTextureLoader : Component
{
    const int ATTEMPTS = 3;
    const float TIMEOUT = 10;
    const int MOST_PICTURES = 100;

    /// <summary>
    /// No more pictures are fetched once those of a request have so many pixels together: 256 MB, or 32 pictures of 1920 x 1080.
    /// </summary>
    const long MOST_PIXELS = 64 << 20;

    readonly HashSet<string> running = [];
    PictureCache? cache;

    /// <summary>The number of pictures that the last answer announced; 0 when there was no answer.</summary>
    public int TextureCount { get; private set; }

    /// <summary>Fetches a zone's pictures. A request for a zone that is being fetched joins it: one answer serves both.</summary>
    public void GetTexture(string zone)
    {
        if (running.Add(zone))
            StartTask(RunOnce(zone));
    }

    protected override void OnStart() => Messenger.AddListener<LuaTableRef>(UILayerEvent.TEXTURE_LOADER_LUA, OnRequest);

    protected override void OnDestroyed() => Messenger.RemoveListener<LuaTableRef>(UILayerEvent.TEXTURE_LOADER_LUA, OnRequest);

    void OnRequest(LuaTableRef request) => GetTexture(request.OptionalText("zone") ?? "");

    IEnumerator RunOnce(string zone)
    {
        try
        {
            yield return Run(zone);
        }
        finally
        {
            running.Remove(zone);
        }
    }

    IEnumerator Run(string zone)
    {
        string query = $"?ptid={Uri.EscapeDataString(GameConfig.ptid ?? "")}&zone={Uri.EscapeDataString(zone)}";
        int count = 0;
        string countAddress = GameConfig.srvListUrl + "/getimgnu.php" + query;
        LoggerHelper.Debug($"#begin get texture:{countAddress}");
        yield return Ask(countAddress, "nu", "OnGetTextureNum", number => count = CountOf(number));
        TextureCount = count;
        LoggerHelper.Debug($"OnGetTextureNum {count}");
        if (count < 1)
        {
            Messenger.Broadcast(UILayerEvent.NOTHAS_ADVERTISEMENT_VIEW);
            yield break;
        }

        var ImgeInfos = new List<ImageInfo>();
        for (int i = 1; i <= count; i++)
        {
            if (ImgeInfos.Sum(info => (long)info.descImages!.Width * info.descImages.Height) >= MOST_PIXELS)
            {
                LoggerHelper.Error($"guanggao img error: {i - 1} of {count} pictures reach {MOST_PIXELS} pixels, the others are left out");
                break;
            }
            string? source = null;
            string address = $"{GameConfig.srvListUrl}/getimg2.php{query}&img={i}";
            LoggerHelper.Debug($"#begin get texture2:{address}");
            yield return Ask(address, "src", "GetChainedAddress", answer => source = answer);
            if (source != null)
                yield return GetPicture(source, ImgeInfos);
        }
        Messenger.Broadcast(UILayerEvent.DISPLAY_TEXTURE, ImgeInfos);
        ImgeInfos.Clear();
    }

    /// <summary>
    /// Parses the announced number of pictures. Returns 0 for a text that is no whole number, and for a number above the limit.
    /// </summary>
    static int CountOf(string? number)
    {
        if (!long.TryParse(number, out long count))
            return 0;
        if (count <= MOST_PICTURES)
            return (int)Math.Max(count, 0);
        LoggerHelper.Error($"OnGetTextureNum error: {count} pictures are announced, allowed are {MOST_PICTURES}");
        return 0;
    }

    /// <summary>
    /// Fetches a JSON answer and calls back with the value of one key, or null without that key. No callback when all attempts fail.
    /// </summary>
    static IEnumerator Ask(string address, string key, string step, Action<string?> answered)
    {
        for (int attempt = 0; attempt < ATTEMPTS; attempt++)
        {
            var fetch = Http.Get(address, TIMEOUT, mostBytes: PictureCache.MOST_LOOKUP_BYTES);
            yield return fetch;
            if (fetch.Error == null)
            {
                answered(LookupAnswer.Read(fetch.Result!.Text, address)?[key]?.ToString());
                yield break;
            }
            LoggerHelper.Error($"{step} {address} error {fetch.Error}");
        }
    }

    IEnumerator GetPicture(string address, List<ImageInfo> pictures)
    {
        string folder = FileUtilNew.GetPersisitPath() + "/Activity";
        cache ??= new PictureCache(
            folder + "/img",
            folder + "/FileNams.txt",
            index => index.Split('@', StringSplitOptions.RemoveEmptyEntries).Select(EntryOf),
            entry => entry.msg + "@"
        );
        var result = new PictureCache.Result();
        yield return cache.Load(EntryOf(address), address, result);
        if (result.Picture == null)
        {
            LoggerHelper.Error($"guanggao img error {result.Error} url {address}");
            yield break;
        }
        string name = PictureCache.LastSegment(address);
        if (name.Contains('.'))
            name = name[..name.LastIndexOf('.')];
        if (Prefs.GetInt("nottips_" + name) != 1)
            pictures.Add(new ImageInfo { descImages = result.Picture, name = name });
    }

    static IconCofng EntryOf(string address) => new(address, PictureCache.FileNameOf(address), "");
}
