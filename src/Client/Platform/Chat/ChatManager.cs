/// <summary>The private chats of one account on this computer: in the order they came, and by the other party's name.</summary>
[LuaVisible("ChatManager")]
public class ChatManager
{
    const string NOBODY = "default";

    /// <summary>The account that owns the history. After a change, the new account's history is read before the next operation.</summary>
    public static string uesrname = NOBODY;
    static ChatManager? instance;

    /// <summary>The cap of the history, which holds one entry more than this number.</summary>
    public int maxchatnum = 100;
    public LuaFunctionRef? OnDataCallBack;

    readonly Dictionary<string, List<ChatInfo>> chatdic = [];
    List<ChatInfo> chatlist = [];

    /// <summary>The file that the lists were read from, and are saved to.</summary>
    string file = "";

    ChatManager() { }

    public static ChatManager GetInst()
    {
        instance ??= new ChatManager();
        instance.InitChatList();
        return instance;
    }

    /// <summary>
    /// Adds a line to the history and saves. At the cap the oldest line is dropped from the file, but stays in the chat with its party
    /// until the file is read again.
    /// </summary>
    public void SetChatInfo(ChatInfo info)
    {
        AddChatInfo(info);
        if (chatlist.Count > maxchatnum && chatlist.Count > 0)
            chatlist.RemoveAt(0);
        chatlist.Add(info);
        ChatFile.Write(file, chatlist);
    }

    /// <summary>Adds a line to the chat with its party, in memory only: the line is not saved.</summary>
    public void AddChatInfo(ChatInfo info)
    {
        InitChatList();
        AddToGroup(info);
    }

    public void DelectChatInfo(string name)
    {
        InitChatList();
        chatdic.Remove(name);
        chatlist.RemoveAll(info => (info._name ?? "") == name);
        ChatFile.Write(file, chatlist);
    }

    public List<ChatInfo> GetAllChatInfo()
    {
        InitChatList();
        return chatlist;
    }

    /// <summary>Returns the lines of the chat with one party; null when there are none.</summary>
    public List<ChatInfo>? GetChatInfo(string name)
    {
        InitChatList();
        return chatdic.GetValueOrDefault(name);
    }

    /// <param name="idx">The line's index, from 0.</param>
    public ChatInfo? GetChatInfo(string name, int idx) => GetChatInfo(name)?[idx];

    public object? GetChatObj(string name, int idx) => GetChatInfo(name, idx);

    public int GetChatNum(string name) => GetChatInfo(name)?.Count ?? 0;

    /// <summary>Does nothing; scripts may still call it.</summary>
    public void GetChatdata(string name, int idx, LuaFunctionRef? callback) => callback?.Dispose();

    internal static void Reset()
    {
        ChatFile.WaitUntilSaved();
        instance = null;
        uesrname = NOBODY;
    }

    void InitChatList()
    {
        string wanted = ChatFile.PathOf(uesrname ?? NOBODY);
        if (wanted == file)
            return;
        chatlist = ChatFile.Read(wanted);
        file = wanted;
        chatdic.Clear();
        chatlist.ForEach(AddToGroup);
    }

    void AddToGroup(ChatInfo info)
    {
        if (!chatdic.TryGetValue(info._name ?? "", out var group))
            chatdic[info._name ?? ""] = group = [];
        group.Add(info);
    }
}
