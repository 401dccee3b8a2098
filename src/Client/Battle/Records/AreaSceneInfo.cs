namespace kq.model;

public class AreaSceneInfo : SceneInfo
{
    public bool introAnimation = true;
    public bool isVideo;
}
