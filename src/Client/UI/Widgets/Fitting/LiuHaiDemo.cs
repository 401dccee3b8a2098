/// <summary>Shows developers a mock notch on the side where a real one would be.</summary>
[Authored]
public class LiuHaiDemo : OrientationWatcher
{
    public GameObject LeftLiuhai;
    public GameObject RightLiuhai;
    public bool isShowliuhai;

    public void SetLiuHai()
    {
        if (!isShowliuhai)
            return;
        bool isOnLeft = screenOrientationKind == ScreenOrientation.LandscapeLeft;
        LeftLiuhai.SetActive(isOnLeft);
        RightLiuhai.SetActive(!isOnLeft);
    }

    /// <summary>Shows or hides both mock notches, until the orientation next changes.</summary>
    public void isShowLiuHai(bool show)
    {
        LeftLiuhai.SetActive(show);
        RightLiuhai.SetActive(show);
        isShowliuhai = show;
    }

    protected override void OnOrientation() => SetLiuHai();

    protected override void OnStart()
    {
        base.OnStart();
        Messenger.AddListener<bool>(UIEventType.SHOW_LIUHAI_ORIENTATION, isShowLiuHai);
        isShowLiuHai(isShowliuhai);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Messenger.RemoveListener<bool>(UIEventType.SHOW_LIUHAI_ORIENTATION, isShowLiuHai);
    }
}
