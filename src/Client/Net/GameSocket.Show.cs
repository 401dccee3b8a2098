/// <summary>Debug filters: scripts name the commands that are shown in the log and the chat when they are sent or received.</summary>
public partial class GameSocket
{
    public const string SHOW_CMD_FILTER = "socket.show.cmd.filter";
    public const string SHOW_SENDCMD_FILTER = "socket.showsend.cmd.filter";

    readonly Dictionary<int, HashSet<int>> showCmdFilter = [];
    readonly Dictionary<int, HashSet<int>> showSendCmdFilter = [];

    /// <summary>Received commands that match the debug filter and wait for the main thread to show them.</summary>
    List<BaseCmd>? toShowCmd;

    void OnShowCmdFilter(int tp, int subtp, bool show) => Switch(showCmdFilter, tp, subtp, show);

    void OnShowSendCmdFilter(int tp, int subtp, bool show) => Switch(showSendCmdFilter, tp, subtp, show);

    static void Switch(Dictionary<int, HashSet<int>> filter, int tp, int subtp, bool show)
    {
        lock (lockobj)
        {
            if (!filter.TryGetValue(tp, out var numbers))
                filter[tp] = numbers = [];
            if (show)
                numbers.Add(subtp);
            else
                numbers.Remove(subtp);
            if (numbers.Count == 0)
                filter.Remove(tp);
        }
    }

    static bool IsShown(Dictionary<int, HashSet<int>> filter, BaseCmd cmd)
    {
        lock (lockobj)
            return filter.Count > 0 && filter.TryGetValue((int)cmd.cmdVal, out var numbers) && numbers.Contains((int)cmd.paramVal);
    }

    /// <summary>Shows a command as a log line and as a line of chat.</summary>
    static void Show(string what, BaseCmd cmd, int waiting)
    {
        string line = what + cmd.cmdVal + "," + cmd.paramVal + ",name:" + cmd.GetType().Name + ",queue len:" + waiting;
        LoggerHelper.Debug(line);
        Messenger.Broadcast(ClientEventType.PARSE_CHAT, new stChannelChatUserCmd { pstrChat = line, dwType = 1 });
    }
}
