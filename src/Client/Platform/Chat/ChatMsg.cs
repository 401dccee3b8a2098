/// <summary>A chat line that a component wants sent.</summary>
[LuaVisible("ChatMsg")]
public class ChatMsg
{
    public int fromId;
    public string msg = "";
    public int sendType;
    public object? objs;
    public string toUserName = "";
    public string toZoneName = "";
}
