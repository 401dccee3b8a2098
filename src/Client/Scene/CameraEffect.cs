/// <summary>
/// What battles and log-ins ask of the scene camera's picture. It keeps their wishes and draws nothing: the interface covers the
/// scene meanwhile.
/// </summary>
public partial class CameraEffect : CameraEffectBase
{
    public bool isDark { get; set; }
    public bool isBlur { get; set; }
    /// <summary>The player's data has come, and the city's opening flight is not over: until then the camera is the flight's.</summary>
    public bool initEnd;

    public void StartBlur()
    {
        LoggerHelper.Debug("start blur.....");
        isBlur = true;
        alpha = 0.9f;
    }

    public void StopBlur()
    {
        LoggerHelper.Debug("stop blur.....");
        isBlur = false;
    }

    /// <summary>Seconds that are left of an image fade that was asked for.</summary>
    public float colorFadeTime { get; private set; } = -1;
    public void StartImgFade() => colorFadeTime = 1.5f;

    /// <summary>Once, when the camera has drawn next.</summary>
    public void AfterRenderCall(Action fun) => cam?.AfterRender(fun);

    protected override void OnStart()
    {
        base.OnStart();
        OnRestart();
        EffectUtil.cameraEffect = this;
    }

    /// <summary>The client begins anew with an empty event bus; the camera is still there.</summary>
    [Callable]
    public void OnRestart()
    {
        isDark = isBlur = initEnd = false;
        Messenger.AddListener("login.succes.rendering.screen.begin", StartBlur);
        Messenger.AddListener("login.succes.rendering.screen.end", StopBlur);
        Messenger.AddListener("end.of.init.user.data", endOfInitUserData);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Messenger.RemoveListener("login.succes.rendering.screen.begin", StartBlur);
        Messenger.RemoveListener("login.succes.rendering.screen.end", StopBlur);
        Messenger.RemoveListener("end.of.init.user.data", endOfInitUserData);
    }

    void endOfInitUserData() => initEnd = true;
}
