/// <summary>
/// What battles and log-ins ask of the scene camera's picture. The component only stores the requests and draws nothing: the interface
/// covers the scene meanwhile.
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

    /// <summary>A texture that belongs to the blur, and is released when the blur ends.</summary>
    public RenderTexture? texBlend;

    /// <summary>
    /// True from the arrival of the player's data to the end of the city's opening flight, which controls the camera meanwhile.
    /// </summary>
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

    /// <summary>The length in seconds of the image fade that was asked for; -1 before the first request.</summary>
    public float colorFadeTime { get; private set; } = -1;

    /// <summary>Records a request for an image fade. The callback runs after the camera's next render.</summary>
    public void StartImgFade(Action? cb = null)
    {
        colorFadeTime = 1.5f;
        if (cb != null)
            AfterRenderCall(cb);
    }

    /// <summary>Runs a callback once, after the camera's next render.</summary>
    public void AfterRenderCall(Action fun) => cam?.AfterRender(fun);

    /// <summary>
    /// Copies what this camera draws into the global texture "_GrabTex" from now on, for every shader with that property.
    /// </summary>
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

    /// <summary>Resets the state and subscribes again: a restart empties the event bus, but keeps the camera.</summary>
    [Callable]
    public void OnRestart()
    {
        isDark = isBlur = initEnd = false;
        Messenger.AddListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_BEGIN, StartBlur);
        Messenger.AddListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_END, StopBlur);
        Messenger.AddListener(UILayerEvent.END_OF_INIT_USER_DATA, EndOfInitUserData);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopGrabbing();
        ReleaseTex(ref grabbed);
        ReleaseTex(ref texBlend);
        Messenger.RemoveListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_BEGIN, StartBlur);
        Messenger.RemoveListener(UIEventType.LOGIN_SUCCES_RENDERING_SCREEN_END, StopBlur);
        Messenger.RemoveListener(UILayerEvent.END_OF_INIT_USER_DATA, EndOfInitUserData);
    }

    void EndOfInitUserData() => initEnd = true;

    void StopGrabbing()
    {
        if (grabCmd != null)
            cam?.Detach(CameraPoint.AfterTransparent, grabCmd);
        grabCmd = null;
    }
}
