namespace kq.model;

/// <summary>
/// Start data of a battle, with flags for an introduction and a video. Nothing here uses it; every battle starts with a
/// <see cref="CampaignSceneInfo"/>.
/// </summary>
public class AreaSceneInfo : SceneInfo
{
    public bool introAnimation = true;
    public bool isVideo;
}
