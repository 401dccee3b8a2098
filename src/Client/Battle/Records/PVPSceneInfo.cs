namespace kq.model;

public class PVPSceneInfo : SceneInfo
{
    public int chapterID;
    public CompaignConfig? compaignCfg;
    public DupConfig? dup;
    public bool introAnimation = true;
}
