/// <summary>The running game's shared data. Each injection context has its own repository, so a restart begins with an empty one.</summary>
public class DataRepository : IDataRepository
{
    ParamConfig _paramConfig = new();
    readonly Dictionary<int, object?> datas = [];
    /// <summary>
    /// A key whose last listener was removed stays here with null, hence the null check in SetData.
    /// </summary>
    readonly Dictionary<int, DataChangeListener?> dataListener = [];
    readonly Dictionary<int, Dictionary<uint, object?>> dictDatas = [];
    string? accName;
    int serverStartTm;
    uint serverTime;

    /// <summary>Unscaled time in milliseconds: the server's clock does not slow down with the battles here.</summary>
    static int Clock => (int)(Time.UnscaledNow * 1000);

    public DataRepository() => Messenger.AddListener<int>(ServerEventType.RECONNECTING, _ => LoggerHelper.Debug("resetAllData"));

    public ParamConfig paramConfig
    {
        get => _paramConfig;
        set => _paramConfig = value;
    }

    /// <summary>
    /// Listeners run after the value is stored, so GetData already gives them the new one; the old
    /// one is read beforehand and handed to them. They run even when both are equal.
    /// </summary>
    public void SetData(int key, object? value)
    {
        object? old = GetData(key);
        datas[key] = value;
        dataListener.GetValueOrDefault(key)?.Invoke(key, value, old);
    }

    public object? GetData(int key) => datas.GetValueOrDefault(key);

    public void AddDictData(int key, uint id, object? value)
    {
        if (!dictDatas.TryGetValue(key, out var dict))
            dictDatas[key] = dict = [];
        dict[id] = value;
    }

    public object? GetDictData(int key, uint id) => dictDatas.GetValueOrDefault(key)?.GetValueOrDefault(id);

    /// <summary>
    /// Throws for a key that AddDictData has never used, unlike GetDictData, which returns null.
    /// The result is the stored dictionary itself, so changes to it change the repository.
    /// </summary>
    public Dictionary<uint, object?> GetDicts(int key) => dictDatas[key];

    public void AddDataListener(int key, DataChangeListener listener) => dataListener[key] = dataListener.GetValueOrDefault(key) + listener;

    public void RemoveDataListener(int key, DataChangeListener listener) =>
        dataListener[key] = dataListener.GetValueOrDefault(key) - listener;

    public void setAccName(string name) => accName = name;

    public void setServerTime(uint seconds)
    {
        serverTime = seconds;
        serverStartTm = Clock;
    }

    /// <summary>
    /// Adds the whole seconds since setServerTime to the time it was given. With 1000 set at clock
    /// 5000, a call at clock 7900 adds 2900 / 1000 = 2 and gives second 1002, shown in the
    /// machine's time zone.
    /// </summary>
    public DateTime getServerTime() => DateTime.UnixEpoch.AddSeconds(serverTime + (Clock - serverStartTm) / 1000).ToLocalTime();

    public void setRecommendFriend(stFriendSearchResult result) { }

    /// <summary>
    /// Gives null as well when no hero list is stored yet or the stored object has another type.
    /// </summary>
    public t_Hero? GetHeroInfoByID(uint id) => (GetData((int)DataRepoKey.HERO_LIST_DATA) as List<t_Hero>)?.Find(hero => hero.id == id);
}
