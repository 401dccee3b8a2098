namespace kq.model;

/// <summary>What sets off a dialogue in a stage of a dungeon.</summary>
[LuaVisible("DuihuaInfo")]
public class DuihuaInfo
{
    public int fubenId;
    public int eventType;
    public int stageNum;
}
