/// <summary>One line of the private-chat history.</summary>
[LuaVisible("ChatInfo")]
public class ChatInfo
{
    /// <summary>The name of the other party.</summary>
    public string? _name;
    public int _id;
    public int _from;
    public string? _chatstr;
    public string? _time;

    public ChatInfo() { }

    public ChatInfo(int id, string? name, int from, string? chatstr, string? tm)
    {
        _id = id;
        _name = name;
        _from = from;
        _chatstr = chatstr;
        _time = tm;
    }
}
