namespace kq.model;

/// <summary>
/// The start data of a battle between players. Nothing here uses it; every battle starts with a <see cref="CampaignSceneInfo"/>.
/// </summary>
public class PVPSceneInfo : SceneInfo
{
    public int chapterID;
    public CompaignConfig? compaignCfg;
    public DupConfig? dup;
    public bool introAnimation = true;
}
