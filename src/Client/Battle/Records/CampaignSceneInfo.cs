namespace kq.model;

[LuaVisible("CampaignSceneInfo")]
public class CampaignSceneInfo : SceneInfo
{
    public int chapterID;
    public int compainID;
    public int battleID;
    public List<uint> selectUnits = [];

    /// <summary>True when the scripts play an introduction and open the battle panel themselves.</summary>
    public bool introAnimation = true;
}
