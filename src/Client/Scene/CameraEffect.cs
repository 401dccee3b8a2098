/// <summary>
/// What battles and log-ins ask of the scene camera's picture. It keeps their wishes and draws nothing: the interface covers the
/// scene meanwhile.
/// </summary>
public partial class CameraEffect : CameraEffectBase
{
    const string GRAB = "_GrabTex";

    public bool isDark { get; set; }
    public bool isBlur
    {
        get;
        set
        {
            field = value;
            if (!value)
                ReleaseTex(ref texBlend);
        }
    }

    /// <summary>A picture that goes with the blur, and ends with it.</summary>
    public RenderTexture? texBlend;

    /// <summary>The player's data has come, and the city's opening flight is not over: until then the camera is the flight's.</summary>
    public bool initEnd;
    RenderTexture? grabbed;
    CameraCommands? grabCmd;

    public void StartBlur()
    {
        LoggerHelper.Debug($"start blur.....{LoggerHelper.GetStacksInfo()}");
        isBlur = true;
        alpha = 0.9f;
    }

    public void StopBlur()
    {
        LoggerHelper.Debug($"stop blur.....{LoggerHelper.GetStacksInfo()}");
        isBlur = false;
    }

    /// <summary>Seconds that are left of an image fade that was asked for.</summary>
    public float colorFadeTime { get; private set; } = -1;

    /// <summary>The call comes when the camera has drawn next.</summary>
    public void StartImgFade(Action? cb = null)
    {
        colorFadeTime = 1.5f;
        if (cb != null)
            AfterRenderCall(cb);
    }

    /// <summary>Once, when the camera has drawn next.</summary>
    public void AfterRenderCall(Action fun) => cam?.AfterRender(fun);

    /// <summary>From now on every shader with such a property sees what this camera has drawn.</summary>
    public void MakeGrabCmd()
    {
        if (cam == null)
            return;
        StopGrabbing();
        LoggerHelper.Debug($"screenCopyID:{GRAB}");
        LoggerHelper.Debug($"main carme:{cam}");
        MakeTex(ref grabbed, cam.Target?.Width ?? Screen.Width, cam.Target?.Height ?? Screen.Height);
        grabCmd = new CameraCommands(GRAB);
        grabCmd.Blit(null, grabbed);
        grabCmd.SetGlobalTexture(GRAB, grabbed);
        cam.Attach(CameraPoint.AfterTransparent, grabCmd);
    }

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
        Messenger.AddListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_BEGIN, StartBlur);
        Messenger.AddListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_END, StopBlur);
        Messenger.AddListener(UILayerEvent.END_OF_INIT_USER_DATA, endOfInitUserData);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopGrabbing();
        ReleaseTex(ref grabbed);
        ReleaseTex(ref texBlend);
        Messenger.RemoveListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_BEGIN, StartBlur);
        Messenger.RemoveListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_END, StopBlur);
        Messenger.RemoveListener(UILayerEvent.END_OF_INIT_USER_DATA, endOfInitUserData);
    }

    void endOfInitUserData() => initEnd = true;

    void StopGrabbing()
    {
        if (grabCmd != null)
            cam?.Detach(CameraPoint.AfterTransparent, grabCmd);
        grabCmd = null;
    }
}
