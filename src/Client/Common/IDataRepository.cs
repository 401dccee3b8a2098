/// <summary>
/// Defines how shared data is stored and watched: values lie under int keys, dictionary entries
/// under a key and an id, and listeners register per key. A listener gets the new value before the
/// old one, both untyped and possibly null.
/// </summary>
public delegate void DataChangeListener(int key, object? newValue, object? oldValue);

/// <summary>The running game's shared data: values by key with listeners, dictionaries, login parameters, server clock.</summary>
public interface IDataRepository
{
    ParamConfig paramConfig { get; set; }
    void SetData(int key, object? value);
    object? GetData(int key);
    void AddDictData(int key, uint id, object? value);
    object? GetDictData(int key, uint id);
    Dictionary<uint, object?> GetDicts(int key);
    void AddDataListener(int key, DataChangeListener listener);
    /// <summary>
    /// Delegates are equal only with the same target and method, so keep the one that was added.
    /// </summary>
    void RemoveDataListener(int key, DataChangeListener listener);
    void setServerTime(uint seconds);
    void setAccName(string name);
    DateTime getServerTime();
    void setRecommendFriend(stFriendSearchResult result);
    t_Hero? GetHeroInfoByID(uint id);
}

/// <summary>
/// Members count from 0, so GOODS_LIST_INFO is 7; one inserted earlier shifts the later numbers.
/// </summary>
public enum DataRepoKey
{
    MAIN_DATA,
    CURRENT_ROLE,
    HERO_LIST_DATA,
    PACKAGE_ITEM,
    HERO_DICT,
    CHAPTER_INFO,
    CURRENT_COMPAIGN,
    GOODS_LIST_INFO,
    VIP_GIFT,
    SHARE_ITEM,
    SEVEN_AWARD,
    QUEST_DATA,
    CARD_HEROALTAR_DROPDATA,
    CARD_SOULBOX_DROPDATA,
    ARENA_INIT_DATA,
    DUPLICATELIST_DATA,
    DUPLICATEUPDATE_DATA,
    XINSHOU_STATUS,
    XINSHOUSOFT_STATUS,
}
